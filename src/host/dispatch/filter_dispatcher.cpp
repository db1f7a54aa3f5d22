#include "foundation/error/service.h"
#include "host/dispatch/dispatchers.h"
#include "host/frame/filter.h"

namespace Project {

namespace {

using Velmar::CLumenoFilter;

enum Selector : int16_t { kAbout, kParameters, kPrepare, kStart, kContinue, kFinish };

// One filter runs at a time: from its first selector to finish, or to a failure before continue.
struct FilterRun {
    std::unique_ptr<CLumenoFilter> filter;
    PluginIndex index;

    CLumenoFilter* Find(PluginIndex wanted) const { return index == wanted ? filter.get() : nullptr; }

    void End()
    {
        filter.reset();
        Velmar::CService::ShutDown();
    }
};

FilterRun& GetRun()
{
    // Not destroyed with the module: the host's suites may be gone by then.
    static auto* run = new FilterRun();
    return *run;
}

// The filter of a run that goes on stays current afterwards.
ResultCode About(AboutRecord* record, intptr_t* data, PluginIndex index)
{
    auto& run = GetRun();
    auto filter = CreateFilterPlugin(index);
    const ResultCode result = filter ? filter->About(record, data) : kGeneralFailure;
    filter.reset();
    if (run.filter)
        run.filter->MakeCurrent();
    else
        run.End();
    return result;
}

ResultCode Begin(int16_t selector, FilterRecord* record, intptr_t* data, PluginIndex index)
{
    auto& run = GetRun();
    if (!run.Find(index)) {
        run.End();
        run.filter = CreateFilterPlugin(index);
        run.index = index;
    }
    ResultCode result = kGeneralFailure;
    if (run.filter) {
        run.filter->MakeCurrent();
        result = selector == kParameters ? run.filter->Parameters(record, data)
                 : selector == kPrepare  ? run.filter->Prepare(record, data)
                                         : run.filter->Start(record, data);
    }
    if (result)
        run.End();
    return result;
}

ResultCode Continue(FilterRecord* record, intptr_t* data, PluginIndex index)
{
    auto* filter = GetRun().Find(index);
    if (!filter)
        return kNoError;
    filter->MakeCurrent();
    return filter->Continue(record, data);
}

ResultCode Finish(FilterRecord* record, intptr_t* data, PluginIndex index)
{
    auto& run = GetRun();
    if (run.filter && !run.Find(index))
        return kNoError;
    ResultCode result = kNoError;
    if (run.filter) {
        run.filter->MakeCurrent();
        result = run.filter->Finish(record, data);
    }
    run.End();
    return result;
}

ResultCode Dispatch(int16_t selector, void* record, intptr_t* data, PluginIndex index)
{
    auto* filterRecord = static_cast<FilterRecord*>(record);
    switch (selector) {
    case kAbout:
        return About(static_cast<AboutRecord*>(record), data, index);
    case kParameters:
    case kPrepare:
    case kStart:
        return Begin(selector, filterRecord, data, index);
    case kContinue:
        return Continue(filterRecord, data, index);
    case kFinish:
        return Finish(filterRecord, data, index);
    default:
        return kNoError;
    }
}

} // namespace

void DispatchFilterSelector(int16_t selector, void* record, intptr_t* data, ResultCode* result,
                            PluginIndex index)
{
    try {
        *result = Dispatch(selector, record, data, index);
    } catch (...) {
        *result = kGeneralFailure;
        GetRun().End();
    }
}

} // namespace Project

#pragma once
// What every filter's main does with a selector, whatever the filter.
//
// A filter keeps its state between selectors in a globals block derived from FilterGlobals, with a member
// `run` for all that exists only from start to finish: buffers, tables, threads. The block outlives the run,
// and the next run of the filter finds its last values again; `run` is emptied here, after finish, before a
// new run and after a failure, so no filter cleans up by itself.

#include "host/callbacks/tables.h"
#include "host/memory/handles.h"
#include "host/records.h"
#include "host/selectors.h"

#include <new>

namespace Project {

enum class RunState : uint8_t { None, Prepared, Started };

struct FilterGlobals {
    FilterRecord* record = nullptr;  // of the current call
    RunState state = RunState::None;
    bool showDialog = false;   // until the user has closed it, the preview moves the rectangles
    bool previewMode = false;  // the geometry comes from the out rectangle, at a reduced size
};

// What a filter does at each selector. `initialize` creates the parameters unless the host has kept some, and
// checks what the host must offer; it also comes before any other step that finds no parameters.
template <typename Globals>
struct FilterSteps {
    using Step = ResultCode (*)(Globals& globals);

    Step initialize;
    Step prepare;
    Step start;
    Step proceed;
    Step finish;
};

// Creates the record's parameters with their defaults, unless the host has kept some from an earlier run.
template <typename Parameters>
ResultCode CreateParameters(FilterRecord& record)
{
    if (record.parameters)
        return kNoError;
    record.parameters = NewHandle(sizeof(Parameters));
    if (!record.parameters)
        return kOutOfMemory;
    new (*record.parameters) Parameters();
    return kNoError;
}

// The first step of a filter that needs nothing of the host but the image's pixels.
template <typename Parameters, typename Globals>
ResultCode InitializeParameters(Globals& globals)
{
    if (const ResultCode error = CreateParameters<Parameters>(*globals.record))
        return error;
    return IsPresent(globals.record->advanceState) ? kNoError : kHostLacksCapability;
}

// For the filters that have the host resample the image.
inline ResultCode CheckSamplingSupport(const FilterRecord& record)
{
    return record.samplingSupport < 1 ? kHostLacksCapability : kNoError;
}

// Once the dialog has closed: the preview's settings end or, when the user has cancelled, the run does.
ResultCode EndDialog(FilterGlobals& globals, ResultCode dialogResult);

template <typename Parameters>
Parameters& ParametersOf(const FilterRecord& record)
{
    return *reinterpret_cast<Parameters*>(*record.parameters);
}

template <typename Globals>
void EndRun(Globals& globals)
{
    globals.run = {};
    globals.state = RunState::None;
}

// The host doesn't finish a run that it couldn't start, so a failing step, or a dialog that throws, leaves
// nothing.
template <typename Globals>
ResultCode RunOrClean(Globals& globals, typename FilterSteps<Globals>::Step step)
{
    struct Cleaner {
        ~Cleaner()
        {
            if (result)
                EndRun(globals);
        }
        Globals& globals;
        ResultCode result = kGeneralFailure;
    };
    Cleaner cleaner = {globals};
    return cleaner.result = step(globals);
}

template <typename Globals>
ResultCode RunAndClean(Globals& globals, typename FilterSteps<Globals>::Step step)
{
    const ResultCode result = RunOrClean(globals, step);
    EndRun(globals);
    return result;
}

template <typename Globals>
ResultCode PrepareRun(Globals& globals, const FilterSteps<Globals>& steps)
{
    EndRun(globals);
    globals.previewMode = false;  // a dialog that was cancelled may have left it on
    const ResultCode result = RunOrClean(globals, steps.prepare);
    if (!result)
        globals.state = RunState::Prepared;
    return result;
}

// A host may start at once, or again after a refusal.
template <typename Globals>
ResultCode StartRun(Globals& globals, const FilterSteps<Globals>& steps)
{
    if (globals.state == RunState::None) {
        if (const ResultCode error = PrepareRun(globals, steps))
            return error;
    }
    const ResultCode result = RunOrClean(globals, steps.start);
    if (!result)
        globals.state = RunState::Started;
    return result;
}

template <typename Globals>
ResultCode RunStep(Globals& globals, const FilterSteps<Globals>& steps, int16_t selector)
{
    if (selector < kFilter_About || selector > kFilter_Finish)
        return kFilterBadParameters;
    if (selector == kFilter_About)
        return kNoError;
    if (selector == kFilter_Parameters)
        globals.showDialog = true;
    if (selector == kFilter_Parameters || !globals.record->parameters) {
        if (const ResultCode error = steps.initialize(globals))
            return error;
    }
    switch (selector) {
    case kFilter_Prepare:
        return PrepareRun(globals, steps);
    case kFilter_Start:
        return StartRun(globals, steps);
    case kFilter_Continue:
        return globals.state == RunState::Started ? steps.proceed(globals) : kFilterBadParameters;
    case kFilter_Finish:
        globals.showDialog = false;
        return RunAndClean(globals, steps.finish);
    default:
        return kNoError;
    }
}

// The body of a main. The globals block is created at the first call, in the host's data word, and `current`
// points to it, for the filter's dialog and its hooks. A filter that leaves the host's word alone passes a
// static one of its own. Filters that share their steps derive their globals from those of the steps.
template <typename Globals, typename StepGlobals>
void RunFilterMain(Globals*& current, const FilterSteps<StepGlobals>& steps, int16_t selector,
                   FilterRecord* record, intptr_t* data, ResultCode* result)
{
    if (!*data) {
        void* block = NewPtrClear(sizeof(Globals));
        if (!block) {
            *result = kOutOfMemory;
            return;
        }
        *data = reinterpret_cast<intptr_t>(new (block) Globals());
    }
    current = reinterpret_cast<Globals*>(*data);
    current->record = record;
    *result = RunStep<StepGlobals>(*current, steps, selector);
}

}  // namespace Project

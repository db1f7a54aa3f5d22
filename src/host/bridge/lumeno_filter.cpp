#include "host/bridge/lumeno_filter.h"

#include "host/bridge/lumeno_error.h"

namespace Velmar {

CLumenoFilter* CLumenoFilter::s_current;

CLumenoFilter::CLumenoFilter()
{
    MakeCurrent();
}

CLumenoFilter::~CLumenoFilter()
{
    s_current = nullptr;
}

template <typename Body>
ResultCode CLumenoFilter::Handle(int16_t selector, FilterRecord* record, intptr_t* data, Body body)
{
    m_record = record;
    m_data = data;
    m_selector = selector;
    try {
        return body() ? kNoError : kGeneralFailure;
    } catch (const CLumenoError& error) {
        return error.code;
    } catch (...) {
        return kGeneralFailure;
    }
}

ResultCode CLumenoFilter::About(AboutRecord*, intptr_t* data)
{
    return Handle(0, nullptr, data, [] { return true; });
}

ResultCode CLumenoFilter::Parameters(FilterRecord* record, intptr_t* data)
{
    return Handle(1, record, data, [this] { return DoParameters(); });
}

ResultCode CLumenoFilter::Prepare(FilterRecord* record, intptr_t* data)
{
    return Handle(2, record, data, [this] { return DoPrepare(); });
}

ResultCode CLumenoFilter::Start(FilterRecord* record, intptr_t* data)
{
    return Handle(3, record, data, [this] { return DoStart(); });
}

ResultCode CLumenoFilter::Continue(FilterRecord* record, intptr_t* data)
{
    return Handle(4, record, data, [this] { return DoContinue(); });
}

ResultCode CLumenoFilter::Finish(FilterRecord* record, intptr_t* data)
{
    return Handle(5, record, data, [this] {
        DoFinish();
        return true;
    });
}

} // namespace Velmar

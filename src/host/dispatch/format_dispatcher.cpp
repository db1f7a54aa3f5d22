#include "foundation/start/framework_start.h"
#include "host/dispatch/dispatchers.h"
#include "host/dispatch/format_documents.h"
#include "host/dispatch/host_call.h"
#include "host/selectors.h"

namespace Project {

namespace {

enum class Object { None, OfItsOwn, Existing, Create };
enum class After { Keep, EndIfFailed, End };

// What a selector needs, and what becomes of the object.
struct Route {
    Object object;
    After after = After::End;
};

Route RouteOf(int16_t selector)
{
    switch (PhaseOf(selector)) {
    case FormatPhase::Prepare:
        return {Object::OfItsOwn};  // it leaves nothing for start
    case FormatPhase::Start:
        return {Object::Create, After::EndIfFailed};
    case FormatPhase::Continue:
        return {Object::Existing, After::Keep};
    case FormatPhase::Finish:
        return {Object::Existing, After::End};
    case FormatPhase::None:
        break;
    }
    switch (selector) {
    case kFormat_AskProperty:
    case kFormat_AskNothing:
        return {Object::None};
    case kFormat_FramePrepare:
    case kFormat_WriteFramePrepare:
        return {Object::Existing, After::EndIfFailed};
    case kFormat_FrameContinue:
    case kFormat_FrameFinish:
    case kFormat_WriteFrameContinue:
    case kFormat_WriteFrameFinish:
        return {Object::Existing, After::Keep};
    default:
        return {selector < 0 || selector > kFormat_WriteFrameFinish ? Object::None : Object::OfItsOwn};
    }
}

// Without its object a file has not been written, whatever the host believes.
bool IsWriting(int16_t selector)
{
    return selector == kFormat_WriteContinue || selector == kFormat_WriteFinish;
}

ResultCode Answer(PFormat& format, int16_t selector, void* record, intptr_t* data)
{
    switch (selector) {
    case kFormat_About:
        return format.About(static_cast<AboutRecord*>(record), data);
    case kFormat_AskWhetherAccepted:
        return format.AskWhetherAccepted(static_cast<FormatRecord*>(record), data);
    default:
        return format.Call(selector, static_cast<FormatRecord*>(record), data);
    }
}

// Such questions leave no trace, also while a document is under way.
ResultCode Ask(int16_t selector, void* record, intptr_t* data, PluginIndex index)
{
    Velmar::StartFramework();
    ResultCode result = kGeneralFailure;
    if (const auto format = CreateFormatPlugin(index))
        result = Answer(*format, selector, record, data);
    HostCall::EndRun();
    return result;
}

ResultCode CallDocument(const FormatCall& call, const Route& route)
{
    CalledDocument document(call, route.object == Object::Create);
    if (!document)
        return IsWriting(call.selector) ? kGeneralFailure : kNoError;
    const ResultCode result = document->Call(call.selector, call.record, call.data);
    if (route.after == After::Keep || (route.after == After::EndIfFailed && !result)) {
        document.WaitForNextCall(call);
        return result;
    }
    const ResultCode ending = document.End();
    return result ? result : ending;
}

ResultCode Dispatch(int16_t selector, void* record, intptr_t* data, PluginIndex index)
{
    const FormatCall call = {index, selector, static_cast<FormatRecord*>(record), data};
    if (selector == kFormat_KeepAlive) {
        KeepFormatAlive(call);
        return kNoError;
    }
    if (selector == kFormat_Release)
        return ReleaseFormat(index);
    const Route route = RouteOf(selector);
    if (route.object == Object::None)
        return kNoError;
    return route.object == Object::OfItsOwn ? Ask(selector, record, data, index) : CallDocument(call, route);
}

}  // namespace

void DispatchFormatSelector(int16_t selector, void* record, intptr_t* data, ResultCode* result,
                            PluginIndex index)
{
    const HostCall hostCall;
    try {
        *result = Dispatch(selector, record, data, index);
    } catch (...) {
        *result = kGeneralFailure;
        HostCall::EndRun();
    }
}

}  // namespace Project

#include "foundation/start/framework_start.h"
#include "host/dispatch/dispatchers.h"
#include "host/dispatch/host_call.h"
#include "host/frame/format.h"
#include "host/selectors.h"

#include <map>

namespace Project {

namespace {

// Formats live side by side, each from its first selector to finish, or as long as the host keeps it alive.
using Formats = std::map<PluginIndex, std::unique_ptr<PFormat>>;

Formats& GetFormats()
{
    // Not destroyed with the module: the host's suites may be gone by then.
    static auto& formats = *new Formats();
    return formats;
}

enum class Object { None, Existing, Create };
enum class After { Keep, EndIfFailed, End };

// What a selector needs, and what becomes of the object.
struct Route {
    Object object;
    After after;
};

Route RouteOf(int16_t selector)
{
    if (selector >= kFormat_ReadPrepare && selector <= kFormat_WriteFinish) {
        constexpr Route kPhases[] = {
            {Object::Create, After::EndIfFailed},
            {Object::Create, After::EndIfFailed},
            {Object::Existing, After::Keep},
            {Object::Existing, After::End},
        };
        return kPhases[(selector - kFormat_ReadPrepare) % 4];
    }
    switch (selector) {
    case 18:
    case 19:
        return {Object::None, After::Keep};
    case kFormat_KeepAlive:
        return {Object::Create, After::Keep};
    case 35:
    case 38:
        return {Object::Existing, After::EndIfFailed};
    case 36:
    case 37:
    case 39:
    case 40:
        return {Object::Existing, After::Keep};
    default:
        return {selector < 0 || selector > 40 ? Object::None : Object::Create, After::End};
    }
}

// A question that leaves no trace: an object of its own answers it.
bool IsQuestion(int16_t selector)
{
    return selector == kFormat_About || selector == kFormat_AskWhetherAccepted;
}

bool IsAnswering(PluginIndex index)
{
    const auto found = GetFormats().find(index);
    return found != GetFormats().end() && found->second->IsAnswering();
}

PFormat* Find(PluginIndex index)
{
    const auto found = GetFormats().find(index);
    if (found == GetFormats().end())
        return nullptr;
    found->second->MakeCurrent();
    return found->second.get();
}

PFormat* Create(PluginIndex index, const PropertyProcs* properties)
{
    const bool isFirst = GetFormats().empty();
    if (isFirst)
        Velmar::StartFramework();
    auto format = CreateFormatPlugin(index);
    if (!format) {
        if (isFirst)
            HostCall::EndRun();
        return nullptr;
    }
    format->SetIndex(index);
    format->QueryHostDpiMode(properties);
    format->ReadHostUiProperties(properties);
    return (GetFormats()[index] = std::move(format)).get();
}

PFormat* FindOrCreate(PluginIndex index, const PropertyProcs* properties)
{
    PFormat* format = Find(index);
    if (!format)
        return Create(index, properties);
    format->ReadHostUiProperties(properties);
    format->ForgetCall();
    return format;
}

void End(PluginIndex index)
{
    GetFormats().erase(index);
    HostCall::EndRun();
}

ResultCode Ask(int16_t selector, void* record, intptr_t* data, PluginIndex index)
{
    Velmar::StartFramework();
    ResultCode result = kGeneralFailure;
    if (const auto format = CreateFormatPlugin(index)) {
        result = selector == kFormat_About
                     ? format->About(static_cast<AboutRecord*>(record), data)
                     : format->AskWhetherAccepted(static_cast<FormatRecord*>(record), data);
    }
    if (GetFormats().empty())
        HostCall::EndRun();
    return result;
}

ResultCode Call(PFormat& format, int16_t selector, FormatRecord* record, intptr_t* data)
{
    if (selector != kFormat_KeepAlive && selector != kFormat_Release)
        return format.Call(selector, record, data);
    format.SetKeptAlive(selector == kFormat_KeepAlive);
    return kNoError;
}

ResultCode Dispatch(int16_t selector, void* record, intptr_t* data, PluginIndex index)
{
    if (IsQuestion(selector))
        return Ask(selector, record, data, index);
    const Route route = RouteOf(selector);
    if (route.object == Object::None)
        return kNoError;
    // Its dialog is open.
    if (IsAnswering(index))
        return kGeneralFailure;
    auto* formatRecord = static_cast<FormatRecord*>(record);
    const auto* properties = formatRecord ? formatRecord->propertyProcs : nullptr;
    PFormat* format = route.object == Object::Create ? FindOrCreate(index, properties) : Find(index);
    if (!format)
        return route.object == Object::Create ? kGeneralFailure : kNoError;

    const ResultCode result = Call(*format, selector, formatRecord, data);
    const bool ends = route.after == After::End || (route.after == After::EndIfFailed && result);
    if (ends && !format->IsKeptAlive())
        End(index);
    return result;
}

}  // namespace

void DispatchFormatSelector(int16_t selector, void* record, intptr_t* data, ResultCode* result,
                            PluginIndex index)
{
    const HostCall call;
    try {
        *result = Dispatch(selector, record, data, index);
    } catch (...) {
        *result = kGeneralFailure;
        if (!IsQuestion(selector))
            End(index);
    }
}

}  // namespace Project

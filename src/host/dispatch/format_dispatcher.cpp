#include "foundation/error/service.h"
#include "foundation/start/framework_start.h"
#include "host/dispatch/dispatchers.h"
#include "host/frame/format.h"
#include "host/selectors.h"

#include <map>

namespace Project {

using Velmar::CService;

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
            CService::ShutDown();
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
    CService::ShutDown();
}

ResultCode Call(PFormat& format, int16_t selector, void* record, intptr_t* data)
{
    auto* formatRecord = static_cast<FormatRecord*>(record);
    switch (selector) {
    case kFormat_About:
        return format.About(static_cast<AboutRecord*>(record), data);
    case kFormat_AskWhetherAccepted:
        return format.AskWhetherAccepted(formatRecord, data);
    case kFormat_KeepAlive:
    case kFormat_Release:
        format.SetKeptAlive(selector == kFormat_KeepAlive);
        return kNoError;
    default:
        return format.Call(selector, formatRecord, data);
    }
}

ResultCode Dispatch(int16_t selector, void* record, intptr_t* data, PluginIndex index)
{
    const Route route = RouteOf(selector);
    if (route.object == Object::None)
        return kNoError;
    // A run that goes on doesn't notice an about call.
    const bool isBetween = selector == kFormat_About && GetFormats().contains(index);
    const bool hasRecord = selector != kFormat_About && record;
    const auto* properties = hasRecord ? static_cast<FormatRecord*>(record)->propertyProcs : nullptr;
    PFormat* format = route.object == Object::Create ? FindOrCreate(index, properties) : Find(index);
    if (!format)
        return route.object == Object::Create ? kGeneralFailure : kNoError;

    const ResultCode result = Call(*format, selector, record, data);
    const bool ends = route.after == After::End || (route.after == After::EndIfFailed && result);
    if (ends && !isBetween && !format->IsKeptAlive())
        End(index);
    return result;
}

}  // namespace

void DispatchFormatSelector(int16_t selector, void* record, intptr_t* data, ResultCode* result,
                            PluginIndex index)
{
    try {
        *result = Dispatch(selector, record, data, index);
    } catch (...) {
        *result = kGeneralFailure;
        End(index);
    }
}

}  // namespace Project

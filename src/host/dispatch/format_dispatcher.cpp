#include "foundation/start/framework_start.h"
#include "host/dispatch/dispatchers.h"
#include "host/dispatch/host_call.h"
#include "host/dispatch/lasting.h"
#include "host/frame/format.h"
#include "host/selectors.h"

#include <algorithm>
#include <list>

namespace Project {

namespace {

// Formats live side by side, and so do the documents of one: the host may begin a save before the last is
// finished, also on another thread. Each has an object from its first selector to finish, or as long as the
// host keeps it alive.
struct OpenDocument {
    PluginIndex index;
    const intptr_t* place;  // of the host's data word, which tells the documents apart
    intptr_t word;          // 0 until the plug-in has filled it; only the place tells then
    std::unique_ptr<PFormat> format;

    bool Is(PluginIndex otherIndex, const intptr_t* data) const
    {
        return index == otherIndex && (word ? word == *data : place == data);
    }
};

Velmar::CCriticalSection s_documentsLock;

std::list<OpenDocument>& GetDocuments()
{
    static Lasting<std::list<OpenDocument>> documents;
    return documents.object;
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

// Without its object a file has not been written, whatever the host believes.
bool IsWriting(int16_t selector)
{
    return selector == kFormat_WriteContinue || selector == kFormat_WriteFinish;
}

bool IsAnyOpen()
{
    const Velmar::CCriticalSectionLock lock(s_documentsLock);
    return !GetDocuments().empty();
}

auto FindPlace(PluginIndex index, const intptr_t* data)
{
    return std::ranges::find_if(GetDocuments(), [=](const auto& each) { return each.Is(index, data); });
}

OpenDocument* Find(PluginIndex index, const intptr_t* data)
{
    const Velmar::CCriticalSectionLock lock(s_documentsLock);
    const auto place = FindPlace(index, data);
    return place != GetDocuments().end() ? &*place : nullptr;
}

OpenDocument* Create(PluginIndex index, const intptr_t* data, const PropertyProcs* properties)
{
    const bool isFirst = !IsAnyOpen();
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
    const Velmar::CCriticalSectionLock lock(s_documentsLock);
    return &GetDocuments().emplace_back(index, data, *data, std::move(format));
}

void RememberWord(OpenDocument& document, const intptr_t* data)
{
    const Velmar::CCriticalSectionLock lock(s_documentsLock);
    document.place = data;
    document.word = *data;
}

void End(PluginIndex index, const intptr_t* data)
{
    std::list<OpenDocument> ended;  // without the lock, as the host hears of it
    {
        const Velmar::CCriticalSectionLock lock(s_documentsLock);
        const auto place = FindPlace(index, data);
        if (place != GetDocuments().end())
            ended.splice(ended.end(), GetDocuments(), place);
    }
    ended.clear();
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
    if (!IsAnyOpen())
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

// Other plug-ins may have been called since, and a selector that could have made the object begins anew.
void Resume(PFormat& format, Object wanted, const PropertyProcs* properties)
{
    format.MakeCurrent();
    if (wanted != Object::Create)
        return;
    format.ReadHostUiProperties(properties);
    format.ForgetCall();
}

ResultCode Dispatch(int16_t selector, void* record, intptr_t* data, PluginIndex index)
{
    if (IsQuestion(selector))
        return Ask(selector, record, data, index);
    const Route route = RouteOf(selector);
    if (route.object == Object::None)
        return kNoError;
    OpenDocument* document = Find(index, data);
    if (!document && route.object == Object::Existing)
        return IsWriting(selector) ? kGeneralFailure : kNoError;
    // Its dialog is open.
    if (document && document->format->IsAnswering())
        return kGeneralFailure;
    auto* formatRecord = static_cast<FormatRecord*>(record);
    const auto* properties = formatRecord ? formatRecord->propertyProcs : nullptr;
    if (!document)
        document = Create(index, data, properties);
    else
        Resume(*document->format, route.object, properties);
    if (!document)
        return kGeneralFailure;

    const ResultCode result = Call(*document->format, selector, formatRecord, data);
    RememberWord(*document, data);
    const bool ends = route.after == After::End || (route.after == After::EndIfFailed && result);
    if (ends && !document->format->IsKeptAlive())
        End(index, data);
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
            End(index, data);
    }
}

}  // namespace Project

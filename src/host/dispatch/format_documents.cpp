#include "host/dispatch/format_documents.h"

#include "foundation/start/framework_start.h"
#include "host/bridge/lumeno_error.h"
#include "host/dispatch/host_call.h"
#include "host/dispatch/lasting.h"
#include "host/selectors.h"

#include <algorithm>
#include <list>
#include <vector>

namespace Project {

struct FormatDocument {
    bool IsOver() const { return !isCalled && !record && !isKeptAlive; }

    PluginIndex index;
    std::unique_ptr<PFormat> format;
    bool isKeptAlive = false;
    bool isCalled = false;

    // As they were at the last call. Without a record, the object has no document.
    const FormatRecord* record = nullptr;
    const void* file = nullptr;
    intptr_t word = 0;
};

namespace {

using Velmar::CCriticalSectionLock;
using Velmar::CLumenoError;

Velmar::CCriticalSection s_lock;
intptr_t s_lastWord;

std::list<FormatDocument>& GetDocuments()
{
    static Lasting<std::list<FormatDocument>> documents;
    return documents.object;
}

enum Likeness { kAnother, kFree, kChanged, kSame };

// Some hosts have one data word for all documents of a format, others one record, so it takes both to tell
// them apart. In the middle of a run one of them may have changed, as long as the record names the same file.
Likeness Compare(const FormatDocument& document, const FormatCall& call)
{
    if (document.index != call.index)
        return kAnother;
    if (!document.record)
        return kFree;
    const bool hasSameWord = document.word == *call.data;
    const bool hasSameRecord = document.record == call.record;
    if (hasSameWord && hasSameRecord)
        return kSame;
    const bool hasSameFile = document.file && document.file == call.record->file;
    const bool isUnderWay = hasSameFile && PhaseOf(call.selector) != FormatPhase::Prepare;
    return isUnderWay && (hasSameWord || hasSameRecord) ? kChanged : kAnother;
}

// When the host gives up a run and begins anew, at least one of the three tends to be as before.
bool MayBeTheSame(const FormatDocument& one, const FormatDocument& other)
{
    return one.index == other.index &&
           (one.word == other.word || one.record == other.record || one.file == other.file);
}

void Remember(FormatDocument& document, const FormatCall& call)
{
    if (!*call.data)
        *call.data = ++s_lastWord;
    document.isCalled = true;
    document.record = call.record;
    document.file = call.record->file;
    document.word = *call.data;
}

FormatDocument* Find(const FormatCall& call)
{
    const CCriticalSectionLock lock(s_lock);
    const auto likeness = [&](const FormatDocument& each) { return Compare(each, call); };
    const auto found = std::ranges::max_element(GetDocuments(), {}, likeness);
    if (found == GetDocuments().end() || likeness(*found) == kAnother)
        return nullptr;
    if (found->isCalled)
        throw CLumenoError(kGeneralFailure);
    Remember(*found, call);
    return &*found;
}

FormatDocument MakeDocument(const FormatCall& call, bool isKeptAlive)
{
    Velmar::StartFramework();
    auto format = CreateFormatPlugin(call.index);
    if (!format)
        throw CLumenoError(kGeneralFailure);
    const PropertyProcs* properties = call.record ? call.record->propertyProcs : nullptr;
    format->SetIndex(call.index);
    format->QueryHostDpiMode(properties);
    format->ReadHostUiProperties(properties);
    format->Begin(call.selector, call.record, call.data);
    return {.index = call.index, .format = std::move(format), .isKeptAlive = isKeptAlive};
}

FormatDocument* Begin(const FormatCall& call)
{
    FormatDocument document = MakeDocument(call, false);
    const CCriticalSectionLock lock(s_lock);
    Remember(document, call);
    return &GetDocuments().emplace_back(std::move(document));
}

// Makes the change, and ends what is over with it. Answers the first failure.
template <typename Change>
ResultCode EndAfter(const Change& change, bool isReleased = false)
{
    std::list<FormatDocument> over;  // they end without the lock, as the host hears of it
    {
        const CCriticalSectionLock lock(s_lock);
        change();
        auto& documents = GetDocuments();
        for (auto next = documents.begin(); next != documents.end();) {
            const auto each = next++;
            if (each->IsOver())
                over.splice(over.end(), documents, each);
        }
    }
    ResultCode result = kNoError;
    for (const FormatDocument& each : over) {
        each.format->MakeCurrent();
        const ResultCode answer = each.format->End(isReleased);
        result = result ? result : answer;
    }
    if (!over.empty()) {
        over.clear();
        HostCall::EndRun();
    }
    return result;
}

}  // namespace

CalledDocument::CalledDocument(const FormatCall& call, bool mayBegin)
    : CalledDocument(Find(call))
{
    if (m_document) {
        PFormat& format = *m_document->format;
        format.MakeCurrent();  // other plug-ins may have been called since
        if (mayBegin) {
            format.ReadHostUiProperties(call.record->propertyProcs);
            format.ForgetCall();
        }
    } else if (mayBegin) {
        m_document = Begin(call);
    }
}

PFormat* CalledDocument::operator->() const
{
    return m_document->format.get();
}

void CalledDocument::WaitForNextCall(intptr_t word)
{
    const CCriticalSectionLock lock(s_lock);
    m_document->word = word;
    m_document->isCalled = false;
    m_document = nullptr;
}

ResultCode CalledDocument::End()
{
    if (!m_document)
        return kNoError;
    return EndAfter([this] {
        m_document->isCalled = false;
        m_document->record = nullptr;
        m_document = nullptr;
    });
}

void KeepFormatAlive(const FormatCall& call)
{
    const auto isKept = [&](const FormatDocument& each) {
        return each.index == call.index && each.isKeptAlive;
    };
    {
        const CCriticalSectionLock lock(s_lock);
        if (std::ranges::any_of(GetDocuments(), isKept))
            return;
    }
    FormatDocument kept = MakeDocument(call, true);
    const CCriticalSectionLock lock(s_lock);
    GetDocuments().push_back(std::move(kept));
}

ResultCode ReleaseFormat(PluginIndex index)
{
    const auto release = [=] {
        for (FormatDocument& each : GetDocuments())
            each.isKeptAlive &= each.index != index;
    };
    return EndAfter(release, true);
}

bool EndGivenUpRuns()
{
    std::vector<FormatDocument*> givenUp;  // called without the lock, as the host hears of it
    {
        const CCriticalSectionLock lock(s_lock);
        auto& documents = GetDocuments();
        const auto running = std::ranges::find_if(documents, [](const FormatDocument& each) {
            return each.format.get() == Velmar::CLumenoFormat::Current();
        });
        if (running == documents.end())
            return false;
        givenUp.reserve(documents.size());
        for (FormatDocument& each : documents) {
            if (each.isCalled || !each.record || !MayBeTheSame(each, *running))
                continue;
            each.isCalled = true;
            givenUp.push_back(&each);
        }
    }
    for (FormatDocument* each : givenUp) {
        each->format->GiveUpRun();
        const CCriticalSectionLock lock(s_lock);
        each->isCalled = false;
    }
    return !givenUp.empty();
}

}  // namespace Project

#include "standin/host/host.h"

#include "foundation/base/platform.h"

#include "standin/host/module_memory.h"
#include "standin/host/run.h"
#include "standin/support/control.h"

#include <ole2.h>

struct HostPluginRef {};

namespace StandIn {

namespace {

thread_local Host* currentHost = nullptr;  // in place of the first

HWND CreateMainWindow()
{
    const WNDCLASSW windowClass = {
        .style = 0,
        .lpfnWndProc = DefWindowProcW,
        .cbClsExtra = 0,
        .cbWndExtra = 0,
        .hInstance = GetModuleHandleW(nullptr),
        .hIcon = nullptr,
        .hCursor = nullptr,
        .hbrBackground = nullptr,
        .lpszMenuName = nullptr,
        .lpszClassName = L"LumenoStandIn",
    };
    RegisterClassW(&windowClass);
    return CreateWindowExW(0, windowClass.lpszClassName, L"Lumeno", WS_OVERLAPPEDWINDOW, 0, 0, 1200, 900,
                           nullptr, nullptr, windowClass.hInstance, nullptr);
}

Counts CountOpen()
{
    const Host& host = TheHost();
    return {
        {"buffers", host.memory.BufferCount()},
        {"handles", host.memory.HandleCount()},
        {"suites", static_cast<int32_t>(host.suites.Acquired().size())},
        {"readers", host.descriptors.openReaders},
        {"writers", host.descriptors.openWriters},
        {"descriptors", host.descriptors.openDescriptors},
        {"lists", host.descriptors.openLists},
        {"references", host.descriptors.openReferences},
        {"texts", host.texts.openStrings},
        {"dialogs", host.userInterface.enteredPlugIns},
        {"hidden palettes", host.userInterface.palettesAreHidden},
        {"ports", host.ports.Made()},
        {"threads", SupportOpenPools()},
        {"files", SupportOpenFiles()},
    };
}

}  // namespace

// The first is never destroyed: the module may call until the very end.
Host& TheHost()
{
    static Host& first = *new Host;
    return currentHost ? *currentHost : first;
}

HostScope::HostScope()
    : m_outer(std::exchange(currentHost, &m_host))
{
}

HostScope::~HostScope()
{
    currentHost = m_outer;
}

void StartRun(const RunOptions& options, Document& document)
{
    static const HRESULT started = OleInitialize(nullptr);
    static_cast<void>(started);
    Host& host = TheHost();
    host.calls.Start(options.failure);
    host.memory.Start(document.maximumSpace);
    host.suites.Start(options.missingSuites);
    host.document = &document;
    host.cancelledQuestion = options.cancel;
    host.openBefore = CountOpen();
    SupportSetGate([](const char* call) { return TheHost().calls.Enter(call); });
}

void EndRun(Outcome& outcome)
{
    Host& host = TheHost();
    if (!host.memory.IsIntact())
        host.calls.Blame("something was written beside a buffer or a handle");
    for (const auto& [kind, count] : CountOpen()) {
        if (const int32_t left = count - host.openBefore[kind]; left > 0)
            outcome.left[kind] = left;
    }
    outcome.mostLent = host.memory.MostLent();
    outcome.memoryBlocks = BlocksOfModule();
    outcome.calls = host.calls.Made();
    outcome.faults = host.calls.Faults();
    host.document = &host.noDocument;
}

std::string Describe(const Outcome& outcome)
{
    std::string text = "result " + std::to_string(outcome.result);
    if (!outcome.refusal.empty())
        text += "; " + outcome.refusal;
    for (const auto& [kind, count] : outcome.left)
        text += "; left open: " + std::to_string(count) + " " + kind;
    for (const std::string& fault : outcome.faults)
        text += "; " + fault;
    return text;
}

PlatformData* ThePlatformData()
{
    static PlatformData data = {.window = CreateMainWindow()};
    return &data;
}

PluginRef ThePluginRef()
{
    static HostPluginRef reference;
    return &reference;
}

AboutRecord MakeAboutRecord()
{
    return {ThePlatformData(), TheBasicSuite(), ThePluginRef()};
}

DescriptorParameters MakeDescriptorParameters(const RunOptions& options)
{
    return {
        .version = 0,
        .playInfo = options.playInfo,
        .recordInfo = 0,
        .reserved = 0,
        .descriptor = TheHost().descriptors.NewHandle(options.script),
        .write = TheWriteDescriptorProcs(),
        .read = TheReadDescriptorProcs(),
    };
}

void TakeRecordedScript(const DescriptorParameters& parameters, Outcome& outcome)
{
    Host& host = TheHost();
    const Script* script = host.descriptors.Find(parameters.descriptor);
    if (script && !outcome.result)
        outcome.recorded = *script;
    host.memory.FreeHandle(parameters.descriptor);
}

uint8_t AskForAbort()
{
    Host& host = TheHost();
    host.calls.Enter("abort");
    return host.cancelledQuestion && host.calls.Made().at("abort") == host.cancelledQuestion;
}

void ReportProgress(int32_t done, int32_t total)
{
    TheHost().calls.Enter("progress");
    if (done < 0 || done > total)
        TheHost().calls.Blame("progress: " + std::to_string(done) + " of " + std::to_string(total));
}

void CallHost(int16_t, intptr_t*)
{
    TheHost().calls.Enter("host");
}

void HandleEvent(void*)
{
    TheHost().calls.Enter("event");
}

ResultCode ConvertColors(void*)
{
    TheHost().calls.Enter("colorServices");
    return kParameterError;
}

}  // namespace StandIn

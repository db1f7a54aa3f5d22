#include "standin/host/host.h"

#include "foundation/base/platform.h"

#include "standin/host/module_memory.h"
#include "standin/host/run.h"
#include "standin/support/control.h"

#include <ole2.h>

namespace StandIn {

namespace {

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

void CountLeft(Outcome& outcome, const char* kind, size_t count)
{
    if (count)
        outcome.left[kind] = static_cast<int32_t>(count);
}

}  // namespace

Host& TheHost()
{
    static Host host;
    return host;
}

void StartRun(const RunOptions& options, int64_t maximumSpace, Properties& properties)
{
    static const HRESULT started = OleInitialize(nullptr);
    static_cast<void>(started);
    Host& host = TheHost();
    host.calls.Start(options.failure);
    host.memory.Start(maximumSpace);
    host.suites.Start(options.missingSuites);
    host.properties = &properties;
    host.cancelledQuestion = options.cancel;
    SupportSetGate([](const char* call) { return TheHost().calls.Enter(call); });
}

void EndRun(Outcome& outcome, std::initializer_list<Handle> kept)
{
    Host& host = TheHost();
    if (!host.memory.IsIntact())
        host.calls.Blame("something was written beside a buffer or a handle");
    size_t handles = host.memory.HandleCount();
    for (const Handle handle : kept)
        handles -= host.memory.IsHandle(handle);
    CountLeft(outcome, "buffers", host.memory.BufferCount());
    CountLeft(outcome, "handles", handles);
    CountLeft(outcome, "suites", host.suites.Acquired().size());
    CountLeft(outcome, "readers", host.descriptors.openReaders);
    CountLeft(outcome, "writers", host.descriptors.openWriters);
    CountLeft(outcome, "descriptors", host.descriptors.openDescriptors);
    CountLeft(outcome, "lists", host.descriptors.openLists);
    CountLeft(outcome, "ports", host.ports.Made());
    CountLeft(outcome, "threads", SupportOpenPools());
    CountLeft(outcome, "files", SupportOpenFiles());
    outcome.memoryBlocks = BlocksOfModule();
    outcome.calls = host.calls.Made();
    outcome.faults = host.calls.Faults();
    host.properties = nullptr;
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

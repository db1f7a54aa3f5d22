#include "standin/host/screens.h"

#include "standin/host/imports.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <shellscalingapi.h>
#include <string_view>

namespace StandIn {

namespace {

std::atomic<UINT> dotsPerInch = USER_DEFAULT_SCREEN_DPI;

HRESULT WINAPI GetScreenDpi(HMONITOR, MONITOR_DPI_TYPE, UINT* across, UINT* down)
{
    *across = *down = dotsPerInch;
    return S_OK;
}

// The host's threads draw each monitor at its own scale. Wine doesn't know that kind yet.
DPI_AWARENESS_CONTEXT WINAPI GetThreadContext()
{
    return DPI_AWARENESS_CONTEXT_PER_MONITOR_AWARE_V2;
}

BOOL WINAPI AreContextsEqual(DPI_AWARENESS_CONTEXT a, DPI_AWARENESS_CONTEXT b)
{
    return a == b;
}

// The system's own, as the import of this program may be replaced, too.
const auto findInSystem = reinterpret_cast<decltype(&GetProcAddress)>(
    AddressOf(GetProcAddress(GetModuleHandleW(L"kernel32.dll"), "GetProcAddress")));

FARPROC WINAPI FindRoutine(HMODULE library, const char* name)
{
    const Import routines[] = {{"GetThreadDpiAwarenessContext", AddressOf(GetThreadContext)},
                               {"AreDpiAwarenessContextsEqual", AddressOf(AreContextsEqual)},
                               {"GetDpiForMonitor", AddressOf(GetScreenDpi)}};
    const bool isOrdinal = reinterpret_cast<uintptr_t>(name) <= 0xFFFF;
    const auto* ours =
        isOrdinal ? std::end(routines) : std::ranges::find(routines, std::string_view(name), &Import::name);
    return ours != std::end(routines) ? reinterpret_cast<FARPROC>(ours->routine)
                                      : findInSystem(library, name);
}

}  // namespace

void ShowScreensTo(void* library)
{
    const Import routines[] = {{"GetProcAddress", AddressOf(FindRoutine)}};
    ReplaceImports(library, routines);
}

void SetScreenScale(double scale)
{
    dotsPerInch = static_cast<UINT>(std::lround(scale * USER_DEFAULT_SCREEN_DPI));
}

void MoveToScreenOfScale(HWND window, double scale)
{
    const UINT before = dotsPerInch;
    SetScreenScale(scale);
    // The borders are the machine's; only the contents grow.
    RECT frame;
    RECT contents;
    GetWindowRect(window, &frame);
    GetClientRect(window, &contents);
    frame.right += MulDiv(contents.right, dotsPerInch, before) - contents.right;
    frame.bottom += MulDiv(contents.bottom, dotsPerInch, before) - contents.bottom;
    SendMessageW(window, WM_DPICHANGED, MAKEWPARAM(dotsPerInch, dotsPerInch),
                 reinterpret_cast<LPARAM>(&frame));
}

}  // namespace StandIn

/*
 * Takes the host's palettes and bars off the screen through the suite's own call or, without it,
 * by going through the windows themselves. In that second case Hide notes in m_hidden each window
 * it hid, and Show walks that list and empties it.
 */
#include "host/bridge/palettes.h"

#include "foundation/error/system_list.h"

#include <iterator>

namespace Velmar {

namespace {

bool IsOfClass(HWND window, const wchar_t* className)
{
    wchar_t name[256] = {};
    GetClassNameW(window, name, static_cast<int>(std::size(name)));
    return lstrcmpiW(name, className) == 0;
}

bool IsPalette(HWND window)
{
    // The class name alone is not enough, since EnumWindows also lists the top-level windows of
    // other processes.
    DWORD process = 0;
    GetWindowThreadProcessId(window, &process);
    return process == GetCurrentProcessId() && IsOfClass(window, L"QXFLOATC");
}

bool IsBar(HWND window)
{
    return IsOfClass(window, L"LUMNOBARWCLASS");
}

}  // namespace

void HostPalettes::Hide(const PaletteSuite* suite, void* hostWindow)
{
    m_areHidden = true;
    if (suite && suite->hidePalettes) {
        suite->hidePalettes(1);
        return;
    }
    const auto hide = [this](bool (*isWanted)(HWND)) {
        return [this, isWanted](HWND window) {
            // A window that was already hidden is not noted, so Show does not bring it up.
            if (isWanted(window) && IsWindowVisible(window)) {
                m_hidden.push_back(window);
                ShowWindow(window, SW_HIDE);
            }
            return true;
        };
    };
    ForEachListed<HWND>([](auto callback, LPARAM context) { EnumWindows(callback, context); },
                        hide(IsPalette));
    if (hostWindow) {
        ForEachListed<HWND>(
            [&](auto callback, LPARAM context) {
                EnumChildWindows(static_cast<HWND>(hostWindow), callback, context);
            },
            hide(IsBar));
    }
}

void HostPalettes::Show(const PaletteSuite* suite)
{
    m_areHidden = false;
    if (suite && suite->hidePalettes)
        suite->hidePalettes(0);
    // SW_SHOWNA shows a window without activating it, so the active window stays as it is.
    for (void* window : m_hidden)
        ShowWindow(static_cast<HWND>(window), SW_SHOWNA);
    m_hidden.clear();
}

}  // namespace Velmar

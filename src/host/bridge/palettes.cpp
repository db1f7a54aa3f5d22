#include "host/bridge/palettes.h"

#include "foundation/base/platform.h"

#include <iterator>

namespace Velmar {

namespace {

bool IsOfClass(HWND window, const wchar_t* className)
{
    wchar_t name[256] = {};
    GetClassNameW(window, name, static_cast<int>(std::size(name)));
    return lstrcmpiW(name, className) == 0;
}

void HideWindow(HWND window, LPARAM hidden)
{
    if (!IsWindowVisible(window))
        return;
    ShowWindow(window, SW_HIDE);
    reinterpret_cast<std::vector<void*>*>(hidden)->push_back(window);
}

BOOL CALLBACK HidePalette(HWND window, LPARAM hidden)
{
    DWORD process = 0;
    GetWindowThreadProcessId(window, &process);
    if (process == GetCurrentProcessId() && IsOfClass(window, L"QXFLOATC"))
        HideWindow(window, hidden);
    return TRUE;
}

BOOL CALLBACK HideBar(HWND window, LPARAM hidden)
{
    if (IsOfClass(window, L"LUMNOBARWCLASS"))
        HideWindow(window, hidden);
    return TRUE;
}

}  // namespace

void HostPalettes::Hide(const PaletteSuite* suite, void* hostWindow)
{
    if (suite && suite->hidePalettes) {
        suite->hidePalettes(1);
        return;
    }
    const auto hidden = reinterpret_cast<LPARAM>(&m_hidden);
    EnumWindows(HidePalette, hidden);
    if (hostWindow)
        EnumChildWindows(static_cast<HWND>(hostWindow), HideBar, hidden);
}

void HostPalettes::Show(const PaletteSuite* suite)
{
    if (suite && suite->hidePalettes)
        suite->hidePalettes(0);
    for (void* window : m_hidden)
        ShowWindow(static_cast<HWND>(window), SW_SHOWNA);
    m_hidden.clear();
}

}  // namespace Velmar

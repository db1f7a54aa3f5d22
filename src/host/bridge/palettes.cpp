#include "host/bridge/palettes.h"

#include "foundation/base/platform.h"

#include <iterator>

namespace Velmar {

namespace {

struct Search {
    const wchar_t* className;
    bool ownProcessOnly;
    bool show;
    uint32_t& hidden;
    uint32_t count = 0;
};

bool IsWanted(HWND window, const Search& search)
{
    wchar_t name[256] = {};
    GetClassNameW(window, name, static_cast<int>(std::size(name)));
    if (lstrcmpiW(name, search.className) != 0)
        return false;
    DWORD process = 0;
    GetWindowThreadProcessId(window, &process);
    return !search.ownProcessOnly || process == GetCurrentProcessId();
}

BOOL CALLBACK SwitchWindow(HWND window, LPARAM parameter)
{
    auto& search = *reinterpret_cast<Search*>(parameter);
    if (!IsWanted(window, search))
        return TRUE;
    const uint32_t bit = 1u << search.count++ % 32;
    const bool isVisible = IsWindowVisible(window);
    if (search.show && !isVisible && (search.hidden & bit))
        ShowWindow(window, SW_SHOWNA);
    if (!search.show && isVisible) {
        ShowWindow(window, SW_HIDE);
        search.hidden |= bit;
    }
    return TRUE;
}

void SwitchWindows(bool show, void* hostWindow, uint32_t& palettes, uint32_t& bars)
{
    Search search = {L"QXFLOATC", true, show, palettes};
    EnumWindows(SwitchWindow, reinterpret_cast<LPARAM>(&search));
    if (!hostWindow)
        return;
    Search barSearch = {L"LUMNOBARWCLASS", false, show, bars};
    EnumChildWindows(static_cast<HWND>(hostWindow), SwitchWindow, reinterpret_cast<LPARAM>(&barSearch));
}

} // namespace

void HostPalettes::Hide(const PaletteSuite* suite, void* hostWindow)
{
    if (suite && suite->hidePalettes) {
        suite->hidePalettes(1);
        return;
    }
    m_hiddenPalettes = m_hiddenBars = 0;
    SwitchWindows(false, hostWindow, m_hiddenPalettes, m_hiddenBars);
}

void HostPalettes::Show(const PaletteSuite* suite, void* hostWindow)
{
    if (suite && suite->hidePalettes) {
        suite->hidePalettes(0);
        return;
    }
    SwitchWindows(true, hostWindow, m_hiddenPalettes, m_hiddenBars);
    m_hiddenPalettes = m_hiddenBars = 0;
}

} // namespace Velmar

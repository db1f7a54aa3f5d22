/*
 * Checks the two ways of hiding and showing palettes. With a suite, Hide and Show pass 1 and 0 to
 * its callback; with a null suite, the windows themselves are hidden and shown. In that case the
 * HostPalettes object has to remember what it hid, so Show must follow Hide on the same object.
 */
#include "host/bridge/palettes.h"

#include "foundation/base/platform.h"

#include <array>
#include <gmock/gmock.h>

namespace Velmar {
namespace {

using testing::ElementsAre;

TEST(HostPalettes, AreTheSuitesBusinessWhereThereIsOne)
{
    // Static, so that the lambda can use it without a capture; cleared because it outlives a
    // repeated run of the test.
    static std::vector<int32_t> asked;
    asked.clear();
    const PaletteSuite suite = {[](int32_t hide) {
        asked.push_back(hide);
        return 0;
    }};
    HostPalettes palettes;
    palettes.Hide(&suite, nullptr);
    palettes.Show(&suite);
    EXPECT_THAT(asked, ElementsAre(1, 0));
}

TEST(HostPalettesDisplay, OnlyThoseComeBackThatWereTaken)
{
    WNDCLASSW palette = {};
    palette.lpfnWndProc = DefWindowProcW;
    palette.hInstance = GetModuleHandleW(nullptr);
    palette.lpszClassName = L"QXFloatC";
    RegisterClassW(&palette);
    std::array<HWND, 3> windows;
    for (HWND& window : windows) {
        // The middle window starts hidden, so it must stay hidden after Show.
        const DWORD style = WS_POPUP | (&window == &windows[1] ? 0 : WS_VISIBLE);
        window = CreateWindowExW(0, L"QXFloatC", L"", style, 0, 0, 50, 50, nullptr, nullptr,
                                 palette.hInstance, nullptr);
    }
    const auto visible = [&] {
        std::vector<bool> answer;
        for (HWND window : windows)
            answer.push_back(IsWindowVisible(window));
        return answer;
    };
    HostPalettes palettes;
    palettes.Hide(nullptr, nullptr);
    EXPECT_THAT(visible(), ElementsAre(false, false, false));
    palettes.Show(nullptr);
    EXPECT_THAT(visible(), ElementsAre(true, false, true));
    for (HWND window : windows)
        DestroyWindow(window);
    UnregisterClassW(L"QXFloatC", palette.hInstance);
}

}  // namespace
}  // namespace Velmar

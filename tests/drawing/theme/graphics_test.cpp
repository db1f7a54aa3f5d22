#include "drawing/port/memory_port.h"
#include "drawing/theme/button_graphic.h"
#include "drawing/theme/draw_tools.h"
#include "drawing/theme/frame_graphic.h"
#include "drawing/theme/ux_theme.h"

#include <gtest/gtest.h>

#include <vssym32.h>

using namespace Velmar;

TEST(ButtonGraphics, ShowStateAndValue)
{
    constexpr uint32_t background = 0x123456;
    constexpr auto normal = CStateIcon::kNormal, pressed = CStateIcon::kPressed,
                   rollover = CStateIcon::kRollover, inactive = CStateIcon::kInactive,
                   disabled = CStateIcon::kDisabled;
    CDrawTools& tools = CDrawTools::Get();
    const uint32_t panel = tools.GetColour(kColour_Panel);
    const uint32_t face = tools.GetColour(kColour_Face);
    const uint32_t pressedFace = tools.GetColour(kColour_PressedFace);
    const uint32_t disabledFace = tools.GetColour(kColour_DisabledFace);
    const struct {
        ButtonStyle style;
        CStateIcon::State state;
        uint32_t colours[3];  // off, on, mixed
    } cases[] = {
        {ButtonStyle::Plain, normal, {background, pressedFace, pressedFace}},
        {ButtonStyle::Plain, pressed, {pressedFace, pressedFace, pressedFace}},
        {ButtonStyle::Plain, inactive, {background, disabledFace, disabledFace}},
        {ButtonStyle::Bevel, normal, {face, pressedFace, face}},
        {ButtonStyle::Bevel, pressed, {pressedFace, face, face}},
        {ButtonStyle::Bevel, rollover, {face, pressedFace, face}},
        {ButtonStyle::Bevel, disabled, {face, disabledFace, disabledFace}},
        {ButtonStyle::Tool, normal, {panel, pressedFace, pressedFace}},
        {ButtonStyle::Tool, rollover, {face, pressedFace, pressedFace}},
        {ButtonStyle::None, pressed, {kColour_White, kColour_White, kColour_White}},
    };
    for (const auto& c : cases) {
        for (int32_t value = 0; value < 3; ++value) {
            for (const bool hasKeys : {false, true}) {
                if (hasKeys && value == 0)
                    continue;
                CButtonGraphic graphic(c.style);
                graphic.SetRect({0, 0, 24, 20});
                graphic.SetBackground(CBrush(background));
                graphic.SetState(c.state != disabled, c.state != inactive, c.state == pressed,
                                 c.state == rollover, hasKeys);
                graphic.SetValue(value);
                MemoryPort port;
                graphic.Draw(port);
                EXPECT_EQ(port.GetPixel(12, 10), c.colours[value])
                    << "style " << static_cast<int>(c.style) << ", state " << c.state << ", value " << value;
            }
        }
    }
}

TEST(ButtonGraphics, TellFacesOfOnesOwnWhetherTheButtonHasTheKeys)
{
    struct CFace : CButtonGraphic {
        using CButtonGraphic::IsDefault;
    };
    for (const bool isEnabled : {true, false}) {
        for (const bool isActive : {true, false}) {
            CFace face;
            face.SetState(isEnabled, isActive, false, false, true);
            EXPECT_EQ(face.IsDefault(), isEnabled && isActive) << isEnabled << isActive;
        }
    }
}

TEST(ButtonGraphics, MoveTheContentOfPressedTools)
{
    const auto tool = CButtonGraphic::CreateByName("CToolButtonGraphic");
    tool->SetRect({0, 0, 23, 19});
    tool->SetShiftOnClick(true);
    EXPECT_EQ(tool->GetContentRect(), (CRectD{2, 2, 21, 17}));
    tool->SetState(true, true, true, false, false);
    EXPECT_EQ(tool->GetContentRect(), (CRectD{3, 3, 22, 18}));
}

TEST(Frames, ArePaintedPixelByPixel)
{
    CDrawTools& tools = CDrawTools::Get();
    const std::pair<uint32_t, char> letters[] = {
        {kColour_White, '.'},
        {tools.GetColour(kColour_FrameLine), 'l'},
        {tools.GetColour(kColour_Shadow), 's'},
        {kColour_Black, '#'},
    };
    // Highlights are white in the system's colours, as is the port.
    const struct {
        uint32_t style;
        const char* picture;
    } cases[] = {
        {kFrameEmpty, "....|....|....|....|"},
        {kFrameSolidDark, "####|#..#|#..#|####|"},
        {kFramePrimaryGroup, "llll|l..l|l..l|llll|"},
        {kFrameOut3D, "....|...s|...s|.sss|"},
        {kFrameIn3D, "sss.|s...|s...|....|"},
        {kFrameEtched, "sss.|s.s.|sss.|....|"},
        {kDividerTop, "llll|....|....|....|"},
        {kDividerLeftRight, "l..l|l..l|l..l|l..l|"},
        {14, "....|....|....|....|"},
    };
    ASSERT_EQ(tools.GetColour(kColour_Highlight), kColour_White);
    for (const auto& c : cases) {
        MemoryPort port;
        CFrameGraphic({0, 0, 4, 4}, c.style).Draw(port);
        std::string picture;
        for (int y = 0; y < 4; ++y) {
            for (int x = 0; x < 4; ++x) {
                char letter = '?';
                for (const auto& [colour, sign] : letters)
                    letter = port.GetPixel(x, y) == colour ? sign : letter;
                picture += letter;
            }
            picture += '|';
        }
        EXPECT_EQ(picture, c.picture) << c.style;
    }
}

TEST(Frames, TakeRoom)
{
    const CRectD rect{10, 10, 20, 20};
    EXPECT_EQ(InsetFrameRect(rect, kFrameTargetRing), (CRectD{12, 12, 18, 18}));
    EXPECT_EQ(OutsetFrameRect(rect, kFrameSolidGray), (CRectD{9, 9, 21, 21}));
    EXPECT_EQ(OutsetFrameRect(rect, kDividerTopBottom), (CRectD{10, 9, 20, 21}));
}

TEST(VisualStyles, TellTheirColours)
{
    EXPECT_EQ(CUxTheme(nullptr, L"EDIT").GetColor(EP_EDITTEXT, ETS_NORMAL, TMT_FILLCOLOR), 0xFFFFFFFF);
    const HWND field =
        CreateWindowExW(0, L"EDIT", nullptr, 0, 0, 0, 9, 9, nullptr, nullptr, nullptr, nullptr);
    const CUxTheme theme(field, L"EDIT");
    for (int i = 0; i < 2; ++i)  // it stays open
        EXPECT_EQ(CUxTheme::ForWindow(field).GetColor(EP_EDITTEXT, ETS_NORMAL, TMT_FILLCOLOR), 0xFFFFFFFF);
    DestroyWindow(field);
    EXPECT_EQ(CUxTheme(nullptr, L"NoClass").GetColor(EP_EDITTEXT, ETS_NORMAL, TMT_FILLCOLOR), 0xFF000000);
}

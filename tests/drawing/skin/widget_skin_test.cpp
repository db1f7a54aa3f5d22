#include "drawing/port/memory_port.h"
#include "drawing/skin/widget_skin.h"
#include "drawing/theme/draw_tools.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

constexpr uint32_t kBackground = 0x123456;
constexpr CRectD kWidget = {0, 0, 40, 20};

uint32_t Colour(ThemeColour colour)
{
    return CDrawTools::Get().GetColour(colour);
}

void DrawButton(CWidgetSkin& skin, const WidgetState& state)
{
    skin.DrawButtonFace(kWidget, state);
}

void DrawPush(CWidgetSkin& skin, const WidgetState& state)
{
    skin.DrawOwnerButton(kWidget, state);
}

template <bool Checked>
void DrawCheck(CWidgetSkin& skin, const WidgetState& state)
{
    skin.DrawCheckBox(kWidget, Checked, state);
}

template <bool Checked>
void DrawRadio(CWidgetSkin& skin, const WidgetState& state)
{
    skin.DrawOwnerRadio(kWidget, Checked, state);
}

void DrawCombo(CWidgetSkin& skin, const WidgetState& state)
{
    skin.DrawRadioOrCombo(kWidget, state);
}

void DrawWell(CWidgetSkin& skin, const WidgetState& state)
{
    skin.DrawPopupWell(kWidget, 12, state);
}

}  // namespace

TEST(WidgetSkin, ColoursFollowTheState)
{
    constexpr CPointI top{{20, 0}}, middle{{20, 10}}, comboTop{{20, 1}}, well{{28, 16}};
    constexpr CPointI boxTop{{8, 4}}, boxInside{{4, 14}};
    const struct {
        void (*draw)(CWidgetSkin&, const WidgetState&);
        WidgetState state;
        CPointI facePoint;
        ThemeColour face;
        CPointI edgePoint;
        ThemeColour edge;
    } cases[] = {
        {DrawButton, {}, middle, kColour_Face, top, kColour_Edge},
        {DrawButton, {.focused = true}, middle, kColour_Face, top, kColour_FocusedEdge},
        {DrawButton,
         {.pressed = true, .focused = true},
         middle,
         kColour_PressedFace,
         top,
         kColour_PressedEdge},
        {DrawButton,
         {.enabled = false, .pressed = true},
         middle,
         kColour_DisabledFace,
         top,
         kColour_DisabledEdge},
        {DrawPush, {.pressed = true}, middle, kColour_PressedPush, comboTop, kColour_PressedPush},
        {DrawPush,
         {.pressed = true, .isDefault = true},
         middle,
         kColour_PressedDefaultPush,
         comboTop,
         kColour_PressedDefaultPush},
        {DrawCheck<false>, {}, boxInside, kColour_BoxFace, boxTop, kColour_BoxEdge},
        {DrawCheck<true>, {.focused = true}, boxInside, kColour_CheckedBox, boxTop, kColour_FocusedBoxEdge},
        {DrawCheck<true>,
         {.pressed = true},
         boxInside,
         kColour_PressedCheckedBox,
         boxTop,
         kColour_PressedCheckedBox},
        {DrawRadio<false>,
         {.enabled = false},
         {{8, 12}},
         kColour_DisabledBoxFace,
         boxTop,
         kColour_DisabledBoxEdge},
        {DrawRadio<true>, {}, {{8, 10}}, kColour_Tick, boxTop, kColour_CheckedBox},
        {DrawCombo, {.pressed = true}, middle, kColour_PressedFace, comboTop, kColour_FocusedEdge},
        {DrawWell, {.pressed = true}, well, kColour_PressedFace, comboTop, kColour_PressedEdge},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        MemoryPort port;
        CWidgetSkin skin(port, kBackground);
        c.draw(skin, c.state);
        EXPECT_EQ(port.GetPixel(c.facePoint.x, c.facePoint.y), Colour(c.face));
        EXPECT_EQ(port.GetPixel(c.edgePoint.x, c.edgePoint.y), Colour(c.edge));
        EXPECT_EQ(port.GetPixel(0, 0), kBackground);  // every corner is cut or free
        EXPECT_EQ(port.GetInk(), (CRectI{{0, 0, 40, 20}}));
    }
}

TEST(WidgetSkin, PushButtonsKeepTheirShapeAtAnySize)
{
    for (const CRectD& widget : {CRectD{0, 0, 60, 20}, CRectD{0, 0, 20, 60}, CRectD{0, 0, 40, 40}}) {
        const CPointI size = {{static_cast<int>(widget.right), static_cast<int>(widget.bottom)}};
        MemoryPort port;
        CWidgetSkin(port, kBackground).DrawOwnerButton(widget, {.pressed = true});
        const CPointI middle = {{size.x / 2, size.y / 2}};
        const CPointI filled[] = {
            middle, {{middle.x, 8}}, {{middle.x, size.y - 8}}, {{8, middle.y}}, {{size.x - 8, middle.y}}};
        for (const CPointI& point : filled)
            EXPECT_EQ(port.GetPixel(point.x, point.y), Colour(kColour_PressedPush)) << size.x << " wide";
        EXPECT_EQ(port.GetPixel(2, 2), kBackground);
        EXPECT_EQ(port.GetPixel(size.x - 3, size.y - 3), kBackground);
    }
}

TEST(WidgetSkin, PaintsWhereTheWidgetIs)
{
    for (const int scale : {1, 2}) {
        MemoryPort port(scale);
        port.SetOrigin({-4, 3});
        CWidgetSkin(port, kBackground).DrawButtonFace({1, 5, 21, 15}, {});
        EXPECT_EQ(port.GetInk(), (CRectI{{5 * scale, 2 * scale, 25 * scale, 12 * scale}}));
        EXPECT_EQ(port.GetPixel(15 * scale, 2 * scale), Colour(kColour_Edge));
        EXPECT_EQ(port.GetPixel(15 * scale, 7 * scale), Colour(kColour_Face));
        EXPECT_EQ(port.GetOrigin(), (CPointD{-4, 3}));
    }
}

TEST(WidgetSkin, LaysTheSliderThumbOverTheTrack)
{
    MemoryPort port;
    CWidgetSkin skin(port, kBackground);
    skin.DrawSliderTrack({0, 6, 40, 9});
    skin.DrawSliderThumb({10, 0, 21, 14}, true, true);
    EXPECT_EQ(port.GetPixel(15, 7), Colour(kColour_SliderThumb));
    EXPECT_EQ(port.GetPixel(10, 7), Colour(kColour_SliderTrack));
    EXPECT_EQ(port.GetPixel(10, 13), kColour_White);
}

TEST(WidgetSkin, PointsTheSliderThumbWhereTheSliderWantsIt)
{
    const struct {
        bool horizontal;
        bool isReversed;
        CPointI base;  // a corner there; the one towards the tip is cut off
        CPointI tip;
    } cases[] = {
        {true, false, {{2, 17}}, {{2, 2}}},
        {true, true, {{2, 2}}, {{2, 17}}},
        {false, false, {{17, 2}}, {{2, 2}}},
        {false, true, {{2, 2}}, {{17, 2}}},
    };
    for (const auto& c : cases) {
        MemoryPort port;
        CWidgetSkin(port, kBackground).DrawSliderThumb({0, 0, 20, 20}, c.horizontal, c.isReversed);
        EXPECT_EQ(port.GetPixel(c.base.x, c.base.y), Colour(kColour_SliderThumb));
        EXPECT_EQ(port.GetPixel(c.tip.x, c.tip.y), kColour_White);
    }
}

TEST(WidgetSkin, CoversItsWholePlace)
{
    for (const int width : {61, 62, 63}) {
        MemoryPort port(1.75);
        CWidgetSkin(port, kBackground).DrawButtonFace({0, 0, width / 1.75, 20}, {});
        EXPECT_EQ(port.GetPixel(width - 1, 0), kBackground) << width;
        EXPECT_EQ(port.GetPixel(width, 0), kColour_White) << width;
    }
}

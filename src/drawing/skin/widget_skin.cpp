/*
 * Paints the widgets' faces and marks. Each draw method opens a CSkinBuffer over its rectangle,
 * builds paths in units from the upper left corner, and has the result copied to the port when the
 * buffer goes out of scope. One path object serves several shapes in turn, as the Set helpers
 * empty it first, so a shape must be painted before the next is set. The paint helpers judge the
 * state in a fixed order: disabled before pressed, pressed before focused.
 */
#include "drawing/skin/widget_skin.h"

#include "drawing/skin/skin_buffer.h"
#include "drawing/theme/draw_tools.h"

#include <algorithm>

namespace Velmar {

using Gdiplus::GraphicsPath;
using Gdiplus::PointF;

namespace {

// Of the widget's body and the line around it.
struct WidgetPaint {
    ThemeColour face;
    ThemeColour edge;
};

uint32_t Colour(ThemeColour colour)
{
    return CDrawTools::Get().GetColour(colour);
}

// The lower right end of what a widget covers: all shapes start at its upper left corner.
PointF GetSize(const CRectD& rect)
{
    return {static_cast<float>(rect.right - rect.left), static_cast<float>(rect.bottom - rect.top)};
}

// Taking an array by reference lets the compiler count the points in a braced list at the call.
template <size_t Count>
void SetPolygon(GraphicsPath& path, const PointF (&points)[Count])
{
    path.Reset();
    path.AddPolygon(points, Count);
}

template <size_t Count>
void SetPolyline(GraphicsPath& path, const PointF (&points)[Count])
{
    path.Reset();
    path.AddLines(points, Count);
}

void SetCircle(GraphicsPath& path, float left, float top, float size)
{
    path.Reset();
    path.AddEllipse(left, top, size, size);
}

// One unit of each corner is cut off.
void SetBevelledRect(GraphicsPath& path, float left, float top, float right, float bottom)
{
    // Needs at least two units each way, or the cut corners would cross.
    SetPolygon(path, {{left + 1, top},
                      {right - 1, top},
                      {right, top + 1},
                      {right, bottom - 1},
                      {right - 1, bottom},
                      {left + 1, bottom},
                      {left, bottom - 1},
                      {left, top + 1}});
}

// Turns a horizontal shape into a vertical one.
void SwapAxes(GraphicsPath& path)
{
    // Exchanges x and y, so (3, 7) becomes (7, 3). This mirrors the shape about the diagonal
    // instead of turning it, which keeps it at the upper left corner.
    const Gdiplus::Matrix upright(0, 1, 1, 0, 0, 0);
    path.Transform(&upright);
}

// A bar whose ends are curves that reach into it by a share of its thickness, at most to its middle.
void SetCapsule(GraphicsPath& path, float left, float top, float right, float bottom, float share)
{
    // An upright bar is built lying down, with its coordinates exchanged, and then mirrored back.
    // In the inner call the length exceeds the thickness, so it doesn't recurse again.
    if (bottom - top > right - left) {
        SetCapsule(path, top, left, bottom, right, share);
        return SwapAxes(path);
    }
    // A thickness of 10 and a share of 0.75 give a reach of 7.5; if the bar is just 12 long, the
    // reach is 6 and the two ends meet in the middle.
    const float reach = std::min(share * (bottom - top), (right - left) / 2);
    path.Reset();
    path.AddLine(left + reach, top, right - reach, top);
    // The control points lie in the bar's corners, which the curve doesn't reach: its outermost
    // point stays a quarter of the reach short of the end, 1.5 units for a reach of 6.
    path.AddBezier(right - reach, top, right, top, right, bottom, right - reach, bottom);
    path.AddLine(right - reach, bottom, left + reach, bottom);
    path.AddBezier(left + reach, bottom, left, bottom, left, top, left + reach, top);
    path.CloseFigure();
}

void DrawChevron(CSkinBuffer& buffer, float centre, float top)
{
    GraphicsPath path;
    SetPolyline(path, {{centre - 3, top}, {centre, top + 3}, {centre + 3, top}});
    buffer.Stroke(path, Colour(kColour_Chevron));
}

WidgetPaint GetBoxPaint(bool checked, const WidgetState& state)
{
    if (!state.enabled) {
        return checked ? WidgetPaint{kColour_DisabledCheckedBox, kColour_DisabledCheckedBox}
                       : WidgetPaint{kColour_DisabledBoxFace, kColour_DisabledBoxEdge};
    }
    if (state.pressed) {
        return checked ? WidgetPaint{kColour_PressedCheckedBox, kColour_PressedCheckedBox}
                       : WidgetPaint{kColour_PressedBoxFace, kColour_PressedBoxEdge};
    }
    WidgetPaint paint = checked ? WidgetPaint{kColour_CheckedBox, kColour_CheckedBox}
                                : WidgetPaint{kColour_BoxFace, kColour_BoxEdge};
    // Focus changes the line alone, and only here: disabled and pressed boxes have returned
    // already, so they don't show it.
    if (state.focused)
        paint.edge = kColour_FocusedBoxEdge;
    return paint;
}

ThemeColour GetPushEdge(const WidgetState& state)
{
    if (!state.enabled)
        return kColour_DisabledPushEdge;
    if (state.pressed)
        return state.isDefault ? kColour_PressedDefaultPush : kColour_PressedPush;
    if (state.focused)
        return kColour_FocusedPushEdge;
    return state.isDefault ? kColour_DefaultPushEdge : kColour_PushEdge;
}

// Of buttons, popups and combo boxes.
WidgetPaint GetFacePaint(const WidgetState& state, ThemeColour pressedEdge)
{
    // Callers differ just in the line of the pressed state, which they therefore pass in.
    if (!state.enabled)
        return {kColour_DisabledFace, kColour_DisabledEdge};
    if (state.pressed)
        return {kColour_PressedFace, pressedEdge};
    return {kColour_Face, state.focused ? kColour_FocusedEdge : kColour_Edge};
}

void FillAndStroke(CSkinBuffer& buffer, const GraphicsPath& path, const WidgetPaint& paint)
{
    buffer.Fill(path, Colour(paint.face));
    buffer.Stroke(path, Colour(paint.edge));
}

// Check boxes and radio buttons have their mark in a square of 12 units within a box of 16.
constexpr float kMarkLeft = 2;
constexpr float kMarkSize = 12;

float GetMarkTop(const CRectD& rect)
{
    const double height = rect.bottom - rect.top;
    // Centres the box of 16, then goes 2 units down to the mark: a height of 20 gives 2 + 2 = 4.
    // In a lower widget the box stays at the top edge instead of moving above it.
    return static_cast<float>(std::max(height - 16, 0.0) / 2 + 2);
}

constexpr uint8_t kOpaque = 255;
constexpr uint8_t kHalfTransparent = 128;

}  // namespace

CWidgetSkin::CWidgetSkin(CSystemPort& port)
    : CWidgetSkin(port, Colour(kColour_Panel))
{
}

void CWidgetSkin::DrawButtonFace(const CRectD& rect, const WidgetState& state)
{
    CSkinBuffer buffer(m_port, rect, m_background);
    const auto [width, height] = GetSize(rect);
    GraphicsPath path;
    // The line is centred on the path, so the path ends a unit before the right and bottom edges
    // to keep the line within the bitmap.
    SetBevelledRect(path, 0, 0, width - 1, height - 1);
    FillAndStroke(buffer, path, GetFacePaint(state, kColour_PressedEdge));
}

void CWidgetSkin::DrawOwnerButton(const CRectD& rect, const WidgetState& state)
{
    CSkinBuffer buffer(m_port, rect, m_background);
    const auto size = GetSize(rect);
    GraphicsPath path;
    SetCapsule(path, 1, 1, size.X - 1, size.Y - 1, 0.75f);
    // Unpressed, the inside isn't filled and shows the background.
    if (state.pressed)
        buffer.Fill(path, Colour(state.isDefault ? kColour_PressedDefaultPush : kColour_PressedPush));
    buffer.Stroke(path, Colour(GetPushEdge(state)));
}

void CWidgetSkin::DrawCheckBox(const CRectD& rect, bool checked, const WidgetState& state)
{
    CSkinBuffer buffer(m_port, rect, m_background);
    const float top = GetMarkTop(rect);
    GraphicsPath path;
    SetBevelledRect(path, kMarkLeft, top, kMarkLeft + kMarkSize, top + kMarkSize);
    FillAndStroke(buffer, path, GetBoxPaint(checked, state));
    if (!checked)
        return;
    // In a widget 16 units high, top is 2 and the tick runs from (4, 7) down to (7, 10) and up to
    // (12, 5).
    SetPolyline(path, {{kMarkLeft + 2, top + 5}, {kMarkLeft + 5, top + 8}, {kMarkLeft + 10, top + 3}});
    buffer.StrokeSharp(path, Colour(kColour_Tick), 2, state.enabled ? kOpaque : kHalfTransparent);
}

void CWidgetSkin::DrawOwnerRadio(const CRectD& rect, bool checked, const WidgetState& state)
{
    CSkinBuffer buffer(m_port, rect, m_background);
    const float top = GetMarkTop(rect);
    GraphicsPath path;
    SetCircle(path, kMarkLeft, top, kMarkSize);
    FillAndStroke(buffer, path, GetBoxPaint(checked, state));
    if (!checked)
        return;
    // The dot is 4 units wide in a circle of 12, so (12 - 4) / 2 = 4 units on each side centre it.
    SetCircle(path, kMarkLeft + 4, top + 4, 4);
    buffer.Fill(path, Colour(kColour_Tick), state.enabled ? kOpaque : kHalfTransparent);
}

void CWidgetSkin::DrawRadioOrCombo(const CRectD& rect, const WidgetState& state)
{
    CSkinBuffer buffer(m_port, rect, m_background);
    const auto [width, height] = GetSize(rect);
    GraphicsPath path;
    SetBevelledRect(path, 1, 1, width - 1, height - 1);
    // Pressed, this takes the line colour of the focused state, unlike the plain button.
    FillAndStroke(buffer, path, GetFacePaint(state, kColour_FocusedEdge));
    // The chevron is 6 units wide and 3 high, so it covers width - 12 to width - 6; at a height of
    // 20 it runs from 9 down to 12.
    DrawChevron(buffer, width - 9, (height - 2) / 2);
}

void CWidgetSkin::DrawPopupWell(const CRectD& rect, double wellWidth, const WidgetState& state)
{
    CSkinBuffer buffer(m_port, rect, m_background);
    const auto [width, height] = GetSize(rect);
    const float right = width - 2;
    const float bottom = height - 1;
    // At a width of 100 and a well of 18 units, right is 98 and well is 80, which puts the
    // chevron's centre at 89.
    const float well = right - static_cast<float>(wellWidth);
    const WidgetPaint paint = GetFacePaint(state, kColour_PressedEdge);

    GraphicsPath path;
    const auto setFieldFrom = [&](float left) {  // only the right corners are cut
        SetPolygon(path, {{left, 1},
                          {right - 1, 1},
                          {right, 2},
                          {right, bottom - 1},
                          {right - 1, bottom},
                          {left, bottom}});
    };
    // Only the well gets the face colour; the field to its left keeps the background. The outline
    // around both and the dividing line come after the fill, which would otherwise cover half
    // their width.
    setFieldFrom(well);
    buffer.Fill(path, Colour(paint.face));
    setFieldFrom(1);
    buffer.Stroke(path, Colour(paint.edge));
    SetPolyline(path, {{well, 1}, {well, bottom}});
    buffer.Stroke(path, Colour(paint.edge));
    DrawChevron(buffer, (well + right) / 2, (height - 2) / 2);
}

void CWidgetSkin::DrawSliderTrack(const CRectD& rect)
{
    CSkinBuffer buffer(m_port, rect, m_background);
    const auto [width, height] = GetSize(rect);
    GraphicsPath path;
    // There is no outline, so the shape may use the whole rectangle. With a share of 0.5 the ends
    // reach in by half the thickness.
    SetCapsule(path, 0, 0, width, height, 0.5f);
    buffer.Fill(path, Colour(kColour_SliderTrack));
}

void CWidgetSkin::DrawSliderThumb(const CRectD& rect, bool horizontal, bool isReversed)
{
    // Starts from what the port already shows instead of a background colour, so that whatever is
    // beneath the thumb stays visible around its point.
    CSkinBuffer buffer(m_port, rect);
    const auto [width, height] = GetSize(rect);
    // The shape is worked out as for a horizontal slider. For a vertical one the two sizes are
    // exchanged here, and SwapAxes sets the finished shape upright.
    const float right = (horizontal ? width : height) - 1;
    const float bottom = (horizontal ? height : width) - 1;
    const float tip = isReversed ? bottom : 1;
    const float base = isReversed ? 1 : bottom;
    // The slanted part takes the 60 percent next to the tip. With a bottom of 21, the tip is at 1,
    // the base at 21 and the shoulder at 21 - 8 = 13; reversed, they are at 21, 1 and 9.
    const float shoulder = base + 0.4f * (tip - base);
    GraphicsPath path;
    SetPolygon(path, {{(1 + right) / 2, tip}, {1, shoulder}, {1, base}, {right, base}, {right, shoulder}});
    if (!horizontal)
        SwapAxes(path);
    buffer.Fill(path, Colour(kColour_SliderThumb));
    buffer.StrokeSharp(path, Colour(kColour_SliderThumbEdge), 1);
}

void CWidgetSkin::DrawAngleDial(const CRectD& rect, const CPointD& handle)
{
    CSkinBuffer buffer(m_port, rect, m_background);
    const auto [width, height] = GetSize(rect);
    GraphicsPath path;
    path.AddEllipse(0.0f, 0.0f, width - 2, height - 2);
    buffer.Stroke(path, Colour(kColour_AngleDial));

    // The dial stands a unit further up and left than its rectangle's middle, and so does the handle.
    const auto x = static_cast<float>(handle.x - rect.left - 1);
    const auto y = static_cast<float>(handle.y - rect.top - 1);
    // The handle is given in the same coordinates as the rectangle, so its corner was subtracted
    // first: a left edge of 10 and a handle at 40 make x 29, and the dot covers 27 to 31.
    SetCircle(path, x - 2, y - 2, 4);
    buffer.Fill(path, Colour(kColour_AngleDial));
}

}  // namespace Velmar

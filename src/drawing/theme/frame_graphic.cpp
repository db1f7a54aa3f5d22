/*
 * Paints the border or divider of a style along the inside of a rectangle, and tells how much room
 * each style takes. Draw picks theme brushes by style and has the port paint a band, plain edges,
 * or edges with separate corners. GetInsetsFor holds the widths that the dividers are painted with
 * and that the two rectangle helpers apply. The other frames are painted with widths given in
 * Draw, so a change to one of those must be made in both places.
 */
#include "drawing/theme/frame_graphic.h"

#include "drawing/theme/draw_tools.h"
#include "foundation/run/process.h"

namespace Velmar {

namespace {

constexpr CRectD kEveryEdge = {1, 1, 1, 1};

// The widths are not checked against the size: a rectangle from 0 to 3 with 2 taken off each side
// comes out with left at 2 and right at 1.
CRectD MoveEdgesIn(const CRectD& rect, const CRectD& widths)
{
    return {rect.left + widths.left, rect.top + widths.top, rect.right - widths.right,
            rect.bottom - widths.bottom};
}

FramePieces MakePieces(const CBrush& edges, const CBrush& corners)
{
    return {{&edges, &edges, &edges, &edges}, &corners, &corners, &corners, &corners};
}

// Two rings of width 1 fill the room of 2 that GetInsetsFor gives this style.
void DrawTargetRing(CSystemPort& port, const CRectD& rect)
{
    CDrawTools& tools = CDrawTools::Get();
    const CBrush& shadow = tools.GetBrush(kBrush_Shadow);
    const uint32_t colour = tools.GetColour(kColour_Shadow);
    // Three quarters of one channel, left in its place: 0x80 gives 128 * 3 >> 2 = 96, which is
    // 0x60.
    const auto darken = [=](int shift) { return ((colour >> shift & 0xFF) * 3 >> 2) << shift; };
    const CBrush dark(darken(16) | darken(8) | darken(0));

    port.DrawFramePieces(rect, kEveryEdge, MakePieces(shadow, tools.GetBrush(kBrush_Panel)));
    port.DrawFramePieces(MoveEdgesIn(rect, kEveryEdge), kEveryEdge, MakePieces(dark, shadow));
}

}  // namespace

void CFrameGraphic::Draw(CSystemPort& port) const
{
    CDrawTools& tools = CDrawTools::Get();
    const auto drawBand = [&](ThemeBrush brush, const CRectD& edges = kEveryEdge) {
        port.DrawFrameBand(m_rect, edges, tools.GetBrush(brush), false);
    };
    const auto drawDivider = [&](const CBrush& brush) {
        port.DrawFrameEdges(m_rect, GetInsetsFor(m_style), {&brush, &brush, &brush, &brush}, false);
    };
    const CBrush* light = &tools.GetBrush(kBrush_Highlight);
    const CBrush* dark = &tools.GetBrush(kBrush_Shadow);
    const FramePieces raised{{light, light, dark, dark}, light, light, dark, light};
    const FramePieces sunken{{dark, dark, light, light}, dark, light, light, light};

    switch (m_style) {
    case kFramePrimaryGroup:
    case kFrameSecondaryGroup:
    case kFrameActiveBorder:
    case kFrameScrollerWell:
        return drawBand(kBrush_GroupFrame);
    case kFrameSolidDark:
        return drawBand(kBrush_Black);
    case kFrameSolidGray:
        return drawBand(kBrush_Shadow);
    case kFrameSolidLight:
        return drawBand(kBrush_Highlight);
    case kFrameDimBorder:
    case kFramePlacard:
        return drawBand(kBrush_DimFrame);
    case kFrameOut3D:
        return port.DrawFramePieces(m_rect, kEveryEdge, raised);
    case kFrameIn3D:
        return port.DrawFramePieces(m_rect, kEveryEdge, sunken);
    case kFrameEtched:
        port.DrawFramePieces(m_rect, kEveryEdge, sunken);
        // The inner ring has the edges of the raised set, so that with the sunken ring around it
        // the frame looks like a groove.
        return port.DrawFramePieces(MoveEdgesIn(m_rect, kEveryEdge), kEveryEdge,
                                    {{light, light, dark, dark}, light, dark, dark, dark});
    case kFrameTargetRing:
        return DrawTargetRing(port, m_rect);
    case kDividerTop:
        return drawBand(kBrush_FrameLine, GetInsetsFor(m_style));
    case kDividerLeft:
    case kDividerRight:
    case kDividerBottom:
    case kDividerLeftRight:
    case kDividerTopBottom:
        return drawDivider(tools.GetBrush(kBrush_FrameLine));
    }
    // Styles without a case above end here. Those from kDividerLeftUIB to kDividerBottomUIB get a
    // brush, which lives until drawDivider is done with its address; kFrameEmpty and unknown
    // values get none and draw nothing.
    if (const auto brush = GetBrushFor(m_style))
        drawDivider(*brush);
}

// True for the styles that take 2 on each side but paint a band of only 1. Etched frames and
// target rings also take 2, but paint it with two rings.
bool CFrameGraphic::NeedsBackground() const
{
    switch (m_style) {
    case kFramePrimaryGroup:
    case kFrameSecondaryGroup:
    case kFrameActiveBorder:
    case kFrameDimBorder:
    case kFramePlacard:
        return true;
    default:
        return false;
    }
}

CRectD CFrameGraphic::GetInsetsFor(uint32_t style)
{
    switch (style) {
    case kFramePrimaryGroup:
    case kFrameSecondaryGroup:
    case kFrameActiveBorder:
    case kFrameDimBorder:
    case kFrameEtched:
    case kFrameTargetRing:
    case kFramePlacard:
        return {2, 2, 2, 2};
    case kFrameSolidDark:
    case kFrameSolidGray:
    case kFrameSolidLight:
    case kFrameOut3D:
    case kFrameIn3D:
    case kFrameScrollerWell:
        return kEveryEdge;
    case kDividerLeft:
    case kDividerLeftUIB:
        return {1, 0, 0, 0};
    case kDividerTop:
    case kDividerTopUIB:
        return {0, 1, 0, 0};
    case kDividerRight:
    case kDividerRightUIB:
        return {0, 0, 1, 0};
    case kDividerBottom:
    case kDividerBottomUIB:
        return {0, 0, 0, 1};
    case kDividerLeftRight:
        return {1, 0, 1, 0};
    case kDividerTopBottom:
        return {0, 1, 0, 1};
    default:
        return {};
    }
}

CRectD InsetFrameRect(const CRectD& rect, uint32_t style)
{
    return MoveEdgesIn(rect, CFrameGraphic::GetInsetsFor(style));
}

// Negative widths push the edges outwards, the reverse of InsetFrameRect: with kFrameEtched, {10,
// 10, 50, 50} becomes {8, 8, 52, 52}.
CRectD OutsetFrameRect(const CRectD& rect, uint32_t style)
{
    const CRectD insets = CFrameGraphic::GetInsetsFor(style);
    return MoveEdgesIn(rect, {-insets.left, -insets.top, -insets.right, -insets.bottom});
}

std::optional<CBrush> CFrameGraphic::GetBrushFor(uint32_t style)
{
    if (style < kDividerLeftUIB || style > kDividerBottomUIB)
        return std::nullopt;
    // A grey that stands out from the application's base grey.
    const CProcess* process = CProcess::Current();
    const float base = process ? process->GetBaseScaleFactor() : 1;
    // Going darker from a light base and lighter from a dark one keeps the shade within 0 to 1 for
    // any base in that range. A base of 1 gives 0.76 * 255, cut to 193; a base of 0.2 gives 112.
    const float shade = base >= 0.47f ? base - 0.24f : base + 0.24f;
    const uint32_t grey = static_cast<int32_t>(shade * 255) & 0xFF;
    return CBrush(grey << 16 | grey << 8 | grey);
}

}  // namespace Velmar

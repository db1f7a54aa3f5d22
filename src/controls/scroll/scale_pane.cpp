/*
 * Shows a source rectangle at a scale in a scrolling pane and converts between source and view
 * coordinates. The layout rectangle is the source's size times the effective scale, and the
 * conversions map one rectangle onto the other. Scale changes pass through SetScale, which merges
 * the new values, replaces the scale while the pane fits its content, and lays the content out
 * around an anchor. An axis that doesn't scroll takes no part in scaling: its source span follows
 * the layout.
 */
#include "controls/scroll/scale_pane.h"

#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>
#include <initializer_list>

namespace Velmar {

namespace {

CRectD GetContentRect(const SourceScale& scale)
{
    const CPointD effective = scale.GetEffective();
    return {0, 0, RectWidth(scale.source) * effective.x, RectHeight(scale.source) * effective.y};
}

ViewPlacement WithContentSize(ViewPlacement placement, const SourceScale& scale)
{
    placement.imageSize = RectSize(GetContentRect(scale));
    return placement;
}

// Takes the values of one axis that count.
void TakeAxis(SourceScale& scale, const SourceScale& from, double CPointD::*axis)
{
    // Values of zero or less leave the old ones in place, which also keeps a zero base resolution
    // from getting in here to be divided by.
    for (const auto part :
         {&SourceScale::scale, &SourceScale::baseResolution, &SourceScale::localResolution}) {
        const double value = from.*part.*axis;
        if (value > 0)
            scale.*part.*axis = value;
    }
}

// The scale at which a length of the source takes that length of the view.
double ScaleForLength(double length, double sourceLength, double baseResolution, double localResolution)
{
    // Also catches a pane smaller than its cushions, whose room is negative.
    if (!(length > 0 && sourceLength > 0 && baseResolution > 0 && localResolution > 0))
        return 1;
    return length / (localResolution / baseResolution * sourceLength);
}

}  // namespace

// With a local resolution of 144, a base of 72 and a scale of 1.5 the result is 3, so a source 200
// wide takes 600 in the view. ScaleForLength goes the other way: 600 / (2 * 200) = 1.5.
CPointD SourceScale::GetEffective() const
{
    return {localResolution.x / baseResolution.x * scale.x, localResolution.y / baseResolution.y * scale.y};
}

double SourceScale::GetScaleForWidth(double width) const
{
    return ScaleForLength(width, RectWidth(source), baseResolution.x, localResolution.x);
}

double SourceScale::GetScaleForHeight(double height) const
{
    return ScaleForLength(height, RectHeight(source), baseResolution.y, localResolution.y);
}

CScalePane::CScalePane(CView& enclosingView, const ViewPlacement& placement, const SourceScale& scale,
                       double cushion)
    : CScrollPane(enclosingView, WithContentSize(placement, scale))
    , m_cushion(cushion)
{
    // Has to come before Merge, which starts from m_scale and leaves the axes that don't scroll as
    // they are here, with source and layout the same.
    m_scale.source = GetLayoutRect();
    m_scale = Merge(scale);
}

SourceScale CScalePane::Merge(const SourceScale& scale) const
{
    SourceScale merged = m_scale;
    if (IsXScrollable()) {
        merged.source.left = scale.source.left;
        merged.source.right = scale.source.right;
        TakeAxis(merged, scale, &CPointD::x);
    }
    if (IsYScrollable()) {
        merged.source.top = scale.source.top;
        merged.source.bottom = scale.source.bottom;
        TakeAxis(merged, scale, &CPointD::y);
    }
    return merged;
}

void CScalePane::SetScale(const SourceScale& scale, const std::optional<CPointD>& anchor)
{
    SourceScale next = Merge(scale);
    if (IsFitInView()) {
        const double fitting = GetFitScale(next);
        next.scale = {fitting, fitting};
    }
    if (next != m_scale) {
        const CRectD& source = next.source;
        // The anchor is a source point. Without one it is the point now at the centre of the pane,
        // so it must be found while the old layout rectangle is still in place.
        const CPointD point = anchor.value_or(MapPoint(GetCentre(GetBounds()), GetLayoutRect(), source));
        // Keeps the anchor on the source: 250 on a source from 0 to 200 becomes 199. On an empty
        // source the left and top edges win.
        const CPointD inside = {std::max(source.left, std::min(point.x, source.right - 1)),
                                std::max(source.top, std::min(point.y, source.bottom - 1))};
        m_scale = next;
        const CRectD content = GetContentRect(next);
        const CRectD layout = RectFromSpans(HorizontalSpan(IsXScrollable() ? content : GetLayoutRect()),
                                            VerticalSpan(IsYScrollable() ? content : GetLayoutRect()));
        SetContentRectAt(layout, MapPoint(inside, source, layout), 0.5, 0.5, true);
    }
    // Called even when the scale is the same, since the content may have changed without it.
    SourceChanged();
}

void CScalePane::SetScaleValue(const CPointD& scale, const std::optional<CPointD>& anchor)
{
    // Cleared first, or SetScale would replace the scale asked for by the fitting one. FitScaleNow
    // comes through here too, so a single fit also ends the lasting one.
    m_fitsInView = false;
    SourceScale next = m_scale;
    next.scale = scale;
    SetScale(next, anchor);
}

// ---- fitting ---------------------------------------------------------------------------------------------

CPointD CScalePane::GetRoom() const
{
    return GetBoundsSize() - CPointD{2 * m_cushion, 2 * m_cushion};
}

// At which all of the source shows.
double CScalePane::GetFitScale(const SourceScale& scale) const
{
    const CPointD room = GetRoom();
    // The smaller one lets both directions fit: scales of 2 for the width and 3 for the height
    // give 2.
    return std::min(scale.GetScaleForWidth(room.x), scale.GetScaleForHeight(room.y));
}

void CScalePane::FitInView()
{
    if (m_fitsInView || !IsXScrollable() || !IsYScrollable())
        return;
    m_fitsInView = true;
    SetScale(m_scale);
}

void CScalePane::FitScaleNow(bool limitToActual)
{
    double fitting = GetFitScale(m_scale);
    if (limitToActual && fitting > 1) {
        const CRectD& layout = GetLayoutRect();
        const bool showsAll = IntersectRects(layout, GetBounds()) == layout;
        // When all of the source shows at actual size or larger, the scale is left alone.
        // Otherwise it becomes 1, so a scale of 0.5 where 2.5 would fit goes to 1.
        if (showsAll && (m_scale.scale.x >= 1 || m_scale.scale.y >= 1))
            return;
        fitting = 1;
    }
    SetScaleValue({fitting, fitting});
}

void CScalePane::FrameChanged(const CRectD& delta)
{
    // Goes first because fitting reads the size of the bounds.
    CScrollPane::FrameChanged(delta);
    if (IsFitInView())
        SetScale(m_scale);
}

void CScalePane::UpdateImageRect()
{
    CScrollPane::UpdateImageRect();
    const CRectD& layout = GetLayoutRect();
    // Only the axes that don't scroll follow the layout, so that source and view coordinates stay
    // equal along them.
    m_scale.source = RectFromSpans(HorizontalSpan(IsXScrollable() ? m_scale.source : layout),
                                   VerticalSpan(IsYScrollable() ? m_scale.source : layout));
}

// ---- coordinates -----------------------------------------------------------------------------------------

CPointD CScalePane::SourceToView(const CPointD& point) const
{
    return MapPoint(point, m_scale.source, GetLayoutRect());
}

CRectD CScalePane::SourceToView(const CRectD& rect) const
{
    return MapRect(rect, m_scale.source, GetLayoutRect());
}

CPointD CScalePane::ViewToSource(const CPointD& point) const
{
    return MapPoint(point, GetLayoutRect(), m_scale.source);
}

CRectD CScalePane::ViewToSource(const CRectD& rect) const
{
    return MapRect(rect, GetLayoutRect(), m_scale.source);
}

CoveredPart GetCoveredPart(const CRectD& rect, const CRectD& layout, const CRectD& source)
{
    // The margin takes in source pixels touched only in part. With a source of 200 shown 400 wide,
    // 101 to 151 becomes 50.5 to 75.5, then 49.5 to 76.5, and maps back to 99 to 153. Callers get
    // a view rectangle larger than the one they passed, matching the source part exactly.
    const CRectD wide = GrowRect(MapRect(rect, layout, source), 1);
    const CRectD covered = {std::clamp(wide.left, source.left, source.right),
                            std::clamp(wide.top, source.top, source.bottom),
                            std::clamp(wide.right, source.left, source.right),
                            std::clamp(wide.bottom, source.top, source.bottom)};
    return {covered, MapRect(covered, source, layout)};
}

CoveredPart CScalePane::SourceCoverage(const CRectD& viewRect) const
{
    return GetCoveredPart(viewRect, GetLayoutRect(), m_scale.source);
}

void CScalePane::RedrawSource(const CRectD& sourceRect, bool now)
{
    const CRectD content = IntersectRects(GetLayoutRect(), GetBounds());
    // Widened by 1 in the view, as scaled edges can fall between pixels, then cut to what shows of
    // the content.
    const CRectD changed = IntersectRects(GrowRect(SourceToView(sourceRect), 1), content);
    if (!IsEmptyRect(changed))
        RedrawVisiblePart(CBRVRegion(changed), now);
}

// ---- the layout ------------------------------------------------------------------------------------------

SourceScale GetLayoutSourceScale(const CLayoutContext& context)
{
    // Serves as the default for both resolutions, so a layout that names neither gets a ratio of
    // 1.
    const CPointD resolution = GetLayoutPair(context, "resolution", {72, 72});
    return {.source = {0, 0, context.GetDouble("view_bounds_width"), context.GetDouble("view_bounds_height")},
            .scale = GetLayoutPair(context, "scale", {1, 1}),
            .baseResolution = GetLayoutPair(context, "base_resolution", resolution),
            .localResolution = GetLayoutPair(context, "local_resolution", resolution)};
}

template <>
class CPaneBuilder<CScalePane> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CScalePane")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        auto& pane =
            MakePane<CScalePane>(parent, GetLayoutPlacement(context, parent), GetLayoutSourceScale(context),
                                 context.GetDouble("fit_in_view_cushion"));
        // Comes after construction, as fitting needs the pane's bounds, cushion and source; it
        // does nothing unless both axes scroll.
        if (context.GetFlag("fit_in_view"))
            pane.FitInView();
        return &pane;
    }
};
static CPaneBuilder<CScalePane> s_scalePaneBuilder;

}  // namespace Velmar

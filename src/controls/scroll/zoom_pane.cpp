/*
 * Shows a source at a zoom kept within limits, and turns clicks, wheel and keys held with them
 * into zooming or panning. The zoom lives twice, in m_zoom and in the scale of the base class:
 * SetZoom writes both, while AdoptScale copies it back after the base class or SetPrintSize has
 * changed the scale. Either way ends in ZoomChanged. The limits are derived from the wanted range
 * and the scale, so they have to be updated after a change of resolution. The render functions map
 * between the view and the pixels worth computing.
 */
#include "controls/scroll/zoom_pane.h"

#include "controls/buttons/native_button.h"
#include "controls/scroll/panner.h"
#include "controls/scroll/zoom_tracker.h"
#include "drawing/cursor/cursor.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/input_state.h"
#include "foundation/run/process.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>

namespace Velmar {

namespace {

// How long a source may become in the view.
constexpr double kLongestSide = 32000;
constexpr double kLongestBigSide = 2147483647;

SourceScale WithZoom(SourceScale scale, double zoom)
{
    scale.scale = {zoom, zoom};
    return scale;
}

bool ZoomsWithScrollWheel()
{
    auto* process = CProcess::Current();
    return process && process->ZoomsWithScrollWheel();
}

}  // namespace

CZoomPane::CZoomPane(CView& enclosingView, const ViewPlacement& placement, const SourceScale& scale,
                     double zoom, const ZoomRange& range, double cushion)
    : CScalePane(enclosingView, placement, WithZoom(scale, zoom), cushion)
    , m_zoom(zoom)
    , m_wantedRange(range)
    , m_range(range)
{
    // The base class has been given the zoom unchecked; this brings it into the range.
    UpdateZoomLimits();
}

CZoomPane::~CZoomPane()
{
    // The pane may be destroyed with the pointer still over it, and buttons would then stay
    // without their space key.
    SuppressSpaceKey(false);
}

// ---- zooming ---------------------------------------------------------------------------------------------

void CZoomPane::SetZoom(double zoom, const std::optional<CPointD>& anchor)
{
    // Not std::clamp, whose result is undefined if the minimum exceeds the maximum; the two limits
    // are computed independently and may cross.
    zoom = zoom < m_range.minimum ? m_range.minimum : std::min(zoom, m_range.maximum);
    if (zoom == m_zoom)
        return;
    // Set before the scale, so that whatever SetScaleValue calls already reads the new zoom.
    m_zoom = zoom;
    SetScaleValue({zoom, zoom}, anchor);
    ZoomChanged();
}

void CZoomPane::ZoomIn(const std::optional<CPointD>& anchor)
{
    if (m_zoom < m_range.maximum)
        SetZoom(NextZoomStepUp(m_zoom), anchor);
}

void CZoomPane::ZoomOut(const std::optional<CPointD>& anchor)
{
    if (m_zoom > m_range.minimum)
        SetZoom(NextZoomStepDown(m_zoom), anchor);
}

std::span<const double> CZoomPane::GetZoomSteps() const
{
    static constexpr double kSteps[] = {0.001, 0.005, 0.01, 0.025, 0.0625, 0.125, 0.25, 1.0 / 3, 0.5, 2.0 / 3,
                                        1,     2,     3,    4,     6,      8,     10,   12,      16};
    return kSteps;
}

double CZoomPane::NextZoomStepUp(double zoom) const
{
    const auto steps = GetZoomSteps();
    // The search leaves out the last step, so its result can always be dereferenced: 1 gives 2,
    // 1.5 gives 2, and 16 gives 16.
    return zoom < m_range.maximum ? *std::upper_bound(steps.begin(), steps.end() - 1, zoom) : zoom;
}

double CZoomPane::NextZoomStepDown(double zoom) const
{
    const auto steps = GetZoomSteps();
    // Starting at the second step keeps [-1] inside the list, which therefore needs at least two
    // steps. 1.5 finds 2 and gives 1; 1 finds itself and gives 2/3.
    return zoom > m_range.minimum ? std::lower_bound(steps.begin() + 1, steps.end() - 1, zoom)[-1] : zoom;
}

void CZoomPane::ZoomToRect(const CRectD& rect, bool limitToActual)
{
    if (IsEmptyRect(rect))
        return;
    const CRectD& layout = GetLayoutRect();
    const CPointD room = GetRoom();
    // Takes the zoom that fits the whole layout and enlarges it by the rectangle's share: a
    // rectangle 200 wide in a layout 800 wide gives four times that zoom. The smaller of the two
    // results lets both sides fit.
    const double zoom =
        std::min(GetScale().GetScaleForWidth(room.x) * RectWidth(layout) / RectWidth(rect),
                 GetScale().GetScaleForHeight(room.y) * RectHeight(layout) / RectHeight(rect));
    if (!limitToActual || zoom <= 1)
        SetZoom(zoom, ViewToSource(GetCentre(rect)));
}

void CZoomPane::ZoomRectOrPoint(const CPointD& point, const CRectD& rect)
{
    constexpr double kClickSize = 4;
    // One long side is enough: 5 by 1 is a rectangle to zoom to, 4 by 4 still counts as a click.
    if (!IsEmptyRect(rect) && (RectWidth(rect) > kClickSize || RectHeight(rect) > kClickSize))
        ZoomToRect(rect);
    else
        ZoomIn(ViewToSource(point));
}

void CZoomPane::ActualPixels()
{
    SetPrintSize(false);
    // Still needed, since SetPrintSize returns without touching the zoom if print size was off
    // already.
    SetZoom(1);
}

void CZoomPane::SetPrintSize(bool on)
{
    if (on == m_isPrintSize)
        return;
    m_isPrintSize = on;
    SourceScale scale = WithZoom(GetScale(), 1);
    scale.localResolution = on ? CPointD{72, 72} : scale.baseResolution;
    SetScale(scale);
    // Must come before the limits are updated, which pass m_zoom to SetZoom and would otherwise
    // work with the old zoom.
    AdoptScale();
    UpdateZoomLimits();
}

void CZoomPane::FitScaleNow(bool limitToActual)
{
    CScalePane::FitScaleNow(limitToActual);
    // The base class sets the scale without SetZoom, so m_zoom would be stale.
    AdoptScale();
}

void CZoomPane::AdoptScale()
{
    // One axis suffices, as SetZoom and WithZoom give both the same value.
    m_zoom = GetScale().scale.x;
    ZoomChanged();
}

void CZoomPane::UpdateZoomLimits()
{
    const SourceScale& scale = GetScale();
    const double longest = HasOption(kView_BigCoordinates) ? kLongestBigSide : kLongestSide;
    // Starts from the wanted range each time, so limits once narrowed can widen again. Neither
    // side may fall below 1 unit or exceed the longest side: if the width reaches 32000 at zoom 8,
    // a wanted maximum of 16 becomes 8.
    m_range.minimum =
        std::max({m_wantedRange.minimum, scale.GetScaleForWidth(1), scale.GetScaleForHeight(1)});
    m_range.maximum =
        std::min({m_wantedRange.maximum, scale.GetScaleForWidth(longest), scale.GetScaleForHeight(longest)});
    // Pulls the present zoom into the new limits, and does nothing if it lies there already.
    SetZoom(m_zoom);
}

void CZoomPane::SourceChanged()
{
    // While fitted, a new source may have changed the scale behind m_zoom. The comparison spares a
    // ZoomChanged when the zoom is the same.
    if (IsFitInView() && m_zoom != GetScale().scale.x)
        AdoptScale();
}

// ---- the pixels to compute -------------------------------------------------------------------------------

CRectD CZoomPane::GetRenderRect() const
{
    const CPointD layout = RectSize(GetLayoutRect());
    const CPointD source = RectSize(GetScale().source);
    // Also keeps the division below from meeting a zero height.
    if (layout.x <= 0 || layout.y <= 0)
        return {};
    // Shrunk or at full size, one computed pixel per unit of the layout is enough.
    if (layout.x <= source.x && layout.y <= source.y)
        return {0, 0, layout.x, layout.y};
    const double proportion = layout.x / layout.y;
    // Enlarged, the result is the largest size of the layout's proportion within the source. A
    // layout of 800 by 400 over a source of 500 by 200 gives 400 by 200; over 300 by 200 the width
    // 400 is too much, so it gives 300 by 150.
    const double width = RoundHalfAwayFromZero(proportion * source.y);
    if (width <= source.x)
        return {0, 0, width, source.y};
    return {0, 0, source.x, RoundHalfAwayFromZero(source.x / proportion)};
}

CPointD CZoomPane::RenderToViewPoint(const CPointD& point) const
{
    // Both rectangles are taken afresh on each call, so a mapped point holds only until the layout
    // changes.
    return MapPoint(point, GetRenderRect(), GetLayoutRect());
}

CRectD CZoomPane::RenderToViewRect(const CRectD& rect) const
{
    return MapRect(rect, GetRenderRect(), GetLayoutRect());
}

CPointD CZoomPane::ViewToRenderPoint(const CPointD& point) const
{
    return MapPoint(point, GetLayoutRect(), GetRenderRect());
}

CRectD CZoomPane::ViewToRenderRect(const CRectD& rect) const
{
    return MapRect(rect, GetLayoutRect(), GetRenderRect());
}

CoveredPart CZoomPane::RenderCoverage(const CRectD& viewRect) const
{
    return GetCoveredPart(viewRect, GetLayoutRect(), GetRenderRect());
}

// ---- the pointer -----------------------------------------------------------------------------------------

// While the pointer is over the pane, the space bar is for dragging and presses no buttons.
void CZoomPane::SuppressSpaceKey(bool suppress)
{
    // Pairs each suppression with exactly one release, however often the pointer enters, leaves or
    // the destructor runs.
    if (suppress == m_suppressesSpaceKey)
        return;
    m_suppressesSpaceKey = suppress;
    suppress ? SuppressButtonSpaceKey() : ResumeButtonSpaceKey();
}

bool CZoomPane::IsSpaceForButton() const
{
    // With the pointer over the pane the key is suppressed, so even a focused button doesn't keep
    // space from panning.
    return !m_suppressesSpaceKey && dynamic_cast<CSystemButton*>(GetCurrentTarget());
}

void CZoomPane::MouseEnter(const CEventRecord& event)
{
    CScalePane::MouseEnter(event);
    SuppressSpaceKey(true);
}

void CZoomPane::MouseExit()
{
    SuppressSpaceKey(false);
    CScalePane::MouseExit();
}

void CZoomPane::UpdateCursor(const CEventRecord& event)
{
    const auto choose = [&] {
        const bool isSpaceHeld = event.modifiers & kModifier_Space;
        // Comes first, so with wheel zooming set the zoom pointer shows even with Alt or Command,
        // unless space is held.
        if (!isSpaceHeld && ZoomsWithScrollWheel())
            return kPointer_Zoom;
        if (event.modifiers & kModifier_Alt)
            return kPointer_ZoomOut;
        if (event.modifiers & kModifier_Command)
            return kPointer_ZoomIn;
        return isSpaceHeld && !IsSpaceForButton() ? kPointer_OpenHand : kPointer_Cross;
    };
    CIconCursor::Get(choose()).Set();
}

void CZoomPane::PrimaryMouseDown(const CMouseEvent& event)
{
    // Zooming goes before panning when space is held too, and Alt goes before Command, in the same
    // order as the cursor shows it.
    if (event.modifiers & (kModifier_Alt | kModifier_Command))
        ZoomClick(event, event.modifiers & kModifier_Alt);
    else if (event.modifiers & kModifier_Space && !IsSpaceForButton())
        Pan(event);
    else
        PlainMouseDown(event);
}

void CZoomPane::ZoomClick(const CMouseEvent& event, bool zoomOut)
{
    // Zooming out happens at once around the clicked point, whereas zooming in is left to a
    // tracker that follows the mouse.
    if (zoomOut)
        ZoomOut(ViewToSource(event.position));
    else
        CTracker::Start(std::make_shared<CZoomTracker>(*this, event));
}

void CZoomPane::Pan(const CMouseEvent& event)
{
    CIconCursor::Get(kPointer_ClosedHand).Set();
    CTracker::Start(std::make_shared<CPanner>(*this, event));
}

bool CZoomPane::WheelHook(const CEventRecord& event, int32_t axis, int32_t amount)
{
    const bool zooms = event.modifiers & kModifier_Alt || ZoomsWithScrollWheel();
    if (!IsEnabled() || !IsActive() || !zooms)
        return CScalePane::WheelHook(event, axis, amount);
    // Without this, a zero amount would fall through to zooming in.
    if (amount == 0)
        return true;
    // The page modifier takes a whole step of the list, otherwise a notch moves a tenth of one.
    // Positive amounts zoom out.
    if (!(event.modifiers & kModifier_Page))
        ZoomByNotch(amount > 0);
    else if (amount > 0)
        ZoomOut();
    else
        ZoomIn();
    return true;
}

// By a tenth of the way between two steps, to the next whole tenth.
void CZoomPane::ZoomByNotch(bool zoomOut)
{
    double from, to;
    if (zoomOut) {
        to = NextZoomStepDown(m_zoom);
        // Derived from the target, not from m_zoom, so that a zoom between two steps is measured
        // over the full interval.
        from = NextZoomStepUp(to);
    } else {
        to = NextZoomStepUp(m_zoom);
        from = NextZoomStepDown(to);
    }
    // Happens when both limits coincide, and would divide by zero below.
    if (from == to)
        return;
    // From 1 upwards the interval is 1 to 2: zoom 1 has 0 tenths and becomes 1.1, and 1.32 is
    // rounded to 3 tenths and becomes 1.4. The clamp keeps a zoom at the end of the interval from
    // overshooting.
    const double tenths = RoundHalfAwayFromZero((m_zoom - from) / (to - from) * 10);
    SetZoom(from + std::clamp((tenths + 1) / 10, 0.0, 1.0) * (to - from));
}

// ---- drawing ---------------------------------------------------------------------------------------------

void CZoomPane::DrawContentArea(const CViewRegion& request)
{
    const CBrush brush(CDrawTools::Get().GetColour(kColour_Field));
    request.port.DrawRegion(request.region, &brush);
}

void CZoomPane::DrawFrameArea(const CViewRegion& request)
{
    if (!ShowsBackdrop())
        return;
    CScalePane::DrawFrameArea(request);
    if (IsEmptyRect(GetLayoutRect()))
        return;
    // In whole pixels of the screen all sides are as thick, and none stands off.
    const double scale = request.port.GetScaleFactor();
    // At a scale of 1.5 this is 1 / 1.5 units, exactly one pixel; at 2.5 it is 0.8 units, two
    // pixels. The band is grown outwards, so it covers nothing of the layout.
    const double width = std::floor(scale) / scale;
    request.port.DrawFrameBand(GrowRect(GetLayoutRect(), width), {width, width, width, width},
                               CDrawTools::Get().GetBrush(kBrush_Black), true);
}

// ---- the layout ------------------------------------------------------------------------------------------

ZoomRange GetLayoutZoomRange(const CLayoutContext& context)
{
    // Supplies the limit for whichever of the two properties the layout leaves out.
    const ZoomRange usual;
    return {context.GetDouble("zoom_min", usual.minimum), context.GetDouble("zoom_max", usual.maximum)};
}

template <>
class CPaneBuilder<CZoomPane> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CZoomPane")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        auto& pane =
            MakePane<CZoomPane>(parent, GetLayoutPlacement(context, parent), GetLayoutSourceScale(context),
                                context.GetDouble("zoom", 1), GetLayoutZoomRange(context),
                                context.GetDouble("fit_in_view_cushion"));
        // Fitting needs the finished pane, so it follows the construction with the layout's own
        // zoom.
        if (context.GetFlag("fit_in_view"))
            pane.FitInView();
        return &pane;
    }
};
static CPaneBuilder<CZoomPane> s_zoomPaneBuilder;

}  // namespace Velmar

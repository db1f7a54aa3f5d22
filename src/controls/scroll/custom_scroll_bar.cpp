/*
 * Draws a scroll bar and turns a press on it into value changes. GetParts works out the geometry
 * from the values, and drawing, hit testing and dragging take it from there, so they agree on
 * where the thumb lies. A press starts a tracker that keeps the part first hit for the whole
 * gesture. It moves the bar through Apply, which redraws but tells nobody, and sends its reports
 * separately: begin, live changes, a commit if the value ended up different, then end. A listener
 * may delete the bar, so the tracker looks it up again for each report.
 */
#include "controls/scroll/custom_scroll_bar.h"

#include "drawing/cursor/cursor.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "windows/track/tracker.h"

#include <algorithm>

namespace Velmar {

namespace {

// Both are lengths along the bar; its thickness comes from GetScrollbarThickness.
struct StyleSizes {
    double arrow;
    double smallestThumb;
};

StyleSizes GetStyleSizes(uint32_t style)
{
    switch (style) {
    case kScrollbarStyle_Flat:
        return {14, 15};
    case kScrollbarStyle_FlatMini:
        return {10, 8};
    default:
        return {18, 18};
    }
}

// Counts in whole pixels: a span from 0 to 10 holds 0 to 9, while 9.5 is already outside. An empty
// rectangle holds no point, so HitTest can ask about parts that a bar without range doesn't have.
bool Contains(const CRectD& rect, const CPointD& point)
{
    return point.x >= rect.left && point.x <= rect.right - 1 && point.y >= rect.top &&
           point.y <= rect.bottom - 1;
}

}  // namespace

// ---- one press on the bar --------------------------------------------------------------------------------

class CScrollbarTracker : public CCoalescedTracker {
public:
    CScrollbarTracker(CCustomScrollbar& bar, const CMouseEvent& startEvent)
        : CCoalescedTracker(bar, startEvent, kTrack_Idle)
        , m_part(bar.HitTest(startEvent.position))
        , m_startValue(bar.GetValue())
        , m_thumbOffset(bar.GetThumbOffset(m_startValue))
        , m_lastStepTime(startEvent.time)
    {
    }

protected:
    bool OnBegin() override;
    bool OnStep(bool moved, bool modifiersChanged) override;
    bool OnIdle(double time) override;
    void OnEnd(bool cancelled) override;

private:
    using Part = CCustomScrollbar::Part;

    // Null when whoever heard of a change has deleted it.
    CCustomScrollbar* GetBar() const { return static_cast<CCustomScrollbar*>(GetView()); }
    bool IsOnPart() const;
    double GetStep() const;
    void Step();
    void Report(uint32_t kind, double value, double previous);

    // Settled at the press. Later steps only ask whether the pointer is still on it, so sliding
    // onto another part doesn't set that one off.
    Part m_part;
    // Has to be declared before m_thumbOffset, whose initialiser reads it.
    double m_startValue;
    double m_thumbOffset;
    double m_lastStepTime;
    double m_delay = 0.333;  // until the next step while the button stays down
};

void CScrollbarTracker::Report(uint32_t kind, double value, double previous)
{
    // Fetched anew because an earlier report in the same method may have led to the bar's
    // deletion; the reports after it are then dropped.
    if (CCustomScrollbar* bar = GetBar())
        bar->ReportValue(kind, value, previous, m_startValue, &GetCurrentEvent());
}

// Tests against the thumb where it lies now, so the answer can change without the pointer moving.
bool CScrollbarTracker::IsOnPart() const
{
    return GetBar()->HitTest(GetCurrentEvent().position) == m_part;
}

// Steps towards the minimum are negative. Apply clamps the sum, so the ends of the range need no
// check here.
double CScrollbarTracker::GetStep() const
{
    const CCustomScrollbar& bar = *GetBar();
    switch (m_part) {
    case Part::LineUp:
        return -bar.GetButtonIncrement();
    case Part::LineDown:
        return bar.GetButtonIncrement();
    case Part::PageUp:
        return -bar.GetPageIncrement();
    case Part::PageDown:
        return bar.GetPageIncrement();
    default:
        return 0;
    }
}

// A page step may bring the thumb under the pointer: that is where it ends.
void CScrollbarTracker::Step()
{
    CCustomScrollbar& bar = *GetBar();
    bar.Apply(bar.GetValue() + GetStep(), m_part);
    // With the thumb from 94 to 134 and the pointer at 150, a page step may take the thumb to 134
    // to 174. The pointer is then on the thumb, the pressed part becomes None, and OnIdle makes no
    // more steps.
    if (!IsOnPart())
        bar.Apply(bar.GetValue(), Part::None);
}

bool CScrollbarTracker::OnBegin()
{
    if (m_part == Part::None || m_part == Part::Track)
        return false;
    if (m_part == Part::Thumb)
        GetBar()->Apply(m_startValue, m_part);
    else
        Step();
    // Read before the first report, whose listener may change or delete the bar. The first step is
    // already applied by now, yet the begin report carries the start value and the step follows as
    // a live change.
    const double value = GetBar()->GetValue();
    Report(kValue_TrackBegin, m_startValue, m_startValue);
    if (value != m_startValue)
        Report(kValue_TrackLive, value, m_startValue);
    return true;
}

bool CScrollbarTracker::OnStep(bool, bool modifiersChanged)
{
    CCustomScrollbar& bar = *GetBar();
    if (m_part != Part::Thumb) {
        // The value stays as it is. Only the pressed part goes when the pointer leaves and returns
        // with it, which also pauses and resumes the stepping in OnIdle.
        bar.Apply(bar.GetValue(), IsOnPart() ? m_part : Part::None);
        return true;
    }
    const double previous = bar.GetValue();
    const double distance = bar.Along(GetCurrentEvent().position - GetStartEvent().position);
    // The distance counts from the press, so rounding doesn't add up over the steps. Back at zero
    // the start value is taken as it was, since the way through the offset could round it: 10.4
    // would become 10 on an integral bar.
    bar.Apply(distance == 0 ? m_startValue : bar.GetValueAtOffset(m_thumbOffset + distance), m_part);
    // A change of modifier keys is worth a report even when the value stays the same.
    if (bar.GetValue() != previous || modifiersChanged)
        Report(kValue_TrackLive, bar.GetValue(), previous);
    return true;
}

bool CScrollbarTracker::OnIdle(double time)
{
    constexpr double kShortestDelay = 0.001;
    CCustomScrollbar& bar = *GetBar();
    // While the pointer is off the part m_lastStepTime stays as it was, so after a longer absence
    // the next step is due as soon as the pointer is back.
    if (m_part == Part::Thumb || bar.m_pressedPart == Part::None || time - m_lastStepTime < m_delay)
        return true;
    m_lastStepTime = time;
    // The wait halves with each step, 0.333, 0.1665, 0.08325 and so on down to 0.001, so a held
    // button scrolls faster and faster.
    m_delay = std::max(m_delay / 2, kShortestDelay);
    const double previous = bar.GetValue();
    Step();
    // At the end of the range the clamping leaves the value as it was, and nothing is reported.
    if (bar.GetValue() != previous)
        Report(kValue_TrackLive, bar.GetValue(), previous);
    return true;
}

void CScrollbarTracker::OnEnd(bool cancelled)
{
    CCustomScrollbar& bar = *GetBar();
    const double previous = bar.GetValue();
    // Cancelling goes back to the start value. That makes a live report if the bar had moved, but
    // no commit, because the value then equals the start again.
    bar.Apply(cancelled ? m_startValue : previous, Part::None);
    const double value = bar.GetValue();
    if (value != previous)
        Report(kValue_TrackLive, value, previous);
    if (value != m_startValue)
        Report(kValue_Committed, value, m_startValue);
    Report(kValue_TrackEnd, value, m_startValue);
}

// ---- the bar ---------------------------------------------------------------------------------------------

CCustomScrollbar::CCustomScrollbar(CView& enclosingView, const ViewPlacement& placement, uint32_t style,
                                   uint32_t orientation, const ScrollbarValues& values, bool isIntegral)
    : CPane(enclosingView, placement)
    , CScrollbarControl(values)
    , m_style(style)
    , m_isVertical(IsVerticalBar(orientation, placement.frame))
    , m_isIntegral(isIntegral)
{
    SetOption(kView_InvalidOnActivate | kView_DrawBuffer, true);
}

CPointD CCustomScrollbar::GetMinimumSize() const
{
    const double thickness = GetScrollbarThickness(m_style);
    return m_isVertical ? CPointD{thickness, kScrollbarMinimumLength}
                        : CPointD{kScrollbarMinimumLength, thickness};
}

void CCustomScrollbar::ValuesChanged()
{
    if (IsVisible())
        InvalidateVisible();
}

void CCustomScrollbar::Apply(double value, Part pressedPart)
{
    value = m_values.Clamp(value);
    // The value is clamped before this, so pushing against an end costs no redraw. A leftover
    // hover part still forces one, as it is cleared below.
    if (value == GetValue() && pressedPart == m_pressedPart && m_hoverPart == Part::None)
        return;
    m_values.value = value;
    m_pressedPart = pressedPart;
    m_hoverPart = Part::None;
    RedrawVisible(true);
}

// ---- where the parts lie ---------------------------------------------------------------------------------

CRectD CCustomScrollbar::MakePart(double start, double end) const
{
    const CRectD& bounds = GetBounds();
    return m_isVertical ? CRectD{bounds.left, start, bounds.right, end}
                        : CRectD{start, bounds.top, end, bounds.bottom};
}

// A flat vertical bar of length 228, with values from 0 to 100 and a page of 25, has a track of
// 228 - 2 * 14 = 200. The thumb takes 25 / 125 of it, which is 40, and at value 50 it starts at 14
// + (200 - 40) * 0.5 = 94.
CCustomScrollbar::Parts CCustomScrollbar::GetParts(double value) const
{
    const CRectD& bounds = GetBounds();
    const double range = GetMaximum() - GetMinimum();
    // Phrased as a negation so that a NaN range ends here too, before anything is divided by it.
    if (!(range > 0))
        return {bounds, {}, {}, {}};

    const auto [arrow, smallestThumb] = GetStyleSizes(m_style);
    const double start = Along(TopLeft(bounds));
    const double end = Along({bounds.right, bounds.bottom});
    const double trackLength = end - start - 2 * arrow;
    const double page = Abs(GetPage());
    const double share = std::min(page / (page + range), 1.0);
    // The smallest thumb gives way on a track that is shorter still: 15 on a track of 12 becomes
    // 12. std::clamp wouldn't do, as its bounds must not cross.
    const double length = std::min(std::max(trackLength * share, smallestThumb), trackLength);
    const double position = std::clamp(value - GetMinimum(), 0.0, range) / range;
    const double thumb = start + arrow + (trackLength - length) * position;
    return {.track = MakePart(start + arrow, end - arrow),
            .thumb = MakePart(thumb, thumb + length),
            .lineUp = MakePart(start, start + arrow),
            .lineDown = MakePart(end - arrow, end)};
}

CCustomScrollbar::Part CCustomScrollbar::HitTest(const CPointD& point) const
{
    const Parts parts = GetParts();
    // Goes before the track, whose rectangle contains the thumb. What is left of the track at the
    // end lies on one side of the thumb or the other.
    if (Contains(parts.thumb, point))
        return Part::Thumb;
    if (Contains(parts.lineUp, point))
        return Part::LineUp;
    if (Contains(parts.lineDown, point))
        return Part::LineDown;
    if (!Contains(parts.track, point))
        return Part::None;
    if (!HasRange())
        return Part::Track;
    return Along(point) < Along(TopLeft(parts.thumb)) ? Part::PageUp : Part::PageDown;
}

// The value needn't be the bar's own: GetValueAtOffset passes the maximum to learn how far the
// thumb can travel.
double CCustomScrollbar::GetThumbOffset(double value) const
{
    const Parts parts = GetParts(value);
    return IsEmptyRect(parts.thumb) ? 0 : Along(TopLeft(parts.thumb) - TopLeft(parts.track));
}

// Reverses GetThumbOffset. With a travel of 160 and values from 0 to 100, an offset of 81 gives
// 50.625, or 51 on an integral bar. A thumb that fills its track has no travel to divide by, so
// the minimum is returned.
double CCustomScrollbar::GetValueAtOffset(double offset) const
{
    const double travel = GetThumbOffset(GetMaximum());
    if (travel <= 0)
        return GetMinimum();
    const double share = std::clamp(offset, 0.0, travel) / travel;
    const double value = GetMinimum() + (GetMaximum() - GetMinimum()) * share;
    return m_isIntegral ? RoundHalfAwayFromZero(value) : value;
}

// ---- the pointer -----------------------------------------------------------------------------------------

void CCustomScrollbar::MouseMoved(const CEventRecord& event)
{
    // Floored because Contains leaves out fractions in the last pixel: at 9.5 on a bar 10 wide the
    // pointer would otherwise be on no part.
    const Part part = HasRange() ? HitTest({Floor(event.position.x), Floor(event.position.y)}) : Part::None;
    if (part == m_hoverPart)
        return;
    m_hoverPart = part;
    InvalidateVisible();
}

void CCustomScrollbar::MouseExit()
{
    if (m_hoverPart == Part::None)
        return;
    m_hoverPart = Part::None;
    InvalidateVisible();
}

void CCustomScrollbar::UpdateCursor(const CEventRecord&)
{
    CIconCursor::Get(kPointer_Arrow).Set();
}

void CCustomScrollbar::PrimaryMouseDown(const CMouseEvent& event)
{
    if (HasRange() && IsActive() && IsEnabled())
        CTracker::Start(std::make_shared<CScrollbarTracker>(*this, event));
}

// ---- drawing ---------------------------------------------------------------------------------------------

void CCustomScrollbar::Draw(const CViewRegion& request)
{
    if (m_style != kScrollbarStyle_Flat && m_style != kScrollbarStyle_FlatMini)
        return DrawPlain(request.port);
    const CBrush background(CDrawTools::Get().GetColour(kColour_ScrollBar));
    request.port.DrawRegion(request.region, &background);
    DrawFlat(request.port);
}

void CCustomScrollbar::DrawFlat(CSystemPort& port) const
{
    const Parts parts = GetParts();
    if (!HasRange())
        return;
    const auto& theme = CDrawTools::Get();
    const CPen pen(theme.GetColour(kColour_ScrollBarArrow), 1, 1);
    // The apex, and how far the ends of both lines lie from it along the bar.
    const auto drawChevron = [&](const CPointD& apex, double back) {
        constexpr double kHalf = 3;
        for (const double side : {-kHalf, kHalf})
            port.DrawLine(apex, apex + (m_isVertical ? CPointD{side, back} : CPointD{back, side}), pen);
    };
    const CRectD& up = parts.lineUp;
    const CRectD& down = parts.lineDown;
    const double half = RectWidth(up) / 2;
    // On a vertical bar 14 wide, half is 7: the upper apex lies 4 below the top with its ends at
    // 7, the lower one 7 above the bottom with its ends at 10.
    if (m_isVertical) {
        drawChevron({up.left + half, up.top + half - 3}, 3);
        drawChevron({down.left + half, down.bottom - half}, -3);
    } else {
        drawChevron({up.left + half - 3, up.top + half}, 3);
        drawChevron({down.right - half, down.top + half}, -3);
    }
    const CBrush thumb(theme.GetColour(kColour_ScrollBarThumb));
    port.DrawRect(parts.thumb, &thumb);
}

void CCustomScrollbar::DrawPlain(CSystemPort& port) const
{
    const Parts parts = GetParts();
    // Pressed goes before hover, and either replaces the part's own colour. A part passed without
    // a colour is drawn only in one of those two states.
    const auto fill = [&](const CRectD& rect, Part part, std::optional<uint32_t> colour) {
        if (part == m_pressedPart)
            colour = 0xFF00FF;
        else if (part == m_hoverPart)
            colour = 0x00FF00;
        if (!colour || IsEmptyRect(rect))
            return;
        const CBrush brush(*colour);
        port.DrawRect(rect, &brush);
    };
    // Both page areas run to the middle of the thumb, which is drawn last and covers the seam.
    const double thumb = Along(GetCentre(parts.thumb));
    fill(parts.track, Part::Track, 0xFFFF00);
    if (HasRange()) {
        fill(MakePart(Along(TopLeft(parts.track)), thumb), Part::PageUp, {});
        fill(MakePart(thumb, Along({parts.track.right, parts.track.bottom})), Part::PageDown, {});
    }
    fill(parts.lineUp, Part::LineUp, 0x0000FF);
    fill(parts.lineDown, Part::LineDown, 0x0000FF);
    fill(parts.thumb, Part::Thumb, 0xFF0000);
}

// ---- the layout ------------------------------------------------------------------------------------------

static uint32_t GetStyle(const CLayoutContext& context)
{
    return static_cast<uint32_t>(context.GetInteger("scrollbar_style"));
}

template <>
class CPaneBuilder<CCustomScrollbar> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CCustomScrollbar")
    {
    }
    void FindDefaultSize(CLayoutContext& context) override
    {
        // The same function gives the thickness in GetMinimumSize, so the default size and the
        // minimum agree for a style.
        SetDefaultBarSize(context, GetScrollbarThickness(GetStyle(context)));
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CCustomScrollbar>(parent, GetLayoutPlacement(context, parent), GetStyle(context),
                                           static_cast<uint32_t>(context.GetInteger("slider_orientation")),
                                           GetLayoutScrollbarValues(context));
    }
};
static CPaneBuilder<CCustomScrollbar> s_customScrollbarBuilder;

}  // namespace Velmar

/*
 * Surrounds a scroll pane with bars and a size box and keeps bars and pane in step both ways. The
 * pane is known by its id and looked up when needed. UpdateScrollBars gives the bars the pane's
 * range, page and steps, and may then hide or show them, which changes frames and leads to further
 * updates. A value message from a bar scrolls the pane; the pane's CScrollMessage in turn sets the
 * bars. Keys scroll the pane too, and the wheel is offered to it first. The layout builder at the
 * end finds sizes and margins that fit the same parts.
 */
#include "controls/scroll/scroller.h"

#include "controls/scroll/custom_scroll_bar.h"
#include "controls/scroll/scroll_bar.h"
#include "controls/scroll/scroll_message.h"
#include "controls/scroll/scroll_pane.h"
#include "controls/scroll/size_box.h"
#include "drawing/theme/frame_graphic.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/ident/key_names.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"

#include <utility>

namespace Velmar {

// A style of 0 means that none was asked for; only then does the well attribute choose one.
uint32_t ScrollerControls::GetFrameStyle(uint32_t wanted) const
{
    return wanted == 0 && Has(kScroller_WellFrame) ? kFrameScrollerWell : wanted;
}

CScroller::CScroller(CView& enclosingView, const ViewPlacement& placement, const ScrollerControls& controls,
                     uint32_t frameStyle, const CRectD& frameSize)
    : CFramePane(enclosingView, placement, controls.GetFrameStyle(frameStyle), frameSize)
    , m_controls(controls)
{
    MakeControls();
}

// ---- the parts -------------------------------------------------------------------------------------------

bool CScroller::HasCorner() const
{
    // Two bars need a corner even without a size box, or they would overlap where they meet.
    return m_controls.Has(kScroller_SizeBox) ||
           (m_controls.Has(kScroller_XBar) && m_controls.Has(kScroller_YBar));
}

// Lays the parts out along the right and bottom edges. In a content of 200 by 100 with both bars
// 16 thick, the corner is 184, 84 to 200, 100; the horizontal bar runs from 0 to 184 and the
// vertical one from 0 to 84, each shortened by its gaps.
void CScroller::MakeControls()
{
    const CRectD content = CFramePane::GetInteriorRect(kInterior);
    const CRectD& gaps = m_controls.gaps;
    const double thickness = GetScrollbarThickness(m_controls.barStyle);
    const CRectD corner = {content.right - thickness, content.bottom - thickness, content.right,
                           content.bottom};
    const double right = HasCorner() ? corner.left : content.right;
    const double bottom = HasCorner() ? corner.top : content.bottom;

    if (m_controls.Has(kScroller_XBar))
        MakeBar(kScrollerPart_HorizontalBar,
                {content.left + gaps.left, corner.top, right - gaps.right, content.bottom},
                kBind_XSizeable | kBind_Bottom, kControlOrient_Horizontal);
    if (m_controls.Has(kScroller_YBar))
        MakeBar(kScrollerPart_VerticalBar,
                {corner.left, content.top + gaps.top, content.right, bottom - gaps.bottom},
                kBind_YSizeable | kBind_Right, kControlOrient_Vertical);
    if (HasCorner())
        MakePane<CSizeBox>(*this,
                           ViewPlacement{.frame = corner,
                                         .binding = kBind_Right | kBind_Bottom,
                                         .id = kScrollerPart_SizeBox},
                           !m_controls.Has(kScroller_SizeBox));
}

// The id is how the bar is found again and how HandleValueMessage knows which bar has spoken.
void CScroller::MakeBar(CObjID id, const CRectD& frame, uint32_t binding, uint32_t orientation)
{
    const ViewPlacement placement{.frame = frame, .binding = binding, .id = id};
    if (m_controls.barStyle == kScrollbarStyle_Default)
        MakePane<CScrollBar>(*this, placement, orientation);
    else
        MakePane<CCustomScrollbar>(*this, placement, m_controls.barStyle, orientation);
}

// Reckons the corner as MakeControls does; the two have to change together, or the gaps would no
// longer lie at the ends of the bars. It goes by the controls that the scroller was made with, so
// a bar that is hidden for now still takes its room from kInterior.
CRectD CScroller::GetInteriorRect(uint32_t part) const
{
    const CRectD content = CFramePane::GetInteriorRect(kInterior);
    const CRectD& gaps = m_controls.gaps;
    const double thickness = GetScrollbarThickness(m_controls.barStyle);
    const CRectD corner = {content.right - thickness, content.bottom - thickness, content.right,
                           content.bottom};
    const double right = HasCorner() ? corner.left : content.right;
    const double bottom = HasCorner() ? corner.top : content.bottom;

    switch (part) {
    case kInterior:
        return {content.left, content.top, m_controls.Has(kScroller_YBar) ? corner.left : content.right,
                m_controls.Has(kScroller_XBar) ? corner.top : content.bottom};
    case kGapLeft:
        return {content.left, corner.top, content.left + gaps.left, content.bottom};
    case kGapTop:
        return {corner.left, content.top, content.right, content.top + gaps.top};
    case kGapRight:
        return {right - gaps.right, corner.top, right, content.bottom};
    case kGapBottom:
        return {corner.left, bottom - gaps.bottom, content.right, bottom};
    default:
        return CFramePane::GetInteriorRect(part);
    }
}

// The last pane to give its id is the one that is scrolled; an earlier one is simply replaced.
void CScroller::SetScrolledPaneId(CObjID id)
{
    m_paneId = id;
    UpdateScrollBars();
}

CScrollPane* CScroller::GetScrolledPane() const
{
    return m_paneId ? FindView<CScrollPane>(m_paneId) : nullptr;
}

CScrollbarControl* CScroller::GetHorizontalBar() const
{
    // The bar classes have CScrollbarControl as a base beside their view class, and only a
    // dynamic_cast gets across from one to the other.
    return dynamic_cast<CScrollbarControl*>(FindViewById(kScrollerPart_HorizontalBar, false));
}

CScrollbarControl* CScroller::GetVerticalBar() const
{
    return dynamic_cast<CScrollbarControl*>(FindViewById(kScrollerPart_VerticalBar, false));
}

CPane* CScroller::GetSizeBox() const
{
    return static_cast<CPane*>(FindViewById(kScrollerPart_SizeBox, false));
}

// ---- the bars follow the pane ----------------------------------------------------------------------------

void CScroller::UpdateScrollBars()
{
    // Both bars get their values before either is hidden or shown, as HideOrShowBar decides by the
    // range that a bar holds.
    const CScrollPane* pane = GetScrolledPane();
    CScrollbarControl* horizontal = GetHorizontalBar();
    CScrollbarControl* vertical = GetVerticalBar();
    if (horizontal)
        UpdateBar(*horizontal, pane, &CPointD::x);
    if (vertical)
        UpdateBar(*vertical, pane, &CPointD::y);
    if (!pane || !m_controls.Has(kScroller_AutoHideScrollBars))
        return;
    HideOrShowBar(horizontal, vertical, &CRectD::bottom, m_isHidingHorizontalBar);
    HideOrShowBar(vertical, horizontal, &CRectD::right, m_isHidingVerticalBar);
}

// Gives a bar the pane's numbers along one axis, which the member pointer picks. Without a pane
// the bar gets an empty range and so has nothing to scroll.
void CScroller::UpdateBar(CScrollbarControl& bar, const CScrollPane* pane, double CPointD::*axis) const
{
    if (!pane)
        return bar.SetValuesAndPage({}, 0);
    constexpr double kNoDistance = 5e-5;  // what reckoning with fractions leaves
    const double range = pane->GetScrollRange().*axis;
    const CScrollPane::Steps steps = pane->GetScrollSteps();
    // The increments go first: setting them shows nothing, while SetValuesAndPage may update the
    // bar at once.
    bar.SetButtonIncrement(steps.line.*axis);
    bar.SetPageIncrement(steps.page.*axis);
    // A range of 0.00003 would otherwise keep an auto-hiding bar in view for a distance that
    // nobody can see.
    bar.SetValuesAndPage({pane->GetScrollPosition().*axis, 0, range > kNoDistance ? range : 0},
                         pane->GetBoundsSize().*axis);
}

// A bar that has nothing to scroll leaves its place to the pane and to the other bar. The edge is the one
// that they share.
void CScroller::HideOrShowBar(CScrollbarControl* bar, CScrollbarControl* otherBar, double CRectD::*edge,
                              bool& isHiding)
{
    auto* barPane = dynamic_cast<CPane*>(bar);
    if (!barPane)
        return;
    const bool isNeeded = bar->GetMaximum() > bar->GetMinimum();
    // What fills its room may need the bar only while that is hidden: one that has come back stays.
    if (barPane->IsShown() == isNeeded || (isHiding && !isNeeded))
        return;
    // Marks a hiding under way for the calls that the changes of frame below lead to. Such a call
    // may bring the bar back but can't hide it again, which keeps the two from taking turns for
    // ever. The old flag returns when this call ends, so that a later update can hide the bar.
    const struct Step {
        bool& flag;
        const bool before;
        ~Step() { flag = before; }
    } step{isHiding, std::exchange(isHiding, isHiding || !isNeeded)};
    barPane->SetShown(isNeeded);

    const double thickness = GetScrollbarThickness(m_controls.barStyle);
    CRectD growth;
    // Only one edge moves. Hiding a horizontal bar 16 thick takes the bottom of the pane and of
    // the vertical bar 16 further down; showing it takes them back up.
    growth.*edge = isNeeded ? -thickness : thickness;
    auto* otherPane = dynamic_cast<CPane*>(otherBar);
    if (otherPane)
        otherPane->ChangeFrame(growth);
    // Relies on UpdateScrollBars, which comes here only when there is a pane.
    GetScrolledPane()->ChangeFrame(growth);
    if (CPane* sizeBox = GetSizeBox())
        sizeBox->SetShown(barPane->IsShown() || (otherPane && otherPane->IsShown()));
    // Without one bar there is more room, so that the other may have nothing to scroll either.
    UpdateScrollBars();
}

void CScroller::FrameChanged(const CRectD& delta)
{
    // The base class comes first, so that the bars are reckoned from sizes that are up to date.
    CFramePane::FrameChanged(delta);
    UpdateScrollBars();
}

bool CScroller::HandleOtherMessage(CMessage& message)
{
    const auto* scrolled = dynamic_cast<const CScrollMessage*>(&message);
    // Only the scroller's own pane moves its bars; messages from other senders go on to the base
    // class.
    if (!scrolled || scrolled->GetSender() != GetScrolledPane())
        return CFramePane::HandleOtherMessage(message);
    // An axis that hasn't moved leaves its bar alone.
    if (auto* bar = GetHorizontalBar(); bar && scrolled->delta.x != 0)
        bar->SetValue(scrolled->position.x);
    if (auto* bar = GetVerticalBar(); bar && scrolled->delta.y != 0)
        bar->SetValue(scrolled->position.y);
    return true;
}

// ---- the pane follows the bars, the keys and the wheel ---------------------------------------------------

bool CScroller::HandleValueMessage(CValueMessage& message)
{
    const bool isHorizontal = message.GetWhat() == kScrollerPart_HorizontalBar;
    if (!isHorizontal && message.GetWhat() != kScrollerPart_VerticalBar)
        return CFramePane::HandleValueMessage(message);
    const auto* bar = dynamic_cast<const CValMsg<CNumber>*>(&message);
    CScrollPane* pane = GetScrolledPane();
    if (bar && pane) {
        CPointD position = pane->GetScrollPosition();
        (isHorizontal ? position.x : position.y) = RoundHalfAwayFromZero(bar->value.value);
        pane->ScrollTo(position, false, false);
    }
    return true;
}

// Without a pane there is nothing to scroll.
static void ScrollBySteps(CScrollPane* pane, CPointD CScrollPane::Steps::*step, double count)
{
    // Lines and pages go up and down only. With a page step of 184, PageUp at 300 leads to 116.
    if (pane)
        pane->ScrollTo(pane->GetScrollPosition() + CPointD{0, count * (pane->GetScrollSteps().*step).y}, true,
                       false);
}

void CScroller::LineUp()
{
    ScrollBySteps(GetScrolledPane(), &CScrollPane::Steps::line, -1);
}

void CScroller::LineDown()
{
    ScrollBySteps(GetScrolledPane(), &CScrollPane::Steps::line, 1);
}

void CScroller::PageUp()
{
    ScrollBySteps(GetScrolledPane(), &CScrollPane::Steps::page, -1);
}

void CScroller::PageDown()
{
    ScrollBySteps(GetScrolledPane(), &CScrollPane::Steps::page, 1);
}

void CScroller::ScrollHome()
{
    // The pane says where home and end are, so a derived pane can choose other places than the
    // ends of its range.
    if (CScrollPane* pane = GetScrolledPane())
        pane->ScrollTo(pane->GetHomePosition(), true, false);
}

void CScroller::ScrollEnd()
{
    if (CScrollPane* pane = GetScrolledPane())
        pane->ScrollTo(pane->GetEndPosition(), true, false);
}

bool CScroller::HandleKey(CKeyboardMessage& message)
{
    constexpr struct {
        KeyCode code;
        void (CScroller::*scroll)();
    } keys[] = {
        {kKey_Home, &CScroller::ScrollHome},
        {kKey_End, &CScroller::ScrollEnd},
        {kKey_PageUp, &CScroller::PageUp},
        {kKey_PageDown, &CScroller::PageDown},
    };
    for (const auto& key : keys) {
        // Without a pane the keys aren't used up but go on to the base class.
        if (message.IsKeyCode(key.code) && GetScrolledPane()) {
            (this->*key.scroll)();
            return true;
        }
    }
    return CFramePane::HandleKey(message);
}

bool CScroller::WheelHook(const CEventRecord& event, int32_t axis, int32_t amount)
{
    CScrollPane* pane = GetScrolledPane();
    // The qualified name runs CView's own HandleWheel on the pane and passes over any override. If
    // the pane doesn't take the wheel, the base class gets it.
    return (pane && pane->CView::HandleWheel(event, axis, amount)) ||
           CFramePane::WheelHook(event, axis, amount);
}

// ---- the layout ------------------------------------------------------------------------------------------

static CPaneBuilder<CScroller> s_scrollerBuilder;

// Both FindDefaultSize and Build read the controls through this, so that the size found fits the
// scroller that is made. A layout that names no attributes gets all controls.
static ScrollerControls GetControls(const CLayoutContext& context)
{
    return {.attributes = GetLayoutScrollerAttributes(context, {.fallback = kScroller_AllControls}),
            .barStyle = static_cast<uint32_t>(context.GetInteger("scrollbar_style")),
            .gaps = GetLayoutSides(context, "scroller_gap")};
}

// How long one side is that nobody has set: the bar along it, or what lies at its end.
static double GetDefaultLength(const ScrollerControls& controls, uint32_t bar, uint32_t otherBar, double gaps)
{
    // A bar along the side asks for its least length, 64, and its gaps. With only the other bar,
    // the side is just as long as that bar is thick: a scroller with nothing but a vertical bar is
    // 16 wide, apart from its frame.
    if (controls.Has(bar))
        return kScrollbarMinimumLength + gaps;
    if (controls.Has(otherBar))
        return GetScrollbarThickness(controls.barStyle);
    return controls.Has(kScroller_SizeBox) ? CSizeBox::kSide : 0;
}

void CPaneBuilder<CScroller>::FindDefaultSize(CLayoutContext& context)
{
    const ScrollerControls controls = GetControls(context);
    const auto frameStyle = static_cast<uint32_t>(context.GetInteger("frame_style"));
    const CRectD band = CFramePane::GetFrameThickness(controls.GetFrameStyle(frameStyle),
                                                      GetLayoutSides(context, "frame_size"));
    const CRectD gaps = ToDoubleRect(ToIntRect(controls.gaps));
    const double thickness = GetScrollbarThickness(controls.barStyle);

    auto& geometry = context.geometry;
    if (!geometry.width)
        geometry.width = band.left + band.right +
                         GetDefaultLength(controls, kScroller_XBar, kScroller_YBar, gaps.left + gaps.right);
    if (!geometry.height)
        geometry.height = band.top + band.bottom +
                          GetDefaultLength(controls, kScroller_YBar, kScroller_XBar, gaps.top + gaps.bottom);

    auto& margin = geometry.margin;
    margin.left = margin.GetLeft(band.left);
    margin.top = margin.GetTop(band.top);
    // The margins leave the same room for the bars as kInterior does, so that what the layout puts
    // inside lies beside them: a frame of 1 and a bar of 16 make 17. The gaps don't count here, as
    // they lie along the bars.
    margin.right = margin.GetRight(band.right + (controls.Has(kScroller_YBar) ? thickness : 0));
    margin.bottom = margin.GetBottom(band.bottom + (controls.Has(kScroller_XBar) ? thickness : 0));

    // Last, so that the base class finds the scroller's sizes and margins already filled in.
    CPaneBuilder<CFramePane>::FindDefaultSize(context);
}

CPane* CPaneBuilder<CScroller>::Build(CView& parent, const CLayoutContext& context)
{
    return &MakePane<CScroller>(parent, GetLayoutPlacement(context, parent), GetControls(context),
                                static_cast<uint32_t>(context.GetInteger("frame_style")),
                                GetLayoutSides(context, "frame_size"));
}

}  // namespace Velmar

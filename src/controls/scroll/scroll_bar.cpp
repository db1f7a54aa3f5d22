/*
 * Runs a native SCROLLBAR window whose painting, mouse handling and context menu are done here.
 * Presses, drags, timer ticks, menu commands and native scroll codes end in HandleCode, which
 * turns a code into a value and hands it to SetValueInGesture; that stores the value, repaints and
 * sends the reports. GetThumb works out the geometry that hit testing, dragging and painting
 * share, so that what is seen and what is hit agree. Whoever gets a report may destroy the bar, so
 * a CMessengerWatch is asked before members are touched again after one.
 */
#include "controls/scroll/scroll_bar.h"

#include "controls/menu/menu.h"
#include "controls/native/control_painting.h"
#include "drawing/scale/temporary_matrix.h"
#include "drawing/skin/skin_buffer.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>
#include <utility>

namespace Velmar {

namespace {

// How long the arrow at each end is, in view units. The thumb's track is what the two leave: 32 on
// a bar of 64.
constexpr double kArrow = 16;
constexpr double kSmallestThumb = 10;
constexpr double kDragDistance = 100;  // beside the bar, beyond which the thumb goes back
constexpr UINT_PTR kRepeatTimer = 6756;
constexpr UINT kRepeatTime = 100;  // in milliseconds

}  // namespace

// Places are in view units from the bar's top or left end, the first arrow included. A length of 0
// is how HitTest and Paint recognise an idle bar.
struct CScrollBar::Thumb {
    double start = 0;
    double length = 0;  // none when there is nothing to scroll
    double travel = 0;  // of the start, from the end of the first arrow on
};

// The direction is settled here once, from the orientation or the first frame; a later change of
// size doesn't turn the bar.
CScrollBar::CScrollBar(CView& enclosingView, const ViewPlacement& placement, uint32_t orientation,
                       const ScrollbarValues& values)
    : CSystemControl(enclosingView, placement, enclosingView.GetFont())
    , CScrollbarControl(values)
    , m_isVertical(IsVerticalBar(orientation, placement.frame))
{
    // The native window has to exist before UpdateNativeInfo can give it a range.
    CreateNative(L"SCROLLBAR", m_isVertical ? SBS_VERT : SBS_HORZ);
    UpdateNativeInfo();
}

CPointD CScrollBar::GetMinimumSize() const
{
    const double thickness = GetScrollbarThickness();
    return m_isVertical ? CPointD{thickness, kScrollbarMinimumLength}
                        : CPointD{kScrollbarMinimumLength, thickness};
}

// ---- values and native positions -------------------------------------------------------------------------

int32_t CScrollBar::GetPositionCount() const
{
    // Rounded up, so that a fraction of a step still gets a position: a range of 2.5 has 3 steps,
    // positions 0 to 3, spread evenly over the range.
    return TruncateToInt32(Ceil(GetMaximum() - GetMinimum()));
}

int32_t CScrollBar::GetPositionOf(double value) const
{
    // A range of 0 would be divided by below. With a range from 0 to 2.5, the value 1 gives 1 * 3
    // / 2.5 = 1.2 and so position 1.
    const double range = GetMaximum() - GetMinimum();
    if (range == 0)
        return 0;
    return TruncateToInt32(RoundHalfAwayFromZero((value - GetMinimum()) * GetPositionCount() / range));
}

// The way back from GetPositionOf, but not an exact one unless the range is a whole number:
// position 1 of 3 in a range of 2.5 is 0.83, whichever value led to it.
double CScrollBar::GetValueAt(int32_t position) const
{
    const int32_t count = GetPositionCount();
    return count > 0 ? GetMinimum() + (GetMaximum() - GetMinimum()) * position / count : GetMinimum();
}

// The page in positions instead of units of the value, as the native bar and GetThumb need it; 0
// when there is no range.
int32_t CScrollBar::GetNativePage() const
{
    const double range = GetMaximum() - GetMinimum();
    return range > 0 ? TruncateToInt32(RoundHalfAwayFromZero(GetPositionCount() * GetPage() / range)) : 0;
}

void CScrollBar::UpdateNativeInfo()
{
    const int32_t page = GetNativePage();
    SCROLLINFO info = {};
    info.cbSize = sizeof(info);
    info.fMask = SIF_RANGE | SIF_PAGE | SIF_POS | SIF_DISABLENOSCROLL;
    // Windows lets the position go no further than nMax - (nPage - 1), so the page is added here
    // to keep the last position within reach. With 1000 positions and a page of 200, nMax is 1199,
    // and 1199 - 199 is 1000 again.
    info.nMax = GetPositionCount() + std::max(page - 1, 0);
    info.nPage = page;
    info.nPos = GetPositionOf(GetValue());
    // FALSE keeps the native bar from drawing itself; the callers that change what shows ask for a
    // repaint themselves.
    SetScrollInfo(GetControlWindow(), SB_CTL, &info, FALSE);
    UpdateNativeEnabled();
}

void CScrollBar::ValuesChanged()
{
    UpdateNativeInfo();
    InvalidateRect(GetControlWindow(), nullptr, FALSE);
}

bool CScrollBar::IsNativeEnabled() const
{
    return CSystemControl::IsNativeEnabled() && GetMaximum() > GetMinimum();
}

// ---- the parts -------------------------------------------------------------------------------------------

double CScrollBar::GetLength() const
{
    return Along(RectSize(GetLayoutRect()));
}

// The thumb's length is the page's share of the track, and its start moves over what is left. On a
// bar of 232 the track is 200; with 151 positions and a page of 50 the range is 200, the length 50
// and the travel 150. At position 151 the start is 16 + 150 = 166, and the thumb ends at 216,
// where the last arrow begins.
CScrollBar::Thumb CScrollBar::GetThumb() const
{
    const int32_t count = GetPositionCount();
    if (count <= 0)
        return {};
    const double track = GetLength() - 2 * kArrow;
    const double page = GetNativePage();
    const double range = count + std::max(page - 1, 0.0);
    Thumb thumb;
    // A long content would make the thumb too small to grab, hence the least length. On a very
    // short bar that can exceed the track; the travel is then 0, not negative.
    thumb.length = std::max(kSmallestThumb, Floor(page / range * track));
    thumb.travel = std::max(track - thumb.length, 0.0);
    thumb.start = kArrow + thumb.travel * GetPositionOf(GetValue()) / count;
    return thumb;
}

int32_t CScrollBar::GetPositionAt(double thumbStart) const
{
    // Undoes the reckoning of the start in GetThumb. With a travel of 150 and 151 positions, a
    // start of 91 is a share of 0.5, thus 75.5 and position 76. A start beyond the track counts as
    // its nearer end, since a drag may lead there.
    const Thumb thumb = GetThumb();
    if (thumb.travel <= 0)
        return 0;
    const double share = std::clamp((thumbStart - kArrow) / thumb.travel, 0.0, 1.0);
    return TruncateToInt32(RoundHalfAwayFromZero(share * GetPositionCount()));
}

CPointD CScrollBar::GetPoint(LPARAM position) const
{
    // The macros keep the sign. While the mouse is captured the pointer can be left of the window
    // or above it, where coordinates are negative.
    return DeviceToView(
        CPointD{static_cast<double>(GET_X_LPARAM(position)), static_cast<double>(GET_Y_LPARAM(position))});
}

// The arrows are tested before the thumb, the last one first, so they win wherever the parts
// overlap on a short bar. They are found even on an idle bar; the thumb and the page areas are
// not.
CScrollBar::Part CScrollBar::HitTest(const CPointD& point) const
{
    const CPointD size = RectSize(GetLayoutRect());
    if (point.x < 0 || point.y < 0 || point.x >= size.x || point.y >= size.y)
        return Part::None;
    const double place = Along(point);
    const Thumb thumb = GetThumb();
    if (place >= GetLength() - kArrow)
        return Part::LineDown;
    if (place < kArrow)
        return Part::LineUp;
    if (thumb.length == 0)
        return Part::None;
    if (place < thumb.start)
        return Part::PageUp;
    return place < thumb.start + thumb.length ? Part::Thumb : Part::PageDown;
}

// ---- the mouse -------------------------------------------------------------------------------------------

LRESULT CScrollBar::OnLeftButtonDown(const MSG& message)
{
    const CPointD point = GetPoint(message.lParam);
    m_pressedPart = HitTest(point);
    if (m_pressedPart == Part::None)
        return 0;
    // The capture keeps moves and the release coming here when the pointer leaves the bar, and
    // losing it is what calls EndPress.
    SetCapture(message.hwnd);
    if (m_pressedPart == Part::Thumb) {
        m_thumb = m_thumbAtPress = GetThumb().start;
        // The pointer keeps its distance from the thumb's start, so that the thumb doesn't jump on
        // the first move: grabbed at 30 with its start at 16, it is 14, and a pointer at 80 puts
        // the start at 66.
        m_grabOffset = Along(point) - m_thumb;
    } else {
        // The first step comes at once and the timer brings the others. The timer starts before
        // the step, since the step's reports may end the life of the bar.
        SetTimer(message.hwnd, kRepeatTimer, kRepeatTime, nullptr);
        SendPart(m_pressedPart);
    }
    return 0;
}

void CScrollBar::SendPart(Part part)
{
    switch (part) {
    case Part::LineUp:
        return HandleCode(SB_LINEUP);
    case Part::LineDown:
        return HandleCode(SB_LINEDOWN);
    case Part::PageUp:
        return HandleCode(SB_PAGEUP);
    case Part::PageDown:
        return HandleCode(SB_PAGEDOWN);
    case Part::Thumb:
    case Part::None:
        return;
    }
}

// A timer message carries no pointer position, so the pointer is asked for. Steps pause while it
// is off the pressed part; paging thus stops once the thumb has come under the pointer. A tick
// that was still queued when the press ended does nothing, as SendPart ignores Part::None.
void CScrollBar::Repeat()
{
    POINT pointer;
    if (GetCursorPos(&pointer) && ScreenToClient(GetControlWindow(), &pointer) &&
        HitTest(DeviceToView(PointFromIntPoint(pointer))) == m_pressedPart)
        SendPart(m_pressedPart);
}

// Moves the thumb with the pointer, or back to where it was pressed when the pointer strays too
// far to the side. A change of position goes out as SB_THUMBPOSITION, so each is a finished
// gesture and not a part of a long one.
void CScrollBar::DragThumb(const CPointD& point)
{
    const double across = m_isVertical ? point.x : point.y;
    const double thickness = m_isVertical ? RectWidth(GetLayoutRect()) : RectHeight(GetLayoutRect());
    const bool isFarAway = across < -kDragDistance || across > thickness + kDragDistance;
    const double thumb = isFarAway ? m_thumbAtPress : Along(point) - m_grabOffset;
    if (thumb == m_thumb)
        return;
    m_thumb = thumb;
    // Small moves often stay within one position; they are kept in m_thumb but report nothing.
    if (const int32_t position = GetPositionAt(thumb); position != GetPositionOf(GetValue()))
        HandleCode(SB_THUMBPOSITION, position);
}

LRESULT CScrollBar::OnLeftButtonUp(const MSG&)
{
    const CMessengerWatch self(*this);
    if (m_pressedPart == Part::Thumb)
        HandleCode(SB_THUMBPOSITION, GetPositionAt(m_thumb));
    if (self.IsThere() && m_pressedPart != Part::None)
        ReleaseCapture();  // which ends the press
    return 0;
}

// Comes with WM_CAPTURECHANGED, whether the button was released or another window took the mouse.
// The exchange clears the press first, so a second call finds nothing to end.
void CScrollBar::EndPress()
{
    if (std::exchange(m_pressedPart, Part::None) == Part::None)
        return;
    KillTimer(GetControlWindow(), kRepeatTimer);
    HandleCode(SB_ENDSCROLL);
}

// ---- the menu --------------------------------------------------------------------------------------------

namespace {

struct ScrollCommand {
    const char* text;
    uint16_t code;
    bool endsGroup;
};

// The order matters: an entry's command number is the base + 1 + its index, and HandleCommand
// reckons back from it.
constexpr ScrollCommand kMenuCommands[] = {
    {"$$$/Velmar/Scrollbar/ScrollHere=Scroll Here", SB_THUMBPOSITION, true},
    {"$$$/Velmar/Scrollbar/Top=Top", SB_TOP, false},
    {"$$$/Velmar/Scrollbar/Bottom=Bottom", SB_BOTTOM, true},
    {"$$$/Velmar/Scrollbar/PageUp=Page Up", SB_PAGEUP, false},
    {"$$$/Velmar/Scrollbar/PageDown=Page Down", SB_PAGEDOWN, true},
    {"$$$/Velmar/Scrollbar/ScrollUp=Scroll Up", SB_LINEUP, false},
    {"$$$/Velmar/Scrollbar/ScrollDown=Scroll Down", SB_LINEDOWN, false},
};

}  // namespace

LRESULT CScrollBar::OnRightButtonUp(const MSG& message)
{
    const CPointD point = GetPoint(message.lParam);
    if (HitTest(point) == Part::None)
        return 0;
    // Kept until HandleCommand runs. It is the position that puts the thumb's start, not its
    // middle, at the pointer.
    m_menuPosition = GetPositionAt(Along(point));

    CMenu menu(kMenu_ScrollBarContext);
    uint32_t command = kScrollBar_CommandBase;
    for (const auto& item : kMenuCommands) {
        menu.Add<CCommandItem>(item.text, ++command, CKeyCommand(), kMenuItem_DontAsk | kMenuItem_Enabled);
        if (item.endsGroup)
            menu.Add<CSeparatorItem>();
    }
    menu.Popup(this, {CEventRecord::FromCursor(false), kMouseButton_Context, kMessage_MouseUp});
    return 0;
}

bool CScrollBar::HandleCommand(CCommandMessage& message)
{
    // Unsigned, so a command below the first entry's wraps round to a huge index and fails the
    // same check as one above the last.
    const uint32_t index = message.GetWhat() - kScrollBar_CommandBase - 1;
    if (index >= std::size(kMenuCommands))
        return CSystemControl::HandleCommand(message);
    // The position counts only for SB_THUMBPOSITION; HandleCode ignores it for the other entries.
    HandleCode(kMenuCommands[index].code, m_menuPosition);
    return true;
}

// ---- other messages --------------------------------------------------------------------------------------

LRESULT CScrollBar::OnOtherMessage(const MSG& message)
{
    switch (message.message) {
    case WM_ERASEBKGND:
        // Nothing is erased beforehand, as Paint fills the whole bar.
        return TRUE;
    case WM_PRINTCLIENT:
        Paint(reinterpret_cast<HDC>(message.wParam));
        return 0;
    case WM_TIMER:
        Repeat();
        return 0;
    case WM_MOUSEMOVE:
        if (m_pressedPart == Part::Thumb)
            DragThumb(GetPoint(message.lParam));
        return 0;
    case WM_CAPTURECHANGED:
        EndPress();
        return 0;
    default:
        return CallDefault(message);
    }
}

// ---- a step ----------------------------------------------------------------------------------------------

bool CScrollBar::HandleScroll(uint16_t code, int32_t position)
{
    HandleCode(code, position);
    return true;
}

// Turns a scroll code into a new value. A call that arrives while another is under way, for
// instance from code that is getting a report, is dropped.
void CScrollBar::HandleCode(uint16_t code, int32_t position)
{
    if (m_isHandling)
        return;
    // Clears the flag on every way out, unless a report has destroyed the bar. It is made after
    // the check above, so a dropped call can't clear the flag of the one under way.
    struct Handling {
        CScrollBar& bar;
        CMessengerWatch watch{bar};
        ~Handling()
        {
            if (watch.IsThere())
                bar.m_isHandling = false;
        }
    } const handling{*this};
    m_isHandling = true;

    double value = GetValue();
    switch (code) {
    case SB_LINEUP:
        value -= GetButtonIncrement();
        break;
    case SB_LINEDOWN:
        value += GetButtonIncrement();
        break;
    case SB_PAGEUP:
        value -= GetPageIncrement();
        break;
    case SB_PAGEDOWN:
        value += GetPageIncrement();
        break;
    case SB_THUMBPOSITION:
    case SB_THUMBTRACK:
        value = GetValueAt(position);
        break;
    case SB_TOP:
        value = GetMinimum();
        break;
    case SB_BOTTOM:
        value = GetMaximum();
        break;
    default:
        // SB_ENDSCROLL comes here: it forgets where a gesture began and leaves the value alone.
        m_gestureStart.reset();
        return;
    }
    // Clamping turns a step beyond an end into one that stops there. Only SB_THUMBTRACK keeps the
    // gesture open for the next call.
    SetValueInGesture(m_values.Clamp(value), code == SB_THUMBTRACK);
}

// Stores the value and reports the stages of the gesture. A step from 20 to 36 gives begin at 20,
// live 36, committed 36 and end. When tracking goes from 20 to 30 to 36 and is then let go, begin
// comes once, live twice, and the commit compares 36 with 20; back at 20, nothing is committed.
void CScrollBar::SetValueInGesture(double value, bool goesOn)
{
    const double previous = GetValue();
    const double start = m_gestureStart.value_or(previous);
    // All state is written before the first report, so that its receivers find the new value and
    // nothing has to be stored once the bar may be gone.
    m_values.value = value;
    if (value != previous) {
        UpdateNativeInfo();
        RedrawNative();
    }
    const bool begins = !m_gestureStart;
    m_gestureStart = goesOn ? std::optional(start) : std::nullopt;
    const CMessengerWatch self(*this);
    if (begins)
        ReportValue(kValue_TrackBegin, start, start, start);
    if (self.IsThere() && value != previous)
        ReportValue(kValue_TrackLive, value, previous, start);
    if (goesOn)
        return;
    if (self.IsThere() && value != start)
        ReportValue(kValue_Committed, value, start, start);
    if (self.IsThere())
        ReportValue(kValue_TrackEnd, value, previous, start);
}

// ---- painting --------------------------------------------------------------------------------------------

LRESULT CScrollBar::OnPaint(const MSG& message)
{
    const CPaintRequest request(message.hwnd);
    Paint(request.GetDC());
    return 0;
}

void CScrollBar::Paint(HDC dc)
{
    const CPointD size = RectSize(GetLayoutRect());
    const Thumb thumb = GetThumb();
    const auto& theme = CDrawTools::Get();
    CWrapperPort port(dc);
    // What follows is in view units; the matrix brings it to device pixels, as DeviceToView does
    // the other way for the mouse.
    const stSetTemporaryGDIMatrix scale(port, GetScaleFactor());
    CSkinBuffer buffer(port, {0, 0, size.x, size.y},
                       theme.GetColour(thumb.length > 0 ? kColour_ScrollBar : kColour_IdleScrollBar));
    // An idle bar is a plain field without thumb or arrows.
    if (thumb.length == 0)
        return;

    // Shapes are made for a vertical bar, and turned over for a horizontal one.
    const auto thickness = static_cast<float>(m_isVertical ? size.x : size.y);
    const auto length = static_cast<float>(GetLength());
    // Swaps x and y: the point (3, 40) becomes (40, 3).
    const Gdiplus::Matrix turn(0, 1, 1, 0, 0, 0);
    const auto fill = [&](Gdiplus::GraphicsPath& shape, ThemeColour colour) {
        if (!m_isVertical)
            shape.Transform(&turn);
        buffer.Fill(shape, theme.GetColour(colour));
    };

    constexpr float kInset = 2;
    const auto start = static_cast<float>(thumb.start) + kInset;
    const auto end = static_cast<float>(thumb.start + thumb.length) - kInset;
    // The diameter of the rounding. A bar 16 thick gets 12, which makes each end of a long thumb a
    // half circle; the shortest thumb, 10 long, has only 6 between its insets and gets 6, as
    // larger arcs would overlap.
    const float corner = std::min(thickness - 2 * kInset, end - start);
    const float right = thickness - kInset - corner;
    Gdiplus::GraphicsPath face;
    // Each arc is joined to the one before by a straight line, so the four have to follow each
    // other round the thumb.
    face.AddArc(kInset, start, corner, corner, 180, 90);
    face.AddArc(right, start, corner, corner, 270, 90);
    face.AddArc(right, end - corner, corner, corner, 0, 90);
    face.AddArc(kInset, end - corner, corner, corner, 90, 90);
    face.CloseFigure();
    fill(face, kColour_ScrollBarThumb);

    const auto fillArrow = [&](float apex, float base) {
        const Gdiplus::PointF corners[] = {{thickness / 2, apex}, {thickness - kInset, base}, {kInset, base}};
        Gdiplus::GraphicsPath arrow;
        arrow.AddPolygon(corners, 3);
        fill(arrow, kColour_ScrollBarArrow);
    };
    constexpr auto kArrowLength = static_cast<float>(kArrow);
    // The first arrow points to the bar's start, from a base at 14 to an apex at 2. The last is
    // its mirror image: on a bar of 232 the base is at 218 and the apex at 230.
    fillArrow(kInset, kArrowLength - kInset);
    fillArrow(length - kInset, length - kArrowLength + kInset);
}

// ---- the layout ------------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CScrollBar> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CScrollBar")
    {
    }
    void FindDefaultSize(CLayoutContext& context) override
    {
        // Before the general defaults, so that those find the bar's own size already there.
        SetDefaultBarSize(context, GetScrollbarThickness());
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CScrollBar>(parent, GetLayoutPlacement(context, parent),
                                     static_cast<uint32_t>(context.GetInteger("slider_orientation")),
                                     GetLayoutScrollbarValues(context));
    }
};
static CPaneBuilder<CScrollBar> s_scrollBarBuilder;

}  // namespace Velmar

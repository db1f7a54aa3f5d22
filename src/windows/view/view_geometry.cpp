// Where views lie: how they follow their parents, and how their coordinates turn into others.

#include "foundation/math/rectangles.h"
#include "windows/pane/pane.h"
#include "windows/view/view.h"
#include "windows/window/window.h"

namespace Velmar {
namespace {

// How a view is bound to its parent along one axis.
struct AxisBinding {
    bool isSizeable, isCentred;
    bool atLow, atHigh;    // the low edge wins where both are set
    bool pinLow, pinHigh;  // the edge of the bounds that stays
    bool isScrollable;
    bool limitLow, limitHigh;  // where a small content stands, else in the middle
};

AxisBinding HorizontalBinding(uint32_t binding)
{
    const auto has = [binding](uint32_t bit) { return (binding & bit) != 0; };
    // The values must stand in the order of the fields of AxisBinding, as nothing else ties them
    // together. The same holds for the vertical axis, and from there on both axes share the same
    // functions.
    return {has(kBind_XSizeable),   has(kBind_XCenter),   has(kBind_Left),
            has(kBind_Right),       has(kBind_PinLeft),   has(kBind_PinRight),
            has(kBind_XScrollable), has(kBind_LimitLeft), has(kBind_LimitRight)};
}

AxisBinding VerticalBinding(uint32_t binding)
{
    const auto has = [binding](uint32_t bit) { return (binding & bit) != 0; };
    return {has(kBind_YSizeable),   has(kBind_YCenter),  has(kBind_Top),
            has(kBind_Bottom),      has(kBind_PinTop),   has(kBind_PinBottom),
            has(kBind_YScrollable), has(kBind_LimitTop), has(kBind_LimitBottom)};
}

// The parent's edges have moved by the delta to where they are now.
Span FollowCentre(const Span& own, const Span& delta, const Span& parent, const AxisBinding& binding)
{
    const double centre = parent.GetCentre();
    double lowGrowth = 0;  // of the parent's two halves
    double highGrowth = 0;
    if (binding.isSizeable) {
        // The delta is taken off to get the parent's former edges. A parent that went from 0..100
        // to 0..140 had halves of 50 and has halves of 70, so each growth is 20.
        const Span before{parent.low - delta.low, parent.high - delta.high};
        lowGrowth = (centre - parent.low) - (before.GetCentre() - before.low);
        highGrowth = (parent.high - centre) - (before.high - before.GetCentre());
    }
    // Bound to an edge, the view lies against the centre on that side, and grows with that half
    // alone. With the centre at 70, growths of 20 and a length of 30, it takes 20..70 at the low
    // side or 70..120 at the high side.
    if (binding.atLow)
        return {centre - (lowGrowth + own.GetLength()), centre};
    if (binding.atHigh)
        return {centre, centre + own.GetLength() + highGrowth};
    // Without an edge it takes the growth of both halves: 20 + 20 + 30 gives 70, and so 35..105
    // around the centre 70. Only the length of the old span counts, not its place.
    const double length = lowGrowth + highGrowth + own.GetLength();
    const double low = centre - length / 2;
    return {low, low + length};
}

Span FollowEdges(const Span& own, const Span& delta, const AxisBinding& binding)
{
    if (binding.isSizeable) {
        // An edge binding lets just that edge follow, and without one both do. For 10..60 and a
        // delta of 5 and 40, the low binding gives 15..60, the high one 10..100, and none 15..100.
        const bool lowFollows = binding.atLow || !binding.atHigh;
        const bool highFollows = !binding.atLow;
        return {own.low + (lowFollows ? delta.low : 0), own.high + (highFollows ? delta.high : 0)};
    }
    // The length stays, and the view moves with the edge that it is bound to. For 10..60 and a
    // delta of 5 and 40 that is 15..65 at the low edge, 50..100 at the high one, and no move
    // without either.
    const double distance = binding.atLow ? delta.low : binding.atHigh ? delta.high : 0;
    return {own.low + distance, own.high + distance};
}

Span FollowAxis(const Span& own, const Span& delta, const Span& parent, const AxisBinding& binding)
{
    return binding.isCentred ? FollowCentre(own, delta, parent, binding) : FollowEdges(own, delta, binding);
}

// In the view's own coordinates. The length changes by delta.high - delta.low in every case, and
// the pins decide which edge takes it up: 0..100 with a delta of 5 and 25 becomes 5..125 with both
// pins, -20..100 with the high one, else 0..120.
Span ResizeBounds(const Span& bounds, const Span& delta, const AxisBinding& binding)
{
    if (binding.pinLow && binding.pinHigh)
        return {bounds.low + delta.low, bounds.high + delta.high};
    if (binding.pinHigh)
        return {bounds.low + (delta.low - delta.high), bounds.high};
    return {bounds.low, bounds.high + (delta.high - delta.low)};
}

Span Moved(const Span& span, double distance)
{
    return {span.low + distance, span.high + distance};
}

// The bounds are the visible part, the layout is the content, and the image is the range within
// which the bounds may move.
struct ScrolledAxis {
    Span bounds, image, layout;

    void Fit(const AxisBinding& binding, bool keepBounds)
    {
        if (!binding.isScrollable) {
            // Without scrolling the content is just what is visible, so the layout takes each
            // change of the size on to the subviews.
            image = layout = bounds;
            return;
        }
        image = layout;
        const double room = bounds.GetLength() - layout.GetLength();
        // A content smaller than the view gets an image as long as the bounds, with the spare room
        // around it. With bounds 0..100 and layout 0..60 the room is 40; centred, 20 of it goes
        // before, and the image is -20..80.
        if (room > 0) {
            const double before = binding.limitLow ? 0 : binding.limitHigh ? room : room * 0.5;
            image.low = layout.low - before;
            image.high = image.low + bounds.GetLength();
        }
        // The image is now at least as long as the bounds, so they can stick out at one end at
        // most, and one move brings them back inside.
        if (image.low > bounds.low)
            MoveBounds(image.low - bounds.low, keepBounds);
        else if (bounds.high > image.high)
            MoveBounds(image.high - bounds.high, keepBounds);
    }

    void MoveBounds(double distance, bool keepBounds)
    {
        // Either way the bounds shift by the same distance against the content. In the example
        // above the distance is -20: the bounds become -20..80, or they stay at 0..100 while the
        // image becomes 0..100 and the layout 20..80.
        if (keepBounds) {
            image = Moved(image, -distance);
            layout = Moved(layout, -distance);
        } else {
            bounds = Moved(bounds, distance);
        }
    }
};

}  // namespace

// ---- the frame ----

CRectD CView::GetFrame() const
{
    // The position is in the parent's coordinates, and the size is that of the bounds, so
    // scrolling the bounds does not change the frame.
    return {m_position.x, m_position.y, m_position.x + RectWidth(m_bounds),
            m_position.y + RectHeight(m_bounds)};
}

void CView::SetFrame(const CRectD& frame)
{
    ChangeFrame(frame - GetFrame());
}

void CView::SetSize(double width, double height)
{
    // Left and top do not move; the right and bottom edges take the whole difference.
    ChangeFrame({0, 0, width - RectWidth(m_bounds), height - RectHeight(m_bounds)});
}

void CView::ChangeFrame(const CRectD& delta)
{
    if (delta == CRectD{})
        return;
    // Invalidated before and after the change, as both the place that the view leaves and the one
    // that it takes need drawing.
    if (IsVisible())
        Invalidate();
    // The position must be set first, because FrameChanged builds the bounds from it for views in
    // port coordinates.
    m_position = m_position + TopLeft(delta);
    FrameChanged(delta);
    if (IsVisible())
        Invalidate();
}

void CView::FrameChanged(const CRectD& delta)
{
    // Kept because UpdateImageRect overwrites the layout, and the subviews follow the difference
    // between the two. It must therefore run before LayoutRectChanged.
    const CRectD before = m_layout;
    if (m_binding & kBind_PortCoordinates) {
        const CPointD size = RectSize(m_bounds) + RectSize(delta);
        m_bounds = RectFromCorners(m_position, m_position + size);
        if (const CView* enclosing = GetEnclosingView())
            m_bounds = MoveRect(m_bounds, enclosing->GetOriginInPort());
    } else {
        m_bounds = RectFromSpans(
            ResizeBounds(HorizontalSpan(m_bounds), HorizontalSpan(delta), HorizontalBinding(m_binding)),
            ResizeBounds(VerticalSpan(m_bounds), VerticalSpan(delta), VerticalBinding(m_binding)));
    }
    UpdateImageRect();
    LayoutRectChanged(before);
}

void CView::FollowParent(const CRectD& delta)
{
    const CRectD before = RectFromCorners(m_position, m_position + RectSize(m_bounds));
    // Centring needs the place of the parent's centre; following the edges needs the delta alone.
    // The parent has set its new layout before LayoutRectChanged gets here.
    const CRectD parent = m_binding & (kBind_XCenter | kBind_YCenter) ? GetParentLayoutRect() : CRectD{};
    const CRectD frame = RectFromSpans(FollowAxis(HorizontalSpan(before), HorizontalSpan(delta),
                                                  HorizontalSpan(parent), HorizontalBinding(m_binding)),
                                       FollowAxis(VerticalSpan(before), VerticalSpan(delta),
                                                  VerticalSpan(parent), VerticalBinding(m_binding)));
    m_position = TopLeft(frame);
    // From here the change goes on down: FrameChanged fits this view's layout and passes its delta
    // to the subviews, which follow in the same way.
    FrameChanged(frame - before);
}

void CView::LayoutRectChanged(const CRectD& old)
{
    const CRectD delta = m_layout - old;
    for (size_t i = 0; i < CountSubviews(); ++i)
        GetSubview(i)->FollowParent(delta);
}

void CView::UpdateImageRect()
{
    const bool keepBounds = HasOption(kView_BigCoordinates);
    ScrolledAxis x{HorizontalSpan(m_bounds), HorizontalSpan(m_image), HorizontalSpan(m_layout)};
    ScrolledAxis y{VerticalSpan(m_bounds), VerticalSpan(m_image), VerticalSpan(m_layout)};
    x.Fit(HorizontalBinding(m_binding), keepBounds);
    y.Fit(VerticalBinding(m_binding), keepBounds);
    // Fitting may have moved any of the three, so all are written back. The subviews are not told
    // here; that is left to the caller.
    m_bounds = RectFromSpans(x.bounds, y.bounds);
    m_image = RectFromSpans(x.image, y.image);
    m_layout = RectFromSpans(x.layout, y.layout);
}

CPointD CView::GetMaximumSize() const
{
    constexpr double kUnlimited = std::numeric_limits<double>::max();
    return {kUnlimited, kUnlimited};
}

// ---- coordinates ----

CPointD CView::LocalToParent(const CPointD& point) const
{
    return point + GetOriginInParent();
}
CPointD CView::ParentToLocal(const CPointD& point) const
{
    return point - GetOriginInParent();
}
CPointD CView::LocalToPort(const CPointD& point) const
{
    return point + GetOriginInPort();
}
CPointD CView::PortToLocal(const CPointD& point) const
{
    return point - GetOriginInPort();
}
CRectD CView::LocalToPort(const CRectD& rect) const
{
    return MoveRect(rect, GetOriginInPort());
}
CRectD CView::PortToLocal(const CRectD& rect) const
{
    return MoveRect(rect, -GetOriginInPort());
}

float CView::GetScaleFactor() const
{
    const CWindow* window = GetWindow();
    return window ? window->GetScaleFactor() : 1.0f;
}

CPointD CView::ViewToDevice(const CPointD& point) const
{
    const double scale = GetScaleFactor();
    return {point.x * scale, point.y * scale};
}

CRectD CView::ViewToDevice(const CRectD& rect) const
{
    const double scale = GetScaleFactor();
    return {rect.left * scale, rect.top * scale, rect.right * scale, rect.bottom * scale};
}

CPointD CView::DeviceToView(const CPointD& point) const
{
    const double scale = GetScaleFactor();
    // A scale of zero would divide by zero, so the point is then returned as it is.
    return scale > 0 ? CPointD{point.x / scale, point.y / scale} : point;
}

CRectD CView::DeviceToView(const CRectD& rect) const
{
    const double scale = GetScaleFactor();
    if (!(scale > 1))
        return rect;
    const double units = 1 / scale;
    return {rect.left * units, rect.top * units, rect.right * units, rect.bottom * units};
}

CPointD CView::GetDeviceOriginInPort() const
{
    // The origin is scaled before the port's screen position is added, as that one is not scaled.
    // With scale 2, the origin (30, 20) and the screen position (100, 50) the sum is (160, 90).
    const CPointD origin = ViewToDevice(GetOriginInPort());
    return m_port ? origin + m_port->GetScreenPosition() : origin;
}

CPointD CView::ViewToPortPoint(const CPointD& point) const
{
    return ViewToDevice(point) + GetDeviceOriginInPort();
}

CPointD CView::PortToViewPoint(const CPointD& point) const
{
    // Undoes ViewToPortPoint in the reverse order: the device origin goes off first, then the
    // scale. With the origin (160, 90) and scale 2, (170, 100) turns back into (5, 5).
    return DeviceToView(point - GetDeviceOriginInPort());
}

// ---- another scale ----

void CView::ScaleChanged(float oldScale, float newScale)
{
    // The view itself comes before its subviews, so they are told when their parent has already
    // taken the new scale.
    SetWorldScale(oldScale, newScale);
    for (size_t i = 0; i < CountSubviews(); ++i)
        GetSubview(i)->ScaleChanged(oldScale, newScale);
}

void CView::SetWorldScale(float, float)
{
    Invalidate();
}

}  // namespace Velmar

/*
 * Converts between a value and a whole-unit place of the thumb on a straight track, and draws and
 * hit-tests the slider by that place. The measurements come from the shape that fits the look, and
 * MakePart turns them into rectangles, so one set of numbers serves all four orientations.
 * GetPosition and GetValueAt share GetTravel and the optional mapping; hits, redraws, the tick and
 * the thumb all build on them. The track's colours are kept in m_ramp until the fill is
 * invalidated or the length changes. The last part reads look and size from a layout and builds
 * the pane.
 */
#include "controls/slider/tarvik_slider.h"

#include "drawing/skin/widget_skin.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "imaging/kernels/convert.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>

namespace Velmar {

namespace {

// Along the track from its ends, or from the thumb's position; across it from the edge that the thumb stands
// on.
struct SliderShape {
    double thickness;
    // In each shape this is twice travelInset plus 1 (13 with 6, 17 with 8, 9 with 4). Keep it so:
    // a length computed for n positions then gives a travel of exactly n.
    double thumbLength;
    // With thumbAfter, the reach of the thumb for hits and drawing. It may be less than
    // thumbLength: the standard thumb covers 5.5 on each side, 11 of its 13 units.
    double thumbBefore;
    double thumbAfter;
    Span thumbBand;
    double travelInset;
    double trackInset;
    Span trackBand;
    double capEnd;  // the groove's caps reach from the track's ends to here
    // Equal to travelInset in each shape, so that the colour at a place on the ramp is the one for
    // the thumb's position there.
    double fillInset;
    Span fillBand;
    ThemeIcon thumbIcons[4];  // which point up, down, to the left and to the right
    // Kept apart from thumbBefore because the icon's extent comes from its picture, not from this
    // table.
    double iconBefore;
    double iconBand;       // where it begins
    Span swatchBand = {};  // of the colour on the icon, where there is room for it
};

constexpr SliderShape kStandardShape = {
    .thickness = 12,
    .thumbLength = 13,
    .thumbBefore = 5.5,
    .thumbAfter = 5.5,
    .thumbBand = {0, 10},
    .travelInset = 6,
    .trackInset = 4,
    .trackBand = {3, 7},
    .capEnd = 6,
    .fillInset = 6,
    .fillBand = {4, 6},
    .thumbIcons = {kIcon_SliderUpButtonSm, kIcon_SliderDnButtonSm, kIcon_SliderLfButtonSm,
                   kIcon_SliderRtButtonSm},
    .iconBefore = 3,
    .iconBand = 1,
};

constexpr SliderShape kLargeShape = {
    .thickness = 16,
    .thumbLength = 17,
    .thumbBefore = 7.5,
    .thumbAfter = 7.5,
    .thumbBand = {0, 15},
    .travelInset = 8,
    .trackInset = 6,
    .trackBand = {5, 9},
    .capEnd = 8,
    .fillInset = 8,
    .fillBand = {6, 8},
    .thumbIcons = {kIcon_SliderUpButtonLg, kIcon_SliderDnButtonLg, kIcon_SliderLfButtonLg,
                   kIcon_SliderRtButtonLg},
    .iconBefore = 4,
    .iconBand = 0,
};

// The one shape with a swatch band; DrawThumb leaves the swatch out for the others.
constexpr SliderShape kBlockShape = {
    .thickness = 16,
    .thumbLength = 9,
    .thumbBefore = 4,
    .thumbAfter = 5,
    .thumbBand = {0, 16},
    .travelInset = 4,
    .trackInset = 3,
    .trackBand = {6, 10},
    .capEnd = 4,
    .fillInset = 4,
    .fillBand = {7, 9},
    .thumbIcons = {kIcon_Slider2UpButton, kIcon_Slider2DnButton, kIcon_Slider2LfButton,
                   kIcon_Slider2RtButton},
    .iconBefore = 4,
    .iconBand = 0,
    .swatchBand = {4, 14},
};

constexpr SliderShape kHalvestShape = {
    .thickness = 12,
    .thumbLength = 13,
    .thumbBefore = 6,
    .thumbAfter = 7,
    .thumbBand = {0, 12},
    .travelInset = 6,
    .trackInset = 4,
    .trackBand = {3, 9},
    .capEnd = 7,
    .fillInset = 6,
    .fillBand = {6, 8},
    .thumbIcons = {kIcon_Slider3UpButton, kIcon_Slider3DnButton, kIcon_Slider3LfButton,
                   kIcon_Slider3RtButton},
    .iconBefore = 6,
    .iconBand = 0,
};

const SliderShape& GetShape(const SliderLook& look)
{
    // The size matters to the standard look alone. A style that isn't known is treated as standard
    // too.
    switch (look.style) {
    case kSlider_Block:
        return kBlockShape;
    case kSlider_Halvest:
        return kHalvestShape;
    default:
        return look.size == kControlSize_Large ? kLargeShape : kStandardShape;
    }
}

// How many whole values there are.
double CountValues(double minimum, double maximum)
{
    // Both ends count: 0 to 100 gives 101. The absolute value lets the minimum be the larger one.
    return Abs(RoundHalfAwayFromZero(maximum) - RoundHalfAwayFromZero(minimum)) + 1;
}

double GetLengthForPositions(double positions, const SliderLook& look)
{
    // There is one step fewer than there are positions, and the rest is room for the thumb: 101
    // positions with the standard thumb need 100 + 13 = 113 units.
    return std::max(positions - 1, 0.0) + look.GetThumbLength();
}

ThemePicture GetGroovePicture(const SliderLook& look, bool isHorizontal)
{
    const int32_t first = isHorizontal ? kPicture_SliderGrooveLeft : kPicture_SliderGrooveTop;
    // The picture numbers must keep their order: the same distance between one style and the next
    // for both directions, and the three pieces of a groove in a row, since DrawFill adds 0 to 2
    // to the result.
    constexpr int32_t kPerStyle = kPicture_Slider2GrooveLeft - kPicture_SliderGrooveLeft;
    const uint32_t style = look.style <= kSlider_Halvest ? look.style : kSlider_Standard;
    return static_cast<ThemePicture>(first + static_cast<int32_t>(style) * kPerStyle);
}

}  // namespace

double SliderLook::GetThumbLength() const
{
    return GetShape(*this).thumbLength;
}

double SliderLook::GetThickness() const
{
    return GetShape(*this).thickness;
}

uint32_t SliderFill::GetColourAt(double share) const
{
    // Custom colours without a function fall through to the grey below, as do no fill and kinds
    // that aren't known.
    if (kind == kSliderFill_Custom && custom)
        return custom(share);
    if (kind < kSliderFill_SolidRGB || kind > kSliderFill_GradientHSV)
        return 0x808080;
    const bool isGradient = kind >= kSliderFill_GradientRGB;
    // Mixes one byte of the two colours. A gradient needs a share from 0 to 1, because the cast to
    // a byte doesn't clamp. Black to white at 0.5 gives 127.5, rounded to 128.
    const auto component = [&](int shift) {
        const double from = first >> shift & 0xFF;
        const double to = second >> shift & 0xFF;
        return static_cast<uint8_t>(isGradient ? RoundHalfAwayFromZero(from * (1 - share) + to * share)
                                               : from);
    };
    uint8_t red = component(16);
    uint8_t green = component(8);
    uint8_t blue = component(0);
    // The mixing was done on hue, saturation and brightness; only the result is converted, in
    // place. A gradient's hue therefore runs straight from the first number to the second and
    // doesn't take the shorter way round the colour circle.
    if (kind == kSliderFill_SolidHSV || kind == kSliderFill_GradientHSV)
        PixHSBToRGB(red, green, blue);
    const uint32_t colour = static_cast<uint32_t>(red << 16 | green << 8 | blue);
    const bool isSubtractive = kind == kSliderFill_SolidCMY || kind == kSliderFill_GradientCMY;
    // Cyan, magenta and yellow are the complements of red, green and blue: full cyan, 0xFF0000,
    // becomes 0x00FFFF.
    return isSubtractive ? colour ^ 0xFFFFFF : colour;
}

CTarvikSlider::CTarvikSlider(CView& enclosingView, const ViewPlacement& placement, const SliderLook& look,
                             const SliderValues& values)
    : CCustomSlider(enclosingView, placement, values.Clamped())
    , m_look(look)
{
}

void CTarvikSlider::SetFill(const SliderFill& fill)
{
    m_look.fill = fill;
    InvalidateFill();
}

void CTarvikSlider::InvalidateFill()
{
    // DrawRamp rebuilds the colours only when there are none or the length differs, so a changed
    // fill would go unseen without this.
    m_ramp = nullptr;
    InvalidateVisible();
}

void CTarvikSlider::SetTicks(std::optional<double> value)
{
    m_look.tick = value;
    InvalidateVisible();
}

void CTarvikSlider::SetValueMapper(const SliderMapping& mapping)
{
    // Both functions must be set, as they are called without a check, and each should undo the
    // other. The value stays as it is; only the thumb's place for it changes.
    m_mapping = mapping;
    InvalidateVisible();
}

// ---- where the parts lie ---------------------------------------------------------------------------------

bool CTarvikSlider::IsReversed() const
{
    return m_look.orientation == kControlOrient_Right || m_look.orientation == kControlOrient_Down;
}

CPointD CTarvikSlider::GetSizeForRange(double fewest, double most) const
{
    // The limits apply to the number of positions, not to the length. A standard slider from 0 to
    // 1000 asks for at least 101 positions, 113 units, and prefers 201, 213 units.
    const double positions = std::clamp(CountValues(GetMinimum(), GetMaximum()), fewest, most);
    const double length = GetLengthForPositions(positions, m_look);
    const double thickness = m_look.GetThickness();
    return IsHorizontal() ? CPointD{length, thickness} : CPointD{thickness, length};
}

Span CTarvikSlider::GetAxis() const
{
    return IsHorizontal() ? HorizontalSpan(GetLayoutRect()) : VerticalSpan(GetLayoutRect());
}

CRectD CTarvikSlider::MakePart(double start, double end, const Span& band) const
{
    const CRectD& area = GetLayoutRect();
    const Span across = IsHorizontal() ? VerticalSpan(area) : HorizontalSpan(area);
    // The band is counted from the edge that the thumb stands on. In an area from 20 to 32, the
    // band 3 to 7 lies at 25 to 29, or at 23 to 27 when reversed.
    const Span part = IsReversed() ? Span{across.low + band.low, across.low + band.high}
                                   : Span{across.high - band.high, across.high - band.low};
    return IsHorizontal() ? RectFromSpans({start, end}, part) : RectFromSpans(part, {start, end});
}

CRectD CTarvikSlider::GetTrack() const
{
    const SliderShape& shape = GetShape(m_look);
    const Span axis = GetAxis();
    return MakePart(axis.low + shape.trackInset, axis.high - shape.trackInset, shape.trackBand);
}

CRectD CTarvikSlider::GetThumb(int32_t position) const
{
    const SliderShape& shape = GetShape(m_look);
    return MakePart(position - shape.thumbBefore, position + shape.thumbAfter, shape.thumbBand);
}

bool CTarvikSlider::IsOnThumb(const CPointD& point) const
{
    // The point is rounded down to the unit that it lies in, which suits the whole units of the
    // region.
    return CBRVRegion(GetThumb()).ContainsPoint({Floor(point.x), Floor(point.y)});
}

// ---- values and positions --------------------------------------------------------------------------------

CTarvikSlider::Travel CTarvikSlider::GetTravel() const
{
    const double inset = GetShape(m_look).travelInset;
    const Span axis = GetAxis();
    const int32_t start = TruncateToInt32(axis.low + inset);
    // The thumb's position is a unit with a width of its own, hence the 1 less at the far end: an
    // axis from 0 to 113 with an inset of 6 gives 6 to 106. Where the slider is too short, the
    // travel shrinks to its start instead of turning round.
    return {start, std::max(start, TruncateToInt32(axis.high - inset - 1))};
}

int32_t CTarvikSlider::GetPosition(double value) const
{
    const auto [start, end] = GetTravel();
    // An empty range has no share to compute; the division below would be by zero.
    if (GetMaximum() == GetMinimum())
        return start;
    const double share = m_mapping ? std::clamp(m_mapping->toShare(value), 0.0, 1.0)
                                   : (value - GetMinimum()) / (GetMaximum() - GetMinimum());
    // With values from 0 to 255 on a travel from 6 to 106, the value 25 has a share of 0.098,
    // which is 9.8 units, so it stands at 16.
    return start + TruncateToInt32(RoundHalfAwayFromZero((end - start) * share));
}

// Where the thumb is back at its start, so is the value: a click on the thumb changes nothing.
double CTarvikSlider::GetValueAt(const CPointD& handle, double startValue) const
{
    const auto [start, end] = GetTravel();
    const int32_t position = std::clamp(TruncateToInt32(Along(handle)), start, end);
    // On the travel from 6 to 106 with values from 0 to 255, the value 25 stands at 16, but 16
    // computed back is 25.5. The check also covers a travel of a single unit, where the divisions
    // below would be by zero.
    if (position == GetPosition(startValue))
        return startValue;
    if (m_mapping)
        return m_values.Clamp(m_mapping->toValue(double(position - start) / (end - start)));
    return GetMinimum() + (GetMaximum() - GetMinimum()) * (position - start) / (end - start);
}

void CTarvikSlider::ValueMoved(double previous)
{
    constexpr double kEdge = 5;  // beyond which the thumb's smooth edge doesn't reach
    // The new value must be set before this is called, since only the old one is passed in.
    const int32_t from = GetPosition(previous);
    const int32_t to = GetPosition(GetValue());
    if (from == to)
        return;
    // Both places are redrawn, the old one to uncover the track. A change too small to move the
    // thumb by a unit redraws nothing.
    CBRVRegion region(GrowRect(GetThumb(from), kEdge));
    region.UnionWith(CBRVRegion(GrowRect(GetThumb(to), kEdge)));
    InvalidateRegion(region);
}

// ---- the pointer and the keys ----------------------------------------------------------------------------

bool CTarvikSlider::IsOnTrack(const CPointD& point) const
{
    constexpr double kMargin = 2;
    const Span axis = GetAxis();
    // In a pane that is thicker than the slider, only this strip along the thumb's edge responds.
    // In one that fits exactly, the intersection cuts the margin off again.
    const CRectD band = MakePart(axis.low, axis.high, {0, m_look.GetThickness() + kMargin});
    return CBRVRegion(IntersectRects(band, GetLayoutRect())).ContainsPoint({Floor(point.x), Floor(point.y)});
}

bool CTarvikSlider::IsNearTrack(const CPointD& point) const
{
    constexpr CPointD kTolerance = {100, 50};  // along the track and across it
    const double x = IsHorizontal() ? kTolerance.x : kTolerance.y;
    const double y = IsHorizontal() ? kTolerance.y : kTolerance.x;
    const CRectD& bounds = GetBounds();
    // The right and bottom edges lie just outside the bounds, hence the 1 less: a horizontal
    // slider from 0 to 113 accepts x from -100 to 212.
    return point.x >= bounds.left - x && point.x <= bounds.right + x - 1 && point.y >= bounds.top - y &&
           point.y <= bounds.bottom + y - 1;
}

CPointD CTarvikSlider::GetGrabDistance(const CPointD& point) const
{
    if (!IsOnThumb(point))
        return {};
    const double position = GetPosition(GetValue());
    // Leads from the pointer to the thumb's position, so that a thumb seized at its side needn't
    // jump: at 43 and seized at 40, it gives 3. Across the track it stays 0.
    return IsHorizontal() ? CPointD{position - point.x, 0} : CPointD{0, position - point.y};
}

void CTarvikSlider::PrimaryMouseDown(const CMouseEvent& event)
{
    if (!IsOnThumb(event.position))
        ResetClickCount();  // the thumb comes to the pointer, but only clicks on it count
    CCustomSlider::PrimaryMouseDown(event);
}

bool CTarvikSlider::PrimaryMultiClick(const CMouseEvent& event, uint32_t count)
{
    if (!IsActive() || !IsEnabled() || !IsOnThumb(event.position))
        return false;
    const CMessengerWatch self(*this);
    // The hook is copied because the member goes when the slider does, and the hook would be
    // destroyed while it runs. After the call, only local variables may be used until the watch
    // says that the slider is still there.
    const ClickHook hook = m_clickHook;  // it may take the slider away
    if (hook)
        hook(event, count);
    // Without a default value nothing is reset, even if there is one for Shift. Further clicks,
    // such as the third, count as handled only when a hook has heard them.
    if (!self.IsThere() || !m_defaultValue || count != 2)
        return hook != nullptr;
    const double previous = GetValue();
    const bool hasShift = event.modifiers & kModifier_Shift;
    SetValue(hasShift ? m_shiftDefaultValue.value_or(*m_defaultValue) : *m_defaultValue);
    // Compares with what the slider now holds, not with the default asked for, so a double click
    // that changes nothing sends no message.
    if (GetValue() != previous)
        ReportValue(kValue_EditEnd, GetValue(), previous, previous, &event);
    return true;
}

bool CTarvikSlider::HandleKey(CKeyboardMessage& message)
{
    const CKeyStroke& key = message.GetKeyStroke();
    const bool isArrow = key.IsHorizontalArrow() || key.IsVerticalArrow();
    if (message.GetWhat() != kMessage_KeyDown || !isArrow || !IsVisible() || !IsActive() || !IsEnabled())
        return CCustomSlider::HandleKey(message);
    // A hundredth of the range, but no less than 1 where the range has room for that.
    const double range = GetMaximum() - GetMinimum();
    // A range of 255 gives steps of 2.55, one of 50 gives 1 instead of 0.5, and one of 1 gives
    // 0.01.
    const double step = range > 5 ? std::max(range / 100, 1.0) : range / 100;
    // Up and right raise the value whichever way the slider lies.
    StepBy(key.virtualKey == VK_UP || key.virtualKey == VK_RIGHT ? step : -step);
    return true;
}

// ---- drawing ---------------------------------------------------------------------------------------------

void CTarvikSlider::Draw(const CViewRegion& request)
{
    CSystemPort& port = request.port;
    DrawEnclosingBackground(request);

    if (m_look.fill.kind == kSliderFill_None) {
        constexpr double kHalfLine = 1.5;
        CRectD line = GetTrack();
        const CPointD centre = GetCentre(line);
        if (IsHorizontal())
            line = RectFromSpans(HorizontalSpan(line), {centre.y - kHalfLine, centre.y + kHalfLine});
        else
            line = RectFromSpans({centre.x - kHalfLine, centre.x + kHalfLine}, VerticalSpan(line));
        CWidgetSkin(port, GetBackgroundBrush().GetColour()).DrawSliderTrack(line);
    } else {
        DrawFill(port);
    }

    // Drawn before the thumb, which covers the mark when it stands on the marked value.
    if (m_look.tick && IsEnabled() && IsActive()) {
        const int32_t position = GetPosition(*m_look.tick);
        port.DrawRect(MakePart(position, position + 1, {0, m_look.GetThickness()}),
                      &CDrawTools::Get().GetBrush(kBrush_Shadow));
    }
    CWidgetSkin(port).DrawSliderThumb(GetThumb(), IsHorizontal(), IsReversed());
}

void CTarvikSlider::DrawFill(CSystemPort& port)
{
    const SliderShape& shape = GetShape(m_look);
    const Span axis = GetAxis();
    // Neighbouring pieces share an edge and so round to the same whole unit, without a gap or an
    // overlap. A standard track from 0 to 113 is cut at 4, 6, 107 and 109.
    const double edges[] = {axis.low + shape.trackInset, axis.low + shape.capEnd, axis.high - shape.capEnd,
                            axis.high - shape.trackInset};
    const int32_t first = GetGroovePicture(m_look, IsHorizontal());
    for (int32_t i = 0; i < 3; ++i) {
        const CRectD part = ToDoubleRect(ToIntRect(MakePart(edges[i], edges[i + 1], shape.trackBand)));
        if (!IsEmptyRect(part))
            port.DrawPicture(CDrawTools::Get().GetPicture(static_cast<ThemePicture>(first + i)), part);
    }
    // Draw doesn't come here without a fill, but a derived class may, and then gets the bare
    // groove. A slider that is disabled or inactive shows the groove without colours too.
    if (m_look.fill.kind != kSliderFill_None && IsEnabled() && IsActive())
        DrawRamp(port);
}

void CTarvikSlider::DrawThumb(CSystemPort& port) const
{
    const SliderShape& shape = GetShape(m_look);
    const int32_t position = GetPosition(GetValue());
    // Follows the order of thumbIcons: 0 up and 1 down for a horizontal slider, 2 left and 3 right
    // for a vertical one.
    const ThemeIcon icon = shape.thumbIcons[(IsHorizontal() ? 0 : 2) + (IsReversed() ? 1 : 0)];
    const CPicture& picture = CDrawTools::Get().GetIcon(icon).GetPictureFor(
        IsEnabled(), IsActive(), IsDragging(), GetMouseOverView() == this);
    const CPointD size = {double(picture.GetWidth()), double(picture.GetHeight())};
    const double start = position - shape.iconBefore;
    port.DrawPicture(picture,
                     MakePart(start, start + Along(size), {shape.iconBand, shape.iconBand + Across(size)}));

    if (m_look.fill.kind == kSliderFill_None || shape.swatchBand.GetLength() == 0)
        return;
    const auto [first, last] = GetTravel();
    // The same share that MakeRamp uses for the pixel at this place, so the swatch matches the
    // track under the thumb. A travel of one unit takes the first colour.
    const double share = last > first ? double(position - first) / (last - first) : 0;
    const CBrush colour(m_look.fill.GetColourAt(share));
    port.DrawRect(MakePart(position - 1, position + 2, shape.swatchBand), &colour);
}

std::unique_ptr<CMemoryPixmap> CTarvikSlider::MakeRamp(int32_t length) const
{
    auto ramp =
        std::make_unique<CMemoryPixmap>(8, IsHorizontal() ? length : 1, IsHorizontal() ? 1 : length, 3);
    // The bytes of one plane follow each other along a row, so a vertical ramp moves on by a whole
    // row for each pixel.
    const int64_t step = IsHorizontal() ? 1 : ramp->GetRowBytes();
    for (int32_t i = 0; i < length; ++i) {
        // The last pixel gets the share 1 exactly. A single pixel gets 0, as the division would
        // have no meaning there.
        const uint32_t colour = m_look.fill.GetColourAt(length > 1 ? i / (length - 1.0) : 0);
        for (int32_t plane = 0; plane < 3; ++plane)
            ramp->GetBaseAddress()[plane * ramp->GetPlaneBytes() + i * step] =
                static_cast<uint8_t>(colour >> (16 - 8 * plane));
    }
    return ramp;
}

void CTarvikSlider::DrawRamp(CSystemPort& port)
{
    const SliderShape& shape = GetShape(m_look);
    const Span axis = GetAxis();
    const CRectI rect =
        ToIntRect(MakePart(axis.low + shape.fillInset, axis.high - shape.fillInset, shape.fillBand));
    const int32_t length = IsHorizontal() ? rect.right - rect.left : rect.bottom - rect.top;
    if (length <= 0)
        return;
    // A custom fill calls its function once for each pixel of the length, so the result is kept
    // between draws.
    if (!m_ramp || length != (IsHorizontal() ? m_ramp->GetWidth() : m_ramp->GetHeight()))
        m_ramp = MakeRamp(length);
    // The ramp is one pixel thick and is stretched across the fill band.
    port.DrawPixmap(*m_ramp, ToDoubleRect(rect));
}

// ---- in layout texts -------------------------------------------------------------------------------------

SliderLook GetLayoutSliderLook(const CLayoutContext& context)
{
    const auto get = [&](const char* name) { return static_cast<uint32_t>(context.GetInteger(name)); };
    // Supplies black and white for colours that the layout leaves out. A layout can't supply a
    // function, so a custom fill from here is grey until SetFill brings one.
    const SliderFill usual;
    SliderLook look = {
        .style = get("slider_style"),
        .size = get("control_size"),
        .orientation = get("control_orient"),
        .fill = {.kind = get("slider_fill"),
                 .first = GetLayoutColour(context, "color1", usual.first),
                 .second = GetLayoutColour(context, "color2", usual.second)},
    };
    // The tick's place is read only when this is set, which leaves 0 free to be a marked value
    // like others.
    if (get("slider_ticks"))
        look.tick = context.GetDouble("slider_tick_loc");
    return look;
}

double GetLayoutSliderLength(const CLayoutContext& context, const SliderLook& look)
{
    const SliderValues values = GetLayoutSliderValues(context);
    // The limits hold only for the computed number; slider_positions is taken as given. A standard
    // slider from 0 to 255 becomes 255 + 13 = 268 long, and one from 0 to 1000 stops at 302 + 13 =
    // 315.
    const double usual = std::clamp(CountValues(values.minimum, values.maximum), 33.0, 303.0);
    return GetLengthForPositions(context.GetInteger("slider_positions", static_cast<int32_t>(usual)), look);
}

template <>
class CPaneBuilder<CTarvikSlider> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CTarvikSlider")
    {
    }

    void FindDefaultSize(CLayoutContext& context) override
    {
        const SliderLook look = GetLayoutSliderLook(context);
        auto& geometry = context.geometry;
        const bool isVertical = IsVerticalOrientation(look.orientation);
        // References into the context's geometry, so that the base class, called last, finds the
        // sizes filled in. A size that the layout already gives is left alone.
        auto& length = isVertical ? geometry.height : geometry.width;
        auto& thickness = isVertical ? geometry.width : geometry.height;
        if (!length)
            length = GetLayoutSliderLength(context, look);
        if (!thickness)
            thickness = look.GetThickness();
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        auto& slider = MakePane<CTarvikSlider>(parent, GetLayoutPlacement(context, parent),
                                               GetLayoutSliderLook(context), GetLayoutSliderValues(context));
        // Without this property the slider has no default value, and a double click on the thumb
        // resets nothing.
        if (context.HasProperty("slider_default"))
            slider.SetDefaultValue(context.GetDouble("slider_default"));
        return &slider;
    }
};

static CPaneBuilder<CTarvikSlider> s_tarvikSliderBuilder;

}  // namespace Velmar

#include "controls/slider/angle_slider.h"

#include "controls/interface_scale.h"
#include "drawing/skin/widget_skin.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>
#include <cmath>

namespace Velmar {

namespace {

// Into the range from 0 up to the length.
double Wrap(double value, double length)
{
    const double rest = std::fmod(value, length);
    return rest < 0 ? rest + length : rest;
}

// What lies beyond the arc goes to the end that is nearer.
double HoldInArc(double angle, double range)
{
    if (angle <= range)
        return angle;
    return angle - range > (360 - range) / 2 ? 0 : range;
}

SliderValues NormalizeAngleValues(const SliderValues& values, bool isPinned)
{
    const auto [low, high] = std::minmax({values.minimum, values.maximum});
    SliderValues normal = values;
    if (isPinned)
        normal.value = std::clamp(values.value, low, high);
    else if (low == high)
        normal.value = low;
    else if (!(values.value >= low && values.value <= high))
        normal.value = low + Wrap(values.value - low, high - low);
    if (std::isnan(normal.value))
        normal.value = values.minimum;
    return normal;
}

}  // namespace

CAngleSlider::CAngleSlider(CView& enclosingView, const ViewPlacement& placement, const AngleRange& arc,
                           const SliderValues& values)
    : CCustomSlider(enclosingView, placement,
                    NormalizeAngleValues(values, arc.options & kAngleSlider_PinValue))
    , m_arc{arc.options, Wrap(arc.offset, 360), std::clamp(arc.range, 0.0, 360.0)}
{
}

SliderValues CAngleSlider::Normalize(const SliderValues& values) const
{
    return NormalizeAngleValues(values, m_arc.options & kAngleSlider_PinValue);
}

bool CAngleSlider::IsOnTrack(const CPointD& point) const
{
    const CRectD& bounds = GetBounds();
    return point.x >= bounds.left && point.x <= bounds.right - 1 && point.y >= bounds.top &&
           point.y <= bounds.bottom - 1;
}

double CAngleSlider::GetValueAt(const CPointD& point, double) const
{
    if (m_arc.range == 0)
        return GetMinimum();
    const CPointD centre = GetCentre(GetBounds());
    double angle = RadiansToDegrees(std::atan2(centre.y - point.y, point.x - centre.x));
    if (m_arc.options & kAngleSlider_CW)
        angle = -angle;
    angle = HoldInArc(Wrap(angle - m_arc.offset, 360), m_arc.range);
    return GetMinimum() + (GetMaximum() - GetMinimum()) * angle / m_arc.range;
}

void CAngleSlider::Draw(const CViewRegion& request)
{
    DrawEnclosingBackground(request);

    const double span = GetMaximum() - GetMinimum();
    double angle = m_arc.offset + (span == 0 ? 0 : (GetValue() - GetMinimum()) * m_arc.range / span);
    if (m_arc.options & kAngleSlider_CW)
        angle = -angle;
    const double radians = DegreesToRadians(angle);
    const CRectD& bounds = GetBounds();
    const CPointD centre = GetCentre(bounds);
    const double radius = 0.6 * (RectWidth(bounds) / 2 - 1);
    CWidgetSkin(request.port, GetBackgroundBrush().GetColour())
        .DrawAngleDial(bounds,
                       {centre.x + radius * std::cos(radians), centre.y - radius * std::sin(radians)});
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CAngleSlider> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CAngleSlider")
    {
    }

    void FindDefaultSize(CLayoutContext& context) override
    {
        const bool isScaled = !(GetLayoutViewOptions(context) & kView_NoScaleUIForFont);
        for (auto* length : {&context.geometry.width, &context.geometry.height})
            *length = ScaleLength(length->value_or(CAngleSlider::kDialSize), isScaled);
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        const AngleRange usual;
        const AngleRange arc = {.options = GetLayoutAngleSliderOptions(context),
                                .offset = context.GetDouble("angle_offset", usual.offset),
                                .range = context.GetDouble("angle_range", usual.range)};
        return &MakePane<CAngleSlider>(parent, GetLayoutPlacement(context, parent), arc,
                                       GetLayoutSliderValues(context));
    }
};

static CPaneBuilder<CAngleSlider> s_angleSliderBuilder;

}  // namespace Velmar

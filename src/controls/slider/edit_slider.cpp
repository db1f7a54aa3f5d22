/*
 * Builds a pane in which a number field and a slider stay on one value. Reports from either child
 * arrive in HandleValueMessage, which sets the other child and relays the report under the
 * identifier of the pane. The field takes the target and the scrubbing, while vertical arrow keys
 * come back to the pane and step the slider. FindPlaces positions both children, and the builder
 * works out default sizes from the same look and field size.
 */
#include "controls/slider/edit_slider.h"

#include "controls/text/edit_number.h"
#include "controls/text/static_text.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "layout/build/layout_properties.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr double kLabelGap = 4;

SliderLook GetLook(const CLayoutContext& context)
{
    // Size and orientation are overwritten after the layout has been read, so a layout can't make
    // this slider large or vertical.
    SliderLook look = GetLayoutSliderLook(context);
    look.size = kControlSize_Small;
    look.orientation = kControlOrient_Horizontal;
    return look;
}

CPointD GetFieldSize(const CLayoutContext& context)
{
    return GetLayoutEditSize(context, GetLayoutFont(context, "control_font"), true,
                             GetLayoutSides(context, "white_space", {1, 1, 1, 1}));
}

bool HasFieldAtRight(const CLayoutContext& context)
{
    // Every other position, kPosEdit_Default included, puts the field above the slider.
    return context.GetInteger("slider_edit_pos") == kPosEdit_Right;
}

// In the layout rectangle of the control.
struct Places {
    CRectD field;
    CRectD slider;
};

// Take an area of 200 by 40, a thumb 10 long, a thickness of 12, a field of 50 by 18 and no
// indent. The field runs from 145 to 195. Above the slider it ends at 18 and the slider fills 24
// to 40. At the right the field starts at 11, and the slider ends at 136 and lies between 14 and
// 26.
Places FindPlaces(const CLayoutContext& context, const CRectD& area)
{
    const SliderLook look = GetLook(context);
    const CPointD size = GetFieldSize(context);
    const double halfThumb = look.GetThumbLength() / 2;
    const double thickness = look.GetThickness();
    const double right = area.right - halfThumb - context.GetInteger("edit_indent");
    const double left = right - size.x;

    if (HasFieldAtRight(context)) {
        const double middle = (area.top + area.bottom) / 2;
        // A field taller than the area keeps to its top edge, instead of sticking out at both
        // ends.
        const double top = std::max(area.top, middle - size.y / 2);
        const double gap = std::clamp(halfThumb, 0.0, 4.0);
        return {
            .field = {left, top, right, top + size.y},
            .slider = {area.left, middle - thickness / 2, left - halfThumb - gap, middle + thickness / 2}};
    }
    const double bottom = area.top + size.y;
    // The gap takes what height is left over, up to 4. In a tight area it falls to 0 and the
    // slider still gets its full thickness.
    const double gap = std::clamp(area.bottom - thickness - bottom, 0.0, 4.0);
    return {.field = {left, area.top, right, bottom},
            .slider = {area.left, area.bottom - thickness - gap, area.right, area.bottom}};
}

}  // namespace

CEditNumber& MakeValueField(CView& control, const ViewPlacement& placement, const CLayoutContext& context,
                            uint32_t editOptions, const SliderValues& values)
{
    EditStyle edit = GetLayoutEditStyle(context);
    // The field has the focus, so without this option HandleKey of the control would not get the
    // arrows that step the slider.
    edit.options = editOptions | kEdit_PassVerticalArrows;
    NumberStyle number = GetLayoutNumberStyle(context);
    number.minimum = values.minimum;
    number.maximum = values.maximum;
    return MakePane<CEditNumber>(control, placement, GetLayoutFont(context, "control_font"), edit, number,
                                 values.value);
}

// The clamped values are in m_values before either child is made, and both children start from
// them. The children are reference members, so they have to be made in this list, in the order in
// which the header declares them.
CEditSlider::CEditSlider(CView& enclosingView, const CLayoutContext& context)
    : CPane(enclosingView,
            GetLayoutPlacement(context, enclosingView, {.on = kView_Target | kView_InvalidOnActivate}))
    , CSliderControl(GetLayoutSliderValues(context).Clamped())
    , m_minorIncrement(GetLayoutNumberStyle(context).minorIncrement)
    , m_majorIncrement(GetLayoutNumberStyle(context).majorIncrement)
    , m_field(MakeValueField(*this,
                             ViewPlacement{.frame = FindPlaces(context, GetLayoutRect()).field,
                                           .options = kView_TabStop,
                                           .binding = kBind_Top | kBind_Right,
                                           .id = kEditSlider_Edit},
                             context, kEdit_NoOptions, m_values))
    , m_slider(MakeSlider(context))
{
}

CTarvikSlider& CEditSlider::MakeSlider(const CLayoutContext& context)
{
    auto& slider = MakePane<CTarvikSlider>(*this,
                                           ViewPlacement{.frame = FindPlaces(context, GetLayoutRect()).slider,
                                                         .binding = kBind_XSizeable | kBind_Bottom,
                                                         .id = kEditSlider_Slider},
                                           GetLook(context), m_values);
    // Without the property the slider keeps whatever default it has by itself.
    if (context.HasProperty("slider_default"))
        slider.SetDefaultValue(context.GetDouble("slider_default"));
    return slider;
}

// The one that comes first.
CStaticText* CEditSlider::FindLabel() const
{
    // Only direct children are searched. The result is null when there is no label, and the
    // callers test for that.
    for (size_t i = 0; i < CountSubviews(); ++i) {
        if (auto* label = dynamic_cast<CStaticText*>(GetSubview(i)))
            return label;
    }
    return nullptr;
}

// Without identifiers of its own the label leads here.
void CEditSlider::Initialize()
{
    CPane::Initialize();
    auto* label = FindLabel();
    if (label && !label->GetHotKeyId())
        label->SetHotKeyId(GetId());
    if (label && !label->GetScrubId())
        label->SetScrubId(GetId());
}

// ---- geometry --------------------------------------------------------------------------------------------

static CPointD AddSizes(const CPointD& field, const CPointD& slider)
{
    // The wider one decides the width, and the heights add up with 2 between them: a field of 50
    // by 18 and a slider of 80 by 12 need 80 by 32. The same sum serves for a field at the right.
    return {std::max(field.x, slider.x), field.y + slider.y + 2};
}

CPointD CEditSlider::GetMinimumSize() const
{
    return AddSizes(m_field.GetMinimumSize(), m_slider.GetMinimumSize());
}

CPointD CEditSlider::GetPreferredSize() const
{
    return AddSizes(m_field.GetPreferredSize(), m_slider.GetPreferredSize());
}

CRectD CEditSlider::GetInteriorRect(uint32_t part) const
{
    const CRectD& area = GetLayoutRect();
    const CRectD field = m_field.GetFrame();
    // A part number other than 1, 2 or 3 is treated as 0.
    const double bottom = part == 1 || part == 3 ? field.bottom : m_slider.GetFrame().top;
    const double halfThumb = m_slider.GetLook().GetThumbLength() / 2;
    if (part == 2 || part == 3)
        return {field.right + kLabelGap, area.top, area.right - halfThumb, bottom};
    return {area.left + halfThumb, area.top, field.left - kLabelGap, bottom};
}

// ---- one value, shown twice ------------------------------------------------------------------------------

void CEditSlider::SetValues(const SliderValues& values)
{
    // The children get the clamped values, not those passed in: a value of 12 in a range of 0 to
    // 10 reaches both as 10. The getters in the next call read m_values, so it has to be stored
    // first.
    m_values = values.Clamped();
    m_field.SetValues(GetValue(), GetMinimum(), GetMaximum());
    m_slider.SetValues(m_values);
}

void CEditSlider::Tag()
{
    CPane::Tag();
    m_slider.Tag();
    m_field.Tag();
    auto* label = FindLabel();
    // A label whose hot key leads to some other control is left out.
    if (label && label->GetHotKeyId() == GetId())
        label->Tag();
}

void CEditSlider::SetMinorIncrement(double increment)
{
    // The increment is held twice: HandleKey steps by this member, and the field has its own. Both
    // change together here, so set it through the control and not through the field.
    m_minorIncrement = increment;
    m_field.SetMinorIncrement(increment);
}

void CEditSlider::SetMajorIncrement(double increment)
{
    m_majorIncrement = increment;
    m_field.SetMajorIncrement(increment);
}

bool CEditSlider::HandleValueMessage(CValueMessage& message)
{
    const auto* report = dynamic_cast<const CValMsg<CNumber>*>(&message);
    const bool isFromField = message.GetWhat() == kEditSlider_Edit;
    // Other kinds of message, and values from other children, go to the base class untouched.
    if (!report || (!isFromField && message.GetWhat() != kEditSlider_Slider))
        return CPane::HandleValueMessage(message);
    if (isFromField) {
        // Only the sibling is set, since the child that reported has the value already.
        m_slider.SetValue(report->value.value);
    } else {
        // The field goes on being edited: what the slider says takes the place of what was typed.
        m_field.SetValue(report->value.value);
        m_field.SelectAll();
        if (!HasOption(kView_NoFocusOnClick) && m_field.IsTargetable() && !m_field.IsTarget())
            m_field.TakeFocus();
    }
    // This comes after the sibling is set, so a supervisor that looks at either child while
    // handling the report finds the new value. It also stores the value in m_values, which setting
    // a child does not do.
    RelayReport(*report);
    return true;
}

bool CEditSlider::HandleKey(CKeyboardMessage& message)
{
    const CKeyStroke& key = message.GetKeyStroke();
    // CanScrub stands for the whole test of whether the user may change the value: a hidden,
    // inactive or disabled control leaves the key to the base class.
    if (message.GetWhat() != kMessage_KeyDown || !key.IsVerticalArrow() || !CanScrub())
        return CPane::HandleKey(message);
    const bool isMajor = message.GetModifiers() & kModifier_Shift;
    const double step = isMajor ? m_majorIncrement : m_minorIncrement;
    // With increments of 1 and 10, Up adds 1 and Shift with Down takes away 10.
    m_slider.StepBy(key.virtualKey == VK_UP ? step : -step);
    return true;
}

CMessenger* CEditSlider::GetSelfIfTargetable()
{
    return m_field.GetSelfIfTargetable();
}

bool CEditSlider::TakeTarget()
{
    return m_field.TakeTarget();
}

void CEditSlider::Scrub(const CEventRecord& event, double amount, uint32_t kind)
{
    // The last argument is false under the same option that keeps a report of the slider from
    // moving the focus to the field.
    m_field.HandleScrub(event, amount, kind, !HasOption(kView_NoFocusOnClick));
}

// ---- in layout texts -------------------------------------------------------------------------------------

void CPaneBuilder<CEditSlider>::SetDefaultSize(CLayoutContext& context, int32_t usualIndent, double unitWidth)
{
    const SliderLook look = GetLook(context);
    const CPointD field = GetFieldSize(context);
    const double length = GetLayoutSliderLength(context, look);
    const double fieldWidth =
        field.x + look.GetThumbLength() + context.GetInteger("edit_indent", usualIndent);
    const double gap = context.GetInteger("edit_gap", 2);
    const double thickness = look.GetThickness();

    // With a length of 100, a field of 50 by 18, a thumb of 10, a thickness of 12, a gap of 2 and
    // no indent or unit, the control is 100 by 32. With the field at the right it is 160 by 20.
    CPointD size = {std::max(length, fieldWidth), field.y + thickness + gap};
    if (HasFieldAtRight(context))
        size = {length + fieldWidth + unitWidth, std::max(thickness, field.y + gap)};
    auto& geometry = context.geometry;
    // Sizes given by the layout win. The base class runs last and finds both sizes filled in.
    geometry.width = geometry.width.value_or(size.x);
    geometry.height = geometry.height.value_or(size.y);
    geometry.margin.right = geometry.margin.GetRight(fieldWidth + unitWidth + kLabelGap);  // of the label
    CPaneBuilder<CPane>::FindDefaultSize(context);
}

CPane* CPaneBuilder<CEditSlider>::Build(CView& parent, const CLayoutContext& context)
{
    return &MakePane<CEditSlider>(parent, context);
}

static CPaneBuilder<CEditSlider> s_editSliderBuilder;

}  // namespace Velmar

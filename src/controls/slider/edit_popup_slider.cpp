#include "controls/slider/edit_popup_slider.h"

#include "controls/slider/edit_slider.h"
#include "controls/text/edit_number.h"
#include "drawing/skin/widget_skin.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr double kButtonWidth = 17;
constexpr double kFrame = 2;
constexpr double kPopupGap = 3;

SliderPopupStyle GetStyle(const CLayoutContext& context)
{
    SliderPopupStyle style = GetLayoutSliderPopupStyle(context);
    style.look.size = kControlSize_Small;
    style.look.orientation = kControlOrient_Horizontal;
    return style;
}

CRectD GetFieldRect(const CRectD& bounds)
{
    return {bounds.left + kFrame + 1, bounds.top + kFrame + 1, bounds.right - kButtonWidth - kFrame,
            bounds.bottom - kFrame};
}

CPointD AddButton(const CPointD& fieldSize)
{
    return {fieldSize.x + 2 * kFrame + kButtonWidth, fieldSize.y + 2 * kFrame};
}

// What the longest number of the range takes, with its sign.
int32_t CountCharacters(const SliderValues& values)
{
    const double minimum = RoundHalfAwayFromZero(values.minimum);
    int32_t count = minimum < 0 ? 2 : 1;
    for (double rest = std::max(Abs(minimum), Abs(RoundHalfAwayFromZero(values.maximum))); rest >= 10;
         rest /= 10)
        ++count;
    return count;
}

}  // namespace

CEditPopupSlider::CEditPopupSlider(CView& enclosingView, const CLayoutContext& context)
    : CSliderPopupOwner(
          enclosingView,
          GetLayoutPlacement(context, enclosingView, {.on = kView_Target | kView_InvalidOnActivate}),
          kEditPopupSlider_Popup, GetStyle(context), GetLayoutSliderValues(context))
    , m_field(MakeValueField(*this,
                             ViewPlacement{.frame = GetFieldRect(GetBounds()),
                                           .options = kView_TabStop,
                                           .binding = kBind_Sizeable,
                                           .id = kEditPopupSlider_Edit},
                             context, kEdit_NoFrame, m_values))
{
}

CPointD CEditPopupSlider::GetMinimumSize() const
{
    return AddButton(m_field.GetMinimumSize());
}

CPointD CEditPopupSlider::GetPreferredSize() const
{
    return AddButton(m_field.GetPreferredSize());
}

// ---- one value in the field and in the popup -------------------------------------------------------------

void CEditPopupSlider::SetValues(const SliderValues& values)
{
    CSliderPopupOwner::SetValues(values);
    m_field.SetValues(GetValue(), GetMinimum(), GetMaximum());
}

bool CEditPopupSlider::HandleValueMessage(CValueMessage& message)
{
    const auto* report = dynamic_cast<const CValMsg<CNumber>*>(&message);
    if (report && message.GetWhat() == kEditPopupSlider_Popup) {
        m_field.SetBlank(false);
        m_field.SetValue(report->value.value);
        m_field.SelectAll();
    } else if (report && message.GetWhat() == kEditPopupSlider_Edit) {
        CSliderPopupOwner::SetValues({report->value.value, GetMinimum(), GetMaximum()});
        RelayReport(*report);
        return true;
    }
    return CSliderPopupOwner::HandleValueMessage(message);
}

// ---- the keys are the field's ----------------------------------------------------------------------------

CMessenger* CEditPopupSlider::GetSelfIfTargetable()
{
    return HasOption(kView_NoFocusOnClick) ? CSliderPopupOwner::GetSelfIfTargetable()
                                           : m_field.GetSelfIfTargetable();
}

bool CEditPopupSlider::TakeTarget()
{
    return m_field.TakeTarget();
}

void CEditPopupSlider::Scrub(const CEventRecord& event, double amount, uint32_t kind)
{
    m_field.HandleScrub(event, amount, kind, !HasOption(kView_NoFocusOnClick));
}

bool CEditPopupSlider::HandleKey(CKeyboardMessage& message)
{
    const CKeyStroke& key = message.GetKeyStroke();
    if (message.GetWhat() != kMessage_KeyDown || !key.IsVerticalArrow() || !CanScrub())
        return CSliderPopupOwner::HandleKey(message);
    const bool isMajor = message.GetModifiers() & kModifier_Shift;
    const double step = isMajor ? GetPopupStyle().majorIncrement : GetPopupStyle().minorIncrement;
    m_field.StepBy(key.virtualKey == VK_UP ? step : -step);
    return true;
}

// ---- the button ------------------------------------------------------------------------------------------

bool CEditPopupSlider::IsOnButton(const CPointD& point) const
{
    const CRectD& bounds = GetBounds();
    return IsEnabled() && IsActive() && point.x >= bounds.right - kButtonWidth - kFrame &&
           point.x <= bounds.right - 1 && point.y >= bounds.top && point.y <= bounds.bottom - 1;
}

void CEditPopupSlider::SetHover(bool hover)
{
    if (m_isHover == hover)
        return;
    m_isHover = hover;
    InvalidateVisible();
}

void CEditPopupSlider::MouseMoved(const CEventRecord& event)
{
    SetHover(IsOnButton(event.position));
}

void CEditPopupSlider::PrimaryMouseDown(const CMouseEvent& event)
{
    if (!IsOnButton(event.position))
        return CloseOtherPopups();
    const CRectD& bounds = GetBounds();
    Toggle(event, {bounds.right, bounds.bottom + kPopupGap}, {1, 0});
}

void CEditPopupSlider::Draw(const CViewRegion& request)
{
    DrawEnclosingBackground(request);
    CWidgetSkin(request.port, GetBackgroundBrush().GetColour())
        .DrawPopupWell(GetBounds(), kButtonWidth,
                       {.enabled = IsEnabled() && IsActive(), .pressed = IsOpen(), .focused = m_isHover});
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CEditPopupSlider> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CEditPopupSlider")
    {
    }

    void FindDefaultSize(CLayoutContext& context) override
    {
        CSystemPort& port = context.GetMeasuringContext();
        const CFont font = GetLayoutFont(context, "control_font");
        const FontMetrics metrics = port.GetFontMetrics(font);
        const double digitWidth = port.MeasureText("0", font);
        const int32_t digits =
            std::max(CountCharacters(GetLayoutSliderValues(context)), context.GetInteger("text_digits"));
        const double textWidth =
            std::max(digits * digitWidth, context.GetInteger("text_characters") * metrics.averageWidth);
        constexpr double kRoom = 2 + 2 * kFrame;
        auto& geometry = context.geometry;
        geometry.width =
            geometry.width.value_or(kRoom + kButtonWidth + textWidth + 2 + context.GetInteger("pad_width"));
        geometry.height =
            geometry.height.value_or(metrics.GetLineHeight() + kRoom + context.GetInteger("pad_height"));
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CEditPopupSlider>(parent, context);
    }
};

static CPaneBuilder<CEditPopupSlider> s_editPopupSliderBuilder;

}  // namespace Velmar

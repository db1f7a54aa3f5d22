#include "controls/text/edit_number.h"

#include "controls/value_message.h"
#include "foundation/error/system_alert.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/expression.h"
#include "foundation/run/input_state.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/run/process.h"
#include "foundation/text/string_iterator.h"
#include "layout/build/layout_properties.h"
#include "windows/window/window.h"

#include <algorithm>
#include <limits>

namespace Velmar {

CEditNumber::CEditNumber(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                         const EditStyle& edit, const NumberStyle& style, double value)
    : CEditString(enclosingView, placement, font, edit)
    , m_style(style)
    , m_value(value)
{
    SetValue(value);
}

// ---- numbers and texts -----------------------------------------------------------------------------------

CString CEditNumber::Format(double value) const
{
    const auto text = m_formatter ? m_formatter(value) : std::nullopt;
    return text ? *text : FormatNumber(value);
}

CString CEditNumber::FormatNumber(double value) const
{
    CString text;
    if (Has(kNumber_Decimal)) {
        text = CString::FromDouble(value, m_style.decimalDigits, Has(kNumber_FixedDecimal));
    } else {
        const auto integer = static_cast<int64_t>(RoundHalfAwayFromZero(value));
        text = CString::FromInt64(integer);
        const auto missing = m_style.decimalDigits - static_cast<int32_t>(text.GetLength());
        if (Has(kNumber_PadInteger) && missing > 0)
            text.InsertRepeated(CStringIterator(text, integer < 0 ? 1 : 0), '0', missing);
    }
    if (Has(kNumber_ShowPlus) && value > 0)
        text.Prepend("+");
    return text;
}

// Nothing when the text is no number. A division by zero is a number beyond every range.
std::optional<double> CEditNumber::Parse(const CString& text) const
{
    if (const auto value = m_parser ? m_parser(text) : std::nullopt)
        return value;
    if (m_style.isPlain)
        return text.ToDouble();
    const CString expression = CString(text).NormalizeDecimalPoint();
    const auto result =
        EvaluateExpression(expression.GetBytes(), true, std::numeric_limits<double>::quiet_NaN());
    if (result.status == kExpression_Success)
        return result.value;
    if (result.status == kExpression_EvaluationError && result.evaluationCode == kEvaluation_DivisionByZero)
        return std::numeric_limits<float>::max();
    return {};
}

double CEditNumber::GetTypedValue() const
{
    return m_isBlank ? m_value : Parse(GetText()).value_or(m_value);
}

double CEditNumber::Clamp(double value) const
{
    const auto [low, high] = std::minmax(m_style.minimum, m_style.maximum);
    return std::isnan(value) ? low : std::clamp(value, low, high);
}

// What reads like one of the limits is in range.
bool CEditNumber::IsInRange() const
{
    const double value = GetTypedValue();
    const double scale = m_style.decimalDigits < 1 ? 0 : std::pow(10, m_style.decimalDigits);
    const auto round = [&](double x) { return scale == 0 ? x : std::trunc(scale * x + 0.5); };
    const auto [low, high] = std::minmax(m_style.minimum, m_style.maximum);
    return round(low) <= round(value) && round(value) <= round(high);
}

// ---- the value -------------------------------------------------------------------------------------------

double CEditNumber::GetValue()
{
    return m_value = Clamp(GetTypedValue());
}

void CEditNumber::SetValue(double value)
{
    m_value = Clamp(value);
    SetText(m_isBlank ? CString() : Format(m_value));
}

void CEditNumber::SetValues(double value, double minimum, double maximum)
{
    m_style.minimum = minimum;
    m_style.maximum = maximum;
    SetValue(value);
}

void CEditNumber::SetFormat(NumberFormat format, bool on)
{
    m_style.format = on ? m_style.format | format : m_style.format & ~format;
    SetValue(GetValue());
}

void CEditNumber::SetDecimalDigits(int32_t digits)
{
    m_style.decimalDigits = digits;
    SetValue(GetValue());
}

void CEditNumber::SetFormatter(const Formatter& formatter)
{
    m_formatter = formatter;
    SetValue(m_value);
}

void CEditNumber::SetBlank(bool blank)
{
    if (m_isBlank == blank)
        return;
    m_isBlank = blank;
    if (blank && IsTarget()) {
        if (auto* window = GetWindow())
            window->BecomeTarget(true);
    }
    SetTargetOptions(true, true, !blank);
    SetValue(m_value);
}

void CEditNumber::LeaveBlank()
{
    SetBlank(false);
    Refresh();
    if (GetId())
        SendNumber(kValue_Committed, m_value, m_value);
}

void CEditNumber::SendNumber(uint32_t kind, double previous, double start, const CEventRecord* event)
{
    const uint32_t modifiers = event ? event->modifiers : 0;
    const double time = event ? event->time : GetTimeSeconds();
    CValMsg<CNumber> message(this, modifiers, time, GetId(), kind, {m_value}, {previous}, {start});
    PassValueUp(message);
}

// ---- typing ----------------------------------------------------------------------------------------------

void CEditNumber::TextChanged()
{
    if (IsQuiet())
        return;
    const double previous = m_value;
    if (GetValue() != previous && GetId())
        SendNumber(kValue_TextChanged, previous, previous);
}

bool CEditNumber::AcceptsCharacter(const CKeyboardMessage& message) const
{
    const CKeyStroke& key = message.GetKeyStroke();
    if (key.IsControlChar() || key.IsDigit() || key.IsArrow())
        return true;
    if (!m_style.isPlain && (key.IsDecimalPoint() || key.IsOperator() || key.IsParenthesis()))
        return true;
    return (key.IsDecimalPoint() && Has(kNumber_Decimal)) ||
           (key.character == '+' && Has(kNumber_ShowPlus) && m_style.maximum >= 0) ||
           (key.character == '-' && m_style.minimum < 0);
}

CEditString::KeyAnswer CEditNumber::HandleEditKey(const CKeyboardMessage& message)
{
    if (message.GetWhat() != kMessage_KeyDown || !message.GetKeyStroke().IsVerticalArrow())
        return CEditString::HandleEditKey(message);
    const bool isMajor = message.GetModifiers() & kModifier_Shift;
    const double increment = isMajor ? m_style.majorIncrement : m_style.minorIncrement;
    StepBy(message.GetKeyStroke().virtualKey == VK_UP ? increment : -increment);
    return KeyAnswer::Handled;
}

// ---- committing ------------------------------------------------------------------------------------------

bool CEditNumber::Commit()
{
    const bool isNumber = m_isBlank || ShowsNumber();
    const bool isInRange = IsInRange();
    SetValue(GetTypedValue());
    if (IsQuiet())
        return true;
    const CMessengerWatch self(*this);  // an alert closes popups, with what lies in them
    bool wasShown = false;
    if (!isInRange)
        wasShown = ShowRangeAlert();
    else if (!isNumber)
        wasShown = ShowInvalidAlert();
    if (self.IsThere() && GetId())
        SendNumber(kValue_EditEnd, m_value, m_value);
    return !wasShown;
}

// A reason is given by what was clicked: such a control takes the keys in any case, so there is no alert.
bool CEditNumber::CanResign(uint16_t reason)
{
    const bool isNumber = m_isBlank || ShowsNumber();
    const bool isInRange = IsInRange();
    SetValue(GetTypedValue());
    if (reason != 0)
        return true;
    if (!isInRange)
        return !ShowRangeAlert();
    return isNumber || !ShowInvalidAlert();
}

bool CEditNumber::ShowRangeAlert()
{
    return !HasEditOption(kEdit_NoRangeAlert) &&
           ShowAlert(
               "$$$/Velmar/Alert/OutOfRange/Message=A value between ^0 and ^1 is^rrequired. Closest value "
               "inserted.",
               "$$$/Velmar/Alert/OutOfRange/Title=Out of Range");
}

bool CEditNumber::ShowInvalidAlert()
{
    return !HasEditOption(kEdit_NoInvalidValueAlert) &&
           ShowAlert(
               "$$$/Velmar/Alert/InvalidNumericEntry/Message=Invalid numeric entry. A value between ^0 and "
               "^1 is required.  Previous value inserted.",
               "$$$/Velmar/Alert/InvalidNumericEntry/Title=Invalid Numeric Entry");
}

bool CEditNumber::ShowAlert(const char* message, const char* title)
{
    if (!MayAlert())
        return false;
    const CQuiet quiet(*this);  // the alert takes the keys away
    const CWindow* owner = GetWindow();
    while (owner && (owner->IsFloating() || owner->IsPopup()))
        owner = owner->GetOwnerWindow();
    const CString text = CString(message)
                             .Localize()
                             .ReplaceArgument(0, FormatNumber(m_style.minimum))
                             .ReplaceArgument(1, FormatNumber(m_style.maximum));
    CString caption;
    CProcess::Current()->GetProcessName(caption);
    CSystemAlert::Run(kAlertKind_Ok, kAlertIcon_Error, kAlertModality_Owner, text, {},
                      caption.IsEmpty() ? CString(title) : caption, kAlert_Ok,
                      owner ? owner->GetHWND() : nullptr);
    return true;
}

// ---- stepping and dragging -------------------------------------------------------------------------------

double CEditNumber::Step(double value, double delta) const
{
    if (!Has(kNumber_WrapAround))
        return Clamp(value + delta);
    const auto [low, high] = std::minmax(m_style.minimum, m_style.maximum);
    if (low == high)
        return low;
    const double distance = std::fmod(value + delta - low, high - low);
    return low + (distance < 0 ? distance + high - low : distance);
}

// What is typed next takes its place.
void CEditNumber::ShowStep(double value)
{
    SetValue(value);
    SelectAll();
    Invalidate();
}

void CEditNumber::StepBy(double delta)
{
    const double previous = m_value;
    const double value = Step(previous, delta);
    if (value == previous)
        return;
    ShowStep(value);
    SendNumber(kValue_Step, previous, previous);
}

void CEditNumber::Scrub(const CEventRecord& event, double amount, uint32_t kind)
{
    HandleScrub(event, amount, kind, true);
}

void CEditNumber::HandleScrub(const CEventRecord& event, double amount, uint32_t kind, bool makeTarget)
{
    if (kind != kValue_TrackLive && kind != kValue_TrackEnd)
        m_startValue = m_value;
    if (makeTarget && IsTargetable() && !IsTarget() && !MakeTarget(HasOption(kView_SupressSurrenders)))
        return;

    if (kind == kValue_TrackBegin) {
        SendNumber(kind, m_value, m_value, &event);
    } else if (kind == kValue_TrackEnd) {
        const CMessengerWatch self(*this);
        SendNumber(kind, m_startValue, m_startValue, &event);
        if (self.IsThere() && m_value != m_startValue)
            SendNumber(kValue_Committed, m_startValue, m_startValue, &event);
    } else {
        const double previous = m_value;
        const bool isMajor = event.modifiers & kModifier_Shift;
        const double value =
            Step(previous, amount * (isMajor ? m_style.majorIncrement : m_style.minorIncrement));
        if (value != previous)
            ShowStep(value);
        SendNumber(kind, previous, m_startValue, &event);
    }
}

// ---- a blank field ---------------------------------------------------------------------------------------

void CEditNumber::PrimaryMouseDown(const CMouseEvent&)
{
    if (m_isBlank && IsEnabled() && IsActive())
        LeaveBlank();
}

void CEditNumber::TargetFocused()
{
    const CMessengerWatch self(*this);
    CEditString::TargetFocused();
    if (self.IsThere() && m_isBlank)
        LeaveBlank();
}

void CEditNumber::TargetMade()
{
    SetValue(GetValue());
    SelectAll();
}

// ---- in layout texts -------------------------------------------------------------------------------------

NumberStyle GetLayoutNumberStyle(const CLayoutContext& context)
{
    const double minor = context.GetDouble("minor_increment", context.GetDouble("increment", 1));
    return {
        .minimum = context.GetDouble("number_minimum", -2147483648.0),
        .maximum = context.GetDouble("number_maximum", 2147483647.0),
        .minorIncrement = minor,
        .majorIncrement = context.GetDouble("major_increment", 10 * minor),
        .format = GetLayoutNumberFormat(context),
        .decimalDigits = context.GetInteger("decimal_digits", 2),
        .isPlain = context.GetFlag("disable_expr"),
    };
}

template <>
class CPaneBuilder<CEditNumber> : public CPaneBuilder<CEditString> {
public:
    CPaneBuilder()
        : CPaneBuilder<CEditString>("CEditNumber")
    {
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        EditStyle edit = GetLayoutEditStyle(context);
        edit.options &= ~kEdit_MultiLine;
        return &MakePane<CEditNumber>(parent, GetLayoutPlacement(context, parent),
                                      GetLayoutFont(context, "text_font"), edit,
                                      GetLayoutNumberStyle(context), context.GetDouble("number_value"));
    }
};

static CPaneBuilder<CEditNumber> s_editNumberBuilder;

}  // namespace Velmar

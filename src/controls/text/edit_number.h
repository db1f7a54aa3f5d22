#pragma once
// A field for a number within a range. The user may type arithmetic, such as 360/7; the arrow keys and
// dragging the field's label step the number. What is out of range is replaced by the closest value, what is
// no number by the value before, and an alert says so. Every change is reported as CValMsg<CNumber>.

#include "controls/text/edit_string.h"

#include <optional>

namespace Velmar {

enum NumberFormat : uint32_t {
    kNumber_Integer = 0,
    kNumber_Decimal = 1,
    kNumber_FixedDecimal = 2,  // all decimals, also zeros
    kNumber_PadInteger = 4,    // zeros in front
    kNumber_ShowPlus = 8,
    kNumber_WrapAround = 16,  // a step beyond the end goes on at the other one, as angles do
};

struct NumberStyle {
    double minimum = -2147483648.0;
    double maximum = 2147483647.0;
    double minorIncrement = 1;
    double majorIncrement = 10;  // with Shift
    uint32_t format = kNumber_Integer;
    int32_t decimalDigits = 2;  // of a padded integer, how many characters it has at least
    bool isPlain = false;       // takes no arithmetic
};

class CEditNumber : public CEditString {
public:
    // For numbers that read otherwise, such as "5 mm"; a formatter needs the parser of its texts. Where one
    // of them gives no answer, the field does it its own way.
    using Formatter = std::function<std::optional<CString>(double value)>;
    using Parser = std::function<std::optional<double>(const CString& text)>;

    CEditNumber(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                const EditStyle& edit, const NumberStyle& style, double value);

    // What stands in the field, also while it is being typed. Setting it reports nothing.
    double GetValue();
    void SetValue(double value);
    void SetValues(double value, double minimum, double maximum);
    double GetMinimum() const { return m_style.minimum; }
    double GetMaximum() const { return m_style.maximum; }
    void SetMinimum(double minimum) { SetValues(m_value, minimum, m_style.maximum); }
    void SetMaximum(double maximum) { SetValues(m_value, m_style.minimum, maximum); }
    void SetMinorIncrement(double increment) { m_style.minorIncrement = increment; }
    void SetMajorIncrement(double increment) { m_style.majorIncrement = increment; }

    // The number that stands in the field is shown anew.
    void SetDecimal(bool on) { SetFormat(kNumber_Decimal, on); }
    void SetFixedDecimal(bool on) { SetFormat(kNumber_FixedDecimal, on); }
    void SetPadInteger(bool on) { SetFormat(kNumber_PadInteger, on); }
    void SetShowPlus(bool on) { SetFormat(kNumber_ShowPlus, on); }
    void SetDecimalDigits(int32_t digits);

    void SetFormatter(const Formatter& formatter);
    void SetParser(const Parser& parser) { m_parser = parser; }

    bool ShowsNumber() const { return Parse(GetText()).has_value(); }  // or something that it can't read
    bool IsInRange() const;  // the number as it is typed, before the field replaces it

    // A field that stands for different values shows none, until the user goes there.
    bool IsBlank() const { return m_isBlank; }
    void SetBlank(bool blank);

    void StepBy(double delta);
    // A drag of the field's label or slider; the amount counts small steps.
    void HandleScrub(const CEventRecord& event, double amount, uint32_t kind, bool makeTarget);

    bool CanScrub() const override { return IsVisible() && IsEnabled() && IsActive(); }
    void Scrub(const CEventRecord& event, double amount, uint32_t kind) override;

    bool Commit() override;
    bool CanResign(uint16_t reason) override;

protected:
    void TextChanged() override;
    bool AcceptsCharacter(const CKeyboardMessage& message) const override;
    KeyAnswer HandleEditKey(const CKeyboardMessage& message) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    void TargetFocused() override;
    void TargetMade() override;

private:
    bool Has(NumberFormat format) const { return m_style.format & format; }
    void SetFormat(NumberFormat format, bool on);
    CString Format(double value) const;
    CString FormatNumber(double value) const;
    std::optional<double> Parse(const CString& text) const;
    double GetTypedValue() const;
    double Clamp(double value) const;
    double Step(double value, double delta) const;
    void ShowStep(double value);

    void LeaveBlank();
    void SendNumber(uint32_t kind, double previous, double start, const CEventRecord* event = nullptr);
    // Answers whether it was shown.
    bool ShowRangeAlert();
    bool ShowInvalidAlert();
    bool ShowAlert(const char* message, const char* title);

    NumberStyle m_style;
    Formatter m_formatter;  // these may be empty
    Parser m_parser;
    double m_value;
    double m_startValue = 0;  // of a drag
    bool m_isBlank = false;
};

NumberStyle GetLayoutNumberStyle(const CLayoutContext& context);

}  // namespace Velmar

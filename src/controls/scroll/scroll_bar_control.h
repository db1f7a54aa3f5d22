#pragma once
// What all scroll bars have in common, be they drawn by the framework or lie in a native window.

#include "controls/slider/slider_control.h"

namespace Velmar {

enum ScrollbarStyle : uint32_t {
    kScrollbarStyle_Default = 0,  // the native one
    kScrollbarStyle_Outline = 1,
    kScrollbarStyle_Flat = 2,
    kScrollbarStyle_FlatMini = 3,
};

constexpr double kScrollbarMinimumLength = 64;
double GetScrollbarThickness(uint32_t style = kScrollbarStyle_Default);

// Without an orientation a bar runs along the longer side of its frame.
bool IsVerticalBar(uint32_t orientation, const CRectD& frame);
// In layouts: what isn't set of a bar's width and height.
void SetDefaultBarSize(CLayoutContext& context, double thickness);

struct ScrollbarValues {
    SliderValues slider;
    double page = 0;  // how much shows at a time: the thumb's share
    double buttonIncrement = 1;
    double pageIncrement = 10;
};

ScrollbarValues GetLayoutScrollbarValues(const CLayoutContext& context);

class CScrollbarControl : public CSliderControl {
public:
    double GetPage() const { return m_page; }
    double GetButtonIncrement() const { return m_buttonIncrement; }
    double GetPageIncrement() const { return m_pageIncrement; }

    void SetPage(double page) { SetValuesAndPage(m_values, page); }
    void SetButtonIncrement(double increment) { m_buttonIncrement = increment; }
    void SetPageIncrement(double increment) { m_pageIncrement = increment; }
    void SetValues(const SliderValues& values) override { SetValuesAndPage(values, m_page); }
    void SetValuesAndPage(const SliderValues& values, double page);

protected:
    explicit CScrollbarControl(const ScrollbarValues& values);

    virtual void ValuesChanged() = 0;  // the bar shows them

private:
    double m_page;
    double m_buttonIncrement;
    double m_pageIncrement;
};

}  // namespace Velmar

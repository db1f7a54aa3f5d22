#pragma once
// A scroll bar that the framework draws, in one of several styles.

#include "controls/scroll/scroll_bar_control.h"
#include "windows/pane/pane.h"

namespace Velmar {

class CCustomScrollbar : public CPane, public CScrollbarControl {
public:
    // While it is integral, the thumb stops at whole numbers.
    CCustomScrollbar(CView& enclosingView, const ViewPlacement& placement, uint32_t style,
                     uint32_t orientation = kControlOrient_Default, const ScrollbarValues& values = {},
                     bool isIntegral = true);

    CPointD GetMinimumSize() const override;

protected:
    void ValuesChanged() override;

    void Draw(const CViewRegion& request) override;
    void MouseEnter(const CEventRecord& event) override { MouseMoved(event); }
    void MouseMoved(const CEventRecord& event) override;
    void MouseExit() override;
    void UpdateCursor(const CEventRecord& event) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    void ContextMouseDown(const CMouseEvent& event) override { PrimaryMouseDown(event); }

private:
    friend class CScrollbarTracker;

    // Up and down stand for left and right on a horizontal bar.
    enum class Part { None, Track, Thumb, LineUp, LineDown, PageUp, PageDown };

    struct Parts {
        CRectD track;  // all of the bar when there is nothing to scroll
        CRectD thumb;  // the others are empty then
        CRectD lineUp;
        CRectD lineDown;
    };

    bool HasRange() const { return GetMaximum() > GetMinimum(); }
    Parts GetParts(double value) const;
    Parts GetParts() const { return GetParts(GetValue()); }
    Part HitTest(const CPointD& point) const;

    double Along(const CPointD& point) const { return m_isVertical ? point.y : point.x; }
    CRectD MakePart(double start, double end) const;
    // From the track's start to the thumb's.
    double GetThumbOffset(double value) const;
    double GetValueAtOffset(double offset) const;

    // What the user does to the bar; it shows that at once. Nothing is reported.
    void Apply(double value, Part pressedPart);

    void DrawFlat(CSystemPort& port) const;
    void DrawPlain(CSystemPort& port) const;

    uint32_t m_style;
    bool m_isVertical;
    bool m_isIntegral;
    Part m_hoverPart = Part::None;
    Part m_pressedPart = Part::None;
};

}  // namespace Velmar

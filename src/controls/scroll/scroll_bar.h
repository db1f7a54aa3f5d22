#pragma once
// The usual scroll bar: a native one that the framework paints and follows the mouse for. Each step that the
// user takes is reported as a gesture of its own.

#include "controls/native/system_control.h"
#include "controls/scroll/scroll_bar_control.h"

#include <optional>

namespace Velmar {

class CScrollBar : public CSystemControl, public CScrollbarControl {
public:
    // Without an orientation it runs along its longer side.
    CScrollBar(CView& enclosingView, const ViewPlacement& placement,
               uint32_t orientation = kControlOrient_Default, const ScrollbarValues& values = {});

    CPointD GetMinimumSize() const override;
    bool HandleScroll(uint16_t code, int32_t position) override;
    bool HandleCommand(CCommandMessage& message) override;  // of its menu

protected:
    void ValuesChanged() override;
    bool IsNativeEnabled() const override;

    LRESULT OnPaint(const MSG& message) override;
    LRESULT OnLeftButtonDown(const MSG& message) override;
    LRESULT OnLeftButtonUp(const MSG& message) override;
    LRESULT OnLeftDoubleClick(const MSG&) override { return 0; }  // no second press
    LRESULT OnRightButtonDown(const MSG&) override { return 0; }
    LRESULT OnRightButtonUp(const MSG& message) override;
    LRESULT OnOtherMessage(const MSG& message) override;

private:
    enum class Part { None, Thumb, LineUp, LineDown, PageUp, PageDown };
    struct Thumb;  // where it lies along the bar

    // The native bar has a position for every whole step of the value, from 0 on.
    int32_t GetPositionCount() const;
    int32_t GetPositionOf(double value) const;
    double GetValueAt(int32_t position) const;
    int32_t GetNativePage() const;
    void UpdateNativeInfo();

    double GetLength() const;
    Thumb GetThumb() const;
    int32_t GetPositionAt(double thumbStart) const;
    Part HitTest(const CPointD& point) const;
    CPointD GetPoint(LPARAM position) const;
    double Along(const CPointD& point) const { return m_isVertical ? point.y : point.x; }

    void HandleCode(uint16_t code, int32_t position = 0);
    void SetValueInGesture(double value, bool goesOn);
    void SendPart(Part part);
    void Repeat();
    void DragThumb(const CPointD& point);
    void EndPress();
    void Paint(HDC dc);

    bool m_isVertical;
    Part m_pressedPart = Part::None;
    double m_grabOffset = 0;  // from the thumb's start to the pointer
    double m_thumbAtPress = 0;
    double m_thumb = 0;                    // where a drag has taken it
    std::optional<double> m_gestureStart;  // the value then
    int32_t m_menuPosition = 0;            // where the menu was asked for
    bool m_isHandling = false;
};

}  // namespace Velmar

#pragma once
// The slider of the dialogs: a thumb on a straight track, in one of three looks. The track may show colours,
// and one value may be marked.

#include "controls/slider/custom_slider.h"
#include "foundation/math/rectangles.h"
#include "imaging/pixmap/pixmap.h"

#include <functional>
#include <memory>
#include <optional>

namespace Velmar {

class CLayoutContext;

enum SliderStyle : uint32_t { kSlider_Standard = 0, kSlider_Block = 1, kSlider_Halvest = 2 };

enum SliderFillKind : uint32_t {
    kSliderFill_None = 0,
    kSliderFill_Custom = 1,  // the colours are computed
    kSliderFill_SolidRGB = 2,
    kSliderFill_SolidCMY = 3,
    kSliderFill_SolidHSV = 4,
    kSliderFill_GradientRGB = 5,
    kSliderFill_GradientCMY = 6,
    kSliderFill_GradientHSV = 7,
};

// Colours have their first component in bits 16 to 23, the third in the lowest.
struct SliderFill {
    uint32_t kind = kSliderFill_None;
    uint32_t first = 0x000000;
    uint32_t second = 0xFFFFFF;
    std::function<uint32_t(double share)> custom = {};  // grey without one

    uint32_t GetColourAt(double share) const;  // from 0 at the start of the track to 1, as 0x00RRGGBB
};

// Where the values lie that aren't spread evenly over the track, as shares of its length.
struct SliderMapping {
    std::function<double(double value)> toShare;
    std::function<double(double share)> toValue;
};

struct SliderLook {
    uint32_t style = kSlider_Standard;
    uint32_t size = kControlSize_Normal;
    uint32_t orientation = kControlOrient_Default;
    std::optional<double> tick = {};  // the value that is marked
    SliderFill fill = {};

    double GetThumbLength() const;
    double GetThickness() const;
};

SliderLook GetLayoutSliderLook(const CLayoutContext& context);
// What a slider needs when the layout doesn't say: a unit for each position of the thumb.
double GetLayoutSliderLength(const CLayoutContext& context, const SliderLook& look);

class CTarvikSlider : public CCustomSlider {
public:
    CTarvikSlider(CView& enclosingView, const ViewPlacement& placement, const SliderLook& look,
                  const SliderValues& values);

    const SliderLook& GetLook() const { return m_look; }

    // The colours of the track are computed once. When a computation would give others now, invalidate them.
    void SetFill(const SliderFill& fill);
    void ResetFill() { SetFill({}); }
    void InvalidateFill();
    void SetTicks(std::optional<double> value);  // at which the tick stands, if there is one
    void SetValueMapper(const SliderMapping& mapping);

    // A double click on the thumb brings this value back; one with Shift the other one, where there is one.
    void SetDefaultValue(std::optional<double> value) { m_defaultValue = value; }
    void SetShiftDefaultValue(std::optional<double> value) { m_shiftDefaultValue = value; }
    // Hears of a double click on the thumb before that, and of the clicks that follow. They begin no drag.
    using ClickHook = std::function<void(const CMouseEvent& event, uint32_t count)>;
    void SetClickHook(const ClickHook& hook) { m_clickHook = hook; }

    CPointD GetMinimumSize() const override { return GetSizeForRange(0, 101); }
    CPointD GetPreferredSize() const override { return GetSizeForRange(51, 201); }

    bool HandleKey(CKeyboardMessage& message) override;

protected:
    void ValueMoved(double previous) override;
    bool IsOnTrack(const CPointD& point) const override;
    bool IsNearTrack(const CPointD& point) const override;
    CPointD GetGrabDistance(const CPointD& point) const override;
    double GetValueAt(const CPointD& handle, double startValue) const override;

    void PrimaryMouseDown(const CMouseEvent& event) override;
    bool PrimaryMultiClick(const CMouseEvent& event, uint32_t count) override;
    void MouseEnter(const CEventRecord&) override { InvalidateVisible(); }
    void MouseExit() override { InvalidateVisible(); }
    void Draw(const CViewRegion& request) override;

    // For sliders of one's own that are drawn from the theme's pictures: the groove with its colours, and the
    // thumb, which shows the colour at its place where it is large enough.
    void DrawFill(CSystemPort& port);
    void DrawThumb(CSystemPort& port) const;

private:
    bool IsHorizontal() const { return !IsVerticalOrientation(m_look.orientation); }
    // The thumb points away from the edge that it stands on: usually the bottom or the right one.
    bool IsReversed() const;
    CPointD GetSizeForRange(double fewest, double most) const;

    double Along(const CPointD& point) const { return IsHorizontal() ? point.x : point.y; }
    double Across(const CPointD& point) const { return IsHorizontal() ? point.y : point.x; }
    Span GetAxis() const;
    // From start to end along the track; across it, the distances from the edge that the thumb stands on.
    CRectD MakePart(double start, double end, const Span& band) const;
    CRectD GetTrack() const;
    CRectD GetThumb(int32_t position) const;
    CRectD GetThumb() const { return GetThumb(GetPosition(GetValue())); }
    bool IsOnThumb(const CPointD& point) const;

    // The thumb stands at whole units.
    struct Travel {
        int32_t start;
        int32_t end;
    };
    Travel GetTravel() const;
    int32_t GetPosition(double value) const;

    void DrawRamp(CSystemPort& port);
    std::unique_ptr<CMemoryPixmap> MakeRamp(int32_t length) const;

    SliderLook m_look;
    std::unique_ptr<CMemoryPixmap> m_ramp;  // the track's colours, a pixel thick; null until they are drawn
    std::optional<SliderMapping> m_mapping;
    std::optional<double> m_defaultValue;
    std::optional<double> m_shiftDefaultValue;
    ClickHook m_clickHook;  // may be empty
};

}  // namespace Velmar

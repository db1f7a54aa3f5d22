#pragma once
// A small window with a slider in it, and what the controls have in common that open one. The value messages
// that a user hears come from the control, also when the popup's slider is dragged.

#include "controls/slider/tarvik_slider.h"
#include "windows/popup/popup.h"

#include <memory>

namespace Velmar {

struct SliderPopupStyle {
    SliderLook look = {};
    int32_t positions = 101;  // of the thumb
    double minorIncrement = 1;
    double majorIncrement = 10;  // with Shift
};

SliderPopupStyle GetLayoutSliderPopupStyle(const CLayoutContext& context);

class CSliderPopup : public CPopup, public CSliderControl {
public:
    CSliderPopup(CView& owner, CObjID id, const SliderPopupStyle& style, const SliderValues& values);

    void SetValues(const SliderValues& values) override;

    bool HandleValueMessage(CValueMessage& message) override;
    bool HandleKey(CKeyboardMessage& message) override;  // the arrows step
    void TrackFinish(CViewTracker& tracker) override;

protected:
    CPointD GetPopupSize() override;
    CView* GetTrackingView(const CMouseEvent&) override { return m_slider; }
    void DidCreateNativeWindow() override;
    void WillCloseNativeWindow() override { m_slider = nullptr; }
    void Draw(const CViewRegion& request) override;

private:
    CView& m_owner;
    SliderPopupStyle m_style;
    CTarvikSlider* m_slider = nullptr;  // while the popup is open
};

// A control that has such a popup. The press that opens it goes on as a drag of the slider. When that was a
// long one, the popup closes at its end.
class CSliderPopupOwner : public CPane, public CSliderControl {
public:
    void SetValues(const SliderValues& values) override;

    bool HandleValueMessage(CValueMessage& message) override;
    bool HandleCommand(CCommandMessage& message) override;
    void TrackFinish(CViewTracker& tracker) override;

protected:
    CSliderPopupOwner(CView& enclosingView, ViewPlacement placement, CObjID popupId,
                      const SliderPopupStyle& style, const SliderValues& values);

    const SliderPopupStyle& GetPopupStyle() const { return m_style; }
    bool IsOpen() const { return m_popup && m_popup->IsEntered(); }
    // Opens the popup with its point at the fractions of its size on the anchor; closes it when it's open.
    void Toggle(const CMouseEvent& press, const CPointD& anchor, const CPointD& fractions);
    void ClosePopup();
    void CloseOtherPopups() const;

private:
    CObjID m_popupId;
    SliderPopupStyle m_style;
    std::unique_ptr<CSliderPopup> m_popup;  // from the first press on
};

}  // namespace Velmar

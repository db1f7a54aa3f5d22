/*
 * Adds a number field and the hover state of a button to the popup slider owner, and overrides the
 * value, key, target and scrub calls. Pointer entry is handled as just another move.
 */
#pragma once
// A number field with a button at its right end that pops up a slider.

#include "controls/slider/slider_popup.h"

namespace Velmar {

class CEditNumber;

class CEditPopupSlider : public CSliderPopupOwner {
public:
    CEditPopupSlider(CView& enclosingView, const CLayoutContext& context);

    CEditNumber& GetField() const { return m_field; }

    void SetValues(const SliderValues& values) override;

    CPointD GetMinimumSize() const override;
    CPointD GetPreferredSize() const override;

    CMessenger* GetSelfIfTargetable() override;
    bool TakeTarget() override;
    // All three must hold, so a visible control that is disabled or inactive refuses to be
    // scrubbed.
    bool CanScrub() const override { return IsVisible() && IsActive() && IsEnabled(); }
    void Scrub(const CEventRecord& event, double amount, uint32_t kind) override;

    bool HandleValueMessage(CValueMessage& message) override;
    bool HandleKey(CKeyboardMessage& message) override;

protected:
    void Draw(const CViewRegion& request) override;
    void MouseEnter(const CEventRecord& event) override { MouseMoved(event); }
    void MouseMoved(const CEventRecord& event) override;
    void MouseExit() override { SetHover(false); }
    void PrimaryMouseDown(const CMouseEvent& event) override;

private:
    bool IsOnButton(const CPointD& point) const;
    void SetHover(bool hover);

    // Being a reference, it is bound in the constructor and stays the same field for the life of
    // the control.
    CEditNumber& m_field;
    bool m_isHover = false;  // the pointer is over the button
};

}  // namespace Velmar

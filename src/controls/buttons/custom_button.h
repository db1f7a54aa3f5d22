#pragma once
// Buttons that the framework draws and presses itself, without a control of the system: a plain one with a
// label, and one whose face is a button graphic. Those with icons and the buttons of tool sets derive from
// them.
//
// A click sends the button's identifier as a command; a check button toggles and reports its value instead.

#include "controls/button_control.h"
#include "drawing/theme/button_graphic.h"
#include "layout/build/pane_builder.h"

namespace Velmar {

class CCustomButton : public CPane, public CButtonControl {
public:
    // The label may be a localisation key.
    CCustomButton(CView& enclosingView, const ViewPlacement& placement, uint32_t kind = kPushButton,
                  EButtonValue value = kOff, const CString& label = {});

    EButtonValue GetValue() const override { return m_value; }
    void SetValue(EButtonValue value) override;
    bool Press() override;
    bool TakeTarget() override { return Press(); }       // by the letter that is underlined
    bool HandleKey(CKeyboardMessage& message) override;  // the space bar presses it
    CStateIcon::State GetDrawState() const
    {
        return GetButtonDrawState(IsEnabled(), IsActive(), m_isPressed, m_isRollover);
    }
    virtual ButtonStyle GetStyle() const { return ButtonStyle::Plain; }

protected:
    // The user has pressed it.
    virtual void Clicked(uint32_t modifiers, double time);
    virtual void DrawLabel(const CViewRegion& request, const CRectD& rect);

    bool IsPressed() const { return m_isPressed; }
    bool IsRollover() const { return m_isRollover; }  // the pointer is over it
    void SetPressed(bool pressed) { Change(m_isPressed, pressed); }

    void Draw(const CViewRegion& request) override;
    void MouseEnter(const CEventRecord&) override { Change(m_isRollover, true); }
    void MouseMoved(const CEventRecord&) override { Change(m_isRollover, true); }
    void MouseExit() override { Change(m_isRollover, false); }
    void PrimaryMouseDown(const CMouseEvent& event) override;
    void ContextMouseDown(const CMouseEvent& event) override { PrimaryMouseDown(event); }
    bool TrackBegin(CViewTracker& tracker) override;
    bool TrackStep(CViewTracker& tracker, bool moved, bool modifiersChanged) override;
    void TrackEnd(CViewTracker& tracker, bool cancelled) override;
    void TargetFocused() override;
    void TargetUnfocused() override;
    void Deactivated() override;

private:
    template <class State>
    void Change(State& state, State value)
    {
        if (state == value)
            return;
        state = value;
        if (IsVisible())
            InvalidateVisible();
    }

    EButtonValue m_value;
    CString m_label;
    bool m_isPressed = false;
    bool m_isRollover = false;
    bool m_ignoresNextSpace = false;
};

// Has no label: what stands on the face is drawn by the classes that derive from it.
class CButton : public CCustomButton {
public:
    CButton(CView& enclosingView, const ViewPlacement& placement, std::unique_ptr<CButtonGraphic> graphic,
            uint32_t kind = kPushButton, EButtonValue value = kOff);

    ButtonStyle GetStyle() const override { return m_graphic->GetStyle(); }
    CPointD GetMinimumSize() const override;

protected:
    // Around what stands on the face, on both sides together.
    CPointD GetFaceRoom() const;

    void Draw(const CViewRegion& request) override;
    void DrawLabel(const CViewRegion&, const CRectD&) override {}

private:
    std::unique_ptr<CButtonGraphic> m_graphic;
};

// The builders of icon buttons derive from this one.
template <>
class CPaneBuilder<CButton> : public CPaneBuilder<CPane> {
public:
    explicit CPaneBuilder(const char* className = "CButton")
        : CPaneBuilder<CPane>(className)
    {
    }
    void FindDefaultSize(CLayoutContext& context) override;
    CPane* Build(CView& parent, const CLayoutContext& context) override;
};

// The face and the kind of button that a layout text asks for.
std::unique_ptr<CButtonGraphic> GetLayoutButtonGraphic(const CLayoutContext& context);
uint32_t GetLayoutButtonKind(const CLayoutContext& context);
EButtonValue GetLayoutButtonValue(const CLayoutContext& context);

}  // namespace Velmar

#pragma once
// The buttons of every dialog. The system's control follows the mouse, keeps the pressed state and has the
// focus; the framework paints it in the colours of the theme. A letter behind an ampersand in the label
// presses the button, together with Alt.

#include "controls/button_control.h"
#include "controls/native/system_control.h"

#include <functional>

namespace Velmar {

class CWidgetSkin;
struct WidgetState;

class CSystemButton : public CSystemControl, public CButtonControl {
public:
    bool Press() override;
    bool TakeTarget() override { return Press(); }
    // Of the radio buttons of a group, Tab reaches the one that is on.
    bool CanTabTo() const override;
    void SetNativeText(const CString& label) override;

    bool HandleNotification(uint16_t code) override;
    bool DrawItem(const DRAWITEMSTRUCT& item) override;

protected:
    CSystemButton(CView& enclosingView, const ViewPlacement& placement, const CFont& font, uint32_t kind,
                  const CString& label);

    // The user has pressed it.
    virtual void Clicked(uint32_t modifiers, double time);
    // The rectangle is all of the button. The system may ask for it before the button is complete.
    virtual void DrawButton(CSystemPort&, const CRectD& /*rect*/, const WidgetState&) {}
    void DrawLabel(CSystemPort& port, const CRectD& rect, bool centred, uint32_t colour);

    double MeasureLabel() const;

    LRESULT OnPaint(const MSG& message) override;
    LRESULT OnKey(const MSG& message) override;
    LRESULT OnLeftDoubleClick(const MSG& message) override;
    LRESULT OnOtherMessage(const MSG& message) override;
    LRESULT PassKeyToButton(const MSG& message);

private:
    void Paint(HDC dc);
};

struct PushButtonRole {
    uint32_t kind = kPushButton;
    bool isDefault = false;  // Enter presses it
    bool isCancel = false;   // Escape does
};

// Sends its identifier as a command.
class CPushButton : public CSystemButton, public CRoleButton {
public:
    // The rectangle is all of the button. It has the background's colour already.
    using Painter = std::function<void(CPushButton& button, CSystemPort& port, const CRectD& rect,
                                       const WidgetState& state)>;

    static constexpr double kHeight = 26;

    CPushButton(CView& enclosingView, const ViewPlacement& placement, const CFont& font, const CString& label,
                const PushButtonRole& role = {});
    ~CPushButton() override;
    void Dispose() override;

    CPane& GetButtonPane() override { return *this; }
    bool IsDefaultButton() const override { return m_role.isDefault; }
    bool IsCancelButton() const override { return m_role.isCancel; }
    void SetDefaultButton(bool isDefault) override { m_role.isDefault = isDefault; }
    void SetCancelButton(bool isCancel) override { m_role.isCancel = isCancel; }
    void SetDefaultLook(bool looksDefault) override;
    bool Press() override { return CSystemButton::Press(); }
    // For a look of one's own, such as a colour to choose; an empty one brings back the usual look.
    void SetCustomPainter(const Painter& painter);

    EButtonValue GetValue() const override { return kOff; }
    void SetValue(EButtonValue) override {}

    CPointD GetMinimumSize() const override;
    CPointD GetPreferredSize() const override;

protected:
    void EnterWindow(CWindow& window) override;
    void LeaveWindow(CWindow& window) override;
    void DrawButton(CSystemPort& port, const CRectD& rect, const WidgetState& state) override;
    void TargetFocused() override;
    void TargetUnfocused() override;

private:
    bool HasRole() const { return m_role.isDefault || m_role.isCancel; }
    bool HasDialogLook() const;

    PushButtonRole m_role;
    bool m_looksDefault;
    Painter m_customPainter;  // may be empty
};

// A button with a box at the left of its label.
class CBoxButton : public CSystemButton {
public:
    EButtonValue GetValue() const override { return m_value; }
    void SetValue(EButtonValue value) override;

    CPointD GetMinimumSize() const override;

protected:
    CBoxButton(CView& enclosingView, const ViewPlacement& placement, const CFont& font, uint32_t kind,
               const CString& label, EButtonValue value);

    void DrawButton(CSystemPort& port, const CRectD& rect, const WidgetState& state) override;
    virtual void DrawBox(CWidgetSkin& skin, const CRectD& rect, const WidgetState& state) = 0;
    LRESULT OnOtherMessage(const MSG& message) override;

private:
    EButtonValue m_value;
};

// Toggles, and reports its value.
class CCheckButton : public CBoxButton {
public:
    static constexpr double kBoxSize = 16;
    static constexpr double kRowHeight = 21;

    CCheckButton(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                 const CString& label, EButtonValue value = kOff)
        : CBoxButton(enclosingView, placement, font, kCheckButton, label, value)
    {
    }

protected:
    void Clicked(uint32_t modifiers, double time) override;
    void DrawBox(CWidgetSkin& skin, const CRectD& rect, const WidgetState& state) override;
    LRESULT OnKey(const MSG& message) override;
};

// Sends its identifier as a command. Who owns the group decides which of its buttons is on.
class CRadioButton : public CBoxButton {
public:
    CRadioButton(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                 const CString& label, EButtonValue value = kOff)
        : CBoxButton(enclosingView, placement, font, kRadioButton, label, value)
    {
    }

protected:
    void DrawBox(CWidgetSkin& skin, const CRectD& rect, const WidgetState& state) override;
};

}  // namespace Velmar

#pragma once
// The pane around a control of the system's own: an edit field, a button, a scroll bar. The native window
// follows the pane: its place, visibility, enabling, clipping, font and scale. Its messages come here first,
// so keys, clicks and the focus go the framework's way, and a subclass decides what the control still sees.
//
// A subclass makes the native window in its constructor:
//     CreateNative(L"EDIT", ES_AUTOHSCROLL);
// It lives as long as the pane, or until that is disposed of.

#include "windows/pane/pane.h"
#include "windows/window/window_parts.h"

namespace Velmar {

class CSystemControl : public CPane, public CNativeControl {
public:
    CSystemControl(CView& enclosingView, const ViewPlacement& placement, const CFont& font);
    ~CSystemControl() override;
    void Dispose() override;

    HWND GetControlWindow() const { return m_control; }  // null when there is none
    CPane& GetControlPane() override { return *this; }
    HWND GetNativeWindow() override;  // the control's, else the one that the pane lies in

    const CFont& GetControlFont() const { return m_font; }
    virtual void SetFont(const CFont& font);
    virtual void SetNativeText(const CString& text);  // which may be a localisation key
    CString GetNativeText() const;

    // The control repaints itself at once.
    void RedrawNative();

    // All messages of the native window. No exception goes on to the system.
    virtual LRESULT HandleWindowMessage(const MSG& message);

protected:
    // A child window of the class, shown and enabled as the pane is. It may reach further down than the pane,
    // as a combo box with its list does.
    void CreateNative(const wchar_t* className, DWORD style, DWORD extendedStyle = 0, double extraHeight = 0);
    void DestroyNative();

    // By how much the native window is smaller than the pane on each side.
    virtual CRectD GetNativeInsets() const { return {}; }
    CRectD GetNativeRect() const;  // where it lies in the pane
    void PlaceNative();
    // Shows what can be seen of the pane.
    void UpdateNativeRegion();

    // Whether it takes input.
    virtual bool IsNativeEnabled() const { return IsEnabled() && IsActive(); }
    void UpdateNativeEnabled();

    // ---- its messages ----

    LRESULT CallDefault(const MSG& message);  // what the control itself does with it

    virtual LRESULT OnSetFocus(const MSG& message);
    virtual LRESULT OnKillFocus(const MSG& message) { return CallDefault(message); }
    virtual LRESULT OnPaint(const MSG& message) { return CallDefault(message); }
    virtual LRESULT OnCancelMode(const MSG& message) { return CallDefault(message); }
    virtual LRESULT OnSetCursor(const MSG&) { return TRUE; }  // the views set the pointer
    virtual LRESULT OnKey(const MSG& message);
    virtual LRESULT OnSystemKey(const MSG& message);
    // The control never hears of a click when the current target refuses to give way.
    virtual LRESULT OnLeftButtonDown(const MSG& message);
    virtual LRESULT OnLeftButtonUp(const MSG& message);
    virtual LRESULT OnLeftDoubleClick(const MSG& message);
    virtual LRESULT OnRightButtonDown(const MSG& message);
    virtual LRESULT OnRightButtonUp(const MSG& message);
    virtual LRESULT OnRightDoubleClick(const MSG& message);
    virtual LRESULT OnOtherMessage(const MSG& message) { return CallDefault(message); }

    // The window gives the key to the current target. Answers whether somebody took it.
    bool PassKeyToWindow(const MSG& message, bool isSystemKey = false);

    // ---- the pane ----

    void FrameChanged(const CRectD& delta) override;
    void SetWorldScale(float oldScale, float newScale) override;
    bool MoveForScroll(double dx, double dy) override;
    void EnterWindow(CWindow& window) override;
    void LeaveWindow(CWindow& window) override;
    void WindowShown() override;
    void Draw(const CViewRegion& request) override;
    void Shown() override;
    void Hidden() override;
    void Enabled() override;
    void Disabled() override;
    void Activated() override;
    void Deactivated() override;

private:
    HWND ReleaseNative();
    CRectI ToDevicePixels(const CRectD& portRect) const;
    bool IsInSight() const;
    bool MayTakeClick() const;
    LRESULT TakeClick(const MSG& message, void (CSystemControl::*handler)(const CMouseEvent&) = nullptr);
    void SendFont();
    void ShowNative(bool show);

    HWND m_control = nullptr;
    WNDPROC m_procedure = nullptr;  // the control's own
    CRectI m_place = {};            // in device pixels, as it was last asked to lie
    CFont m_font;
    CFont m_nativeFont;  // as the control has it, at the scale of the window
};

}  // namespace Velmar

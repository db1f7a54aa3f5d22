#pragma once
// A window of the system together with the views in it. The window is the root view, has a port to draw into,
// and is a node of the run-time tree: running a dialog is running its node.
//
// Geometry is in interface units; what is called "screen" is screen positions divided by the window's scale.

#include "foundation/run/executable.h"
#include "foundation/run/link.h"
#include "foundation/text/string.h"
#include "windows/state/window_state.h"
#include "windows/view/context.h"
#include "windows/window/window_parts.h"

#include <memory>

namespace Velmar {

class CWinDragTarget;

enum WindowType : uint32_t {
    kWin_Document = 1,
    kWin_Alert = 2,
    kWin_Dialog = 3,
    kWin_Palette = 4,
    kWin_Toolbar = 5,
    kWin_Popup = 6,
    kWin_MDIFrame = 7,
    kWin_MDIDocument = 8,
    kWin_Layered = 9,
    kWin_ToolPopup = 10,
    kWin_TopmostTool = 11,
    kWin_DocumentSeamless = 12,
    kWin_Child = 13,
    kWin_PlainPopup = 14,
};

enum WindowFeature : uint32_t {
    kWin_NoFeatures = 0,
    kWin_CanClose = 0x1,
    kWin_CanMove = 0x2,
    kWin_CanSize = 0x4,
    kWin_HasSizeBox = 0x8,
    kWin_LiveResize = 0x10,
    kWin_CanZoom = 0x20,
    kWin_CanCollapse = 0x40,
    kWin_CanTarget = 0x80,
    kWin_CanBullseye = 0x100,  // implies the one before
    kWin_CanTabStop = 0x200,   // implies both
    kWin_OpenHidden = 0x400,
    kWin_AutoDelete = 0x800,
    kWin_DisableOwner = 0x1000,
    kWin_DropFiles = 0x2000,
    kWin_ResolutionIndependent = 0x4000,
};

// What a new window is told.
struct WindowPlacement {
    uint32_t type = kWin_Document;
    uint32_t features = kWin_NoFeatures;
    CWindowState state;
    CObjID id;
    bool opensWithParent = false;
};

class CWindow : public CContext, public CExecutable, public CLink<CWindow> {
public:
    CWindow(CExecutable* supervisor, const WindowPlacement& placement);
    ~CWindow() override;

    // ---- finding windows ----

    static CWindow* FromNativeWindow(HWND window);    // null when it is none of the framework's
    static CWindow* FromNativeAncestor(HWND window);  // the framework window that it lies in
    static CWindow* FromPoint(const CPointD& screenPoint);
    static void UpdateAllWindows();  // of this thread

    // ---- life ----

    // The native window, hidden and placed as the saved state says. Does nothing when there is one.
    void Create();
    void Close();
    void CloseNativeWindow();
    HWND GetHWND() const override { return m_window; }
    HDC GetDC() const override { return m_dc; }
    CWindow* GetOwnerWindow() const;

    // Fills the window with the views of a layout text of the module ("Twirl.ulm") and opens it. The layout
    // language defines these.
    void LoadLayout(const char* resourceName);
    void LoadLayoutFromText(const CString& layout);

    void Show() override;
    void Hide() override;
    void Enable() override;
    void Disable() override;
    void Activate() override;
    void Deactivate() override;
    void BringToFront();
    void SetModal(bool modal);

    // ---- what kind of window it is ----

    uint32_t GetType() const { return m_type; }
    uint32_t GetFeatures() const { return m_features; }
    void SetFeatures(uint32_t features);
    bool IsPopup() const { return m_type == kWin_Popup; }
    bool IsFloating() const { return m_type == kWin_Palette || m_type == kWin_Toolbar; }
    bool CanTakeTarget() const;

    CString GetTitle() const;
    void SetTitle(const CString& title);  // which may be a localisation key
    void SetMenuBar(CWindowMenuBar* menuBar);
    void UpdateMenuBar();

    // ---- where it is ----

    float GetScaleFactor() const;
    CRectD GetWindowScreenRect() const;
    CRectD GetContentScreenRect() const;
    CRectD GetFrameInsets();  // from the content's edges to the window's
    CRectD GetAvailableRect(int32_t monitorCode) const;
    CPointD ScreenToView(const CPointD& point) const;
    CPointD ViewToScreen(const CPointD& point) const;
    CRectD ScreenToView(const CRectD& rect) const;
    CRectD ViewToScreen(const CRectD& rect) const;

    CPointD GetMinimumSize() const override { return {16, 16}; }
    CPointD GetMaximumSize() const override { return {2147483647.0, 2147483647.0}; }

    void SetContentFrame(const CRectD& screenRect);
    void SetContentSize(double width, double height);  // does nothing unless both are positive
    void MoveTo(const CPointD& screenPoint);
    void CenterOver(bool owner);         // or on the main monitor
    void PlaceForMonitor(bool fitSize);  // moves it until all of it shows

    const CWindowState& GetWindowState() const { return m_windowState; }
    void SetWindowState(const CWindowState& state) { m_windowState = state; }
    void ApplyWindowState();
    void SaveWindowState();
    void Maximize();
    void Minimize();
    void Restore();
    void EnterFullScreen(bool hideBars);
    void LeaveFullScreen();

    // ---- buttons and keys ----

    void AddHotKeyPane(CPane& pane);
    void RemoveHotKeyPane(CPane& pane);
    void AddButton(CRoleButton& button);
    void RemoveButton(CRoleButton& button);
    CRoleButton* GetDefaultButton() const;
    CRoleButton* GetCancelButton() const;
    void SetDefaultButton(CRoleButton& button);
    void SetCancelButton(CRoleButton& button);
    void RefreshDefaultButton();  // which of them looks like the default one

    bool AreAcceleratorCuesShown() const;
    void ShowAcceleratorCues(bool show);
    bool AreFocusCuesShown() const;
    void ShowFocusCues(bool show);

    // Gives a key message, also one of a native control, to the current target. Answers whether somebody took
    // it.
    bool HandleKeyMessage(const MSG& message, bool isSystemKey);
    static void ResetKeyRepeat();

    // Native child windows paint themselves: what they cover isn't the window's to draw.
    void AddChildWindowView(CPane& pane);
    void RemoveChildWindowView(CPane& pane);

    // No exception may leave it.
    virtual LRESULT HandleMessage(UINT message, WPARAM wParam, LPARAM lParam);

    CBRVRegion GetPendingUpdateRegion() const override;
    void InvalidateUpdateRegion(const CBRVRegion& region) override;
    void ValidateUpdateRegion(const CBRVRegion& region) override;

    HWND GetNativeWindow() override;
    HWND GetNativeOwner() override;
    CExecutable* GetExecutableFromMessenger() override { return this; }
    CMessenger* FindMessengerById(CObjID id) override;
    CMessenger* FindById(CObjID id) override;
    bool HandleCommand(CCommandMessage& message) override;
    bool HandleKey(CKeyboardMessage& message) override;

private:
    HWND m_window = nullptr;
    HDC m_dc = nullptr;
    uint32_t m_type;
    uint32_t m_features;
    CWindowState m_windowState;
};

}  // namespace Velmar

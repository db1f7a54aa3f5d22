#pragma once
// A window of the system together with the views in it. The window is the root view, has a port to draw into,
// and is a node of the run-time tree: running a dialog is running its node.
//
// Its life: constructed, created (a hidden native window that stands where the saved state says), opened
// (shown and active), hidden and shown any number of times, closed (the views and the native window are
// gone). A closed window can be created again. Whoever deletes one has nothing to close before.
//
// Geometry is in interface units. Points on the screen are in pixels; a frame on the screen has its corner in
// pixels and its size in units, so it keeps its place and its size when the scale changes.

#include "foundation/run/executable.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/text/string.h"
#include "windows/state/window_state.h"
#include "windows/track/pen_input.h"
#include "windows/view/context.h"
#include "windows/window/window_parts.h"

#include <memory>
#include <vector>

namespace Velmar {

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
    CWindowState state = {};
    CObjID id = {};
    bool opensWithParent = false;
};

class CMagnifyGesture;
class CRotateGesture;
class CSwipeGesture;

class CWindow : public CContext, public CExecutable {
public:
    CWindow(CExecutable* supervisor, const WindowPlacement& placement);
    ~CWindow() override;

    // ---- finding windows ----

    // Of this thread. Null when it is none of the framework's.
    static CWindow* FromNativeWindow(HWND window);
    static CWindow* FromNativeAncestor(HWND window);  // the framework window that it lies in
    static CWindow* FromPoint(const CPointD& screenPoint);
    static void UpdateAllWindows();   // of this thread, also those of others
    static void ActivateTopWindow();  // the one below popups, dialogs and floating windows

    // ---- life ----

    // The native window, hidden and placed as the saved state says. Does nothing when there is one.
    void Create();
    void Close();
    void CloseNativeWindow();
    HWND GetHWND() const override { return m_window; }
    HDC GetDC() const override { return m_dc; }
    CWindow* GetOwnerWindow() const;

    // Fills the window with the views of a layout text of the module ("Twirl.ulm") and opens it. Without such
    // a text, or when its root is no window, that is an error. The layout language defines these.
    void LoadLayout(const char* resourceName);
    void LoadLayoutFromText(const CString& layout);

    void Show() override;
    void Hide() override;
    void Enable() override;
    void Disable() override;
    void Activate() override;
    void Deactivate() override;
    void BringToFront();
    // Whether the window is active now and its views may have the keys.
    bool ActivateForTarget();
    void SetModal(bool modal);
    // Each change of size shows at once, with the frame, and not when the window's turn comes.
    void SetRedrawOnResize(bool redraw);

    // ---- what kind of window it is ----

    uint32_t GetType() const { return m_type; }
    uint32_t GetFeatures() const { return m_features; }
    void SetFeatures(uint32_t features);
    bool IsPopup() const { return m_type == kWin_Popup; }
    bool IsFloating() const { return m_type == kWin_Palette || m_type == kWin_Toolbar; }
    bool IsModalWindow() const { return m_isModal; }
    bool CanTakeTarget() const;  // popups and floating windows can't
    void SetAcceptDroppedFiles(bool accept);

    CString GetTitle() const;
    void SetTitle(const CString& title);  // which may be a localisation key
    void SetBigIcon(HICON icon);
    void SetSmallIcon(HICON icon);
    CWindowMenuBar* GetWindowMenuBar() const { return m_menuBar; }
    void SetMenuBar(CWindowMenuBar* menuBar);  // not owned; null takes it away
    void DrawMenuBar();                        // it has other menus
    void UpdateMenuBar();                      // its items have another state

    // A line about what lies under the pointer; empty when there is nothing to say.
    virtual void ShowHelpText(const CString& /*text*/) {}

    // The window in which a frame keeps its document windows; null for any other.
    virtual HWND GetMDIClient() const { return nullptr; }

    // ---- where it is ----

    float GetScaleFactor() const { return m_scaleFactor; }
    CRectD GetWindowScreenRect() const;
    CRectD GetContentScreenRect() const;
    CRectD GetFrameInsets();  // from the content's edges to the window's
    CRectD GetAvailableRect(int32_t monitorCode) const;

    CPointD GetMinimumSize() const override { return {16, 16}; }
    CPointD GetMaximumSize() const override { return {2147483647.0, 2147483647.0}; }

    void SetContentFrame(const CRectD& screenRect);
    void SetWindowFrame(const CRectD& screenRect);  // with the title bar and the borders
    // Of the contents. Does nothing unless both are positive.
    void SetSize(double width, double height) override;
    void ResizeBy(double width, double height);
    void InflateContentFrame(const CRectD& edges);  // by how much each edge moves
    void MoveTo(const CPointD& screenPoint);        // the content's corner
    void CenterOver(bool owner);                    // or on the main monitor
    void PlaceAtFraction(double fx, double fy);     // of the room that it leaves on the main monitor
    void PlaceForMonitor(bool fitSize);             // moves it until all of it shows
    void ClampToMinMax();

    const CWindowState& GetWindowState() const { return m_windowState; }
    void SetWindowState(const CWindowState& state) { m_windowState = state; }
    void ApplyWindowState();
    void SaveWindowState();
    void Maximize();
    void Minimize();
    void Restore();
    bool IsFullScreen() const { return m_isFullScreen; }
    void EnterFullScreen();
    void LeaveFullScreen();

    // A drag that changes the window's size or place. The supervisors hear of its begin, each step and its
    // end, as value messages of the kinds kMessage_WindowResize and kMessage_WindowMove.
    void SetResizing(bool resizing);
    void SetMoving(bool moving);

    // ---- buttons and keys ----

    void AddHotKeyPane(CPane& pane);
    void RemoveHotKeyPane(CPane& pane);
    void AddButton(CRoleButton& button);
    void RemoveButton(CRoleButton& button);
    // The first one of that role that can be pressed now.
    CRoleButton* GetDefaultButton() const;
    CRoleButton* GetCancelButton() const;
    // What Enter presses: the button that has the keys, unless it cancels, else the default button.
    CRoleButton* GetEnterButton() const;
    void SetDefaultButton(CRoleButton& button);
    void SetCancelButton(CRoleButton& button);
    void SwapDefaultAndCancel();  // their places
    void RefreshDefaultButton();  // which of them looks like the default one

    bool AreAcceleratorCuesShown() const;
    void ShowAcceleratorCues(bool show);
    bool AreFocusCuesShown() const;
    void ShowFocusCues(bool show);

    // Gives a key message, also one of a native control, to the current target. Answers whether somebody took
    // it.
    bool HandleKeyMessage(const MSG& message, bool isSystemKey);
    static void ResetKeyRepeat();
    // A native control has a press for itself: the character that follows belongs to it.
    static void ForgetTakenKey();
    // For whoever opens something of the system's own by a press: the character that waits behind it would
    // close a menu again.
    static void DropTakenCharacter();
    // Offers a key to the panes whose hot key it is: in this window, or in the floating windows of the
    // thread.
    bool HandleHotKey(CKeyboardMessage& message);
    static bool OfferKeyToFloatingWindows(CKeyboardMessage& message);

    // A gesture over the window (CProcess::ForwardGesture).
    virtual void HandleMagnify(const CMagnifyGesture& /*gesture*/) {}
    virtual void HandleRotate(const CRotateGesture& /*gesture*/) {}
    virtual void HandleSwipe(const CSwipeGesture& /*gesture*/) {}

    // Native child windows paint themselves: what they cover isn't the window's to draw.
    void AddChildWindowView(CPane& pane);
    void RemoveChildWindowView(CPane& pane);

    // What the window procedure calls; it reports the exceptions.
    virtual LRESULT HandleMessage(UINT message, WPARAM wParam, LPARAM lParam);
    CPenInput& GetPenInput() { return m_pen; }

    CBRVRegion GetPendingUpdateRegion() const override;
    void InvalidateUpdateRegion(const CBRVRegion& region) override;
    void ValidateUpdateRegion(const CBRVRegion& region) override;
    CBrush GetBackgroundBrush(CPointD* origin = nullptr) const override;

    // The keys that come back to the window go to the view in it that had them last.
    CMessenger* GetTarget() override;
    bool IsTargetable() const override;
    CMessenger* FindTargetableSupervisor() override;
    bool SetSubTarget(CMessenger* messenger, bool force) override;
    bool DelegateTarget(bool force) override;
    bool BecomeTarget(bool force) override;
    bool PassTargetOn(bool force) override;

    HWND GetNativeWindow() override;
    HWND GetNativeOwner() override;
    CExecutable* GetExecutableFromMessenger() override { return this; }
    CMessenger* FindMessengerById(CObjID id) override;
    bool HandleCommand(CCommandMessage& message) override;
    bool HandleKey(CKeyboardMessage& message) override;

protected:
    // ---- the node of the run-time tree: entered, left; the application goes and comes back ----

    void EnterHook() override;
    void LeaveHook() override;
    void CloseHook() override;
    void EnableHook(bool enabled) override;

    virtual void OpenAndSelect();
    virtual void DidCreateNativeWindow() {}
    virtual void WillCloseNativeWindow() {}
    // What the system does with a message that nobody else handles.
    virtual LRESULT DefaultProc(const MSG& message);

    void Shown() override { RefreshDefaultButton(); }
    void Enabled() override { UpdateMenuBar(); }
    void Disabled() override { UpdateMenuBar(); }
    void Activated() override { UpdateMenuBar(); }
    void Deactivated() override { UpdateMenuBar(); }
    void TargetChainLeft() override { RefreshDefaultButton(); }
    void RefreshChainState() override;

private:
    struct Activation;

    bool Can(uint32_t feature) const { return m_effective & feature; }
    bool CanRespond() const { return IsVisible() && IsActive() && IsEnabled(); }
    bool TakesInput() const;  // the system disables the windows below a dialog
    bool HasKeys() const;     // a view in it, or the window itself
    CMessenger* GetLastTarget() const;
    void RememberTarget();
    friend void SettleKeys();

    // Creation and life
    HWND GetMDIClientOfOwner();
    void CreateNativeWindow();
    void DestroyNativeWindow();
    void PruneSystemMenu(DWORD style);
    void UpdateSizeBox();
    void ShowNativeWindow();
    CWindow* FindLastUsed() const;
    void ActivateNext();
    void DisableOwner();
    void EnableOwner();
    void SetNonClientActive(bool active);
    void SetTopmost(bool topmost);

    // Messages
    LRESULT Dispatch(const MSG& message);
    LRESULT OnActivate(const MSG& message);
    LRESULT OnActivateApp(const MSG& message);
    LRESULT OnNCActivate(const MSG& message);
    LRESULT OnEnable(const MSG& message);
    LRESULT OnShowWindow(const MSG& message);
    LRESULT OnSetFocus(const MSG& message);
    void FocusTarget();
    LRESULT OnDestroy(const MSG& message);
    LRESULT OnCancelMode(const MSG& message);
    LRESULT OnCommand(const MSG& message);
    LRESULT OnScroll(const MSG& message);
    LRESULT OnNotify(const MSG& message);
    LRESULT OnControlColour(const MSG& message);
    LRESULT OnMeasureItem(const MSG& message);
    LRESULT OnDrawItem(const MSG& message);
    LRESULT OnThemeChanged(const MSG& message);
    LRESULT OnMDIActivate(const MSG& message);
    LRESULT OnPaint();
    void SendCloseCommand();

    void BroadcastActivation(UINT state, HWND other);
    void UpdateActivationLook(const Activation& activation);
    void EnableFloatingWindows(bool enable);
    bool IsRelatedTo(const CWindow& other) const;

    // Mouse and keyboard
    LRESULT OnButton(const MSG& message);
    LRESULT OnMouseMove(const MSG& message);
    LRESULT OnSetCursor(const MSG& message);
    LRESULT OnMouseWheel(const MSG& message);
    LRESULT OnKey(const MSG& message, bool isSystemKey);
    void TrackPointer(CEventRecord event);
    CPointD ClientToView(LPARAM position) const;
    void ShowCues(WORD hidden, bool show);

    // Geometry
    LRESULT OnMove(const MSG& message);
    LRESULT OnSize(const MSG& message);
    LRESULT OnWindowPosChanged(const MSG& message);
    LRESULT OnGetMinMaxInfo(const MSG& message);
    LRESULT OnSizing(const MSG& message);
    LRESULT OnEnterSizeMove(const MSG& message);
    LRESULT OnExitSizeMove(const MSG& message);
    LRESULT OnSettingChange(const MSG& message);
    LRESULT OnDpiChanged(const MSG& message);

    CRectD GetWindowPixels() const;
    CRectD GetWantedFrame() const;
    CRectD GetContentsOfFrame(const CRectD& frame) const;
    CRectD GetOpeningFrame();
    CRectD GetLimitRect() const;
    CRectD GetNormalContentRect(const RECT& normalPosition) const;
    void UpdateFrameInsets();
    void SyncFrameFromNative();
    void SetFrameSize(const CPointD& size);
    bool IsInMDIClient() const;
    HWND GetFrameParent() const;
    CPointD FitToScreen(const CPointD& contents);
    void MoveWindowTo(const CPointD& corner);
    void MoveNativeWindow(const CRectD& contentFrame);
    void UpdateFrameStyle();  // the contents keep their place in a frame of other borders
    void ApplyScaleFactor();  // to the device context
    void RedrawWithFrame(UINT children);

    void SendReport(CObjID what, uint32_t kind);
    void ReportStep(bool isDragging, void (CWindow::*setDragging)(bool), CObjID what);
    void SetDragging(bool& isDragging, bool drags, CObjID what);
    bool EndSizeMoveLoop();

    HWND m_window = nullptr;
    HWND m_owner = nullptr;
    HWND m_activeBefore = nullptr;  // when it was shown
    HDC m_dc = nullptr;
    uint32_t m_type;
    uint32_t m_features;
    uint32_t m_effective = 0;  // the features that the type leaves or insists on
    CWindowState m_windowState;
    CRectD m_frameBeforeFullScreen;
    CRectD m_frameInsets;
    CPointD m_wantedSize;  // of the contents, before it became whole pixels
    CString m_title;
    CWindowMenuBar* m_menuBar = nullptr;
    CPane* m_sizeBox = nullptr;
    std::unique_ptr<CDropRegistration> m_dropTarget;
    std::vector<CPane*> m_hotKeyPanes;
    std::vector<CRoleButton*> m_buttons;
    std::vector<CPane*> m_childWindowViews;
    CPenInput m_pen;
    CMessengerMemory m_lastTarget;    // who in it had the keys last
    CMessengerMemory m_targetBefore;  // who had them when it was shown, if it is modal
    uint64_t m_lastUse = 0;           // the number of the activation that was its last
    float m_scaleFactor = 1;          // of the monitor that it stands on

    bool m_isModal = false;
    bool m_holdsModality = false;     // a level of the desktop's
    bool m_isOwnerHandled = false;    // since it was shown
    bool m_hasDisabledOwner = false;  // and must enable it again
    bool m_isSizeMoveLoop = false;    // the system's, while the user drags the frame
    bool m_isResizing = false;
    bool m_isMoving = false;
    bool m_isFullScreen = false;
    bool m_isBeingDestroyed = false;  // by the system
    bool m_isHiddenWithApplication = false;
    bool m_isInactiveWithApplication = false;
    bool m_handlesDpiChange = true;
    bool m_redrawsOnResize = false;
};

}  // namespace Velmar

#include "windows/window/window.h"

#include "foundation/error/exception.h"
#include "foundation/error/reporter.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/ident/window_names.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/run/modality.h"
#include "foundation/run/process.h"
#include "windows/desktop/desktop.h"
#include "windows/pane/pane.h"
#include "windows/window/window_class.h"
#include "windows/window/window_styles.h"

#include <shellapi.h>

#include <utility>

namespace Velmar {

namespace {

ViewPlacement RootPlacement(CObjID id)
{
    ViewPlacement placement;
    placement.options = kView_Invisible | kView_Disabled | kView_InvalidOnActivate;
    placement.binding = kBind_Sizeable | kBind_PinTopLeft;
    placement.id = id;
    return placement;
}

}  // namespace

CWindow::CWindow(CExecutable* supervisor, const WindowPlacement& placement)
    : CContext(supervisor, RootPlacement(placement.id))
    , CExecutable(supervisor, placement.opensWithParent, placement.features & kWin_AutoDelete)
    , m_type(placement.type)
    , m_features(WithImpliedFeatures(placement.features))
    , m_windowState(placement.state)
{
}

CWindow::~CWindow()
{
    ReportExceptions([this] { Close(); });
}

void CWindow::Close()
{
    const CMessengerWatch self(*this);
    Leave();
    if (self.IsThere())
        CloseNativeWindow();
    if (auto* menuBar = self.IsThere() ? std::exchange(m_menuBar, nullptr) : nullptr)
        menuBar->SetWindow(nullptr);
}

// ---- the native window ---------------------------------------------------------------------------------

void CWindow::Create()
{
    if (m_window)
        return;
    try {
        CreateNativeWindow();
        ApplyWindowState();
        UpdateSizeBox();
        DidCreateNativeWindow();
    } catch (...) {
        CloseNativeWindow();
        throw;
    }
}

// The client area that a document window lies in, when its owner is a frame for documents.
HWND CWindow::GetMDIClientOfOwner()
{
    if (m_type != kWin_MDIDocument)
        return nullptr;
    const auto* frame = FromNativeWindow(GetOwnerWindowHandle());
    return frame ? frame->GetMDIClient() : nullptr;
}

void CWindow::CreateNativeWindow()
{
    const auto [style, extendedStyle, features] = GetWindowStyles(m_type, m_features);
    m_effective = features;
    m_isModal = m_type == kWin_Alert || m_type == kWin_Dialog;
    SetShownInParent(true);
    SetEnabledInParent(true);
    CView::Enable();
    SetOption(kView_InvalidOnActivate, true);

    const CWinClass* windowClass = nullptr;
    m_owner = GetMDIClientOfOwner();
    if (m_owner) {
        windowClass = GetRegisteredClass<CMDIDocClass>();
    } else {
        // The system destroys a window with its owner, so a document isn't owned by another that is active.
        const bool isDocument = m_type == kWin_Document || m_type == kWin_DocumentSeamless;
        m_owner = isDocument ? GetNativeOwner() : GetOwnerWindowHandle();
        windowClass = m_type == kWin_Layered ? GetRegisteredClass<CLayeredWindowClass>()
                      : m_type == kWin_Child ? GetRegisteredClass<CChildWindowClass>()
                                             : GetRegisteredClass<CWindowClass>();
    }

    const CRectD frame = GetOpeningFrame();
    const CPointD middle = {(frame.left + frame.right) / 2, (frame.top + frame.bottom) / 2};
    m_scaleFactor = static_cast<float>(CDesktop::Instance()->GetMonitorAtPoint(middle).GetScaleFactor());

    // Out of sight until it gets its real place.
    const int far = static_cast<int>(10000 * m_scaleFactor);
    const int height = static_cast<int>(100 * m_scaleFactor);
    const HMENU menu = m_menuBar && !(style & WS_CHILD) ? m_menuBar->GetMenuHandle() : nullptr;
    m_window = CreateWindowExW(extendedStyle, windowClass->GetName(), L"", style, far, far, far, height,
                               m_owner, menu, windowClass->GetModule(), nullptr);
    OSThrowLastNull(m_window);
    PruneSystemMenu(style);

    m_dc = ::GetDC(m_window);
    ApplyScaleFactor();
    UpdateFrameInsets();
    ShowWindow(m_window, SW_HIDE);
    SetWindowLongPtrW(m_window, GWLP_USERDATA, GetWindowKindCode(0));
    SetWindowLongPtrW(m_window, 0, reinterpret_cast<LONG_PTR>(this));
    SetTitle(m_title);
    m_dropTarget = RegisterDropTarget(*this);
    if (Can(kWin_DropFiles))
        DragAcceptFiles(m_window, TRUE);
    SetTargetOptions(m_features & kWin_CanTarget, m_features & kWin_CanBullseye,
                     m_features & kWin_CanTabStop);
}

// A window that can't be sized has no use for the commands about its size.
void CWindow::PruneSystemMenu(DWORD style)
{
    if (style & WS_THICKFRAME)
        return;
    const HMENU menu = GetSystemMenu(m_window, FALSE);
    if (!(style & WS_MAXIMIZEBOX)) {
        DeleteMenu(menu, SC_RESTORE, MF_BYCOMMAND);
        DeleteMenu(menu, SC_MAXIMIZE, MF_BYCOMMAND);
    }
    if (!(style & WS_MINIMIZEBOX))
        DeleteMenu(menu, SC_MINIMIZE, MF_BYCOMMAND);
    DeleteMenu(menu, SC_SIZE, MF_BYCOMMAND);
}

// The grip lies over everything else in the corner.
void CWindow::UpdateSizeBox()
{
    const bool wanted = m_window && Can(kWin_HasSizeBox);
    if (wanted == (m_sizeBox != nullptr))
        return;
    if (!wanted) {
        delete std::exchange(m_sizeBox, nullptr);
        return;
    }
    constexpr double kSide = 16;
    const CRectD& room = GetLayoutRect();
    const CRectD corner = {room.right - kSide, room.bottom - kSide, room.right, room.bottom};
    m_sizeBox = &MakeSizeBox(*this, corner);
}

void CWindow::CloseNativeWindow()
{
    if (!m_window)
        return;
    // Whoever hears of a field's last text may close the window himself, or delete it.
    const CMessengerWatch self(*this);
    Hide();
    if (!self.IsThere() || !m_window)
        return;
    SetTargetOptions(false, false, false);
    WillCloseNativeWindow();
    m_sizeBox = nullptr;
    DeleteSubviews();
    ResetView();
    DestroyNativeWindow();
}

void CWindow::DestroyNativeWindow()
{
    m_hotKeyPanes.clear();
    m_buttons.clear();
    m_childWindowViews.clear();
    m_dropTarget = nullptr;
    const HWND window = std::exchange(m_window, nullptr);
    const HWND owner = std::exchange(m_owner, nullptr);
    const HDC dc = std::exchange(m_dc, nullptr);
    m_effective = 0;
    m_frameInsets = {};

    SetWindowLongPtrW(window, GWLP_USERDATA, 0);
    SetWindowLongPtrW(window, 0, 0);
    if (m_type == kWin_Layered)
        ReleaseDC(window, dc);
    const bool isInMDIClient = GetWindowLongW(window, GWL_EXSTYLE) & WS_EX_MDICHILD;
    if (!isInMDIClient)
        SetMenu(window, nullptr);  // it belongs to the menu bar
    if (std::exchange(m_isBeingDestroyed, false))
        return;
    if (isInMDIClient)
        SendMessageW(owner, WM_MDIDESTROY, reinterpret_cast<WPARAM>(window), 0);
    else
        DestroyWindow(window);
}

// ---- opened and closed as a node of the run-time tree --------------------------------------------------

void CWindow::EnterHook()
{
    const CMessengerWatch self(*this);
    try {
        Create();
        if (!IsInitialized())
            InitializeTree();
        if (const auto* owner = IsFloating() ? GetOwnerWindow() : nullptr)
            ShowAcceleratorCues(owner->AreAcceleratorCuesShown());
        if (!(m_features & kWin_OpenHidden))
            OpenAndSelect();
    } catch (...) {
        if (self.IsThere())
            CloseNativeWindow();
        throw;
    }
}

void CWindow::LeaveHook()
{
    CloseNativeWindow();
}

void CWindow::OpenAndSelect()
{
    auto* process = CProcess::Current();
    const bool isOrdinary = !IsPopup() && !m_isModal && !IsFloating();
    const int command = process && isOrdinary ? process->TakeStartupShowCommand() : 0;
    const bool activates =
        command != SW_SHOWNOACTIVATE && command != SW_SHOWMINNOACTIVE && command != SW_SHOWNA;
    // Its views hear of each step, and may close or delete it.
    const CMessengerWatch self(*this);
    const auto isOpen = [&] { return self.IsThere() && m_window; };
    if (activates)
        Activate();
    if (command && isOpen())
        ShowWindow(m_window, command);
    if (isOpen())
        Show();
    if (activates && isOpen())
        BringToFront();
    if (!isOpen())
        return;
    Refresh();
    if (!activates || !CanTakeTarget() || !IsEnabled())
        return;
    if (auto* first = GetDefaultTabStop())
        first->TakeFocus();
    else if (IsTargetable())
        MakeTarget(false);
}

// The application goes to the back: its floating windows would lie over those of others.
void CWindow::CloseHook()
{
    if (m_type == kWin_TopmostTool)
        return;
    if (IsActive()) {
        Deactivate();
        m_isInactiveWithApplication = true;
    }
    if (IsFloating() && IsVisible()) {
        Hide();
        m_isHiddenWithApplication = true;
    }
}

void CWindow::EnableHook(bool)
{
    if (std::exchange(m_isHiddenWithApplication, false))
        Show();
    if (std::exchange(m_isInactiveWithApplication, false))
        Activate();
}

// ---- shown, enabled, active ----------------------------------------------------------------------------

void CWindow::Show()
{
    if (m_isModal && !std::exchange(m_holdsModality, true))
        BeginModal();
    if (Can(kWin_DisableOwner))
        DisableOwner();
    if (m_windowState.GetState() == kWinState_FullScreen)
        EnterFullScreen();
    const CMessengerWatch self(*this);
    CView::Show();  // first, as its failures go to the caller, but not those from within the system's call
    if (self.IsThere())
        ShowNativeWindow();
    if (self.IsThere())
        WindowShown();
}

void CWindow::ShowNativeWindow()
{
    if (!m_window || IsWindowVisible(m_window))
        return;
    m_activeBefore = GetActiveWindow();
    if (auto* target = GetCurrentTarget(); target && m_isModal)
        m_targetBefore.Set(*target);
    switch (m_windowState.GetState()) {
    case kWinState_Minimized:
        ShowWindow(m_window, SW_SHOWMINIMIZED);
        break;
    case kWinState_Maximized:
        ShowWindow(m_window, SW_SHOWMAXIMIZED);
        break;
    default:
        ShowWindow(m_window, IsWindowEnabled(m_window) ? SW_SHOW : SW_SHOWNOACTIVATE);
    }
}

void CWindow::Hide()
{
    const bool wasActive = m_window && GetActiveWindow() == m_window;
    EnableOwner();
    // One of these steps ends the editing of a field, which reports its text.
    const CMessengerWatch self(*this);
    SetTargetEnabled(false);
    if (!self.IsThere())
        return;
    SetTargetActive(false);
    SaveWindowState();
    if (const HWND window = m_window; IsWindowVisible(window)) {
        if (wasActive)
            ActivateNext();
        ShowWindow(window, SW_HIDE);
    }
    if (self.IsThere())
        CView::Hide();
    if (self.IsThere())
        Deactivate();
    if (!self.IsThere())
        return;
    LeaveFullScreen();
    if (std::exchange(m_holdsModality, false))
        EndModal();
}

// Once for each time that it is shown.
void CWindow::DisableOwner()
{
    if (std::exchange(m_isOwnerHandled, true))
        return;
    m_hasDisabledOwner = m_owner && IsWindowEnabled(m_owner);
    if (m_hasDisabledOwner)
        EnableWindow(m_owner, FALSE);
}

void CWindow::EnableOwner()
{
    m_isOwnerHandled = false;
    if (std::exchange(m_hasDisabledOwner, false) && !IsWindowEnabled(m_owner))
        EnableWindow(m_owner, TRUE);
}

void CWindow::Enable()
{
    const CMessengerWatch self(*this);
    if (m_window)
        EnableWindow(m_window, TRUE);
    if (self.IsThere())
        CView::Enable();
}

void CWindow::Disable()
{
    const CMessengerWatch self(*this);
    CView::Disable();
    if (self.IsThere() && m_window)
        EnableWindow(m_window, FALSE);
}

void CWindow::Activate()
{
    SetNonClientActive(true);
    const CMessengerWatch self(*this);
    CView::Activate();
    if (!self.IsThere())
        return;
    Refresh();
    if (m_isFullScreen)
        SetTopmost(true);
}

void CWindow::Deactivate()
{
    const CMessengerWatch self(*this);
    CView::Deactivate();
    if (!self.IsThere())
        return;
    SetNonClientActive(false);
    Refresh();
    if (m_isFullScreen)
        SetTopmost(false);
}

void CWindow::SetNonClientActive(bool active)
{
    if (m_window && IsWindowVisible(m_window))
        SendMessageW(m_window, WM_NCACTIVATE, active, 0);
}

void CWindow::SetTopmost(bool topmost)
{
    SetWindowPos(m_window, topmost ? HWND_TOPMOST : HWND_NOTOPMOST, 0, 0, 0, 0,
                 SWP_NOSIZE | SWP_NOMOVE | SWP_NOSENDCHANGING);
}

void CWindow::BringToFront()
{
    const CMessengerWatch self(*this);
    if (!IsVisible())
        Show();
    if (!self.IsThere())
        return;
    if (IsInMDIClient())
        SendMessageW(m_owner, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(m_window), 0);
    else
        BringWindowToTop(m_window);
    if (self.IsThere())
        Enable();
    if (self.IsThere())
        Activate();
}

void CWindow::SetModal(bool modal)
{
    m_isModal = modal;
    m_effective = modal ? m_effective | kWin_DisableOwner : m_effective & ~kWin_DisableOwner;
}

// ---- features ------------------------------------------------------------------------------------------

void CWindow::SetFeatures(uint32_t features)
{
    m_features = WithImpliedFeatures(features);
    if (!m_window)
        return;
    constexpr uint32_t kChangeable = kWin_CanSize | kWin_HasSizeBox | kWin_CanZoom;
    const auto [style, extendedStyle, possible] = GetWindowStyles(m_type, m_features);
    m_effective = (m_effective & ~kChangeable) | (possible & kChangeable);

    const auto adopt = [this](int index, DWORD styles, DWORD changeable) {
        const DWORD others = GetWindowLongW(m_window, index) & ~changeable;
        SetWindowLongW(m_window, index, others | (styles & changeable));
    };
    adopt(GWL_STYLE, style, WS_THICKFRAME | WS_MAXIMIZEBOX);
    adopt(GWL_EXSTYLE, extendedStyle, WS_EX_WINDOWEDGE | WS_EX_DLGMODALFRAME);
    GetSystemMenu(m_window, TRUE);  // with all commands again
    PruneSystemMenu(style);
    UpdateFrameStyle();
    UpdateSizeBox();
}

void CWindow::SetRedrawOnResize(bool redraw)
{
    m_redrawsOnResize = redraw;
    RedrawWithFrame(RDW_ALLCHILDREN);
}

void CWindow::SetAcceptDroppedFiles(bool accept)
{
    m_features = accept ? m_features | kWin_DropFiles : m_features & ~kWin_DropFiles;
    m_effective = accept ? m_effective | kWin_DropFiles : m_effective & ~kWin_DropFiles;
    if (m_window)
        DragAcceptFiles(m_window, accept);
}

CString CWindow::GetTitle() const
{
    const int length = m_window ? GetWindowTextLengthW(m_window) : 0;
    if (length == 0)
        return {};
    std::wstring text(length + 1, L'\0');
    text.resize(GetWindowTextW(m_window, text.data(), length + 1));
    return CString::CreateFromWideCString(text.c_str());
}

void CWindow::SetTitle(const CString& title)
{
    m_title = title;
    if (!m_window)
        return;
    CString text = title;
    SetWindowTextW(m_window, text.Localize().GetWideCString());
}

void CWindow::SetBigIcon(HICON icon)
{
    if (m_window)
        SendMessageW(m_window, WM_SETICON, ICON_BIG, reinterpret_cast<LPARAM>(icon));
}

void CWindow::SetSmallIcon(HICON icon)
{
    if (m_window)
        SendMessageW(m_window, WM_SETICON, ICON_SMALL, reinterpret_cast<LPARAM>(icon));
}

void CWindow::SetMenuBar(CWindowMenuBar* menuBar)
{
    if (menuBar == m_menuBar)
        return;
    if (m_menuBar)
        m_menuBar->SetWindow(nullptr);
    m_menuBar = menuBar;
    if (m_menuBar)
        m_menuBar->SetWindow(this);
    DrawMenuBar();
}

// The bar takes its height from the screen, not from the contents.
void CWindow::DrawMenuBar()
{
    if (!m_window)
        return;
    const CPointD size = RectSize(GetWantedFrame());
    const CMessengerWatch self(*this);  // it reports that it is resized
    SetMenu(m_window, m_menuBar ? m_menuBar->GetMenuHandle() : nullptr);
    ::DrawMenuBar(m_window);
    if (!self.IsThere())
        return;
    UpdateFrameInsets();
    if (GetMode() == Mode::None && !m_isFullScreen)
        SetSize(size.x, size.y);
}

void CWindow::UpdateMenuBar()
{
    if (m_menuBar)
        m_menuBar->UpdateItems();
}

// ---- its part in the messengers' tree ------------------------------------------------------------------

HWND CWindow::GetNativeWindow()
{
    return m_window ? m_window : CMessenger::GetNativeWindow();
}

HWND CWindow::GetNativeOwner()
{
    return m_window ? m_window : CMessenger::GetNativeOwner();
}

CMessenger* CWindow::FindMessengerById(CObjID id)
{
    auto* view = CContext::FindMessengerById(id);
    return view ? view : CExecutable::FindMessengerById(id);
}

void CWindow::RefreshChainState()
{
    RememberTarget();
    RefreshDefaultButton();
    UpdateMenuBar();
}

bool CWindow::HandleCommand(CCommandMessage& message)
{
    if (message.GetWhat() != kWindow_CloseBox)
        return CContext::HandleCommand(message);
    Stop(true);
    return true;
}

}  // namespace Velmar

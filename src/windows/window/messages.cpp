#include "foundation/ident/framework_ids.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "windows/desktop/desktop.h"
#include "windows/desktop/desktop_port.h"
#include "windows/popup/popup.h"
#include "windows/tips/tip.h"
#include "windows/track/tracker.h"
#include "windows/window/window.h"

#include <commctrl.h>

namespace Velmar {

LRESULT CWindow::HandleMessage(UINT code, WPARAM wParam, LPARAM lParam)
{
    const DWORD position = GetMessagePos();
    const MSG message = {m_window,
                         code,
                         wParam,
                         lParam,
                         static_cast<DWORD>(GetMessageTime()),
                         {GET_X_LPARAM(position), GET_Y_LPARAM(position)}};
    m_pen.Observe(message);
    const auto tracker = CTracker::Current();
    if (tracker && tracker->HasBegun() && tracker->HandleWindowMessage(*this, message))
        return 0;
    return Dispatch(message);
}

LRESULT CWindow::Dispatch(const MSG& message)
{
    switch (message.message) {
    case WM_ACTIVATE:
        return OnActivate(message);
    case WM_ACTIVATEAPP:
        return OnActivateApp(message);
    case WM_NCACTIVATE:
        return OnNCActivate(message);
    case WM_MDIACTIVATE:
        return OnMDIActivate(message);
    case WM_ENABLE:
        return OnEnable(message);
    case WM_SETFOCUS:
        return OnSetFocus(message);
    case WM_DESTROY:
        return OnDestroy(message);
    case WM_SHOWWINDOW:
        return OnShowWindow(message);
    case WM_CLOSE:
        SendCloseCommand();
        return 0;
    case WM_CANCELMODE:
        return OnCancelMode(message);
    case WM_SYSCOMMAND:
        // Alt was pressed alone, for a click or a wheel. Without menus the system would go to the window's
        // own one, and the next click would only leave it.
        if ((message.wParam & 0xFFF0) == SC_KEYMENU && !message.lParam && !m_menuBar)
            return 0;
        return DefaultProc(message);
    case WM_SETTINGCHANGE:
    case WM_DISPLAYCHANGE:
        return OnSettingChange(message);
    case WM_THEMECHANGED:
        return OnThemeChanged(message);

    case WM_PAINT:
        return OnPaint();
    case WM_UPDATEUISTATE: {
        const LRESULT result = DefaultProc(message);
        RedrawBounds(false);
        return result;
    }

    case WM_MOVE:
        return OnMove(message);
    case WM_SIZE:
        return OnSize(message);
    case WM_WINDOWPOSCHANGED:
        return OnWindowPosChanged(message);
    case WM_GETMINMAXINFO:
        return OnGetMinMaxInfo(message);
    case WM_SIZING:
        return OnSizing(message);
    case WM_ENTERSIZEMOVE:
        return OnEnterSizeMove(message);
    case WM_EXITSIZEMOVE:
        return OnExitSizeMove(message);
    case WM_DPICHANGED:
        return OnDpiChanged(message);

    case WM_KEYDOWN:
    case WM_KEYUP:
    case WM_CHAR:
    case WM_DEADCHAR:
        return OnKey(message, false);
    case WM_SYSKEYDOWN:
        ShowAcceleratorCues(true);
        return OnKey(message, true);
    case WM_SYSKEYUP:
    case WM_SYSCHAR:
    case WM_SYSDEADCHAR:
        return OnKey(message, true);

    // The window's class asks for no double clicks: the views count.
    case WM_LBUTTONDOWN:
    case WM_LBUTTONUP:
    case WM_RBUTTONDOWN:
    case WM_RBUTTONUP:
    case WM_MBUTTONDOWN:
    case WM_MBUTTONUP:
    case WM_XBUTTONDOWN:
    case WM_XBUTTONUP:
        return OnButton(message);
    case WM_MOUSEMOVE:
        return OnMouseMove(message);
    case WM_SETCURSOR:
        return OnSetCursor(message);
    case WM_MOUSEWHEEL:
    case WM_MOUSEHWHEEL:
        return OnMouseWheel(message);

    case WM_INITMENU:
        UpdateMenuBar();
        return 0;
    case WM_COMMAND:
        return OnCommand(message);
    case WM_HSCROLL:
    case WM_VSCROLL:
        return OnScroll(message);
    case WM_NOTIFY:
        return OnNotify(message);
    case WM_NOTIFYFORMAT:
        return message.lParam == NF_QUERY ? NFR_UNICODE : DefaultProc(message);
    case WM_CTLCOLOREDIT:
    case WM_CTLCOLORBTN:
    case WM_CTLCOLORSTATIC:
        return OnControlColour(message);
    case WM_MEASUREITEM:
        return OnMeasureItem(message);
    case WM_DRAWITEM:
        return OnDrawItem(message);

    default:
        return DefaultProc(message);
    }
}

LRESULT CWindow::DefaultProc(const MSG& message)
{
    if (const HWND client = GetMDIClient())
        return DefFrameProcW(m_window, client, message.message, message.wParam, message.lParam);
    if (GetWindowLongW(message.hwnd, GWL_EXSTYLE) & WS_EX_MDICHILD)
        return DefMDIChildProcW(message.hwnd, message.message, message.wParam, message.lParam);
    return DefWindowProcW(message.hwnd, message.message, message.wParam, message.lParam);
}

// Whether the window closes, its run decides.
void CWindow::SendCloseCommand()
{
    CCommandMessage message(this, kWindow_CloseBox);
    DispatchCommand(message);
}

// A floating window waits for the message loop: the click that has activated it may go into a field.
LRESULT CWindow::OnSetFocus(const MSG& message)
{
    const CMessengerWatch self(*this);
    const LRESULT result = DefaultProc(message);
    if (!self.IsThere() || GetFocus() != m_window || IsFloating() || !IsEnabled())
        return result;
    // A view without a native window of its own, which is just taking the keys, wants the focus here.
    if (!HasKeys() || GetCurrentTarget()->GetOwnNativeWindow() != m_window)
        FocusTarget();
    return result;
}

// The system destroys the window together with its owner, which may be the host's. Its run ends with it.
LRESULT CWindow::OnDestroy(const MSG& message)
{
    m_isBeingDestroyed = true;
    Close();
    return DefWindowProcW(message.hwnd, message.message, message.wParam, message.lParam);
}

LRESULT CWindow::OnShowWindow(const MSG& message)
{
    if (message.lParam)  // its owner is minimised, or comes back
        return DefaultProc(message);
    if (message.wParam) {
        CView::Show();
    } else {
        const CMessengerWatch self(*this);
        Deactivate();
        if (self.IsThere())
            CView::Hide();
    }
    return 0;
}

LRESULT CWindow::OnCancelMode(const MSG& message)
{
    CPopup::HideAll();
    CPopup::StopAll();
    return EndSizeMoveLoop() ? DefaultProc(message) : 0;
}

LRESULT CWindow::OnSettingChange(const MSG& message)
{
    CDesktop::Instance()->RefreshMonitors();
    Invalidate();
    return DefaultProc(message);
}

LRESULT CWindow::OnMDIActivate(const MSG& message)
{
    const LRESULT result = DefaultProc(message);
    if (reinterpret_cast<HWND>(message.wParam) == m_window)
        Deactivate();
    else if (reinterpret_cast<HWND>(message.lParam) == m_window)
        Activate();
    SyncFrameFromNative();
    return result;
}

// ---- menus and native controls -------------------------------------------------------------------------

LRESULT CWindow::OnCommand(const MSG& message)
{
    if (message.lParam) {
        auto* control = CNativeControl::FromHandle(reinterpret_cast<HWND>(message.lParam));
        const CMessengerWatch self(*this);
        if (control && (control->HandleNotification(HIWORD(message.wParam)) || !self.IsThere()))
            return 0;
    } else if (m_menuBar) {
        m_menuBar->DispatchNativeCommand(LOWORD(message.wParam));  // the other word tells of a shortcut
        return 0;
    }
    return DefaultProc(message);
}

LRESULT CWindow::OnScroll(const MSG& message)
{
    auto* control = CNativeControl::FromHandle(reinterpret_cast<HWND>(message.lParam));
    const CMessengerWatch self(*this);
    if (control && (control->HandleScroll(LOWORD(message.wParam), HIWORD(message.wParam)) || !self.IsThere()))
        return 0;
    return DefaultProc(message);
}

LRESULT CWindow::OnNotify(const MSG& message)
{
    auto* notice = reinterpret_cast<NMHDR*>(message.lParam);
    if (notice->code != TTN_GETDISPINFOW)
        return DefaultProc(message);
    CTip::HandleTextRequest(*reinterpret_cast<NMTTDISPINFOW*>(notice));
    return 0;
}

LRESULT CWindow::OnControlColour(const MSG& message)
{
    auto* control = CNativeControl::FromHandle(reinterpret_cast<HWND>(message.lParam));
    const HBRUSH brush = control ? control->GetControlBrush(reinterpret_cast<HDC>(message.wParam)) : nullptr;
    return brush ? reinterpret_cast<LRESULT>(brush) : DefaultProc(message);
}

LRESULT CWindow::OnMeasureItem(const MSG& message)
{
    auto& measure = *reinterpret_cast<MEASUREITEMSTRUCT*>(message.lParam);
    if (measure.CtlType != ODT_MENU)
        return DefaultProc(message);
    auto* item = reinterpret_cast<COwnerDrawnItem*>(measure.itemData);
    if (!item)
        return 0;
    CDesktopPort port;
    const CPointD size = item->Measure(port);
    measure.itemWidth = static_cast<UINT>(size.x);
    measure.itemHeight = static_cast<UINT>(size.y);
    return 1;
}

LRESULT CWindow::OnDrawItem(const MSG& message)
{
    const auto& draw = *reinterpret_cast<const DRAWITEMSTRUCT*>(message.lParam);
    if (draw.CtlType == ODT_MENU) {
        auto* item = reinterpret_cast<COwnerDrawnItem*>(draw.itemData);
        if (!item)
            return 0;
        CWrapperPort port(draw.hDC);
        item->DrawItem(port, ToDoubleRect(draw.rcItem), draw.itemState);
        return 1;
    }
    auto* control = CNativeControl::FromHandle(draw.hwndItem);
    return control && control->DrawItem(draw) ? 1 : DefaultProc(message);
}

}  // namespace Velmar

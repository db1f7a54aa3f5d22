/*
 * Puts the system's MDICLIENT window inside a pane and keeps the two in step. CreateClient places
 * ClientProcedure before the window's own procedure, and the user data leads from the window back
 * to the pane. HandleClientMessage offers keys to the enclosing window first and passes the rest
 * to the previous procedure. Either side may go first: the destructor and WM_NCDESTROY both use
 * ReleaseClient, which undoes the link and clears m_client.
 */
#include "windows/mdi/mdi_pane.h"

#include "drawing/scale/pixel_rounding.h"
#include "foundation/base/four_char.h"
#include "foundation/error/exception.h"
#include "foundation/error/reporter.h"
#include "foundation/start/library_entry.h"
#include "windows/window/window.h"

#include <utility>

namespace Velmar {

namespace {

constexpr FourCharCode kClientCode = "Vmdi"_4cc;

ViewPlacement WithOwnBits(ViewPlacement placement)
{
    placement.binding |= kBind_PortCoordinates;
    placement.options |= kView_InvalidOnActivate;
    return placement;
}

}  // namespace

CMDIPane::CMDIPane(CView& enclosingView, ViewPlacement placement)
    : CPane(enclosingView, WithOwnBits(std::move(placement)))
{
    CreateClient();
}

CMDIPane::~CMDIPane()
{
    if (m_client)
        DestroyWindow(ReleaseClient());
}

// From then on the client window is an ordinary one.
HWND CMDIPane::ReleaseClient()
{
    if (auto* window = GetWindow())
        window->RemoveChildWindowView(*this);
    // m_previousProcedure is kept, since HandleClientMessage still passes WM_NCDESTROY to it after
    // this.
    SetWindowLongPtrW(m_client, GWLP_USERDATA, 0);
    SetWindowLongPtrW(m_client, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(m_previousProcedure));
    return std::exchange(m_client, nullptr);
}

void CMDIPane::CreateClient()
{
    auto* window = GetWindow();
    if (!window)
        return;
    const CRectI rect = GetClientRect();
    CLIENTCREATESTRUCT creation = {};
    m_client = CreateWindowExW(0, L"MDICLIENT", nullptr, WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN,
                               rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top,
                               window->GetHWND(), reinterpret_cast<HMENU>(static_cast<UINT_PTR>(kClientCode)),
                               GetModuleInstance(), &creation);
    // Throws when there is no window, before anything has been linked to it.
    OSThrowLastNull(m_client);
    // Set before the procedure is replaced, so ClientProcedure finds the pane from its first
    // message on.
    SetWindowLongPtrW(m_client, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(this));
    m_previousProcedure = reinterpret_cast<WNDPROC>(
        SetWindowLongPtrW(m_client, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(ClientProcedure)));
    window->AddChildWindowView(*this);
    // This runs in the constructor, so messages sent from here reach CMDIPane's own
    // HandleClientMessage, not an override in a derived class.
    ShowWindow(m_client, IsVisible() ? SW_SHOW : SW_HIDE);
    EnableWindow(m_client, IsEnabled());
}

CRectI CMDIPane::GetClientRect() const
{
    return ToIntRect(ScaleRoundRect(LocalToPort(GetLayoutRect()), GetScaleFactor()));
}

// ---- the client window follows the pane ----------------------------------------------------------------

void CMDIPane::FrameChanged(const CRectD& delta)
{
    CPane::FrameChanged(delta);
    PlaceClient();
}

void CMDIPane::SetWorldScale(float oldScale, float newScale)
{
    CPane::SetWorldScale(oldScale, newScale);
    PlaceClient();
}

void CMDIPane::PlaceClient()
{
    // The pane may stand in no window, or the client may have been destroyed before it.
    if (!m_client)
        return;
    const CRectI rect = GetClientRect();
    MoveWindow(m_client, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top, IsVisible());
}

void CMDIPane::Draw(const CViewRegion&)
{
    InvalidateRect(m_client, nullptr, FALSE);
    // Has the client paint before Draw returns, rather than when the message queue is next empty.
    UpdateWindow(m_client);
}

void CMDIPane::Shown()
{
    CPane::Shown();
    ShowWindow(m_client, SW_SHOW);
}

void CMDIPane::Hidden()
{
    // The reverse of Shown: the client goes first, then the pane. Disabled does the same against
    // Enabled.
    ShowWindow(m_client, SW_HIDE);
    CPane::Hidden();
}

void CMDIPane::Enabled()
{
    CPane::Enabled();
    EnableWindow(m_client, TRUE);
}

void CMDIPane::Disabled()
{
    EnableWindow(m_client, FALSE);
    CPane::Disabled();
}

// ---- messages of the client window ---------------------------------------------------------------------

LRESULT CMDIPane::ClientProcedure(HWND client, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto* pane = reinterpret_cast<CMDIPane*>(GetWindowLongPtrW(client, GWLP_USERDATA));
    // The answer when no pane is linked or the handler throws. The MSG built below carries no time
    // or pointer position, so handlers can't rely on them.
    LRESULT result = 0;
    if (pane)
        ReportExceptions([&] {
            result = pane->HandleClientMessage({client, message, wParam, lParam, 0, {}});
        });
    return result;
}

LRESULT CMDIPane::HandleClientMessage(const MSG& message)
{
    // The range runs from WM_KEYDOWN (0x100) to WM_SYSDEADCHAR (0x107), so it takes in key
    // releases and characters. A key that the window handles never reaches the client.
    if (message.message >= WM_KEYDOWN && message.message <= WM_SYSDEADCHAR && HandleClientKey(message))
        return 0;
    if (message.message == WM_NCDESTROY)
        ReleaseClient();  // the frame's window goes before the pane does
    // Taken from the message, as m_client is already null after WM_NCDESTROY.
    const HWND client = message.hwnd;
    const LRESULT result =
        CallWindowProcW(m_previousProcedure, client, message.message, message.wParam, message.lParam);
    // Checked after the previous procedure, which may have passed the focus on to a document
    // window. Only if the client still has it does the pane become the target.
    if (message.message == WM_SETFOCUS && GetFocus() == client)
        BecomeTarget(true);
    return result;
}

bool CMDIPane::HandleClientKey(const MSG& message)
{
    auto* window = GetWindow();
    if (!window)
        return false;
    if (message.message == WM_SYSKEYDOWN)
        window->ShowAcceleratorCues(true);
    // From WM_SYSKEYDOWN (0x104) on these are the system keys, such as those pressed with Alt;
    // WM_CHAR (0x102) gives false.
    return window->HandleKeyMessage(message, message.message >= WM_SYSKEYDOWN);
}

}  // namespace Velmar

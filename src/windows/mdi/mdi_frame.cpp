/*
 * Runs the main window around one MDI pane, which it looks up by identifier at each use, so
 * nothing dangles when the pane goes. Commands from the client window are offered to the pane
 * first, and the close box stops the process instead of closing only this window.
 */
#include "windows/mdi/mdi_frame.h"

#include "foundation/run/message.h"
#include "foundation/run/process.h"
#include "windows/mdi/mdi_pane.h"

namespace Velmar {

namespace {

WindowPlacement AsFrame(WindowPlacement placement)
{
    placement.type = kWin_MDIFrame;
    return placement;
}

}  // namespace

CMDIFrame::CMDIFrame(CExecutable* supervisor, WindowPlacement placement, CObjID paneId)
    : CWindow(supervisor, AsFrame(std::move(placement)))
    , m_paneId(paneId)
{
    // A menu bar of another class gives null here.
    if (auto* process = CProcess::Current())
        SetMenuBar(dynamic_cast<CWindowMenuBar*>(process->GetMenuBar()));
}

CMDIPane* CMDIFrame::GetMDIPane() const
{
    return m_paneId == 0 ? nullptr : FindView<CMDIPane>(m_paneId);
}

HWND CMDIFrame::GetMDIClient() const
{
    const auto* pane = GetMDIPane();
    return pane ? pane->GetClientWindow() : nullptr;
}

LRESULT CMDIFrame::HandleMessage(UINT message, WPARAM wParam, LPARAM lParam)
{
    // A nonzero lParam means that a control sent the command; menus and accelerators send 0. Only
    // then is the pane looked up, and its client must be the sender.
    if (auto* pane = message == WM_COMMAND && lParam ? GetMDIPane() : nullptr;
        pane && pane->GetClientWindow() == reinterpret_cast<HWND>(lParam) &&
        pane->HandleClientCommand(LOWORD(wParam), HIWORD(wParam)))
        return 0;
    return CWindow::HandleMessage(message, wParam, lParam);
}

bool CMDIFrame::HandleCommand(CCommandMessage& message)
{
    auto* process = CProcess::Current();
    if (message.GetWhat() != kWindow_CloseBox || !process)
        return CWindow::HandleCommand(message);
    process->Stop(true);
    return true;
}

}  // namespace Velmar

/*
 * Gives four kinds of windows their type and handles what sets them apart. Each constructor
 * overwrites the type in its own copy of the placement before CWindow receives it; a document
 * window takes its type from the windows above it. Closing a document window ends the whole
 * document around it, and a tool bar passes the target on at Enter before the key goes on to
 * CWindow.
 */
#include "windows/popup/window_kinds.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/run/message.h"

namespace Velmar {

namespace {

WindowPlacement WithType(WindowPlacement placement, uint32_t type)
{
    placement.type = type;
    return placement;
}

// The nearest window decides, beginning with the supervisor itself. A CDocument in between is no
// window, so the walk passes it and can reach an MDI frame above; a null supervisor gives
// kWin_Document.
uint32_t GetDocumentType(const CExecutable* supervisor)
{
    for (; supervisor; supervisor = supervisor->GetParent()) {
        if (const auto* window = dynamic_cast<const CWindow*>(supervisor))
            return window->GetType() == kWin_MDIFrame ? kWin_MDIDocument : kWin_Document;
    }
    return kWin_Document;
}

}  // namespace

CDocumentWindow::CDocumentWindow(CExecutable* supervisor, WindowPlacement placement)
    : CWindow(supervisor, WithType(std::move(placement), GetDocumentType(supervisor)))
{
}

bool CDocumentWindow::HandleCommand(CCommandMessage& message)
{
    const CObjID command = message.GetWhat();
    if (command != kWindow_CloseBox && command != kCommand_Close)
        return CWindow::HandleCommand(message);
    // Without a CDocument above it, the window stops itself.
    CExecutable* document = GetParent();
    while (document && !dynamic_cast<CDocument*>(document))
        document = document->GetParent();
    (document ? document : this)->Stop(true);
    return true;
}

bool CDocumentWindow::HandleMenuMessage(CMenuMessage& message)
{
    if (message.GetWhat() != kCommand_Close)
        return CWindow::HandleMenuMessage(message);
    message.SetItemState(true);
    return true;
}

CFloater::CFloater(CExecutable* supervisor, WindowPlacement placement)
    : CWindow(supervisor, WithType(std::move(placement), kWin_Palette))
{
}

CToolbar::CToolbar(CExecutable* supervisor, WindowPlacement placement)
    : CWindow(supervisor, WithType(std::move(placement), kWin_Toolbar))
{
}

bool CToolbar::HandleKey(CKeyboardMessage& message)
{
    if (IsVisible() && IsActive() && IsEnabled() && message.IsEnter() && IsInTargetChain())
        PassTargetOn(false);
    return CWindow::HandleKey(message);
}

CAlert::CAlert(CExecutable* supervisor, WindowPlacement placement)
    : CWindow(supervisor, WithType(std::move(placement), kWin_Alert))
{
}

}  // namespace Velmar

#include "windows/window/dialog.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/run/message.h"

namespace Velmar {

namespace {

WindowPlacement WithType(WindowPlacement placement, uint32_t type)
{
    placement.type = type;
    return placement;
}

}  // namespace

CDialog::CDialog(CExecutable* supervisor, WindowPlacement placement)
    : CWindow(supervisor, WithType(std::move(placement), kWin_Dialog))
{
}

bool CDialog::HandleMenuMessage(CMenuMessage& message)
{
    if (message.GetWhat() != kMenu_Apple)
        return CWindow::HandleMenuMessage(message);
    message.SetItemState(true);
    return true;
}

}  // namespace Velmar

/*
 * Shows the system's busy pointer through one shared object that is built at its first use.
 */
#include "imaging/cursors/wait_cursor.h"

#include "foundation/base/platform.h"

namespace Velmar {

void CWaitCursor::Set()
{
    SetCursor(LoadCursorW(nullptr, IDC_WAIT));
}

CWaitCursor& GetWaitCursor()
{
    static CWaitCursor cursor;
    return cursor;
}

}  // namespace Velmar

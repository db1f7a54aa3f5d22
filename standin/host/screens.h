#pragma once
// Screens of any scale, whatever the machine's is: what the module asks the system is answered here.

#include "foundation/base/platform.h"

namespace StandIn {

// From now on a library, or this program itself, sees these screens. It must not have asked before.
void ShowScreensTo(void* library);

// Of all monitors: 1.5 for 150 %. Windows that are open don't hear of it.
void SetScreenScale(double scale);

// The same while the window is open: it hears of it as if it had been moved to another monitor.
void MoveToScreenOfScale(HWND window, double scale);

}  // namespace StandIn

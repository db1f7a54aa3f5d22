#pragma once
// What the application object asks of the windows, which are built above it and define this.

#include "foundation/base/platform.h"

namespace Velmar {

class CKeyboardMessage;
class CProcessMenuBar;
struct CEventRecord;

// The view under the pointer becomes the one that knows of it; or none does.
void TrackHover(const CEventRecord& record);
void ClearMouseOver();

// Tips hide and open popups close where a message asks for it. False when that was all the message was for.
bool OfferToTipsAndPopups(const MSG& message);

// The system's focus goes back to who has the keys, wherever it stands after what has come between.
void SettleKeys();

// Enter goes to the default button, another key to the windows of this thread. Answers whether somebody took
// it.
bool OfferKeyToWindows(CKeyboardMessage& message);

// The menus of the window that has the keys; null when it shows none.
CProcessMenuBar* GetActiveMenuBar();

// Dispatches what a pen has sent, ahead of all other messages.
void PumpPointerMessages();

// Shows or hides the application's floating windows.
void SetApplicationActive(bool active);

}  // namespace Velmar

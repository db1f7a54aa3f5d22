#pragma once
// The host's automation may ask what the open dialog of a plug-in shows. It gets a descriptor of the window
// and, below it, of every view.

#include "host/suites.h"

namespace Velmar {

class CLumenoPlugin;
class CWindow;

// Answers the event "getViewInfo"; false for any other, without a window, and when the host lacks or refuses
// something that the description needs. The descriptor is the caller's.
bool AnswerViewInfo(CLumenoPlugin& plugin, CWindow* window, Descriptor* description,
                    FourCharCode event) noexcept;

}  // namespace Velmar

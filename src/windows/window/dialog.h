#pragma once

#include "windows/window/window.h"

namespace Velmar {

// A window that asks: modal, its owner is disabled while it is shown. Run() shows it and returns when it
// closes.
class CDialog : public CWindow {
public:
    // The placement's type is ignored.
    CDialog(CExecutable* supervisor, WindowPlacement placement);

    // The application's own menu stays usable.
    bool HandleMenuMessage(CMenuMessage& message) override;
};

}  // namespace Velmar

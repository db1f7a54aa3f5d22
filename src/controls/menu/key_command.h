#pragma once
// The keys that do what a menu item does: a key of the framework's own codes (see ident/key_names.h) with
// modifier keys.

#include "foundation/run/input_state.h"
#include "foundation/text/string.h"

namespace Velmar {

class CKeyboardMessage;

struct CKeyCommand {
    uint32_t keyCode = 0;  // 0 is none
    uint32_t modifiers = 0;

    friend bool operator==(const CKeyCommand&, const CKeyCommand&) = default;

    // From "ctrl+shift+s", which may be a localisation key.
    static CKeyCommand Parse(CString text);
    // As menus show it, "Ctrl+Shift+S"; empty for keys without a name.
    CString GetText() const;

    bool Matches(const CKeyboardMessage& message, bool allowRepeats = false) const;
};

}  // namespace Velmar

#pragma once
// Layouts and key commands name keys ("escape", "pad5") and modifier keys ("ctrl+shift"). Keys have codes of
// their own, which don't depend on the keyboard.

#include "foundation/error/service.h"
#include "foundation/ident/id_registry.h"

namespace Velmar {

class CString;

// Those that the code names. Letters, digits and the symbols of a row follow one another.
enum KeyCode : uint32_t {
    kKey_None,
    kKey_Space,
    kKey_Backspace,
    kKey_Tab,
    kKey_Enter,
    kKey_A = 10,
    kKey_C = 12,
    kKey_V = 31,
    kKey_X = 33,
    kKey_Z = 35,
    kKey_1 = 40,
    kKey_0 = 49,
    kKey_Exclamation = 50,  // a symbol is the key that gives it
    kKey_Accent = 60,
    kKey_Minus,
    kKey_Tilde = 80,
    kKey_Plus = 82,
    kKey_Escape = 99,
    kKey_F1,
    kKey_F2,
    kKey_F3,
    kKey_F4,
    kKey_F5,
    kKey_F6,
    kKey_F7,
    kKey_F8,
    kKey_F9,
    kKey_F10,
    kKey_F11,
    kKey_F12,
    kKey_PrintScreen,
    kKey_ScrollLock,
    kKey_Pause,
    kKey_Insert = 130,
    kKey_Delete,
    kKey_Home,
    kKey_End,
    kKey_PageUp,
    kKey_PageDown,
    kKey_Left = 140,
    kKey_Right,
    kKey_Up,
    kKey_Down,
    kKey_Pad1 = 150,
    kKey_PadDecimal = 160,
    kKey_PadPlus,
    kKey_PadMinus,
    kKey_PadNumLock = 166,
    kKey_PadEnter,
};

// Case doesn't matter, the name may be a localisation key, and 0 stands for none.
class CKeyStrTable {
public:
    CKeyStrTable();
    static CKeyStrTable* Instance(bool create = true) { return CServiceT<CKeyStrTable>::Instance(create); }

    uint32_t KeyCodeOf(const CString& name) const;

private:
    CIdRegistry m_names;
};

class CModStrTable {
public:
    CModStrTable();
    static CModStrTable* Instance(bool create = true) { return CServiceT<CModStrTable>::Instance(create); }

    uint32_t ModifierOf(const CString& name) const;

private:
    CIdRegistry m_names;
};

// The modifier set of names that are joined by plus signs.
uint32_t ModifiersOfText(const CString& text);

// The system's virtual key; 255 when the key has none.
uint32_t KeyCodeToVirtualKey(uint32_t keyCode);
uint32_t VirtualKeyOfName(const CString& name);

}  // namespace Velmar

#pragma once
// Layouts and key commands name keys ("escape", "pad5") and modifier keys ("ctrl+shift"). Keys have codes of
// their own, which don't depend on the keyboard: 10 to 35 are the letters, 99 is Escape.

#include "foundation/error/service.h"
#include "foundation/ident/id_registry.h"

namespace Velmar {

class CString;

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

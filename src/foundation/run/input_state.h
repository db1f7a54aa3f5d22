#pragma once
// What the keyboard and the pointer are doing. Synchronous answers belong to the message that is being
// handled, the others to this moment.

#include "foundation/base/platform.h"
#include "foundation/math/geometry.h"

namespace Velmar {

// The bits of a modifier set.
enum ModifierBit : uint32_t {
    kModifier_Control = 1,
    kModifier_Alt = 2,
    kModifier_Command = 4,  // the key that gives commands: on this system the Control key once more
    kModifier_Shift = 8,
    kModifier_CapsLock = 16,
    kModifier_Space = 32,
    kModifier_Page = 64,  // the wheel turns pages, not lines
};

constexpr void SetFlagBit(uint32_t& flags, uint32_t bit, bool on)
{
    flags = on ? flags | bit : flags & ~bit;
}

uint32_t GetModifierState(bool synchronous);
bool IsKeyDown(int virtualKey, bool synchronous);

// Whether both sets agree in Alt, Shift and the command modifier.
constexpr bool SameModifierKeys(uint32_t a, uint32_t b)
{
    return !((a ^ b) & (kModifier_Alt | kModifier_Command | kModifier_Shift));
}

// These honour the system's setting that swaps the mouse buttons.
int PrimaryButtonKey();
int SecondaryButtonKey();
bool IsPrimaryButtonDown(bool synchronous);
bool IsSecondaryButtonDown(bool synchronous);
bool IsMiddleButtonDown(bool synchronous);

// In screen coordinates; (0, 0) when the system doesn't tell.
CPointD GetCursorPosition();

}  // namespace Velmar

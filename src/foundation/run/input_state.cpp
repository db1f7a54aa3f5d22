#include "foundation/run/input_state.h"

namespace Velmar {

bool IsKeyDown(int virtualKey, bool synchronous)
{
    return (synchronous ? GetKeyState(virtualKey) : GetAsyncKeyState(virtualKey)) < 0;
}

uint32_t GetModifierState(bool synchronous)
{
    uint32_t modifiers = 0;
    if (IsKeyDown(VK_CONTROL, synchronous))
        modifiers |= kModifier_Control | kModifier_Command;
    if (IsKeyDown(VK_MENU, synchronous))
        modifiers |= kModifier_Alt;
    if (IsKeyDown(VK_SHIFT, synchronous))
        modifiers |= kModifier_Shift;
    const SHORT capsLock = GetKeyState(VK_CAPITAL);
    if (capsLock < 0 || capsLock & 1)
        modifiers |= kModifier_CapsLock;
    if (IsKeyDown(VK_SPACE, synchronous))
        modifiers |= kModifier_Space;
    return modifiers;
}

int PrimaryButtonKey()
{
    return GetSystemMetrics(SM_SWAPBUTTON) ? VK_RBUTTON : VK_LBUTTON;
}
int SecondaryButtonKey()
{
    return GetSystemMetrics(SM_SWAPBUTTON) ? VK_LBUTTON : VK_RBUTTON;
}
bool IsPrimaryButtonDown(bool synchronous)
{
    return IsKeyDown(PrimaryButtonKey(), synchronous);
}
bool IsSecondaryButtonDown(bool synchronous)
{
    return IsKeyDown(SecondaryButtonKey(), synchronous);
}
bool IsMiddleButtonDown(bool synchronous)
{
    return IsKeyDown(VK_MBUTTON, synchronous);
}

CPointD GetCursorPosition()
{
    POINT position;
    return GetCursorPos(&position) ? PointFromIntPoint(position) : CPointD{};
}

}  // namespace Velmar

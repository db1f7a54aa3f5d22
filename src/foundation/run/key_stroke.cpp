#include "foundation/run/key_stroke.h"

#include "foundation/text/locale.h"

namespace Velmar {

CKeyStroke::CKeyStroke(UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_KEYDOWN:
    case WM_KEYUP:
    case WM_SYSKEYDOWN:
    case WM_SYSKEYUP:
        virtualKey = static_cast<uint32_t>(wParam);
        character = MapVirtualKeyW(virtualKey, MAPVK_VK_TO_CHAR);
        break;
    case WM_CHAR:
    case WM_DEADCHAR:
    case WM_SYSCHAR:
    case WM_SYSDEADCHAR:
        character = static_cast<uint32_t>(wParam);
        virtualKey = MapVirtualKeyW(lParam >> 16 & 0xFF, MAPVK_VSC_TO_VK);
        break;
    }
}

bool CKeyStroke::IsDecimalPoint() const
{
    return character == '.' || character == GetDecimalSeparator();
}

}  // namespace Velmar

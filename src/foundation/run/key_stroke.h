#pragma once

#include "foundation/base/platform.h"

#include <cstdint>

namespace Velmar {

// The key of a keyboard message and the character it gives. Both are 0 when there is none.
struct CKeyStroke {
    uint32_t virtualKey = 0;
    uint32_t character = 0;  // a UTF-16 unit

    CKeyStroke() = default;
    CKeyStroke(UINT message, WPARAM wParam, LPARAM lParam);

    friend bool operator==(const CKeyStroke&, const CKeyStroke&) = default;

    bool IsArrow() const { return virtualKey >= VK_LEFT && virtualKey <= VK_DOWN; }
    bool IsHorizontalArrow() const { return virtualKey == VK_LEFT || virtualKey == VK_RIGHT; }
    bool IsVerticalArrow() const { return virtualKey == VK_UP || virtualKey == VK_DOWN; }
    bool IsFunctionKey() const { return virtualKey >= VK_F1 && virtualKey <= VK_F12; }

    // Control with a letter gives the characters of these keys too; those don't count.
    bool IsEscape() const { return character == 27 && virtualKey != VK_OEM_4; }
    bool IsEnter() const
    {
        return (character == 13 && virtualKey != 'M') || (character == 3 && virtualKey != 'C');
    }

    bool IsControlChar() const { return character < 32 || character == 127; }
    bool IsPrintable() const { return !IsControlChar(); }
    bool IsDigit() const { return character >= '0' && character <= '9'; }
    bool IsUppercase() const { return character >= 'A' && character <= 'Z'; }
    bool IsLowercase() const { return character >= 'a' && character <= 'z'; }
    bool IsLetter() const { return IsUppercase() || IsLowercase(); }
    bool IsAlphanumeric() const { return IsDigit() || IsLetter(); }
    bool IsSign() const { return character == '+' || character == '-'; }
    bool IsOperator() const { return IsSign() || character == '*' || character == '/'; }
    bool IsParenthesis() const { return character == '(' || character == ')'; }
    bool IsDecimalPoint() const;  // a dot or the user's own separator
};

}  // namespace Velmar

#pragma once

#include <cstdint>

// A 32-bit value written as four characters, the first in the most significant byte: "TSiz"_4cc.
using FourCharCode = uint32_t;

consteval FourCharCode operator""_4cc(const char* text, size_t length)
{
    if (length != 4)
        throw "a four-character code has four characters";
    FourCharCode code = 0;
    for (size_t i = 0; i < 4; ++i)
        code = code << 8 | static_cast<uint8_t>(text[i]);
    return code;
}

#pragma once
// While it exists, this thread takes these keys for held down and all others for released.

#include "foundation/base/platform.h"

#include <array>
#include <initializer_list>

class HeldKeys {
public:
    HeldKeys(std::initializer_list<int> virtualKeys)
    {
        GetKeyState(0);  // takes in the keys that were really pressed, which else come after the next lines
        std::array<BYTE, 256> keys = {};
        for (const int key : virtualKeys)
            keys[key] = 0x80;
        SetKeyboardState(keys.data());
    }
    ~HeldKeys() { SetKeyboardState(std::array<BYTE, 256>().data()); }
    HeldKeys(const HeldKeys&) = delete;
    HeldKeys& operator=(const HeldKeys&) = delete;
};

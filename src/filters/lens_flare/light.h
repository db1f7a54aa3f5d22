#pragma once
// Light falls onto samples: whole numbers approach full scale and never pass it, floating-point ones add up.

#include <cstdint>

namespace Project {

inline uint8_t AddLight(uint8_t sample, int32_t light)  // 0 .. 255
{
    const int32_t common = light * sample + 128;
    return static_cast<uint8_t>(sample + light - ((common + (common >> 8)) >> 8));
}

inline uint16_t AddLight(uint16_t sample, int32_t light)  // 0 .. 32768
{
    return static_cast<uint16_t>(sample + light - ((light * sample + 16384) >> 15));
}

inline float AddLight(float sample, float light)
{
    return sample + light;
}

}  // namespace Project

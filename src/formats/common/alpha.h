#pragma once

#include <cstdint>

namespace Project {

// Gives a row of pixels of three samples a fourth, as other programs take 0 there for transparent.
void AddOpaqueAlpha(const char* from, char* to, int32_t width);

}  // namespace Project

#pragma once
// The scaler's work on lines of bytes, in whole numbers: several times as quick as in floating-point ones,
// and the same to the last bit. Where that isn't certain, an operation answers false and the caller does it
// the long way.

#include "imaging/pixmap/pixel_buffer.h"
#include "imaging/scale/weights.h"

#include <cstdint>

namespace Velmar {

void TransposeBytes(PixelPlane<uint8_t> to, PixelPlane<uint8_t> from, int32_t width, int32_t height);

bool BlendBytes(uint8_t* to, const uint8_t* first, const uint8_t* last, const PixScaleWeight& weight,
                int32_t length);

// The lines begin with the weight's first one.
bool SumBytes(uint8_t* to, PixelPlane<uint8_t> lines, const PixScaleWeight& weight, double factor,
              int32_t length);

}  // namespace Velmar

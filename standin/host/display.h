#pragma once
// Draws a plug-in's pixels, as its preview asks for it.

#include "host/records.h"

namespace StandIn {

// The rectangle of the pixel map appears with its upper left corner at that row and column of the device.
// Transparent parts show a chequered ground.
ResultCode DisplayPixels(const PixelMap* pixels, const Rect32* source, int32_t row, int32_t column,
                         void* deviceContext);

}  // namespace StandIn

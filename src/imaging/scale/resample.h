#pragma once
// Scales a part of an image, plane by plane: every source row to its new width, then the rows to the new
// height. Whole-numbered samples are rounded, half up, after both.

#include "imaging/pixmap/pixel_buffer.h"
#include "imaging/scale/weights.h"

namespace Velmar {

// The source buffer shows what the axes need for the destination. A sample is a uint8_t, a uint16_t or a
// float.
template <class Sample>
void ResampleBuffer(const CPixelBuffer& destination, const CPixelBuffer& source, const ScaleAxis& columns,
                    const ScaleAxis& rows);

}  // namespace Velmar

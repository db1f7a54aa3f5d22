#pragma once
// Scales a part of an image, plane by plane: every source row to its new width, then the rows to the new
// height. Whole-numbered samples are rounded, half up, after both.

#include "foundation/memory/block.h"
#include "imaging/pixmap/pixel_buffer.h"
#include "imaging/scale/weights.h"

namespace Velmar {

// Room for what lies between the two, kept from one part to the next.
class ResampleSpace {
public:
    uint8_t* Get(size_t size)  // undefined contents
    {
        if (size > m_block.GetSize())
            m_block.SetSize(size, false);
        return m_block.GetData();
    }

private:
    CMemoryBlock m_block{0, 256 * 1024};  // the next part may need a little more
};

// The source buffer shows what the axes need for the destination. A sample is a uint8_t, a uint16_t or a
// float.
template <class Sample>
void ResampleBuffer(const CPixelBuffer& destination, const CPixelBuffer& source, const ScaleAxis& columns,
                    const ScaleAxis& rows, ResampleSpace& space);

}  // namespace Velmar

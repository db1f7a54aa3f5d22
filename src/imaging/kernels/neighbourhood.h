#pragma once
// Kernels whose result depends on the samples around a place. 8-bit samples, unless a template takes others;
// plane by plane of the destination, which lies apart from the source.

#include "imaging/pixmap/pixel_buffer.h"

#include <cstdint>
#include <span>

namespace Velmar {

// A box begins at the place itself and reaches to the right and down, so the source is that much larger. With
// a slant it leans, one column a row: to the left (1) or to the right (-1) going down, and the source is as
// much wider as the box is high.
struct PixBox {
    int32_t width = 1;
    int32_t height = 1;
    int32_t slant = 0;

    int32_t GetOffset(int32_t row) const { return slant == 0 ? 0 : slant > 0 ? height - 1 - row : row; }
    int32_t GetArea() const { return width * height; }
};

// The mean, rounded down or to the nearest whole number. For uint8_t and uint32_t.
template <class Sample>
void PixBoxAverage(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box,
                   bool rounds);

// These take no slant. The range is the maximum less the minimum.
void PixRange8(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box);
void PixMaximum8(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box);
void PixMinimum8(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box);

// The most frequent value, and of several the smallest.
void PixMode8(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box);

// The value that stands at the rank, from 1, when those of the box are sorted. The histogram has a place for
// every value that occurs.
void PixRank8(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box, uint32_t rank);
void PixRank32(const CPixelBuffer& destination, const CPixelBuffer& source, std::span<uint32_t> histogram,
               const PixBox& box, uint32_t rank);

// From here on the source has a border of one sample on every side.

// Light that comes from the right (0), below (1), the left (2), above (3), or from a corner: below right (4),
// below left (5), above left (6) and above right (7). Three heights on that side and three on the other are
// added up, and the table tells what the sums, up to 765, are worth; the difference is added to the picture.
void PixEmboss8(const CPixelBuffer& destination, const CPixelBuffer& source, const int32_t* table,
                uint32_t direction);
// The picture is another one, or a colour with a byte for each plane; the heights are one plane.
void PixEmbossBase8(const CPixelBuffer& destination, const CPixelBuffer& base, const CPixelBuffer& heights,
                    const int32_t* table, uint32_t direction);
void PixEmbossConstant8(const CPixelBuffer& destination, const uint8_t* colour, const CPixelBuffer& heights,
                        const int32_t* table, uint32_t direction);

// Adds what the table has for four times the sample, less what it has for the sum of the four around it.
void PixLaplaceTable8(const CPixelBuffer& destination, const CPixelBuffer& source, const int32_t* table);
// The mean of a sample, counted so many times, and the four around it.
void PixBlurCross8(const CPixelBuffer& destination, const CPixelBuffer& source, int32_t weight);

// Without a border: means of whole blocks. What remains at the right and the bottom stays as it was.
void PixMosaic8(const CPixelBuffer& destination, const CPixelBuffer& source, int32_t blockWidth,
                int32_t blockHeight, bool rounds);

}  // namespace Velmar

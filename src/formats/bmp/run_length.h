#pragma once
// The codes of run-length encoded bitmaps, one row of one byte a pixel at a time. In a file, pixels that no
// code names are 0; other programs don't agree on that, so what is written here names them all.

#include "formats/common/file.h"

#include <vector>

namespace Project {

// How far the codes have been read, from one row to the next. Rows count in the file's order.
struct BMPRunLength {
    int32_t row = 0;  // of the picture, that comes next
    int32_t codedRow = 0;
    int32_t codedColumn = 0;
};

// The row must be all 0. A file that ends too early shows in its error.
void BMPDecodeRLERow(BMPRunLength& state, HostFile& file, int32_t bitsPerPixel, uint8_t* row, int32_t width);

// Appends the row's codes with the end of the row. The end of the bitmap is the caller's.
void BMPEncodeRLE8Row(const uint8_t* row, int32_t width, std::vector<uint8_t>& codes);
void BMPEncodeRLE4Row(const uint8_t* row, int32_t width, std::vector<uint8_t>& codes);

}  // namespace Project

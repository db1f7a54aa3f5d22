#pragma once
// Filters rows, so that they compress better.

#include "host/memory/lent_memory.h"
#include "imaging/png/png_rows.h"

namespace Project {

constexpr int32_t kPNG_AdaptiveFilter = 5;   // each row gets the one that leaves the smallest differences
constexpr int32_t kPNG_UnknownFilter = 100;  // until a row has been read

class PNGRowFilter {
public:
    // One of Velmar::PNGFilter for all rows, or kPNG_AdaptiveFilter. Anything else is no filter.
    ResultCode Start(const FormatRecord& record, int64_t longestRow, int32_t pixelBytes, int32_t choice);
    // No row is above the next one, which is so long.
    void StartPass(int64_t rowBytes);

    // For the next row of the file, before it is filtered.
    uint8_t* Row() { return m_row.Bytes() + kMargin; }
    // Behind the byte of its filter. It stays until the next row is filtered.
    const uint8_t* PNGFilterRow();

private:
    static constexpr int64_t kMargin = 8;  // zeros, to the left of the first pixel

    uint32_t ApplyFilter(Velmar::PNGFilter filter, uint8_t* to);

    LentBuffer m_row;
    LentBuffer m_previous;
    LentBuffer m_filtered;
    LentBuffer m_trial;
    int64_t m_rowBytes = 0;
    int32_t m_pixelBytes = 1;
    int32_t m_choice = 0;
};

}  // namespace Project

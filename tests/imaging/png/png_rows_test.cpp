/*
 * Filters random rows with a plain version of the PNG predictors and expects ReconstructPNGRow to
 * restore them in place, for six pixel sizes and the filter numbers 0 to 5.
 */
#include "imaging/png/png_rows.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <vector>

using namespace Velmar;

namespace {

// Ties go to left, then to up. With left 10, up 20 and upperLeft 15 the Paeth estimate is 15, the
// distances are 5, 5 and 0, and upperLeft wins.
uint8_t Predict(uint8_t filter, int left, int up, int upperLeft)
{
    const int estimate = left + up - upperLeft;
    switch (filter) {
    case kPNGFilter_Sub:
        return left;
    case kPNGFilter_Up:
        return up;
    case kPNGFilter_Average:
        return (left + up) / 2;
    case kPNGFilter_Paeth:
        if (abs(estimate - left) <= abs(estimate - up) && abs(estimate - left) <= abs(estimate - upperLeft))
            return left;
        return abs(estimate - up) <= abs(estimate - upperLeft) ? up : upperLeft;
    default:
        return 0;
    }
}

}  // namespace

TEST(PNGRows, UndoEveryFilter)
{
    srand(1);
    for (const size_t pixelBytes : {1, 2, 3, 4, 6, 8}) {
        const size_t size = 200 * pixelBytes;
        std::vector<uint8_t> row(size);
        std::vector<uint8_t> previous(size);
        for (size_t i = 0; i < size; ++i) {
            row[i] = static_cast<uint8_t>(rand() >> 4);
            previous[i] = static_cast<uint8_t>(i % 7 ? rand() >> 4 : row[i]);
        }
        // Number 5 lies past the five PNG filters. Predict gives 0 for it, so the row must come
        // back unchanged.
        for (uint8_t filter = 0; filter < 6; ++filter) {
            std::vector<uint8_t> filtered(size);
            for (size_t i = 0; i < size; ++i) {
                const bool isFirst = i < pixelBytes;
                // The neighbours come from the unfiltered row, and the difference wraps modulo
                // 256.
                filtered[i] = row[i] - Predict(filter, isFirst ? 0 : row[i - pixelBytes], previous[i],
                                               isFirst ? 0 : previous[i - pixelBytes]);
            }
            ReconstructPNGRow(filter, filtered.data(), previous.data(), size, pixelBytes);
            EXPECT_EQ(filtered, row) << pixelBytes << " bytes, filter " << int{filter};
        }
    }
}

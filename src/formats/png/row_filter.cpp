/*
 * Filters the rows of an image before they are compressed, by storing how each byte differs from a
 * prediction made of its neighbours. After Start, the caller fills Row() and calls PNGFilterRow
 * for each row, with StartPass before each further pass. ApplyFilter picks a predictor, and
 * StoreDifferences runs it over the row and rates the result. The row just filtered is kept as the
 * one above the next.
 */
#include "formats/png/row_filter.h"

#include "foundation/base/vector_kernel.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <utility>

namespace Project {

using namespace Velmar;

namespace {

// The predictors share one order of arguments, left, up, upper left, so that StoreDifferences can
// take any of them.
struct PredictNothing {
    VECTOR_KERNEL int operator()(int, int, int) const { return 0; }
};
struct PredictLeft {
    VECTOR_KERNEL int operator()(int left, int, int) const { return left; }
};
struct PredictUp {
    VECTOR_KERNEL int operator()(int, int up, int) const { return up; }
};
struct PredictAverage {
    // The sum is an int and keeps its ninth bit: 255 and 254 give 509 >> 1 = 254.
    VECTOR_KERNEL int operator()(int left, int up, int) const { return (left + up) >> 1; }
};
struct PredictPaeth {
    VECTOR_KERNEL int operator()(int left, int up, int upperLeft) const
    {
        // The estimate is left + up - upperLeft, so its distance to left is up - upperLeft. With
        // left 10, up 20 and upperLeft 12 it is 18; the distances are 8, 2 and 6, and up is taken.
        const int fromLeft = up - upperLeft;
        const int fromUp = left - upperLeft;
        const int toLeft = std::abs(fromLeft);
        const int toUp = std::abs(fromUp);
        const int toUpperLeft = std::abs(fromLeft + fromUp);
        const int nearest = std::min(toLeft, std::min(toUp, toUpperLeft));
        // Ties go to left, then up, then upper left. Readers use the same order, and another one
        // would give them wrong pixels.
        const int vertical = toUp == nearest ? up : upperLeft;
        return toLeft == nearest ? left : vertical;
    }
};

// The sum of the differences' magnitudes says how well the row will compress.
template <typename Predict>
uint32_t StoreDifferences(uint8_t* to, const uint8_t* row, const uint8_t* previous, int64_t size,
                          int32_t pixelBytes, Predict predict)
{
    uint32_t sum = 0;
    RunVectorKernel([=, &sum]() VECTOR_KERNEL {
        uint32_t magnitudes = 0;
#pragma GCC ivdep
        for (int64_t i = 0; i < size; ++i) {
            // Bytes wrap around, which the reader undoes by adding modulo 256. A 3 predicted as 5
            // is stored as 254 but counts as 2, being -2 when signed.
            const auto difference = static_cast<int8_t>(
                row[i] - predict(row[i - pixelBytes], previous[i], previous[i - pixelBytes]));
            to[i] = static_cast<uint8_t>(difference);
            magnitudes += std::abs(difference);
        }
        sum = magnitudes;
    });
    return sum;
}

}  // namespace

ResultCode PNGRowFilter::Start(const FormatRecord& record, int64_t longestRow, int32_t pixelBytes,
                               int32_t choice)
{
    m_pixelBytes = pixelBytes;
    m_choice = choice;
    // All have one size because they are swapped in pairs. The margin of 8 bytes is as wide as the
    // largest pixel, four samples of 16 bits, so looking left of the first pixel stays within the
    // buffer.
    for (LentBuffer* buffer : {&m_row, &m_previous, &m_filtered, &m_trial}) {
        if (const ResultCode error = buffer->Allocate(record, kMargin + longestRow))
            return error;
    }
    StartPass(longestRow);
    return kNoError;
}

// The row must not be longer than the longest one given to Start, which set the size of the
// buffers.
void PNGRowFilter::StartPass(int64_t rowBytes)
{
    m_rowBytes = rowBytes;
    std::memset(m_previous.Data(), 0, m_previous.Size());
}

// Changes neither row, so several filters can be tried on the same one.
uint32_t PNGRowFilter::ApplyFilter(PNGFilter filter, uint8_t* to)
{
    const auto store = [&](auto predict) {
        return StoreDifferences(to + 1, Row(), m_previous.Bytes() + kMargin, m_rowBytes, m_pixelBytes,
                                predict);
    };
    to[0] = filter;
    switch (filter) {
    case kPNGFilter_Sub:
        return store(PredictLeft());
    case kPNGFilter_Up:
        return store(PredictUp());
    case kPNGFilter_Average:
        return store(PredictAverage());
    case kPNGFilter_Paeth:
        return store(PredictPaeth());
    default:
        return store(PredictNothing());
    }
}

const uint8_t* PNGRowFilter::PNGFilterRow()
{
    if (m_choice == kPNG_AdaptiveFilter) {
        uint32_t smallest = ApplyFilter(kPNGFilter_None, m_filtered.Bytes());
        for (const PNGFilter filter : {kPNGFilter_Sub, kPNGFilter_Up, kPNGFilter_Average, kPNGFilter_Paeth}) {
            const uint32_t sum = ApplyFilter(filter, m_trial.Bytes());
            // On a tie the earlier filter stays, so no filter at all is preferred. The swap keeps
            // the best row in m_filtered and leaves the other buffer for the next trial.
            if (sum < smallest) {
                smallest = sum;
                std::swap(m_filtered, m_trial);
            }
        }
    } else {
        const bool isKnown = m_choice >= kPNGFilter_Sub && m_choice <= kPNGFilter_Paeth;
        ApplyFilter(isKnown ? static_cast<PNGFilter>(m_choice) : kPNGFilter_None, m_filtered.Bytes());
    }
    // Only after all trials, which need both rows. Row() gives another buffer from here on, so
    // callers must ask for it again for each row.
    std::swap(m_row, m_previous);
    return m_filtered.Bytes();
}

}  // namespace Project

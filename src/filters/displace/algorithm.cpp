#include "filters/common/fixed_point.h"
#include "filters/displace/globals.h"

namespace Project {

namespace {

constexpr int32_t kNoShift = 128;

void FillShifts(Fixed (&shifts)[256], int32_t percent)
{
    const Fixed factor = FixDiv(percent, 100);
    for (int32_t value = 0; value < 256; ++value)
        shifts[value] = FixMul(factor, (value - kNoShift) * kFixedOne);
}

int64_t WrapAround(int64_t position, int64_t length)
{
    if (position >= 0 && position < length)
        return position;
    const int64_t rest = position % length;
    return rest < 0 ? rest + length : rest;
}

}  // namespace

DisplacementField::DisplacementField(const DisplaceParameters& parameters, int32_t height, int32_t width)
    : m_wrapsAround(parameters.undefinedAreas == kUndefined_WrapAround)
    , m_height(int64_t{height} * kFixedOne)
    , m_width(int64_t{width} * kFixedOne)
{
    FillShifts(m_down, parameters.verticalScale);
    FillShifts(m_right, parameters.horizontalScale);
}

template <bool kWrapsAround>
void DisplacementField::Map(int32_t row, int32_t firstColumn, int32_t count, const uint8_t* horizontal,
                            const uint8_t* vertical, MapPoint* points) const
{
    const int64_t top = int64_t{row} * kFixedOne;
    int64_t left = int64_t{firstColumn} * kFixedOne;
    for (int32_t i = 0; i < count; ++i, left += kFixedOne) {
        const int64_t v = top + m_down[vertical[i]];
        const int64_t h = left + m_right[horizontal[i]];
        if constexpr (kWrapsAround)
            points[i] = {static_cast<Fixed>(WrapAround(v, m_height)),
                         static_cast<Fixed>(WrapAround(h, m_width))};
        else
            points[i] = {PinTo32Bits(v), PinTo32Bits(h)};
    }
}

void DisplacementField::MapPixels(int32_t row, int32_t firstColumn, int32_t count, const uint8_t* horizontal,
                                  const uint8_t* vertical, MapPoint* points) const
{
    if (m_wrapsAround)
        Map<true>(row, firstColumn, count, horizontal, vertical, points);
    else
        Map<false>(row, firstColumn, count, horizontal, vertical, points);
}

}  // namespace Project

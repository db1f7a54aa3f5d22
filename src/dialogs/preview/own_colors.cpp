#include "dialogs/preview/own_colors.h"

namespace Project {

namespace {

template <typename Sample>
void Copy(const OwnColors<Sample>& colors, const HostPixels& pixels, Sample* to)
{
    for (int32_t row = 0; row < pixels.rows; ++row) {
        const auto* from = reinterpret_cast<const Sample*>(pixels.data + int64_t{row} * pixels.rowBytes);
        for (int32_t column = 0; column < pixels.columns; ++column, from += pixels.planes) {
            for (int32_t plane = 0; plane < pixels.planes; ++plane)
                *to++ = colors.Get(from, plane);
        }
    }
}

}  // namespace

ResultCode CopyOwnColors(const FilterRecord& record, bool showsTransparency, HostPixels& pixels,
                         WorkBuffer<char>& buffer)
{
    if (!pixels.data)
        return kFilterBadParameters;
    const int32_t rowBytes = pixels.columns * pixels.planes * record.depth / 8;
    if (const ResultCode error = buffer.Allocate(int64_t{pixels.rows} * rowBytes))
        return error;
    WithSampleType(record.depth, [&](auto sample) {
        using Sample = decltype(sample);
        Copy(OwnColors<Sample>(record, showsTransparency), pixels, reinterpret_cast<Sample*>(buffer.Data()));
    });
    pixels.data = buffer.Data();
    pixels.rowBytes = rowBytes;
    return kNoError;
}

}  // namespace Project

#include "cropphotos/image.h"

#include <algorithm>

namespace CropPhotos {

namespace {

// The row or column whose sample a padded one takes; -1 for the fill value.
int32_t PaddingSource(int32_t position, int32_t low, int32_t high, PaddingMode mode)
{
    const bool isBefore = position < low;
    if (mode == kPad_Constant)
        return -1;
    if (mode == kPad_Replicate)
        return isBefore ? low : high - 1;
    const int32_t distance = isBefore ? low - position : position - high + 1;
    if (distance >= high - low)
        return -1;
    return isBefore ? low + distance : high - 1 - distance;
}

template <typename Sample>
void PadSamples(const CropBuffer& buffer, const CropRect& request, const CropRect& read, PaddingMode mode,
                Sample fill)
{
    const auto row = [&](int32_t y) { return buffer.Row<Sample>(y); };
    const auto padColumns = [&](int32_t first, int32_t end) {
        for (int32_t x = first; x < end; ++x) {
            const int32_t source = PaddingSource(x, read.left, read.right, mode);
            for (int32_t y = read.top; y < read.bottom; ++y)
                row(y)[x] = source < 0 ? fill : row(y)[source];
        }
    };
    const auto padRows = [&](int32_t first, int32_t end) {
        for (int32_t y = first; y < end; ++y) {
            const int32_t source = PaddingSource(y, read.top, read.bottom, mode);
            if (source < 0)
                std::fill(row(y) + request.left, row(y) + request.right, fill);
            else
                std::copy(row(source) + request.left, row(source) + request.right, row(y) + request.left);
        }
    };
    padColumns(request.left, read.left);
    padColumns(read.right, request.right);
    padRows(request.top, read.top);
    padRows(read.bottom, request.bottom);
}

}  // namespace

void PadRequest(const CropBuffer& buffer, const CropRect& request, const CropRect& read, PaddingMode mode,
                uint32_t fill)
{
    const CropRect inside = CropRect::Intersect(request, buffer.Rect());
    const uint32_t value = mode == kPad_Constant ? fill : 0;
    if (buffer.depth == 8)
        PadSamples(buffer, inside, read, mode, static_cast<uint8_t>(value));
    else if (buffer.depth == 16)
        PadSamples(buffer, inside, read, mode, static_cast<uint16_t>(value));
    else
        PadSamples(buffer, inside, read, mode, value);
}

}  // namespace CropPhotos

#include "cropphotos/plane_ops.h"

#include <algorithm>

namespace CropPhotos {

namespace {

CropRect NonzeroBoundsOfTile(const CropBuffer& buffer, const TileEntry& tile)
{
    CropRect bounds;
    for (int32_t y = 0; y < tile.height; ++y) {
        const uint8_t* begin = buffer.Bytes(y);
        const uint8_t* end = begin + tile.width;
        const auto isSet = [](uint8_t value) { return value != 0; };
        const uint8_t* first = std::find_if(begin, end, isSet);
        if (first == end)
            continue;
        const uint8_t* last = end - 1;
        while (!*last)
            --last;
        const CropRect run = {y, static_cast<int32_t>(first - begin), y + 1,
                              static_cast<int32_t>(last - begin) + 1};
        bounds = CropRect::Union(bounds, run);
    }
    return bounds;
}

bool TileHasPixelBelow255(const CropBuffer& buffer, const TileEntry& tile)
{
    for (int32_t y = 0; y < tile.height; ++y) {
        const uint8_t* row = buffer.Bytes(y);
        if (std::any_of(row, row + tile.width, [](uint8_t value) { return value < 255; }))
            return true;
    }
    return false;
}

}  // namespace

DetectorCode ThresholdToZero(const TiledImage& source, uint8_t threshold, An8BitImage& destination,
                             GenProgress* progress)
{
    const CropBuffer& buffer = source.buffer;
    for (const TileEntry entry : TileIterator(source.area, source.tile)) {
        if (const auto error = ReadTile(source.image, 0, entry, buffer))
            return error;
        if (IsCancelled(progress))
            return kCancelled;
        for (int32_t y = 0; y < entry.height; ++y) {
            uint8_t* row = buffer.Bytes(y);
            std::transform(row, row + entry.width, row,
                           [=](uint8_t value) { return value > threshold ? value : uint8_t{0}; });
        }
        if (const auto error = WriteTile(destination, 0, entry, buffer))
            return error;
        Advance(progress, entry.CoreArea());
    }
    return kNoError;
}

DetectorCode FillImagePlane(const TiledImage& image, int32_t plane, uint8_t value, GenProgress* progress)
{
    for (int32_t y = 0; y < image.tile.height; ++y)
        std::fill_n(image.buffer.Bytes(y), image.tile.width, value);
    for (const TileEntry entry : TileIterator(image.area, image.tile)) {
        if (IsCancelled(progress))
            return kCancelled;
        if (const auto error = WriteTile(image.image, plane, entry, image.buffer))
            return error;
        Advance(progress, entry.CoreArea());
    }
    return kNoError;
}

DetectorCode NonzeroBounds(const TiledImage& image, CropRect& bounds, GenProgress* progress)
{
    bounds = {};
    for (const TileEntry entry : TileIterator(image.area, image.tile)) {
        if (const auto error = ReadTile(image.image, 0, entry, image.buffer))
            return error;
        if (IsCancelled(progress))
            return kCancelled;
        const CropRect found = NonzeroBoundsOfTile(image.buffer, entry);
        bounds = CropRect::Union(bounds, found.MovedBy(entry.left, entry.top));
        Advance(progress, entry.CoreArea());
    }
    return kNoError;
}

DetectorCode HasPixelBelow255(const TiledImage& image, bool& found, GenProgress* progress)
{
    found = false;
    for (const TileEntry entry : TileIterator(image.area, image.tile)) {
        if (const auto error = ReadTile(image.image, 0, entry, image.buffer))
            return error;
        if (IsCancelled(progress))
            return kCancelled;
        found = TileHasPixelBelow255(image.buffer, entry);
        Advance(progress, entry.CoreArea());
        if (found)
            break;
    }
    return kNoError;
}

DetectorCode MaskImagePlanes(const An8BitImage& source, std::span<const CropBuffer> planeBuffers,
                             const TiledImage& mask, An8BitImage& destination, GenProgress* progress)
{
    const int32_t planes = static_cast<int32_t>(planeBuffers.size());
    std::vector<uint8_t*> pixels;
    for (const CropBuffer& buffer : planeBuffers)
        pixels.push_back(buffer.Bytes());

    for (const TileEntry entry : TileIterator(mask.area, mask.tile)) {
        for (int32_t plane = 0; plane < planes; ++plane) {
            if (const auto error = ReadTile(source, plane, entry, planeBuffers[plane]))
                return error;
        }
        if (const auto error = ReadTile(mask.image, 0, entry, mask.buffer))
            return error;
        if (IsCancelled(progress))
            return kCancelled;
        MultiplyPlanesByMask(pixels, mask.buffer.Bytes(), entry.height, entry.width, planeBuffers[0].width,
                             mask.buffer.width);
        for (int32_t plane = 0; plane < planes; ++plane) {
            if (const auto error = WriteTile(destination, plane, entry, planeBuffers[plane]))
                return error;
        }
        if (const auto error = WriteTile(destination, planes, entry, mask.buffer))
            return error;
        Advance(progress, planes * entry.CoreArea());
    }
    return kNoError;
}

void MultiplyPlanesByMask(std::span<uint8_t* const> planes, const uint8_t* mask, int32_t rows,
                          int32_t columns, int32_t planeStride, int32_t maskStride)
{
    for (uint8_t* plane : planes) {
        for (int32_t y = 0; y < rows; ++y) {
            uint8_t* row = plane + static_cast<ptrdiff_t>(y) * planeStride;
            const uint8_t* maskRow = mask + static_cast<ptrdiff_t>(y) * maskStride;
            for (int32_t x = 0; x < columns; ++x) {
                const uint32_t product = row[x] * maskRow[x] + 128u;
                row[x] = static_cast<uint8_t>(((product >> 8) + product) >> 8);
            }
        }
    }
}

}  // namespace CropPhotos

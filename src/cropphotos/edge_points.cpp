#include "cropphotos/edge_points.h"

#include <algorithm>

namespace CropPhotos {

namespace {

// A row or column of a block, from the side that is scanned inwards.
struct ScanLine {
    int32_t x;  // in the block
    int32_t y;
    int32_t stepX;
    int32_t stepY;
    int32_t length;
};

void ScanAlong(const RegionBlock& block, const ScanLine& line, EdgePoints& points)
{
    const uint8_t* strength = block.strengths.Bytes(line.y) + line.x;
    const uint8_t* label = block.labels.Bytes(line.y) + line.x;
    const ptrdiff_t strengthStep = static_cast<ptrdiff_t>(line.stepY) * block.strengths.width + line.stepX;
    const ptrdiff_t labelStep = static_cast<ptrdiff_t>(line.stepY) * block.labels.width + line.stepX;
    uint8_t highest = 0;
    for (int32_t i = 0; i < line.length; ++i) {
        const uint8_t value = strength[i * strengthStep];
        if (!label[i * labelStep])
            continue;
        if (value < highest) {
            points.Add(block.place.left + line.x + (i - 1) * line.stepX,
                       block.place.top + line.y + (i - 1) * line.stepY);
            return;
        }
        highest = value;
    }
}

struct Side {
    void (*scan)(const RegionBlock& block, EdgePoints& points);
    bool isAlongRows;
    bool isBackwards;  // the strips as well, so that the points stay in order
};

constexpr Side kSides[] = {
    {ScanRegionLeftSide, true, false},
    {ScanRegionBottomSide, false, false},
    {ScanRegionRightSide, true, true},
    {ScanRegionTopSide, false, true},
};

DetectorCode ScanStrip(const TiledImage& strengths, const TiledImage& labels, const TileEntry& strip,
                       const Side& side, const RegionBlock& shape, EdgePoints& points)
{
    if (const auto error = ReadTile(strengths.image, 0, strip, shape.strengths))
        return error;
    if (const auto error = ReadTile(labels.image, 0, strip, shape.labels))
        return error;
    side.scan({strip.Core(), shape.strengths, shape.labels}, points);
    return kNoError;
}

// Rows are scanned in strips as wide as the region, columns in strips as high: as large ones as the buffers
// hold.
DetectorCode ScanSide(const TiledImage& strengths, const TiledImage& labels, const CropRect& region,
                      const Side& side, EdgePoints& points)
{
    const auto stripShape = [&](const CropBuffer& buffer) {
        const int32_t width = side.isAlongRows ? region.Width() : buffer.Capacity() / region.Height();
        const int32_t height = side.isAlongRows ? buffer.Capacity() / region.Width() : region.Height();
        return buffer.WithShape(width, height);
    };
    const RegionBlock shape = {region, stripShape(strengths.buffer), stripShape(labels.buffer)};
    const TileSize strip = {std::min(shape.strengths.width, shape.labels.width),
                            std::min(shape.strengths.height, shape.labels.height)};
    if (strip.width < 1 || strip.height < 1)
        return kBufferTooSmall;

    const TileIterator strips(region, strip);
    for (int32_t i = 0; i < strips.Count(); ++i) {
        const TileEntry entry = strips[side.isBackwards ? strips.Count() - 1 - i : i];
        if (const auto error = ScanStrip(strengths, labels, entry, side, shape, points))
            return error;
    }
    return kNoError;
}

}  // namespace

void EdgePoints::Add(double pointX, double pointY)
{
    x.push_back(pointX);
    y.push_back(pointY);
}

void ScanRegionLeftSide(const RegionBlock& block, EdgePoints& points)
{
    for (int32_t y = 0; y < block.place.Height(); ++y)
        ScanAlong(block, {0, y, 1, 0, block.place.Width()}, points);
}

void ScanRegionBottomSide(const RegionBlock& block, EdgePoints& points)
{
    for (int32_t x = 0; x < block.place.Width(); ++x)
        ScanAlong(block, {x, block.place.Height() - 1, 0, -1, block.place.Height()}, points);
}

void ScanRegionRightSide(const RegionBlock& block, EdgePoints& points)
{
    for (int32_t y = block.place.Height() - 1; y >= 0; --y)
        ScanAlong(block, {block.place.Width() - 1, y, -1, 0, block.place.Width()}, points);
}

void ScanRegionTopSide(const RegionBlock& block, EdgePoints& points)
{
    for (int32_t x = block.place.Width() - 1; x >= 0; --x)
        ScanAlong(block, {x, 0, 0, 1, block.place.Height()}, points);
}

DetectorCode CollectRegionEdgePoints(const TiledImage& strengths, const TiledImage& labels,
                                     const CropRect& region, EdgePoints& points)
{
    points = {};
    if (region.Width() <= 1 || region.Height() <= 1)
        return kFailed;
    const size_t most = 2 * (static_cast<size_t>(region.Width()) + region.Height());
    points.x.reserve(most);
    points.y.reserve(most);
    for (const Side& side : kSides) {
        if (const auto error = ScanSide(strengths, labels, region, side, points)) {
            points = {};
            return error;
        }
    }
    return points.Count() ? kNoError : kFailed;
}

}  // namespace CropPhotos

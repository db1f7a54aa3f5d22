#include "cropphotos/page_border.h"

#include "cropphotos/tiles.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <numeric>

namespace CropPhotos {

namespace {

std::array<CropRect, 4> BordersOf(const CropRect& area, int32_t depth)
{
    return {{{area.top, area.left, area.top + depth, area.right},
             {area.bottom - depth, area.left, area.bottom, area.right},
             {area.top, area.left, area.bottom, area.left + depth},
             {area.top, area.right - depth, area.bottom, area.right}}};
}

DetectorCode MeanOfTile(const An8BitImage& image, const TileEntry& tile, double& mean)
{
    std::vector<uint8_t> samples(static_cast<size_t>(tile.CoreArea()));
    const CropBuffer buffer = {tile.width, tile.height, 8, samples.data()};
    double sum = 0;
    for (int32_t plane = 0; plane < image.GetPlaneCount(); ++plane) {
        if (const auto error = ReadTile(image, plane, tile, buffer))
            return error;
        sum = std::accumulate(samples.begin(), samples.end(), sum);
    }
    mean = sum / samples.size() / image.GetPlaneCount();
    return kNoError;
}

bool IsBeside(const CropQuadList& photos, const TileEntry& tile)
{
    const CropPoint middle = {tile.left + tile.width / 2.0, tile.top + tile.height / 2.0};
    const double distance = std::max(tile.width, tile.height);
    return std::ranges::all_of(photos,
                               [&](const CropQuad& photo) { return DepthInQuad(photo, middle) < -distance; });
}

DetectorCode HasOneBrightness(const An8BitImage& image, const CropRect& area, bool& found)
{
    constexpr size_t kLevels = 17;  // by which the background may vary
    constexpr double kShare = 0.4;

    std::array<int32_t, 256> counts = {};
    for (const CropRect& border : BordersOf(area, 1)) {
        const CropRect request = border.MovedBy(-border.left, -border.top);
        std::vector<uint8_t> samples(static_cast<size_t>(border.Area()));
        std::vector<int32_t> sums(samples.size());
        for (int32_t plane = 0; plane < image.GetPlaneCount(); ++plane) {
            if (const auto error = image.GetPixels(plane, request, border.left, border.top, samples.data(),
                                                   request.right, request.bottom))
                return error;
            std::ranges::transform(sums, samples, sums.begin(), std::plus<>());
        }
        for (const int32_t sum : sums)
            ++counts[sum / image.GetPlaneCount()];
    }

    const int32_t total = std::accumulate(counts.begin(), counts.end(), 0);
    int32_t most = 0;
    for (size_t level = 0; level + kLevels <= counts.size(); ++level)
        most = std::max(most, std::accumulate(&counts[level], &counts[level] + kLevels, 0));
    found = most >= kShare * total;
    return kNoError;
}

DetectorCode ChangesSlowly(const An8BitImage& image, const CropRect& area, double resolution,
                           const CropQuadList& photos, bool& found)
{
    constexpr double kInches = 0.2;  // so large are the places that are compared with their neighbours
    constexpr double kLevels = 2;    // 80 from one end of the glass to the other
    constexpr double kShare = 0.75;  // the rest may be dirt
    constexpr double kPhoto = std::numeric_limits<double>::quiet_NaN();  // in place of a brightness

    const int32_t size = std::max(1, static_cast<int32_t>(kInches * resolution));
    int32_t steps = 0;
    int32_t smallSteps = 0;
    for (const CropRect& border : BordersOf(area, size)) {
        double last = kPhoto;
        for (const TileEntry tile : TileIterator(CropRect::Intersect(border, area), {size, size})) {
            double mean = kPhoto;
            if (IsBeside(photos, tile)) {
                if (const auto error = MeanOfTile(image, tile, mean))
                    return error;
            }
            const double step = std::fabs(mean - last);
            steps += !std::isnan(step);
            smallSteps += step <= kLevels;
            last = mean;
        }
    }
    found = smallSteps >= kShare * steps;
    return kNoError;
}

}  // namespace

DetectorCode HasBackgroundAtBorders(const An8BitImage& image, const CropRect& area, double resolution,
                                    const CropQuadList& photos, bool& found)
{
    const auto error = HasOneBrightness(image, area, found);
    return error || found ? error : ChangesSlowly(image, area, resolution, photos, found);
}

}  // namespace CropPhotos

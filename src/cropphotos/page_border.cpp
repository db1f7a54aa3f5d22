#include "cropphotos/page_border.h"

#include <algorithm>
#include <array>
#include <numeric>

namespace CropPhotos {

DetectorCode HasBackgroundAtBorders(const An8BitImage& image, const CropRect& area, bool& found)
{
    constexpr size_t kLevels = 17;  // by which the background may vary
    constexpr double kShare = 0.4;

    std::array<int32_t, 256> counts = {};
    const CropRect borders[] = {{area.top, area.left, area.top + 1, area.right},
                                {area.bottom - 1, area.left, area.bottom, area.right},
                                {area.top, area.left, area.bottom, area.left + 1},
                                {area.top, area.right - 1, area.bottom, area.right}};
    for (const CropRect& border : borders) {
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

bool FillPage(const CropQuadList& quads, const CropRect& page)
{
    constexpr double kShare = 0.7;
    constexpr double kOverhang = 0.03;  // of the page's width or height

    const double x = kOverhang * page.Width();
    const double y = kOverhang * page.Height();
    double area = 0;
    for (const CropQuad& quad : quads) {
        for (const CropPoint& corner : quad.corners) {
            if (corner.x < page.left - x || corner.x > page.right + x || corner.y < page.top - y ||
                corner.y > page.bottom + y)
                return false;
        }
        area +=
            Length2(Sub2(quad.corners[1], quad.corners[0])) * Length2(Sub2(quad.corners[2], quad.corners[1]));
    }
    return area >= kShare * page.Area();
}

}  // namespace CropPhotos

#include "cropphotos/line_profile.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace CropPhotos {

namespace {

enum Outside : int32_t {
    kOutside_Left = 1,
    kOutside_Right = 2,
    kOutside_Top = 4,
    kOutside_Bottom = 8,
};

// The direction in which positive offsets go.
CropPoint SideDirection(const Segment& segment)
{
    const double angle = std::atan2(segment.end.y - segment.start.y, segment.end.x - segment.start.x);
    return {std::sin(angle), -std::cos(angle)};
}

Segment MovedBy(const Segment& segment, double distance, const CropPoint& direction)
{
    return {PointAlong(segment.start, distance, direction), PointAlong(segment.end, distance, direction)};
}

// Every copy of the segment that a scan looks at, angle by angle.
std::vector<Segment> ScanLines(const Segment& segment, std::span<const double> angles,
                               std::span<const double> offsets)
{
    std::vector<Segment> lines;
    lines.reserve(angles.size() * offsets.size());
    for (const double angle : angles) {
        const Segment turned = TurnSegment(segment, angle);
        const CropPoint side = SideDirection(turned);
        for (const double offset : offsets)
            lines.push_back(MovedBy(turned, offset, side));
    }
    return lines;
}

// Adds up what each line meets in the tile.
void AddTile(const TileEntry& tile, const CropBuffer& buffer, std::span<const Segment> lines, double* sums,
             int32_t* counts)
{
    const CropRect place = tile.Core();
    for (size_t i = 0; i < lines.size(); ++i) {
        Segment line = lines[i];
        if (!ClipSegmentToRect(line, place.left, place.top, place.right - 1, place.bottom - 1))
            continue;
        const LineSum found = SumPixelsAlongLine(buffer.Bytes(), place, buffer.width, line);
        sums[i] += found.sum;
        counts[i] += found.count;
    }
}

std::vector<double> WholeNumbers(int32_t first, int32_t last)
{
    std::vector<double> numbers(last >= first ? last - first + 1 : 0);
    std::iota(numbers.begin(), numbers.end(), first);
    return numbers;
}

}  // namespace

Segment TurnSegment(const Segment& segment, double degrees)
{
    const double c = std::cos(degrees * kRadiansPerDegree);
    const double s = std::sin(degrees * kRadiansPerDegree);
    const CropPoint middle = {(segment.start.x + segment.end.x) / 2, (segment.start.y + segment.end.y) / 2};
    const auto turn = [&](const CropPoint& point) {
        const CropPoint arm = Sub2(point, middle);
        return CropPoint{c * arm.x - s * arm.y + middle.x, s * arm.x + c * arm.y + middle.y};
    };
    return {turn(segment.start), turn(segment.end)};
}

Segment OffsetSegment(const Segment& segment, double distance)
{
    return MovedBy(segment, distance, SideDirection(segment));
}

bool ClipSegmentToRect(Segment& segment, double minX, double minY, double maxX, double maxY)
{
    const auto outside = [&](const CropPoint& point) {
        return (point.x < minX ? kOutside_Left : 0) | (point.x > maxX ? kOutside_Right : 0) |
               (point.y < minY ? kOutside_Top : 0) | (point.y > maxY ? kOutside_Bottom : 0);
    };
    auto& [start, end] = segment;
    int32_t startCode = outside(start);
    int32_t endCode = outside(end);
    while (startCode | endCode) {
        if (startCode & endCode)
            return false;
        const int32_t code = startCode ? startCode : endCode;
        const CropPoint along = Sub2(end, start);
        CropPoint clipped;
        if (code & (kOutside_Bottom | kOutside_Top)) {
            clipped.y = code & kOutside_Bottom ? maxY : minY;
            clipped.x = start.x + along.x * (clipped.y - start.y) / along.y;
        } else {
            clipped.x = code & kOutside_Right ? maxX : minX;
            clipped.y = start.y + along.y * (clipped.x - start.x) / along.x;
        }
        if (startCode) {
            start = clipped;
            startCode = outside(start);
        } else {
            end = clipped;
            endCode = outside(end);
        }
    }
    return true;
}

LineSum SumPixelsAlongLine(const uint8_t* pixels, const CropRect& tile, int32_t stride,
                           const Segment& segment)
{
    CropPoint start = segment.start;
    CropPoint end = segment.end;
    if (end.y < start.y || (end.y == start.y && end.x < start.x))
        std::swap(start, end);
    const double dx = end.x - start.x;
    const double dy = end.y - start.y;
    const int32_t stepX = dx >= 0 ? 1 : -1;
    const int32_t lastX = static_cast<int32_t>(std::lround(end.x));
    const int32_t lastY = static_cast<int32_t>(std::lround(end.y));
    int32_t x = static_cast<int32_t>(std::lround(start.x));
    int32_t y = static_cast<int32_t>(std::lround(start.y));

    int32_t sum = 0;
    int32_t count = 0;
    const auto isInside = [&] {
        return x >= tile.left && x < tile.right && y >= tile.top && y < tile.bottom;
    };
    const auto visit = [&] {
        sum += pixels[static_cast<ptrdiff_t>(y - tile.top) * stride + (x - tile.left)];
        ++count;
        return x == lastX && y == lastY;
    };
    // Each step is decided at the pixel just visited, by where the exact line passes it.
    if (std::fabs(dx) > dy) {
        const double slope = dy / dx;
        while (isInside() && !visit()) {
            const double lineY = (x - start.x) * slope + start.y;
            y += std::fabs((y + 1) - lineY) <= std::fabs(y - lineY);
            x += stepX;
        }
    } else {
        const double slope = dy != 0 ? dx / dy : 0;
        while (isInside() && !visit()) {
            const double lineX = (y - start.y) * slope + start.x;
            x += std::fabs((x + stepX) - lineX) <= std::fabs(x - lineX) ? stepX : 0;
            ++y;
        }
    }
    return {static_cast<double>(sum), count};
}

ScanBand::ScanBand(const Segment& segment, std::span<const double> angles, std::span<const double> offsets,
                   const CropRect& clip)
{
    if (offsets.empty())
        return;
    for (const double angle : angles) {
        const Segment turned = TurnSegment(segment, angle);
        const CropPoint side = SideDirection(turned);
        const Segment first = MovedBy(turned, offsets.front(), side);
        const Segment last = MovedBy(turned, offsets.back(), side);
        const CropPoint ends[] = {first.start, first.end, last.start, last.end};
        m_bounds = CropRect::Union(m_bounds, PixelBounds(ends));
        m_strips.push_back({first.start, last.start, side});
    }
    m_bounds = CropRect::Intersect(m_bounds, clip);
}

bool ScanBand::Touches(const CropRect& tile) const
{
    if (CropRect::Intersect(m_bounds, tile).IsEmpty())
        return false;
    constexpr double kPixelsBesideALine = 3;
    const CropPoint middle = {(tile.left + tile.right) / 2.0, (tile.top + tile.bottom) / 2.0};
    return std::ranges::any_of(m_strips, [&](const Strip& strip) {
        const auto& [first, last, side] = strip;
        const double reach =
            (std::fabs(side.x) * tile.Width() + std::fabs(side.y) * tile.Height()) / 2 + kPixelsBesideALine;
        return Dot2(Sub2(middle, first), side) >= -reach && Dot2(Sub2(middle, last), side) <= reach;
    });
}

DetectorCode ScanEdgeProfileList(const TiledImage& edges, const Segment& segment,
                                 std::span<const double> angles, std::span<const double> offsets,
                                 DoubleMatrix& profile, GenProgress* progress)
{
    std::vector<double>& sums = profile.Cells();
    std::fill(sums.begin(), sums.end(), 0.0);
    const CropRect band = ScanBand(segment, angles, offsets, edges.area).Bounds();
    if (band.IsEmpty())
        return kNoError;

    const std::vector<Segment> lines = ScanLines(segment, angles, offsets);
    std::vector<int32_t> counts(lines.size());
    for (const TileEntry tile : TileIterator(band, edges.tile)) {
        if (const auto error = ReadTile(edges.image, 0, tile, edges.buffer))
            return error;
        if (IsCancelled(progress))
            return kCancelled;
        AddTile(tile, edges.buffer, lines, sums.data(), counts.data());
    }
    for (size_t i = 0; i < lines.size(); ++i) {
        if (counts[i])
            sums[i] /= counts[i];
    }
    return kNoError;
}

DetectorCode ScanEdgeProfile(const TiledImage& edges, const Segment& segment, int32_t firstOffset,
                             int32_t lastOffset, int32_t firstAngle, int32_t lastAngle, DoubleMatrix& profile,
                             GenProgress* progress)
{
    return ScanEdgeProfileList(edges, segment, WholeNumbers(firstAngle, lastAngle),
                               WholeNumbers(firstOffset, lastOffset), profile, progress);
}

}  // namespace CropPhotos

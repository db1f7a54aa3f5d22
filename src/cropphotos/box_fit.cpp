/*
 * Fits an upright box to edge points by looking at their x and y values separately. FindEdgeBand
 * makes a histogram of one axis and draws two things from it: the core, where positions are well
 * covered, and up to two sides, where many points share a position. FitAxisBox combines the bands
 * of both axes. If just one axis shows a single side, that side may be the border between a
 * photograph and something else, so the points are split there and each part is judged by its
 * sides along the other axis.
 */
#include "cropphotos/box_fit.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace CropPhotos {

namespace {

// How many values fall on each position, from a little below the smallest to a little above the largest.
struct Histogram {
    // The value at which bin 0 begins; adding it turns a bin number back into a coordinate.
    double base = 0;
    int32_t margin = 0;
    std::vector<int32_t> counts;

    int32_t Bins() const { return static_cast<int32_t>(counts.size()); }
};

Histogram CountValues(const CoordList& values, double smallest, double largest)
{
    Histogram histogram;
    // A quarter of the spread, at least 10, is added at each end. Values from 100 to 180 give a
    // margin of 20, a base of 80 and 121 bins, and the value 100 falls into bin 20. The margin
    // also serves FindCore as the width of its window.
    histogram.margin = std::max(10, static_cast<int32_t>((largest - smallest) * 0.25));
    histogram.base = smallest - histogram.margin;
    const int32_t bins = static_cast<int32_t>(largest + histogram.margin - histogram.base) + 1;
    histogram.counts.resize(bins);
    for (const double value : values) {
        const int32_t bin = static_cast<int32_t>(value - histogram.base);
        if (bin >= 0 && bin < bins)
            ++histogram.counts[bin];
    }
    return histogram;
}

// The first and last position whose neighbourhood is at least half as well covered as the best.
void FindCore(const Histogram& histogram, EdgeBand& band)
{
    // Each position counts once, however many points it has, so that one dense side doesn't
    // outweigh a long stretch of scattered points.
    std::vector<double> occupied(histogram.counts.size());
    std::ranges::transform(histogram.counts, occupied.begin(),
                           [](int32_t count) { return count ? 1.0 : 0.0; });
    std::vector<double> coverage = occupied;
    BoxFilterInPlace(coverage, histogram.margin);
    const int32_t best = static_cast<int32_t>(std::ranges::max(coverage));
    // The second window is half as wide as the best coverage found: with a margin of 20 and at
    // most 12 occupied positions in a window, it is 6 wide. Sparse points so get a narrower
    // window, but never one below 1.
    BoxFilterInPlace(occupied, std::max(1, std::min(histogram.margin, best / 2)));

    const double half = 0.5 * std::ranges::max(occupied);
    const auto isCore = [=](double value) { return value >= half; };
    const auto first = std::ranges::find_if(occupied, isCore);
    const auto last = std::find_if(occupied.rbegin(), occupied.rend(), isCore);
    band.coreLow = first - occupied.begin() + histogram.base;
    // Turns the reverse iterator into an index: of 10 bins, the third from the end gives 8 - 1 =
    // 7. There is a hit in any case, since the maximum itself reaches half.
    band.coreHigh = occupied.rend() - last - 1 + histogram.base;
}

std::vector<int32_t> SumOfNeighbours(const std::vector<int32_t>& counts, int32_t width)
{
    if (width <= 1)
        return counts;
    const int32_t size = static_cast<int32_t>(counts.size());
    std::vector<int32_t> sums(counts.size());
    for (int32_t i = 0; i < size; ++i) {
        // The window shrinks at the ends instead of leaving them out. A width of 5 covers i - 2 to
        // i + 2, a width of 4 covers i - 2 to i + 1.
        const int32_t first = std::max(0, i - width / 2);
        const int32_t end = std::min(size, i + width - width / 2);
        sums[i] = std::accumulate(counts.begin() + first, counts.begin() + end, 0);
    }
    return sums;
}

// Bin numbers, not yet coordinates.
struct FoundSides {
    std::optional<int32_t> low;
    std::optional<int32_t> high;
};

// What the positions with at least so many points offer. A single cluster is one side, by the half it lies
// in.
FoundSides OfferedSides(const std::vector<int32_t>& counts, int32_t threshold, int32_t minimumGap)
{
    const auto isDense = [=](int32_t count) { return count >= threshold; };
    const auto first = std::ranges::find_if(counts, isDense);
    if (first == counts.end())
        return {};
    const int32_t low = static_cast<int32_t>(first - counts.begin());
    const auto last = std::find_if(counts.rbegin(), counts.rend(), isDense);
    const int32_t high = static_cast<int32_t>(counts.rend() - last) - 1;
    if (high - low >= minimumGap)
        return {low, high};
    // The first dense position stands for the whole cluster. With 121 bins and a minimum gap of
    // 10, dense bins 70 to 73 give a high side at 70, because 70 is above 60.
    if (low > static_cast<int32_t>(counts.size()) / 2)
        return {{}, low};
    return {low, {}};
}

FoundSides FindSides(const std::vector<int32_t>& counts, const BoxFitSettings& settings)
{
    FoundSides found;
    // Starts strict and relaxes step by step, so the clearest sides are taken first and stay. A
    // lower threshold can only add the missing one, and only at the minimum gap from the other.
    // The step has to be above 0 for the loop to end.
    for (int32_t threshold = settings.countThreshold; threshold >= settings.minimumThreshold;
         threshold -= settings.thresholdStep) {
        const FoundSides offered = OfferedSides(counts, threshold, settings.minimumGap);
        if (!found.low && offered.low) {
            if (found.high && *found.high - *offered.low < settings.minimumGap)
                continue;
            found.low = offered.low;
        }
        if (!found.high && offered.high) {
            if (found.low && *offered.high - *found.low < settings.minimumGap)
                continue;
            found.high = offered.high;
        }
        if (found.low && found.high)
            break;
    }
    return found;
}

// One of the two parts into which a single side cuts the points.
struct Part {
    EdgeBand band;  // along the side
    int32_t evidence = 0;

    // Six takes both sides (4 + 2), or one side with the region at the border opposite to it and
    // at the part's own outer border: 4 + 1 + 1 or 3 + 2 + 1. Borders alone reach 5 at most.
    bool IsPhotograph() const { return evidence >= 6; }
};

// The axis across the side that was found, and the one along it. The flags tell which borders the region
// reaches.
struct Split {
    const CoordList& across;
    const CoordList& along;
    double edge;
    bool touchesAcrossLow, touchesAcrossHigh;
    bool touchesAlongLow, touchesAlongHigh;
    bool mayBeEmpty;  // a part without points counts as one without sides
};

template <typename IsInPart>
std::optional<Part> JudgePart(const Split& split, const BoxFitSettings& settings, bool touchesBorder,
                              IsInPart isInPart)
{
    CoordList values;
    // The two lists run in parallel: entry i of each belongs to the same point.
    for (size_t i = 0; i < split.across.size(); ++i) {
        if (isInPart(split.across[i]))
            values.push_back(split.along[i]);
    }
    Part part;
    if (!values.empty() || !split.mayBeEmpty) {
        // A part without points gives no band, and then the box remains uncut, unless the split
        // allows empty parts.
        const auto band = FindEdgeBand(values, settings);
        if (!band)
            return {};
        part.band = *band;
    }
    part.evidence = part.band.foundLow ? 4 : split.touchesAlongLow ? 3 : 2;
    part.evidence += part.band.foundHigh ? 2 : split.touchesAlongHigh ? 1 : 0;
    part.evidence += touchesBorder ? 1 : 0;
    return part;
}

// Cuts the box at the side that was found and keeps the part that looks like a photograph, if only one does.
// Where most points lie in the other part, little is left of the box, but it doesn't turn inside out.
void SplitBoxAtEdge(const Split& split, const BoxFitSettings& settings, EdgeBand& across, EdgeBand& along)
{
    const double edge = split.edge;
    // Points exactly on the edge belong to neither part, as they would show up in both.
    const auto lower =
        JudgePart(split, settings, split.touchesAcrossLow, [=](double value) { return value < edge; });
    const auto upper =
        JudgePart(split, settings, split.touchesAcrossHigh, [=](double value) { return value > edge; });
    // If both parts look like photographs, or neither does, there is no reason to prefer one, and
    // the box stays whole.
    if (!lower || !upper || lower->IsPhotograph() == upper->IsPhotograph())
        return;
    const Part& photograph = upper->IsPhotograph() ? *upper : *lower;
    along.low = photograph.band.low;
    along.high = photograph.band.high;
    if (upper->IsPhotograph()) {
        // The single side may have been taken for the high end, which would leave a box of no
        // width. The core's end replaces it: with the edge at 70 and the core up to 95 the box
        // runs from 70 to 95, with the core only up to 60 from 70 to 70.
        if (across.high == edge)
            across.high = std::max(edge, across.coreHigh);
        across.low = edge;
    } else {
        if (across.low == edge)
            across.low = std::min(edge, across.coreLow);
        across.high = edge;
    }
}

void SplitBoxAtVerticalEdge(const EdgePoints& points, const BoxFitSettings& settings,
                            const BorderFlags& touches, EdgeBand& x, EdgeBand& y)
{
    const Split split = {points.x,      points.y,    x.OneEdge(),    touches.left,
                         touches.right, touches.top, touches.bottom, false};
    SplitBoxAtEdge(split, settings, x, y);
}

void SplitBoxAtHorizontalEdge(const EdgePoints& points, const BoxFitSettings& settings,
                              const BorderFlags& touches, EdgeBand& x, EdgeBand& y)
{
    // The axes change places: y lies across the edge, so top and bottom are the borders across and
    // left and right those along it.
    const Split split = {points.y,       points.x,     y.OneEdge(),   touches.top,
                         touches.bottom, touches.left, touches.right, true};
    SplitBoxAtEdge(split, settings, y, x);
}

}  // namespace

// Replaces each value by the sum, not the mean, of the window around it. Positions too near the
// ends for a full window keep their old values, and fewer than 3 values are left alone. The width
// has to be at least 1.
bool BoxFilterInPlace(std::vector<double>& values, int32_t width)
{
    const int32_t size = static_cast<int32_t>(values.size());
    if (size < 3)
        return false;
    const int32_t before = width / 2;
    const int32_t behind = width - before - 1;
    // The sum still needs old values at positions that have already been overwritten.
    const std::vector<double> original = values;
    // One value short of a window; the loop adds the last. With a width of 5 the sum starts with
    // values 0 to 3, takes in value 4, goes to position 2 and then drops value 0.
    double sum = std::accumulate(original.begin(), original.begin() + std::min(size, width - 1), 0.0);
    for (int32_t i = before; i < size - behind; ++i) {
        sum += original[i + behind];
        values[i] = sum;
        sum -= original[i - before];
    }
    return true;
}

std::optional<EdgeBand> FindEdgeBand(const CoordList& values, const BoxFitSettings& settings)
{
    if (values.empty())
        return {};
    const auto [smallest, largest] = std::ranges::minmax(values);
    const Histogram histogram = CountValues(values, smallest, largest);
    if (histogram.Bins() < 3)
        return {};

    EdgeBand band;
    FindCore(histogram, band);
    const FoundSides sides = FindSides(SumOfNeighbours(histogram.counts, settings.countSmoothing), settings);
    band.foundLow = sides.low.has_value();
    band.foundHigh = sides.high.has_value();
    // A missing side counts as bin 0 here, which is just the base; foundLow and foundHigh tell
    // whether the number means anything.
    const double low = sides.low.value_or(0) + histogram.base;
    const double high = sides.high.value_or(0) + histogram.base;

    band.low = band.coreLow;
    band.high = band.coreHigh;
    if (band.foundLow && band.foundHigh) {
        band.low = low;
        band.high = high;
    } else if (band.HasOneEdge()) {
        const double edge = band.foundLow ? low : high;
        // A single side replaces the nearer end of the core, whichever half of the histogram it
        // was found in. With a core from 100 to 200, an edge at 130 becomes the low end, as 70 is
        // more than 30.
        const bool isAtLowEnd = std::fabs(band.coreHigh - edge) > std::fabs(band.coreLow - edge);
        (isAtLowEnd ? band.low : band.high) = edge;
    }
    // The histogram's margins and the width of the windows can carry the ends beyond the outermost
    // points.
    band.low = std::max(smallest, band.low);
    band.high = std::min(largest, band.high);
    band.coreLow = std::max(smallest, band.coreLow);
    band.coreHigh = std::min(largest, band.coreHigh);
    band.edgeLow = std::max(smallest, low);
    band.edgeHigh = std::min(largest, high);
    return band;
}

std::optional<AxisBox> FitAxisBox(const EdgePoints& points, const BoxFitSettings& settings,
                                  const BorderFlags& touches)
{
    auto x = FindEdgeBand(points.x, settings);
    auto y = FindEdgeBand(points.y, settings);
    if (!x || !y)
        return {};
    // With a single side on both axes, neither is cut. The split changes x and y in place.
    if (x->HasOneEdge() && !y->HasOneEdge())
        SplitBoxAtVerticalEdge(points, settings, touches, *x, *y);
    else if (y->HasOneEdge() && !x->HasOneEdge())
        SplitBoxAtHorizontalEdge(points, settings, touches, *x, *y);
    // The flags still describe all the points, even after a split has kept only one part.
    const bool hasSides = x->foundLow || x->foundHigh || y->foundLow || y->foundHigh;
    return AxisBox{CropQuad::Upright(x->low, y->low, x->high, y->high), hasSides};
}

}  // namespace CropPhotos

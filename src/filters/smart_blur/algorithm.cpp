#include "filters/smart_blur/globals.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numeric>

namespace Project {

namespace {

constexpr int32_t kTonesPerLevel = 32;

// The attraction grows with the difference, then it fades and ends.
void FillInfluence(int32_t* influence, float coarseness, float weight, float radius2, float strength)
{
    const float limit = std::sqrt((2 / coarseness + 1 / radius2) * strength);  // in levels
    const int32_t turn = std::min(static_cast<int32_t>(strength / (limit * radius2) * kTonesPerLevel),
                                  kSmartBlurLargestTone + 1);
    const int32_t end = std::min(static_cast<int32_t>(limit * kTonesPerLevel), kSmartBlurLargestTone + 1);
    float rising = 0;
    for (int32_t i = 0; i < turn; ++i, rising += weight * radius2 * 65536)
        influence[i] = static_cast<int32_t>(rising);
    float difference = static_cast<float>(turn) / kTonesPerLevel;
    for (int32_t i = turn; i < end; ++i, difference += 1.0f / kTonesPerLevel)
        influence[i] =
            static_cast<int32_t>((limit - difference) * (coarseness / 2 * kTonesPerLevel) * (weight * 65536));
    for (int32_t i = 1; i <= kSmartBlurLargestTone; ++i)
        influence[-i] = -influence[i];
}

// The first mark from x on, or the end.
int32_t FindMark(const uint8_t* marks, int32_t x, int32_t end)
{
    for (uint64_t eight = 0; x + 8 <= end; x += 8) {
        std::memcpy(&eight, marks + x, 8);
        if (eight)
            break;
    }
    while (x < end && !marks[x])
        ++x;
    return x;
}

struct Forces {
    const int32_t* influence;
    int32_t pull;
    int32_t settledForce;
    uint32_t settledRange;
};

// A pixel's new tone, and whether it still moves.
struct Visit {
    intptr_t tone;
    bool isRestless;
};

// A row with those beside it. Its pixels are visited from the left to the right. A pixel is visited when it
// or one of its four neighbours was restless at the last visit.
struct SweptRow {
    SweptRow(SmartBlurPlane& plane, int32_t row, uint8_t* isToVisit)
        : source(plane.source.Data() + int64_t{row} * plane.width)
        , tones(plane.tones.Data() + int64_t{row} * plane.width)
        // The first and the last row stand for their neighbours, so that nothing pulls there.
        , above(row == 1 ? tones : tones - plane.width)
        , below(row == plane.rows - 2 ? tones : tones + plane.width)
        , isRestless(plane.isRestless.Data() + int64_t{row} * plane.width)
        , isRestlessAbove(isRestless - plane.width)
        , isToVisit(isToVisit)
    {
        const uint8_t* isRestlessBelow = isRestless + plane.width;
        const int32_t end = plane.width - 1;
        for (int32_t x = 1; x < end; ++x)
            isToVisit[x] = isRestless[x] | isRestless[x + 1] | isRestlessBelow[x];
    }

    Visit VisitPixel(int32_t x, intptr_t left, const Forces& forces) const
    {
        const intptr_t tone = tones[x];
        const int32_t* attraction = forces.influence - tone;
        const int32_t force = static_cast<int32_t>(tone - kTonesPerLevel * source[x]) * forces.pull -
                              attraction[below[x]] - attraction[above[x]] - attraction[left] -
                              attraction[tones[x + 1]];
        const bool isRestlessNow = static_cast<uint32_t>(force + forces.settledForce) > forces.settledRange;
        intptr_t moved = tone - ((force + 0x8000) >> 16);
        if (static_cast<uintptr_t>(moved + kSmartBlurLargestTone) > 2 * kSmartBlurLargestTone) [[unlikely]]
            moved = std::clamp<intptr_t>(moved, -kSmartBlurLargestTone, kSmartBlurLargestTone);
        tones[x] = static_cast<int16_t>(moved);
        isRestless[x] = isRestlessNow;
        return {moved, isRestlessNow};
    }

    void RepeatOuterColumns(int32_t width) const
    {
        tones[0] = tones[1];
        tones[width - 1] = tones[width - 2];
    }

    const uint8_t* source;
    int16_t* tones;
    const int16_t* above;
    const int16_t* below;
    uint8_t* isRestless;
    const uint8_t* isRestlessAbove;
    uint8_t* isToVisit;  // but for what the pixels above and to the left say
};

// For a plane that is mostly at rest. Answers how many pixels are still restless.
int32_t SweepSparseRow(SmartBlurPlane& plane, int32_t number, const Forces& forces)
{
    const SweptRow row(plane, number, plane.isToVisit.Data());
    const int32_t end = plane.width - 1;
    for (int32_t x = 1; x < end; ++x)
        row.isToVisit[x] |= row.isRestlessAbove[x];
    int32_t restless = 0;
    for (int32_t x = FindMark(row.isToVisit, 1, end); x < end; x = FindMark(row.isToVisit, x + 1, end)) {
        const bool isRestless = row.VisitPixel(x, row.tones[x - 1], forces).isRestless;
        row.isToVisit[x + 1] |= isRestless;
        restless += isRestless;
    }
    row.RepeatOuterColumns(plane.width);
    return restless;
}

// The same for a plane in motion. A pixel needs the new tones above and to the left of it and the old ones
// below and to the right. So two rows can be swept together if the lower one stays a column behind: then the
// processor needn't wait for each pixel.
int32_t SweepTwoRows(SmartBlurPlane& plane, int32_t number, const Forces& forces)
{
    const SweptRow upper(plane, number, plane.isToVisit.Data());
    const SweptRow lower(plane, number + 1, plane.isToVisit.Data() + plane.width);
    const auto visit = [&](const SweptRow& row, int32_t x, Visit& last) {
        if (row.isToVisit[x] | row.isRestlessAbove[x] | last.isRestless)
            last = row.VisitPixel(x, last.tone, forces);
        else
            last = {row.tones[x], false};
    };
    Visit lastUpper = {upper.tones[0], false};
    Visit lastLower = {lower.tones[0], false};
    const int32_t lastColumn = plane.width - 2;
    visit(upper, 1, lastUpper);
    for (int32_t x = 1; x < lastColumn; ++x) {
        visit(upper, x + 1, lastUpper);
        visit(lower, x, lastLower);
    }
    visit(lower, lastColumn, lastLower);
    upper.RepeatOuterColumns(plane.width);
    lower.RepeatOuterColumns(plane.width);
    const uint8_t* isRestless = upper.isRestless;
    return std::accumulate(isRestless, isRestless + 2 * plane.width, 0);
}

int32_t SquaredDifference(const uint8_t* a, const uint8_t* b, int32_t planes)
{
    int32_t sum = 0;
    for (int32_t plane = 0; plane < planes; ++plane)
        sum += (a[plane] - b[plane]) * (a[plane] - b[plane]);
    return sum;
}

}  // namespace

ResultCode BuildSmartBlurInfluence(SmartBlurInfluence& influence, float radius, float threshold)
{
    const float radius2 = radius * radius;
    const float strength = threshold * threshold * radius * 0.5f;
    const float coarsest = 1 / (4 * radius2);
    const double r = radius;
    const auto relaxation =
        static_cast<float>(2 / (std::sqrt(std::sqrt(2 * r) + 2) / (r / std::sqrt(2.0) + 1) + 1));
    const auto weight = static_cast<float>(relaxation / (4.0 * radius2 + 1));
    influence.pull = static_cast<int32_t>(weight * 65536);
    influence.settledForce = (50 - static_cast<int32_t>(threshold * -2097152.0f)) / 100;

    influence.scales = 0;
    for (float scale = 1; scale >= coarsest; scale *= 0.25f)
        ++influence.scales;
    if (const ResultCode error =
            influence.tables.Allocate(int64_t{influence.scales} * SmartBlurInfluence::kEntries))
        return error;
    float scale = 1;
    for (int32_t i = 0; i < influence.scales; ++i, scale *= 0.25f)
        FillInfluence(influence.OfScale(i), 0.5f / scale, weight, radius2, strength);
    return kNoError;
}

ResultCode ReserveSmartBlurPlane(SmartBlurPlane& plane, int32_t rows, int32_t width)
{
    plane.rows = rows;
    plane.width = width;
    const int64_t pixels = int64_t{rows} * width;
    if (const ResultCode error = plane.source.Reserve(pixels))
        return error;
    if (const ResultCode error = plane.tones.Reserve(pixels))
        return error;
    if (const ResultCode error = plane.isRestless.Reserve(pixels))
        return error;
    return plane.isToVisit.Reserve(int64_t{2} * width);
}

void LoadSmartBlurPlane(SmartBlurPlane& plane, const PixelBlock& source, int32_t number)
{
    uint8_t* level = plane.source.Data();
    int16_t* tone = plane.tones.Data();
    for (int32_t row = 0; row < plane.rows; ++row) {
        const uint8_t* sample = source.Row<uint8_t>(row) + number;
        for (int32_t x = 0; x < plane.width; ++x, sample += source.columnBytes) {
            *level++ = *sample;
            *tone++ = static_cast<int16_t>(*sample * kTonesPerLevel);
        }
    }
}

void SweepSmartBlurPlane(SmartBlurPlane& plane, const SmartBlurInfluence& influence, int32_t scale,
                         int32_t mostSweeps)
{
    if (plane.rows < 3 || plane.width < 2)
        return;
    const int32_t innerColumns = plane.width - 2;
    std::fill_n(plane.isRestless.Data(), int64_t{plane.rows} * plane.width, 0);
    for (int32_t row = 1; row < plane.rows - 1; ++row)
        std::fill_n(plane.isRestless.Data() + int64_t{row} * plane.width + 1, innerColumns, 1);

    const Forces forces = {influence.OfScale(scale), influence.pull, influence.settledForce,
                           2u * influence.settledForce};
    int64_t restless = int64_t{plane.rows - 2} * innerColumns;
    const int64_t few = restless / 16;
    for (int32_t sweep = 0; sweep < mostSweeps; ++sweep) {
        const bool isSparse = restless <= few;
        restless = 0;
        int32_t row = 1;
        for (; !isSparse && row < plane.rows - 2; row += 2)
            restless += SweepTwoRows(plane, row, forces);
        for (; row < plane.rows - 1; ++row)
            restless += SweepSparseRow(plane, row, forces);
        if (!restless)
            return;
    }
}

void StoreSmartBlurPlane(const SmartBlurPlane& plane, int32_t firstRow, int32_t rows,
                         const PixelBlock& destination, int32_t number)
{
    // The outermost rows take the tones of those next to them.
    const int32_t firstInner = std::min(1, plane.rows - 1);
    const int32_t lastInner = std::max(plane.rows - 2, firstInner);
    for (int32_t row = 0; row < rows; ++row) {
        const int32_t inner = std::clamp(firstRow + row, firstInner, lastInner);
        const int16_t* tone = plane.tones.Data() + int64_t{inner} * plane.width;
        uint8_t* sample = destination.Row<uint8_t>(row) + number;
        for (int32_t x = 0; x < plane.width; ++x, sample += destination.columnBytes)
            *sample =
                static_cast<uint8_t>(std::clamp((tone[x] + kTonesPerLevel / 2) / kTonesPerLevel, 0, 255));
    }
}

void PaintSmartBlurEdges(const PixelBlock& picture, int32_t rows, int32_t width, int32_t planes,
                         const SmartBlurParameters& parameters)
{
    const float contrast = static_cast<float>(planes) * parameters.threshold * parameters.threshold /
                           (parameters.radius + parameters.radius);
    const auto limit = static_cast<int32_t>(contrast + 0.5);
    const bool showsPicture = parameters.mode == kSmartBlur_OverlayEdge;
    // A pixel is compared with those that come later, so it can be painted at once.
    for (int32_t row = 0; row < rows; ++row) {
        auto* pixel = picture.Row<uint8_t>(row);
        for (int32_t x = 0; x < width; ++x, pixel += picture.columnBytes) {
            const bool isEdge = row < rows - 1 && x < width - 1 &&
                                (SquaredDifference(pixel, pixel + picture.rowBytes, planes) > limit ||
                                 SquaredDifference(pixel, pixel + picture.columnBytes, planes) > limit);
            if (isEdge || !showsPicture)
                std::fill_n(pixel, planes, isEdge ? 255 : 0);
        }
    }
}

}  // namespace Project

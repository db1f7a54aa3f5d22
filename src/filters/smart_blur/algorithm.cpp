#include "filters/smart_blur/globals.h"

#include <algorithm>
#include <cmath>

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

// A row with those beside it, while its pixels are visited from the left to the right.
struct SweptRow {
    const uint8_t* source;
    int16_t* tones;
    const int16_t* above;
    const int16_t* below;
    uint8_t* isActive;
    uint8_t* isActiveAbove;
    uint8_t* isActiveBelow;
};

// The first and the last row stand for their neighbours, so that nothing pulls there.
SweptRow RowOf(SmartBlurPlane& plane, int32_t row)
{
    const int64_t width = plane.width;
    int16_t* tones = plane.tones.Data() + row * width;
    uint8_t* isActive = plane.isActive.Data() + row * width;
    return {
        .source = plane.source.Data() + row * width,
        .tones = tones,
        .above = row == 1 ? tones : tones - width,
        .below = row == plane.rows - 2 ? tones : tones + width,
        .isActive = isActive,
        .isActiveAbove = isActive - width,
        .isActiveBelow = isActive + width,
    };
}

bool SweepRow(const SweptRow& row, int32_t width, const SmartBlurInfluence& influence, const int32_t* table)
{
    bool hasVisited = false;
    for (int32_t x = 1; x < width - 1; ++x) {
        if (!row.isActive[x])
            continue;
        hasVisited = true;
        const int32_t tone = row.tones[x];
        const int32_t force = table[tone - row.below[x]] + table[tone - row.above[x]] +
                              table[tone - row.tones[x - 1]] + table[tone - row.tones[x + 1]] +
                              (tone - kTonesPerLevel * row.source[x]) * influence.pull;
        row.tones[x] = static_cast<int16_t>(
            std::clamp(tone - ((force + 0x8000) >> 16), -kSmartBlurLargestTone, kSmartBlurLargestTone));
        if (std::abs(force) <= influence.settledForce)
            row.isActive[x] = 0;
        else
            row.isActive[x - 1] = row.isActive[x + 1] = row.isActiveAbove[x] = row.isActiveBelow[x] = 1;
    }
    row.tones[0] = row.tones[1];
    row.tones[width - 1] = row.tones[width - 2];
    return hasVisited;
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
    return plane.isActive.Reserve(pixels);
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
    std::fill_n(plane.isActive.Data(), int64_t{plane.rows} * plane.width, 1);
    bool hasVisited = true;
    for (int32_t sweep = 0; sweep < mostSweeps && hasVisited; ++sweep) {
        hasVisited = false;
        for (int32_t row = 1; row < plane.rows - 1; ++row)
            hasVisited |= SweepRow(RowOf(plane, row), plane.width, influence, influence.OfScale(scale));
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
                         const SmartBlurParameters& settings)
{
    const float contrast = static_cast<float>(planes) * settings.threshold * settings.threshold /
                           (settings.radius + settings.radius);
    const auto limit = static_cast<int32_t>(contrast + 0.5);
    const bool showsPicture = settings.mode == kSmartBlur_OverlayEdge;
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

#include "dialogs/preview/preview_record.h"

#include "filters/common/preview.h"

namespace Project {

namespace {

constexpr int32_t kPlaneBytes = 1014 * 1014;  // the largest area that the preview shows
constexpr int32_t kBuffersPerPlane = 2;
constexpr int32_t kOtherMemory = 100'000;

int32_t FloorDivide(int32_t value, int32_t factor)
{
    return value >= 0 ? value / factor : -((-value + factor - 1) / factor);
}

}  // namespace

Rect16 ReduceRect(const Rect16& rect, int32_t factor)
{
    return {static_cast<int16_t>(FloorDivide(rect.top, factor)),
            static_cast<int16_t>(FloorDivide(rect.left, factor)),
            static_cast<int16_t>(-FloorDivide(-rect.bottom, factor)),
            static_cast<int16_t>(-FloorDivide(-rect.right, factor))};
}

Rect16 GrowRect(const Rect16& rect, const Rect16& margins)
{
    return {static_cast<int16_t>(rect.top - margins.top), static_cast<int16_t>(rect.left - margins.left),
            static_cast<int16_t>(rect.bottom + margins.bottom),
            static_cast<int16_t>(rect.right + margins.right)};
}

int32_t PreviewPlaneCount(const FilterRecord& record)
{
    switch (record.imageMode) {
    case kMode_GrayScale:
    case kMode_Gray16:
    case kMode_Gray32:
        return 1;
    case kMode_RGBColor:
    case kMode_HSLColor:
    case kMode_HSBColor:
    case kMode_LabColor:
    case kMode_RGB48:
    case kMode_Lab48:
    case kMode_RGB96:
        return 3;
    case kMode_CMYKColor:
    case kMode_CMYK64:
        return 4;
    default:
        return record.inLayerPlanes >= 1 && record.inLayerPlanes < record.planes ? record.inLayerPlanes
                                                                                 : record.planes;
    }
}

int32_t PreviewMemoryNeed(const FilterRecord& record)
{
    int32_t need = PreviewPlaneCount(record) * kBuffersPerPlane * kPlaneBytes;
    if (record.isFloating || !record.inLayerPlanes)
        return need;
    if (record.inTransparencyMask)
        need += kBuffersPerPlane * kPlaneBytes;
    return need + (record.inLayerMasks + record.inInvertedLayerMasks) * (kPlaneBytes + 8) * kBuffersPerPlane;
}

ResultCode ReservePreviewMemory(FilterRecord& record)
{
    if (record.bufferSpace > record.maxSpace)
        return kOutOfMemory;
    record.bufferSpace += kOtherMemory + PreviewMemoryNeed(record);
    return kNoError;
}

void ChooseProxyFactor(const Rect16& area, Rect16& reducedArea, Fixed& rate, double scale,
                       int32_t maximumWidth, int32_t maximumHeight)
{
    int32_t factor = 0;
    do {
        ++factor;
        reducedArea = ReduceRect(area, factor);
    } while (reducedArea.right - reducedArea.left > maximumWidth * scale ||
             reducedArea.bottom - reducedArea.top > maximumHeight * scale);
    rate = factor * kFixedOne;
}

}  // namespace Project

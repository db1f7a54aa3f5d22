#include "dialogs/preview/preview_record.h"

#include "filters/common/preview.h"

namespace Project {

namespace {

constexpr int32_t kPlaneBytes = 1014 * 1014;  // the largest area that the preview shows
constexpr int32_t kBuffersPerPlane = 2;
constexpr int32_t kOtherMemory = 100'000;

}  // namespace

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

}  // namespace Project

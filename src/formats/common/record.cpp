#include "formats/common/record.h"

#include "formats/common/main.h"
#include "formats/common/palette.h"

#include <algorithm>
#include <iterator>
#include <limits>

namespace Project {

void Use32BitCoordinates(FormatRecord& record)
{
    if (record.hostSupports32BitCoordinates)
        record.pluginUses32BitCoordinates = 1;
}

bool HasImageSize(const FormatRecord& record)
{
    constexpr int32_t kMost = std::numeric_limits<int16_t>::max();
    const bool isLarge =
        record.hostSupports32BitCoordinates && std::max(record.imageWidth32, record.imageHeight32) > kMost;
    return ImageWidth(record) > 0 && ImageHeight(record) > 0 &&
           (record.pluginUses32BitCoordinates || !isLarge);
}

int32_t ImageWidth(const FormatRecord& record)
{
    return record.pluginUses32BitCoordinates ? record.imageWidth32 : record.imageWidth;
}

int32_t ImageHeight(const FormatRecord& record)
{
    return record.pluginUses32BitCoordinates ? record.imageHeight32 : record.imageHeight;
}

void SetImageSize(FormatRecord& record, int32_t width, int32_t height)
{
    if (record.pluginUses32BitCoordinates) {
        record.imageWidth32 = width;
        record.imageHeight32 = height;
    } else {
        record.imageWidth = static_cast<int16_t>(width);
        record.imageHeight = static_cast<int16_t>(height);
    }
}

void SetArea(FormatRecord& record, const Rect32& area)
{
    if (record.pluginUses32BitCoordinates)
        record.rect32 = area;
    else
        record.rect = {static_cast<int16_t>(area.top), static_cast<int16_t>(area.left),
                       static_cast<int16_t>(area.bottom), static_cast<int16_t>(area.right)};
}

bool CanExchangeBands(const FormatRecord& record)
{
    return AreBufferProcsPresent(record.bufferProcs) && IsPresent(record.advanceState);
}

bool AcceptsMode(const FormatRecord& record, ImageMode mode)
{
    return record.supportedModes >> mode & 1;
}

void SetInterleavedPlanes(FormatRecord& record, int32_t planes, int32_t sampleBytes,
                          std::initializer_list<int16_t> map)
{
    record.loPlane = 0;
    record.hiPlane = static_cast<int16_t>(planes - 1);
    record.columnBytes = static_cast<int16_t>(planes * sampleBytes);
    record.planeBytes = sampleBytes;
    for (size_t i = 0; i < std::size(record.planeMap); ++i)
        record.planeMap[i] = i < map.size() ? map.begin()[i] : static_cast<int16_t>(i);
}

int32_t TransparencyPlane(const FormatRecord& record)
{
    return std::max(record.transparencyPlane, 0);
}

bool HasAlpha(const FormatRecord& record)
{
    return record.planes > 3 || TransparencyPlane(record);
}

void SetResolution(FormatRecord& record, Fixed pixelsPerInch)
{
    record.hRes = pixelsPerInch;
    record.vRes = pixelsPerInch;
}

ResultCode AskAbort(const FormatRecord& record)
{
    return IsAborted(record) ? kUserCancelled : kNoError;
}

void ReportProgress(const FormatRecord& record, int64_t done, int64_t total)
{
    ShowProgress(record, static_cast<int32_t>(done), static_cast<int32_t>(total));
}

void StoreEstimate(FormatRecord& record, int64_t bytes)
{
    StoreEstimate(record, bytes, bytes);
}

void StoreEstimate(FormatRecord& record, int64_t minimum, int64_t maximum)
{
    const auto fit = [](int64_t bytes) {
        return static_cast<int32_t>(std::clamp<int64_t>(bytes, 0, std::numeric_limits<int32_t>::max()));
    };
    record.minDataSize = fit(minimum);
    record.maxDataSize = fit(maximum);
}

bool HasScript(const FormatRecord& record)
{
    return record.descriptorParameters && record.descriptorParameters->descriptor;
}

bool IsSilent(const FormatRecord& record)
{
    return record.descriptorParameters && record.descriptorParameters->playInfo == kPlay_Silent;
}

PictureNeeds NeedsOf(const FormatRecord& record)
{
    return {record.imageMode, record.planes, CountColors(record).count};
}

ResultCode AnswerOtherSelector(FormatRecord& record, int16_t selector, int32_t rotation)
{
    constexpr FourCharCode kRotation = "frot"_4cc;
    switch (selector) {
    case kFormat_About:
    case kFormat_AskNothing:
        return kNoError;
    case kFormat_AskProperty:
        record.propertyAnswer = record.propertyKey == kRotation ? rotation : 0;
        return kNoError;
    default:
        return kFormatBadParameters;
    }
}

}  // namespace Project

#include "filters/common/tiles.h"

#include "host/callbacks/rectangles.h"

#include <algorithm>

namespace Project {

bool HasRectangles(const FilterRecord& record)
{
    return !IsRectEmpty16(&record.inRect) || !IsRectEmpty16(&record.outRect) ||
           (record.haveMask && !IsRectEmpty16(&record.maskRect));
}

void ClearRectangles(FilterRecord& record)
{
    record.inRect = {};
    record.outRect = {};
    if (record.haveMask)
        record.maskRect = {};
}

bool HasPixels(const FilterRecord& record)
{
    return record.inData && record.outData;
}

void AskForFirstTile(FilterRecord& record, int32_t tileWidth, int32_t tileHeight)
{
    const Rect16& filter = record.filterRect;
    record.outRect = filter;
    record.outRect.bottom = static_cast<int16_t>(std::min(filter.top + tileHeight, int32_t{filter.bottom}));
    record.outRect.right = static_cast<int16_t>(std::min(filter.left + tileWidth, int32_t{filter.right}));
}

void AskForRows(FilterRecord& record, int32_t top, int32_t rows)
{
    const Rect16& filter = record.filterRect;
    if (top >= filter.bottom) {
        ClearRectangles(record);
        return;
    }
    record.inRect = filter;
    record.inRect.top = static_cast<int16_t>(top);
    record.inRect.bottom = static_cast<int16_t>(std::min<int32_t>(top + rows, filter.bottom));
    record.outRect = record.inRect;
}

void AskForMask(FilterRecord& record)
{
    if (!record.haveMask)
        return;
    record.maskRate = record.inputRate;
    record.maskRect = record.isFloating ? record.outRect : record.inRect;
}

void AskForPlanes(FilterRecord& record)
{
    record.inLoPlane = 0;
    record.outLoPlane = 0;
    record.inHiPlane = static_cast<int16_t>(record.planes - 1);
    record.outHiPlane = record.inHiPlane;
    if (record.isFloating)
        return;
    if (record.inLayerPlanes && record.inTransparencyMask)
        record.inHiPlane = static_cast<int16_t>(record.inLayerPlanes + record.inTransparencyMask +
                                                record.inLayerMasks + record.inInvertedLayerMasks - 1);
    if (record.outLayerPlanes && record.outTransparencyMask)
        record.outHiPlane = static_cast<int16_t>(record.outLayerPlanes + record.outTransparencyMask +
                                                 record.outLayerMasks + record.outInvertedLayerMasks - 1);
}

void AskForWritablePlanes(FilterRecord& record)
{
    AskForPlanes(record);
    record.inHiPlane = record.outHiPlane;
}

void MoveToNextTile(FilterRecord& record, int32_t tileWidth, int32_t tileHeight)
{
    const Rect16& filter = record.filterRect;
    Rect16& out = record.outRect;
    if (out.right < filter.right) {
        out.left += tileWidth;
        out.right = std::min<int32_t>(out.right + tileWidth, filter.right);
    } else if (out.bottom < filter.bottom) {
        out.left = filter.left;
        out.right = std::min<int32_t>(filter.left + tileWidth, filter.right);
        out.top += tileHeight;
        out.bottom = std::min<int32_t>(out.bottom + tileHeight, filter.bottom);
    } else {
        ClearRectangles(record);
    }
}

ResultCode ReportProgress(const FilterRecord& record, int32_t done, int32_t total)
{
    ShowProgress(record, done, total);
    return AskAbort(record);
}

ResultCode AskAbort(const FilterRecord& record)
{
    return IsAborted(record) ? kGeneralFailure : kNoError;
}

}  // namespace Project

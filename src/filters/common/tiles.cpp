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

void MoveToNextTile(FilterRecord& record, int32_t tileWidth, int32_t tileHeight)
{
    const Rect16& filter = record.filterRect;
    Rect16& out = record.outRect;
    if (out.right < filter.right) {
        out.left += tileWidth;
        out.right = std::min<int32_t>(out.right + tileWidth, filter.right);
    } else if (out.bottom < filter.bottom) {
        out.left = filter.left;
        out.right = filter.left + tileWidth;
        out.top += tileHeight;
        out.bottom = std::min<int32_t>(out.bottom + tileHeight, filter.bottom);
    } else {
        ClearRectangles(record);
    }
}

ResultCode ReportProgress(const FilterRecord& record, int32_t done, int32_t total)
{
    record.progressProc(done, total);
    return AskAbort(record);
}

ResultCode AskAbort(const FilterRecord& record)
{
    return record.abortProc() ? kGeneralFailure : kNoError;
}

}  // namespace Project

#include "dialogs/preview/host_rows.h"

#include "filters/common/tiles.h"
#include "host/callbacks/rectangles.h"

#include <algorithm>

namespace Project {

ResultCode HostRows::Deliver(FilterRecord& record, size_t number)
{
    if (number >= m_rows.size()) {
        Row row;
        if (const ResultCode error = Fetch(record, row)) {
            Forget();  // the output may be gone
            return error;
        }
        m_rows.push_back(std::move(row));
    }
    record.inData = m_rows[number].pixels.Data();
    record.maskData = m_rows[number].selection.Data();
    return kNoError;
}

ResultCode HostRows::Fetch(FilterRecord& record, Row& row)
{
    if (const ResultCode error = record.advanceState())
        return error;
    if (!HasPixels(record))
        return kFilterBadParameters;
    const int32_t pixelBytes = (record.inHiPlane - record.inLoPlane + 1) * record.depth / 8;
    if (const ResultCode error = row.pixels.Allocate(int64_t{RectWidth(record.inRect)} * pixelBytes))
        return error;
    std::copy_n(record.inData, row.pixels.Count(), row.pixels.Data());
    if (!record.haveMask || !record.maskData)
        return kNoError;
    if (const ResultCode error = row.selection.Allocate(RectWidth(record.maskRect)))
        return error;
    std::copy_n(record.maskData, row.selection.Count(), row.selection.Data());
    return kNoError;
}

}  // namespace Project

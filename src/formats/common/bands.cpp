#include "formats/common/bands.h"

#include <algorithm>
#include <limits>

namespace Project {

ResultCode Bands::Allocate(FormatRecord& record, int64_t rowBytes, RowOrder order)
{
    constexpr int64_t kBandBytes = 1 << 20;
    *this = Bands();
    m_order = order;
    m_rowBytes = rowBytes;
    m_width = ImageWidth(record);
    m_height = ImageHeight(record);
    if (rowBytes < 1 || rowBytes > std::numeric_limits<int32_t>::max())
        return kOutOfMemory;
    m_rowsPerBand =
        static_cast<int32_t>(std::clamp<int64_t>(kBandBytes / rowBytes, 1, std::max(m_height, 1)));
    if (const ResultCode error = m_buffer.Allocate(record, SizeOf({m_rowsPerBand, rowBytes})))
        return error;
    record.rowBytes = static_cast<int32_t>(rowBytes);
    record.data = m_buffer.Data();
    return kNoError;
}

void Bands::AskForFirst(FormatRecord& record)
{
    NextBand(record);
}

bool Bands::NextBand(FormatRecord& record)
{
    m_rows = std::min(m_rowsPerBand, m_height - m_rowsDone);
    if (m_rows == 0) {
        record.data = nullptr;
        return false;
    }
    const int32_t top = m_order == RowOrder::TopDown ? m_rowsDone : m_height - m_rowsDone - m_rows;
    SetArea(record, {top, 0, top + m_rows, m_width});
    return true;
}

}  // namespace Project

#pragma once

#include "formats/common/buffers.h"
#include "formats/common/record.h"

namespace Project {

enum class RowOrder {
    TopDown,
    BottomUp,  // the file's first row is the image's last
};

// The image's way between the file and the host: rows in the file's order on one side, bands of rows in the
// image's order on the other. Between two rows the host hears of the progress and may stop the run.
class Bands {
public:
    // The buffer, of a mebibyte or one row, becomes the record's data. The record has its size already.
    ResultCode Allocate(FormatRecord& record, int64_t rowBytes, RowOrder order);

    // For write start: the host fills this band before write continue.
    void AskForFirst(FormatRecord& record);

    // readRow(char* row) brings the file's next row, writeRow(char* row) takes it and may change the buffer.
    // Their failures end the loop.
    template <typename ReadRow>
    ResultCode Read(FormatRecord& record, const ReadRow& readRow);
    template <typename WriteRow>
    ResultCode Write(FormatRecord& record, const WriteRow& writeRow);

    int32_t RowsDone() const { return m_rowsDone; }

private:
    // Selects the next rows; false when there are none.
    bool NextBand(FormatRecord& record);
    template <typename HandleRow>
    ResultCode HandleBand(const FormatRecord& record, const HandleRow& handleRow);

    LentBuffer m_buffer;
    RowOrder m_order = RowOrder::TopDown;
    int64_t m_rowBytes = 0;
    int32_t m_width = 0;
    int32_t m_height = 0;
    int32_t m_rowsPerBand = 0;
    int32_t m_rows = 0;  // of this band
    int32_t m_rowsDone = 0;
};

template <typename HandleRow>
ResultCode Bands::HandleBand(const FormatRecord& record, const HandleRow& handleRow)
{
    for (int32_t i = 0; i < m_rows; ++i) {
        const int32_t row = m_order == RowOrder::TopDown ? i : m_rows - 1 - i;
        if (const ResultCode error = AskAbort(record))
            return error;
        if (const ResultCode error = handleRow(m_buffer.Data() + row * m_rowBytes))
            return error;
        ReportProgress(record, ++m_rowsDone, m_height);
    }
    return kNoError;
}

template <typename ReadRow>
ResultCode Bands::Read(FormatRecord& record, const ReadRow& readRow)
{
    while (NextBand(record)) {
        if (const ResultCode error = HandleBand(record, readRow))
            return error;
        if (const ResultCode error = AdvanceState(record))
            return error;
    }
    return kNoError;
}

template <typename WriteRow>
ResultCode Bands::Write(FormatRecord& record, const WriteRow& writeRow)
{
    while (true) {
        if (const ResultCode error = HandleBand(record, writeRow))
            return error;
        if (!NextBand(record))
            return kNoError;
        if (const ResultCode error = AdvanceState(record))
            return error;
    }
}

}  // namespace Project

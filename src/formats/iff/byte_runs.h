#pragma once
// The Amiga's run-length code. A control byte n of 0 to 127 announces n + 1 bytes as they are, every other
// one, as a signed number, 1 - n times the byte that follows. Other programs skip -128, so it's only read
// here.

#include "formats/common/file.h"

namespace Project {

// Unpacks the file from its position on. Runs may go on from one piece of the picture to the next.
class AIFFByteRunReader {
public:
    AIFFByteRunReader(HostFile& file, int64_t packedBytes);

    // kFormatBadParameters when the packed bytes end before.
    ResultCode Read(uint8_t* bytes, int64_t count);

private:
    ResultCode StartRun();
    ResultCode Fail() const;

    HostFile& m_file;
    int64_t m_end;
    int32_t m_left = 0;  // of the current run
    bool m_isRepeated = false;
    uint8_t m_value = 0;
};

// The most that a row of so many bytes can take when it is packed.
constexpr int64_t AIFFLargestPackedRow(int64_t rowBytes)
{
    return rowBytes + rowBytes / 128 + 3;
}

// Answers the end of the packed bytes.
uint8_t* AIFFPackByteRun1(const uint8_t* row, int64_t rowBytes, uint8_t* packed);

}  // namespace Project

#pragma once
// Run-length packets of Targa files: of 1 to 128 pixels, either one that repeats or all of them.

#include "formats/common/file.h"

#include <vector>

namespace Project {

// Packets may run on from one row to the next.
class TargaPacketReader {
public:
    TargaPacketReader() = default;
    explicit TargaPacketReader(int32_t pixelBytes)
        : m_pixelBytes(pixelBytes)
    {
    }

    // A file that ends too early shows in its error.
    void TargaDecodeRow(HostFile& file, char* row, int32_t width);

private:
    void OpenPacket(HostFile& file);

    int32_t m_pixelBytes = 1;
    int32_t m_left = 0;  // pixels of the open packet
    bool m_repeats = false;
    char m_pixel[4] = {};
};

// Appends the packets of a row. Pixels have 1 to 4 bytes.
void TargaEncodeRow(const char* row, int32_t width, int32_t pixelBytes, std::vector<char>& packets);

}  // namespace Project

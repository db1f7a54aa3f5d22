#pragma once
// Run-length packets: of 1 to 128 pixels, either one that repeats or all of them.

#include "formats/common/file.h"

#include <vector>

namespace Project {

// Which packets have the highest bit of their first byte set.
enum class PacketMark { Repeats, Differs };

// Packets may run on from one row to the next.
class PacketReader {
public:
    PacketReader() = default;
    PacketReader(PacketMark mark, int32_t pixelBytes)
        : m_mark(mark)
        , m_pixelBytes(pixelBytes)
    {
    }

    // A file that ends too early shows in its error.
    void DecodeRow(HostFile& file, char* row, int32_t width);

private:
    void OpenPacket(HostFile& file);

    PacketMark m_mark = PacketMark::Repeats;
    int32_t m_pixelBytes = 1;
    int32_t m_left = 0;  // pixels of the open packet
    bool m_repeats = false;
    char m_pixel[4] = {};
};

// Appends the packets of a row. Pixels have 1 to 4 bytes.
void EncodePackets(const char* row, int32_t width, int32_t pixelBytes, PacketMark mark,
                   std::vector<char>& packets);

}  // namespace Project

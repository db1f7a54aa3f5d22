#include "formats/common/packets.h"

#include <algorithm>
#include <cstring>

namespace Project {

namespace {

constexpr uint8_t kMark = 0x80;
constexpr int32_t kMostPixels = 128;

template <int32_t pixelBytes>
struct Row {
    bool AreAlike(int32_t first, int32_t second) const
    {
        return std::memcmp(pixels + first * pixelBytes, pixels + second * pixelBytes, pixelBytes) == 0;
    }

    int32_t EndOfRun(int32_t first) const
    {
        int32_t end = first + 1;
        while (end < width && AreAlike(first, end))
            ++end;
        return end;
    }

    // Up to where the next two pixels are alike, or there are no two.
    int32_t EndOfDifferent(int32_t first) const
    {
        int32_t end = first + 1;
        while (end + 1 < width && !AreAlike(end, end + 1))
            ++end;
        return end;
    }

    void Encode(PacketMark mark, std::vector<char>& packets) const
    {
        for (int32_t first = 0; first < width;) {
            const bool repeats = first + 1 < width && AreAlike(first, first + 1);
            const bool isMarked = repeats == (mark == PacketMark::Repeats);
            const int32_t end = repeats ? EndOfRun(first) : EndOfDifferent(first);
            while (first < end) {
                const int32_t count = std::min(end - first, kMostPixels);
                const char* data = pixels + first * pixelBytes;
                packets.push_back(static_cast<char>((isMarked ? kMark : 0) + count - 1));
                packets.insert(packets.end(), data, data + (repeats ? 1 : count) * pixelBytes);
                first += count;
            }
        }
    }

    const char* pixels;
    int32_t width;
};

}  // namespace

void PacketReader::OpenPacket(HostFile& file)
{
    const uint8_t header = file.ReadByte();
    const bool isMarked = header & kMark;
    m_repeats = isMarked == (m_mark == PacketMark::Repeats);
    m_left = (header & ~kMark) + 1;
    if (m_repeats)
        file.Read(m_pixel, m_pixelBytes);
}

void PacketReader::DecodeRow(HostFile& file, char* row, int32_t width)
{
    for (int32_t column = 0; column < width && !file.Error();) {
        if (m_left == 0)
            OpenPacket(file);
        const int32_t count = std::min(m_left, width - column);
        if (!m_repeats) {
            file.Read(row, int64_t{count} * m_pixelBytes);
            row += count * m_pixelBytes;
        } else {
            for (int32_t i = 0; i < count; ++i, row += m_pixelBytes)
                std::memcpy(row, m_pixel, m_pixelBytes);
        }
        m_left -= count;
        column += count;
    }
}

void EncodePackets(const char* row, int32_t width, int32_t pixelBytes, PacketMark mark,
                   std::vector<char>& packets)
{
    if (pixelBytes == 1)
        Row<1>{row, width}.Encode(mark, packets);
    else if (pixelBytes == 2)
        Row<2>{row, width}.Encode(mark, packets);
    else if (pixelBytes == 3)
        Row<3>{row, width}.Encode(mark, packets);
    else
        Row<4>{row, width}.Encode(mark, packets);
}

}  // namespace Project

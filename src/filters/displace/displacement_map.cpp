#include "filters/displace/displacement_map.h"

#include "foundation/error/exception.h"

#include <numeric>

namespace Project {

using Velmar::CException;

namespace {

constexpr uint32_t kMode_Indexed = 2;
constexpr uint32_t kMode_Last = 9;
constexpr uint32_t kPaletteSize = 768;

// A file that ends too early throws.
template <typename Read>
ResultCode ReadOrFail(const Read& read)
{
    try {
        return read();
    } catch (const CException&) {
        return kMap_ReadError;
    }
}

}  // namespace

bool DisplacementMap::HasValidSize() const
{
    const auto isValid = [](int32_t side) { return static_cast<uint32_t>(side) - 1 < kLongestSide; };
    return channels >= 1 && isValid(height) && isValid(width);
}

DisplacementMapFile::DisplacementMapFile(const Velmar::CFile& file)
    : m_file(file, Velmar::kOpen_Read)
{
    m_file.SetSwapped(true);
}

ResultCode DisplacementMapFile::ReadHeader(DisplacementMap& map)
{
    if (m_file.GetSize() < sizeof(FourCharCode))
        return kMap_NoSignature;
    return ReadOrFail([&]() -> ResultCode {
        const FourCharCode signature = m_file.ReadOSType();
        if (signature == "QDK1"_4cc || signature == "QDK2"_4cc)
            return kMap_OnSeveralDisks;
        if (signature != "QVDM"_4cc)
            return kMap_Invalid;
        if (m_file.ReadUInt16() != 1)
            return kMap_UnknownVersion;
        if (const ResultCode error = ReadSizes(map))
            return error;
        SkipBlock();  // image resources
        SkipBlock();  // layers and masks
        const uint16_t compression = m_file.ReadUInt16();
        m_isPacked = compression == 1;
        return compression > 1 ? kMap_UnknownVersion : kNoError;
    });
}

ResultCode DisplacementMapFile::ReadSizes(DisplacementMap& map)
{
    m_file.SkipRead(6);
    map.channels = m_file.ReadUInt16();
    map.height = m_file.ReadSInt32();
    map.width = m_file.ReadSInt32();
    if (m_file.ReadUInt16() != 8)
        return kMap_NotEightBits;
    const uint16_t mode = m_file.ReadUInt16();
    const uint32_t modeBytes = m_file.ReadUInt32();
    if (!map.HasValidSize() || mode > kMode_Last || (mode == kMode_Indexed && modeBytes != kPaletteSize))
        return kMap_Invalid;
    m_file.SkipRead(modeBytes);
    return kNoError;
}

void DisplacementMapFile::SkipBlock()
{
    m_file.SkipRead(m_file.ReadUInt32());
}

ResultCode DisplacementMapFile::ReadSamples(DisplacementMap& map)
{
    return ReadOrFail([&]() -> ResultCode {
        if (m_isPacked)
            return ReadPackedSamples(map);
        const int64_t size = map.UsedChannels() * map.ChannelSize();
        m_file.RequireBytes(size);
        if (const ResultCode error = map.Allocate())
            return error;
        m_file.Read(map.samples.Data(), size);
        return kNoError;
    });
}

// First come the lengths of all rows of all channels.
ResultCode DisplacementMapFile::ReadPackedSamples(DisplacementMap& map)
{
    const int64_t rows = int64_t{map.UsedChannels()} * map.height;
    const int64_t unusedRows = int64_t{map.channels - map.UsedChannels()} * map.height;
    WorkBuffer<uint16_t> lengths;
    if (const ResultCode error = lengths.Allocate(rows))
        return error;
    m_file.ReadArray(lengths.Data(), rows);
    m_file.SkipRead(unusedRows * sizeof(uint16_t));

    const int64_t packedBytes = std::accumulate(lengths.begin(), lengths.end(), int64_t{0});
    m_file.RequireBytes(packedBytes);
    WorkBuffer<uint8_t> packed;
    if (const ResultCode error = packed.Allocate(packedBytes))
        return error;
    m_file.Read(packed.Data(), packedBytes);
    if (const ResultCode error = map.Allocate())
        return error;
    const uint8_t* next = packed.Data();
    for (int64_t row = 0; row < rows; next += lengths[row++]) {
        if (!DisplaceDecodeRow(next, lengths[row], map.samples.Data() + row * map.width, map.width))
            return kMap_ReadError;
    }
    return kNoError;
}

bool DisplaceDecodeRow(const uint8_t* packed, int32_t packedBytes, uint8_t* row, int32_t width)
{
    const uint8_t* const end = packed + packedBytes;
    while (width > 0) {
        if (end - packed < 2)
            return false;
        const int32_t header = static_cast<int8_t>(*packed++);
        const int32_t count = header >= 0 ? header + 1 : 1 - header;
        if (header == -128 || count > width || (header >= 0 && count > end - packed))
            return false;
        if (header >= 0)
            std::copy_n(packed, count, row);
        else
            std::fill_n(row, count, *packed);
        packed += header >= 0 ? count : 1;
        row += count;
        width -= count;
    }
    return true;
}

}  // namespace Project

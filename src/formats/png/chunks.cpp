#include "formats/png/chunks.h"

#include <zlib.h>

namespace Project {

ResultCode PNGReadChunkHeader(HostFile& file, PNGChunk& chunk)
{
    chunk.length = file.ReadBigEndian<uint32_t>();
    chunk.type = file.ReadBigEndian<uint32_t>();
    chunk.start = file.Position();
    return file.Error() || chunk.length > kPNGLongestChunk ? kFormatCannotRead : kNoError;
}

void PNGSkipChunk(HostFile& file, const PNGChunk& chunk)
{
    file.Seek(chunk.start + chunk.length + kPNGChecksumBytes);
}

void PNGChunkWriter::PNGWriteUInt32(uint32_t value)
{
    for (int shift = 24; shift >= 0; shift -= 8)
        PNGWriteByte(static_cast<uint8_t>(value >> shift));
}

ResultCode PNGChunkWriter::WriteTo(HostFile& file) const
{
    const auto checksum =
        crc32_z(crc32_z(0, nullptr, 0), reinterpret_cast<const Bytef*>(m_bytes.data()), m_bytes.size());
    file.WriteBigEndian(static_cast<uint32_t>(m_bytes.size() - sizeof(FourCharCode)));
    file.Write(m_bytes.data(), static_cast<int64_t>(m_bytes.size()));
    file.WriteBigEndian(static_cast<uint32_t>(checksum));
    return file.Error();
}

}  // namespace Project

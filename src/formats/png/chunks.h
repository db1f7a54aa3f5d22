#pragma once
// The parts of a PNG file. Each has its length, its type, its data and a checksum.

#include "formats/common/file.h"

#include <string>
#include <string_view>

namespace Project {

constexpr uint8_t kPNGSignature[] = {137, 'P', 'N', 'G', 13, 10, 26, 10};
constexpr int64_t kPNGChecksumBytes = 4;
constexpr int64_t kPNGLongestChunk = 0x7FFFFFFF;

struct PNGChunk {
    FourCharCode type = 0;
    int64_t start = 0;  // of its data in the file
    int64_t length = 0;
};

// The file then stands at the chunk's data. kFormatCannotRead when there is none.
ResultCode PNGReadChunkHeader(HostFile& file, PNGChunk& chunk);
// Wherever the file stands.
void PNGSkipChunk(HostFile& file, const PNGChunk& chunk);

// Collects the data of a chunk.
class PNGChunkWriter {
public:
    explicit PNGChunkWriter(FourCharCode type) { PNGWriteUInt32(type); }

    void PNGWriteByte(uint8_t value) { m_bytes.push_back(static_cast<char>(value)); }
    void PNGWriteUInt32(uint32_t value);
    void Write(std::string_view bytes) { m_bytes += bytes; }

    ResultCode WriteTo(HostFile& file) const;

private:
    std::string m_bytes;  // the type comes first, as the checksum includes it
};

}  // namespace Project

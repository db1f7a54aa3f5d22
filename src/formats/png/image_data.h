#pragma once
// The rows of all pixels as one compressed stream, which "IDAT" chunks hold.

#include "formats/png/chunks.h"
#include "host/memory/work_buffer.h"

#include <memory>
#include <zlib.h>

namespace Project {

struct PNGEndInflate {
    void operator()(z_stream* stream) const;
};
struct PNGEndDeflate {
    void operator()(z_stream* stream) const;
};
using PNGInflateStream = std::unique_ptr<z_stream, PNGEndInflate>;
using PNGDeflateStream = std::unique_ptr<z_stream, PNGEndDeflate>;

// Both are null when it can't be.
PNGInflateStream PNGStartInflating();
PNGDeflateStream PNGStartDeflating(int level);

class PNGImageReader {
public:
    // The file stands at the first chunk's data.
    ResultCode Start(const PNGChunk& chunk);
    // All of the bytes, or kFormatCannotRead.
    ResultCode Read(HostFile& file, uint8_t* bytes, int64_t count);

private:
    ResultCode PNGFillInput(HostFile& file);

    PNGInflateStream m_stream;
    WorkBuffer<uint8_t> m_input;
    int64_t m_left = 0;  // of the chunk
};

class PNGImageWriter {
public:
    ResultCode Start(HostFile& file, int level);
    ResultCode Write(HostFile& file, const uint8_t* bytes, int64_t count);
    // When all rows are written; the chunk's length and checksum follow when it ends.
    ResultCode Finish(HostFile& file) { return Deflate(file, Z_FINISH); }
    void EndChunk(HostFile& file);

private:
    ResultCode Deflate(HostFile& file, int flush);
    void EmptyOutput(HostFile& file);
    void BeginChunk(HostFile& file);

    PNGDeflateStream m_stream;
    WorkBuffer<uint8_t> m_output;
    int64_t m_start = 0;  // of the chunk in the file
    int64_t m_length = 0;
    uint32_t m_checksum = 0;
};

}  // namespace Project

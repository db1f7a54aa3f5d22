#include "formats/png/image_data.h"

#include <algorithm>

namespace Project {

namespace {

constexpr int64_t kBufferBytes = 1 << 16;
constexpr FourCharCode kImageData = "IDAT"_4cc;

void* PNGAlloc(void*, unsigned items, unsigned size)
{
    const uint64_t bytes = uint64_t{items} * size;
    return bytes > INT32_MAX ? nullptr : NewPtrClear(static_cast<int32_t>(bytes));
}

void PNGFree(void*, void* memory)
{
    DisposePtr(memory);
}

// zlib's own record points back to the stream, so it stays where it is.
std::unique_ptr<z_stream> MakeStream()
{
    auto stream = std::make_unique<z_stream>();
    stream->zalloc = PNGAlloc;
    stream->zfree = PNGFree;
    return stream;
}

}  // namespace

void PNGEndInflate::operator()(z_stream* stream) const
{
    inflateEnd(stream);
    delete stream;
}

void PNGEndDeflate::operator()(z_stream* stream) const
{
    deflateEnd(stream);
    delete stream;
}

PNGInflateStream PNGStartInflating()
{
    auto stream = MakeStream();
    return PNGInflateStream(inflateInit(stream.get()) == Z_OK ? stream.release() : nullptr);
}

PNGDeflateStream PNGStartDeflating(int level)
{
    constexpr int kWindowBits = 15;
    constexpr int kMostMemory = 9;
    auto stream = MakeStream();
    const int result = deflateInit2(stream.get(), level, Z_DEFLATED, kWindowBits, kMostMemory, Z_FILTERED);
    return PNGDeflateStream(result == Z_OK ? stream.release() : nullptr);
}

ResultCode PNGImageReader::Start(const PNGChunk& chunk)
{
    m_left = chunk.length;
    m_stream = PNGStartInflating();
    if (!m_stream)
        return kFormatCannotRead;
    return m_input.Allocate(kBufferBytes);
}

ResultCode PNGImageReader::Read(HostFile& file, uint8_t* bytes, int64_t count)
{
    m_stream->next_out = bytes;
    m_stream->avail_out = static_cast<uInt>(count);
    while (m_stream->avail_out > 0) {
        if (m_stream->avail_in == 0) {
            if (const ResultCode error = PNGFillInput(file))
                return error;
        }
        const int result = inflate(m_stream.get(), Z_SYNC_FLUSH);
        if (result != Z_OK && (result != Z_STREAM_END || m_stream->avail_out > 0))
            return kFormatCannotRead;
    }
    return kNoError;
}

ResultCode PNGImageReader::PNGFillInput(HostFile& file)
{
    while (m_left == 0) {
        file.Skip(kPNGChecksumBytes);
        PNGChunk chunk;
        if (const ResultCode error = PNGReadChunkHeader(file, chunk))
            return error;
        if (chunk.type != kImageData)
            return kFormatCannotRead;
        m_left = chunk.length;
    }
    const int64_t count = std::min(m_left, kBufferBytes);
    m_left -= count;
    m_stream->next_in = m_input.Data();
    m_stream->avail_in = static_cast<uInt>(count);
    return file.Read(m_input.Data(), count) ? kFormatCannotRead : kNoError;
}

ResultCode PNGImageWriter::Start(HostFile& file, int level)
{
    m_stream = PNGStartDeflating(level);
    if (!m_stream || m_output.Allocate(kBufferBytes))
        return kOutOfMemory;
    m_stream->next_out = m_output.Data();
    m_stream->avail_out = kBufferBytes;
    BeginChunk(file);
    return file.Error();
}

ResultCode PNGImageWriter::Write(HostFile& file, const uint8_t* bytes, int64_t count)
{
    m_stream->next_in = const_cast<uint8_t*>(bytes);
    m_stream->avail_in = static_cast<uInt>(count);
    return Deflate(file, Z_NO_FLUSH);
}

ResultCode PNGImageWriter::Deflate(HostFile& file, int flush)
{
    int result = Z_OK;
    while (result == Z_OK && (flush == Z_FINISH || m_stream->avail_in > 0)) {
        result = deflate(m_stream.get(), flush);
        if (m_stream->avail_out == 0 || result == Z_STREAM_END)
            EmptyOutput(file);
    }
    return result < 0 ? kFormatCannotRead : file.Error();
}

void PNGImageWriter::EmptyOutput(HostFile& file)
{
    const int64_t count = kBufferBytes - m_stream->avail_out;
    if (m_length + count > kPNGLongestChunk) {
        EndChunk(file);
        BeginChunk(file);
    }
    file.Write(m_output.Data(), count);
    m_checksum = crc32(m_checksum, m_output.Data(), static_cast<uInt>(count));
    m_length += count;
    m_stream->next_out = m_output.Data();
    m_stream->avail_out = kBufferBytes;
}

void PNGImageWriter::BeginChunk(HostFile& file)
{
    static constexpr uint8_t kType[] = {'I', 'D', 'A', 'T'};
    m_start = file.Position();
    m_length = 0;
    m_checksum = crc32(0, kType, sizeof(kType));
    file.WriteBigEndian<uint32_t>(0);  // the length, when it is known
    file.Write(kType, sizeof(kType));
}

void PNGImageWriter::EndChunk(HostFile& file)
{
    const int64_t end = file.Position();
    file.Seek(m_start);
    file.WriteBigEndian(static_cast<uint32_t>(m_length));
    file.Seek(end);
    file.WriteBigEndian(m_checksum);
}

}  // namespace Project

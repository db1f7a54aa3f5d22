#include "imaging/png/png_decoder.h"

#include "foundation/error/exception.h"
#include "foundation/stream/container.h"

#include <algorithm>
#include <cstring>
#include <limits>
#include <zlib.h>

namespace Velmar {

namespace {

enum ColourType : uint8_t { kGrey = 0, kRGB = 2, kIndexed = 3, kGreyAlpha = 4, kRGBA = 6 };

constexpr uint32_t kMaximumDimension = std::numeric_limits<int32_t>::max();
constexpr uint64_t kMaximumInflation = 1032;  // no compressed byte gives more

constexpr const char* kInvalidSignature =
    "$$$/Velmar/PNGDecoder/Error/InvalidSig=This is not valid PNG data. It does not begin with a proper "
    "signature.";
constexpr const char* kInvalidHeader =
    "$$$/Velmar/PNGDecoder/Error/InvalidHeader=The PNG header data is not valid.";
constexpr const char* kMemoryError = "$$$/Velmar/CPNGDecoder/Error/MemoryError=PNG Decoder Memory Error.";
constexpr const char* kInvalidDepth =
    "$$$/Velmar/PNGDecoder/Error/InvalidDepth=The PNG pixel depth is not supported.";

uint8_t GetChannels(uint8_t colourType)
{
    switch (colourType) {
    case kGrey:
    case kIndexed:
        return 1;
    case kGreyAlpha:
        return 2;
    case kRGB:
        return 3;
    case kRGBA:
        return 4;
    }
    return 0;
}

}  // namespace

std::unique_ptr<CMemoryPixmap> CPNGDecoder::DecodeFromStart(CContainer& container)
{
    container.SetReadPosition(0);
    return Decode(container);
}

std::unique_ptr<CMemoryPixmap> CPNGDecoder::Decode(CContainer& container)
{
    Reset();
    container.SetSwapped(true);
    CheckSignature(container);
    ReadHeader(container);
    ReadChunks(container);
    CMemoryBlock data = Inflate();
    m_imageData.Free();
    if (m_channels == 0)
        return nullptr;
    Reconstruct(data.GetData());
    return ConvertToPixmap(data.GetData());
}

void CPNGDecoder::CheckSignature(CContainer& container)
{
    constexpr uint8_t kSignature[8] = {137, 'P', 'N', 'G', 13, 10, 26, 10};
    uint8_t signature[8];
    container.Read(signature, sizeof signature);
    if (std::memcmp(signature, kSignature, sizeof signature) != 0)
        throw CError(kInvalidSignature);
}

void CPNGDecoder::ReadHeader(CContainer& container)
{
    const uint32_t length = container.ReadUInt32();
    if (container.ReadOSType() != "IHDR"_4cc || length < 13)
        throw CError(kInvalidHeader);
    container.RequireBytes(length);
    const uint64_t end = container.GetPosition() + length;
    container.ReadTo(m_header.width).ReadTo(m_header.height);
    container.ReadTo(m_header.bitDepth).ReadTo(m_header.colourType).ReadTo(m_header.compressionMethod);
    container.ReadTo(m_header.filterMethod).ReadTo(m_header.interlaceMethod);
    container.SetReadPosition(end);
    container.ReadUInt32();  // the checksum

    if (m_header.width - 1 >= kMaximumDimension || m_header.height - 1 >= kMaximumDimension ||
        m_header.filterMethod != 0)
        throw CError(kInvalidHeader);
    if (m_header.bitDepth != 8)
        throw CError(kInvalidDepth);
    m_channels = GetChannels(m_header.colourType);
    SetLayouts();
}

void CPNGDecoder::SetLayouts()
{
    constexpr PNGPass kWhole{0, 0, 1, 1};
    const bool isInterlaced = m_header.interlaceMethod == 1;
    for (int i = 0; i < (isInterlaced ? kPNGPassCount : 1); ++i) {
        PNGPassLayout& pass = m_passes[i];
        static_cast<PNGPass&>(pass) = isInterlaced ? kPNGPasses[i] : kWhole;
        pass.width = pass.GetWidth(m_header.width);
        pass.height = pass.GetHeight(m_header.height);
        pass.rowBytes = pass.width == 0 ? 0 : static_cast<uint64_t>(m_channels) * pass.width + 1;
    }
}

void CPNGDecoder::ReadChunks(CContainer& container)
{
    CMemoryContainer chunk(4096);
    m_imageData = CMemoryBlock(0, 65536);
    for (;;) {
        const uint32_t length = container.ReadUInt32();
        const FourCharCode type = container.ReadOSType();
        container.ReadContainer(chunk, length);
        container.ReadUInt32();  // the checksum
        switch (type) {
        case "IEND"_4cc:
            return;
        case "IDAT"_4cc:
            m_imageData.InsertRaw(m_imageData.GetSize(), chunk.GetData(), 0, length);
            break;
        case "PLTE"_4cc:
            ReadPalette(chunk);
            break;
        case "tRNS"_4cc:
            ReadTransparency(chunk);
            break;
        }
    }
}

void CPNGDecoder::ReadPalette(CMemoryContainer& chunk)
{
    const uint64_t count = std::min<uint64_t>(chunk.GetSize() / 3, 256);
    for (uint64_t i = 0; i < count; ++i) {
        for (int channel = 0; channel < 3; ++channel)
            m_palette[channel][i] = chunk.ReadUInt8();
    }
}

void CPNGDecoder::ReadTransparency(CMemoryContainer& chunk)
{
    uint16_t(&key)[3] = m_transparentColour;
    switch (m_header.colourType) {
    case kGrey:
        key[0] = key[1] = key[2] = chunk.ReadUInt16();
        m_hasTransparency = true;
        break;
    case kRGB:
        chunk.ReadArray(key, 3);
        m_hasTransparency = true;
        break;
    case kIndexed:
        std::ranges::fill(m_palette[3], 255);
        chunk.Read(m_palette[3], std::min<uint64_t>(chunk.GetSize(), 256));
        m_hasTransparency = chunk.GetSize() != 0;
        break;
    }
}

CMemoryBlock CPNGDecoder::Inflate() const
{
    uint64_t size = 0;
    for (const PNGPassLayout& pass : m_passes)
        size += pass.GetSize();
    if (size > std::numeric_limits<uLong>::max())
        throw CError(kInvalidHeader);
    if (size / kMaximumInflation > m_imageData.GetSize() ||
        m_imageData.GetSize() > std::numeric_limits<uLong>::max())
        throw CError(kMemoryError);
    CMemoryBlock data(size, 0, 1);  // zeros, as the compressed data may end early
    auto dataSize = static_cast<uLong>(size);
    if (uncompress(data.GetData(), &dataSize, m_imageData.GetData(),
                   static_cast<uLong>(m_imageData.GetSize())) != Z_OK)
        throw CError(kMemoryError);
    return data;
}

void CPNGDecoder::Reconstruct(uint8_t* data) const
{
    // The longest rows are those of the first pass or of the last.
    const CMemoryBlock zeros(std::max(m_passes[0].rowBytes, m_passes[kPNGPassCount - 1].rowBytes), 0, 1);
    for (const PNGPassLayout& pass : m_passes) {
        const uint8_t* previous = zeros.GetData();
        for (uint32_t row = 0; row < pass.height; ++row, data += pass.rowBytes) {
            if (pass.rowBytes == 0)
                break;
            ReconstructPNGRow(data[0], data + 1, previous, pass.rowBytes - 1, m_channels);
            previous = data + 1;
        }
    }
}

std::unique_ptr<CMemoryPixmap> CPNGDecoder::ConvertToPixmap(const uint8_t* data) const
{
    const int32_t colours = m_header.colourType == kIndexed ? 3 : m_channels;
    auto pixmap = std::make_unique<CMemoryPixmap>(8, m_header.width, m_header.height,
                                                  colours + (m_hasTransparency ? 1 : 0));
    const CPixelBuffer buffer = pixmap->GetWholePixelBuffer();
    for (const PNGPassLayout& pass : m_passes) {
        if (pass.rowBytes != 0)
            ConvertRows(buffer, data, pass);
        data += pass.GetSize();
    }
    return pixmap;
}

void CPNGDecoder::ConvertRows(const CPixelBuffer& buffer, const uint8_t* data,
                              const PNGPassLayout& layout) const
{
    // sampleOf(the bytes of a pixel)
    const auto storePlane = [&](int32_t plane, auto sampleOf) {
        for (uint32_t row = 0; row < layout.height; ++row) {
            const uint8_t* from = data + row * layout.rowBytes + 1;
            uint8_t* to = buffer.GetRow(plane, layout.yOrigin + row * layout.yStep) + layout.xOrigin;
            for (uint32_t i = 0; i < layout.width; ++i)
                to[static_cast<size_t>(i) * layout.xStep] =
                    sampleOf(from + static_cast<size_t>(i) * m_channels);
        }
    };
    for (int32_t plane = 0; plane < buffer.GetPlaneCount(); ++plane) {
        if (m_header.colourType == kIndexed)
            storePlane(plane,
                       [&, colours = m_palette[plane]](const uint8_t* pixel) { return colours[*pixel]; });
        else if (plane < m_channels)
            storePlane(plane, [=](const uint8_t* pixel) { return pixel[plane]; });
        else
            storePlane(plane, [&](const uint8_t* pixel) -> uint8_t {
                return std::equal(pixel, pixel + m_channels, m_transparentColour) ? 0 : 255;
            });
    }
}

}  // namespace Velmar

#include "formats/png/pixels.h"

#include "foundation/base/vector_kernel.h"

#include <cstring>

namespace Project {

namespace {

constexpr int64_t kHostWhite = 32768;
constexpr int64_t kFileWhite = 65535;

// Set bits are black for the host and white in the file.
void InvertBits(const void* from, void* to, int64_t bytes)
{
    const auto* source = static_cast<const uint8_t*>(from);
    std::transform(source, source + bytes, static_cast<uint8_t*>(to), [](uint8_t bits) { return ~bits; });
}

// Samples of 1, 2 or 4 bits, the leftmost in a byte's highest bits.
void UnpackSamples(const uint8_t* from, int32_t bits, int32_t factor, char* to, int32_t width)
{
    const int32_t mask = (1 << bits) - 1;
    int32_t shift = 8;
    for (int32_t column = 0; column < width; ++column) {
        shift -= bits;
        to[column] = static_cast<char>((*from >> shift & mask) * factor);
        if (shift == 0) {
            shift = 8;
            ++from;
        }
    }
}

void SwapSamples(const uint8_t* from, char* to, int64_t count)
{
    RunVectorKernel([=]() VECTOR_KERNEL {
        for (int64_t i = 0; i < count; ++i) {
            uint16_t sample;
            std::memcpy(&sample, from + 2 * i, sizeof(sample));
            sample = static_cast<uint16_t>(sample << 8 | sample >> 8);
            std::memcpy(to + 2 * i, &sample, sizeof(sample));
        }
    });
}

void PNGScaleRow16(const char* from, uint8_t* to, int64_t count)
{
    RunVectorKernel([=]() VECTOR_KERNEL {
        for (int64_t i = 0; i < count; ++i) {
            uint16_t sample;
            std::memcpy(&sample, from + 2 * i, sizeof(sample));
            const uint32_t scaled =
                (std::min<uint32_t>(sample, kHostWhite) * kFileWhite + kHostWhite / 2) / kHostWhite;
            sample = static_cast<uint16_t>(scaled << 8 | scaled >> 8);
            std::memcpy(to + 2 * i, &sample, sizeof(sample));
        }
    });
}

// From the end, as the row already holds the indexes at its beginning.
void ReplaceIndexes(char* row, const PNGColor* colors, int32_t width)
{
    for (int32_t column = width - 1; column >= 0; --column) {
        const auto index = static_cast<uint8_t>(row[column]);
        std::memcpy(row + int64_t{column} * 4, &colors[index], 4);
    }
}

// Every so many pixels of a row, from the first one on.
struct Columns {
    int64_t first;
    int64_t step;
};

void CopyBits(const char* from, Columns fromColumns, char* to, Columns toColumns, int32_t count)
{
    for (int32_t i = 0; i < count; ++i) {
        const int64_t source = fromColumns.first + i * fromColumns.step;
        const int64_t target = toColumns.first + i * toColumns.step;
        const int bit = from[source / 8] >> (7 - source % 8) & 1;
        const int shift = static_cast<int>(7 - target % 8);
        to[target / 8] = static_cast<char>((to[target / 8] & ~(1 << shift)) | bit << shift);
    }
}

template <int64_t kBytes>
void CopyPixels(const char* from, Columns fromColumns, char* to, Columns toColumns, int32_t count)
{
    from += fromColumns.first * kBytes;
    to += toColumns.first * kBytes;
    for (int32_t i = 0; i < count; ++i)
        std::memcpy(to + i * toColumns.step * kBytes, from + i * fromColumns.step * kBytes, kBytes);
}

void CopyPixels(int32_t pixelBits, const char* from, Columns fromColumns, char* to, Columns toColumns,
                int32_t count)
{
    switch (pixelBits) {
    case 1:
        return CopyBits(from, fromColumns, to, toColumns, count);
    case 8:
        return CopyPixels<1>(from, fromColumns, to, toColumns, count);
    case 16:
        return CopyPixels<2>(from, fromColumns, to, toColumns, count);
    case 24:
        return CopyPixels<3>(from, fromColumns, to, toColumns, count);
    case 32:
        return CopyPixels<4>(from, fromColumns, to, toColumns, count);
    case 48:
        return CopyPixels<6>(from, fromColumns, to, toColumns, count);
    case 64:
        return CopyPixels<8>(from, fromColumns, to, toColumns, count);
    }
}

}  // namespace

int32_t PNGPixels::Channels() const
{
    switch (colorType) {
    case kPNG_GrayAlpha:
        return 2;
    case kPNG_Color:
        return 3;
    case kPNG_ColorAlpha:
        return 4;
    default:
        return 1;
    }
}

void PNGConvertRow(const PNGPixels& pixels, const PNGColor* colors, const uint8_t* fileRow, char* row,
                   int32_t width)
{
    const int64_t rowBytes = pixels.RowBytes(width);
    const int32_t bits = pixels.bitDepth;
    if (pixels.IsBitmap())
        InvertBits(fileRow, row, rowBytes);
    else if (bits == 16)
        SwapSamples(fileRow, row, rowBytes / 2);
    else if (bits == 8)
        std::memcpy(row, fileRow, rowBytes);
    else
        UnpackSamples(fileRow, bits, pixels.colorType == kPNG_Gray ? 255 / ((1 << bits) - 1) : 1, row, width);
    if (colors)
        ReplaceIndexes(row, colors, width);
}

void PNGStoreRow(const PNGPixels& pixels, const char* row, uint8_t* fileRow, int32_t width)
{
    const int64_t rowBytes = pixels.RowBytes(width);
    if (pixels.IsBitmap())
        InvertBits(row, fileRow, rowBytes);
    else if (pixels.bitDepth == 16)
        PNGScaleRow16(row, fileRow, rowBytes / 2);
    else
        std::memcpy(fileRow, row, rowBytes);
}

int64_t PNGInterlacedRows(int32_t width, int32_t height)
{
    int64_t rows = 0;
    for (const Velmar::PNGPass& pass : Velmar::kPNGPasses)
        rows += pass.GetWidth(width) > 0 ? pass.GetHeight(height) : 0;
    return rows;
}

void PNGSpreadPixels(const Velmar::PNGPass& pass, int32_t pixelBits, const char* passRow, char* row,
                     int32_t width)
{
    CopyPixels(pixelBits, passRow, {0, 1}, row, {pass.xOrigin, pass.xStep}, pass.GetWidth(width));
}

void PNGGatherPixels(const Velmar::PNGPass& pass, int32_t pixelBits, const char* row, char* passRow,
                     int32_t width)
{
    CopyPixels(pixelBits, row, {pass.xOrigin, pass.xStep}, passRow, {0, 1}, pass.GetWidth(width));
}

}  // namespace Project

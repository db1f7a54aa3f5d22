#include "formats/bmp/globals.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <limits>

namespace Project {

namespace {

constexpr int64_t kFileHeaderBytes = 14;
constexpr uint32_t kOS2HeaderBytes = 12;
constexpr int32_t kLargestSide = 30000;
constexpr ResultCode kWithoutColumns = -1;

bool IsSupported(const BMPFileOptions& options)
{
    const uint16_t bits = options.bitsPerPixel;
    switch (options.compression) {
    case kBMP_Plain:
        return bits == 1 || bits == 4 || bits == 8 || bits == 24 ||
               ((bits == 16 || bits == 32) && !options.isOS2);
    case kBMP_RunLength8:
        return bits == 8;
    case kBMP_RunLength4:
        return bits == 4;
    case kBMP_Masks:
        return bits == 16 || bits == 32;
    default:
        return false;
    }
}

void ReadOS2Header(HostFile& file, BMPFileOptions& options)
{
    options.width = file.ReadLittleEndian<uint16_t>();
    options.height = file.ReadLittleEndian<uint16_t>();
    file.Skip(2);  // planes
    options.bitsPerPixel = file.ReadLittleEndian<uint16_t>();
}

void ReadWindowsHeader(HostFile& file, uint32_t headerBytes, BMPFileOptions& options)
{
    options.width = file.ReadLittleEndian<int32_t>();
    options.height = file.ReadLittleEndian<int32_t>();
    file.Skip(2);  // planes
    options.bitsPerPixel = file.ReadLittleEndian<uint16_t>();
    options.compression = file.ReadLittleEndian<uint32_t>();
    file.Skip(4);  // image size
    options.horizontalPixelsPerMetre = file.ReadLittleEndian<uint32_t>();
    options.verticalPixelsPerMetre = file.ReadLittleEndian<uint32_t>();
    options.colorsUsed = std::min(file.ReadLittleEndian<uint32_t>(), 256u);
    options.importantColors = file.ReadLittleEndian<uint32_t>();
    if (options.compression == kBMP_Masks) {
        const size_t count = headerBytes >= 56 ? kBMP_ChannelCount : kBMP_Alpha;
        for (size_t channel = 0; channel < count; ++channel)
            options.masks[channel] = file.ReadLittleEndian<uint32_t>();
    } else if (options.bitsPerPixel == 16) {
        options.masks = FindBMPLayout(kBMP_X1R5G5B5)->masks;
    } else if (options.bitsPerPixel == 32) {
        options.masks = FindBMPLayout(kBMP_A8R8G8B8)->masks;
    }
}

ResultCode BMPReadHeader(HostFile& file, BMPFileOptions& options)
{
    if (file.Size() < 18 || file.ReadByte() != 'B' || file.ReadByte() != 'M')
        return kFormatCannotRead;
    file.Skip(8);  // file size, reserved
    options.dataOffset = file.ReadLittleEndian<uint32_t>();
    const auto headerBytes = file.ReadLittleEndian<uint32_t>();
    options.isOS2 = headerBytes == kOS2HeaderBytes;
    if (options.isOS2)
        ReadOS2Header(file, options);
    else
        ReadWindowsHeader(file, headerBytes, options);
    if (file.Error())
        return file.Error();

    const bool hasSize = options.width >= 0 && options.width <= kLargestSide && options.height != 0 &&
                         options.height >= -kLargestSide && options.height <= kLargestSide;
    if (options.dataOffset > file.Size() || !hasSize || !IsSupported(options))
        return kFormatCannotRead;

    if (options.bitsPerPixel > 8)
        options.colorsUsed = options.importantColors = 0;
    else if (options.colorsUsed == 0)
        options.colorsUsed = 1 << options.bitsPerPixel;
    if (options.importantColors == 0)
        options.importantColors = options.colorsUsed;
    options.tableOffset = kFileHeaderBytes + headerBytes;
    if (options.dataOffset == options.tableOffset)
        options.dataOffset += options.colorsUsed * (options.isOS2 ? 3 : 4);
    return kNoError;
}

ResultCode BMPReadPalette(HostFile& file, const BMPFileOptions& options, FormatRecord& record)
{
    if (options.colorsUsed == 0)
        return kNoError;
    file.Seek(options.tableOffset);
    const auto count = static_cast<int32_t>(options.colorsUsed);
    for (int32_t index = 0; index < count; ++index) {
        uint8_t entry[4] = {};
        file.Read(entry, options.isOS2 ? 3 : 4);
        SetColor(record, index, entry[2], entry[1], entry[0]);
    }
    FillColorsFrom(record, count);
    return file.Error();
}

// The host's bitmaps are white where a bit is clear.
bool PutWhiteFirst(FormatRecord& record)
{
    if (!IsGrayLevel(record, 0, 0) || !IsGrayLevel(record, 1, 255))
        return false;
    SetColor(record, 0, 255, 255, 255);
    SetColor(record, 1, 0, 0, 0);
    return true;
}

// Two colours are a bitmap when they are white and black.
void DescribePixels(FormatRecord& record, int32_t bitsPerPixel)
{
    const bool isBitmap = bitsPerPixel == 1 && IsGrayLevel(record, 0, 255) && IsGrayLevel(record, 1, 0);
    if (bitsPerPixel <= 8) {
        record.imageMode = isBitmap ? kMode_Bitmap : kMode_IndexedColor;
        SetInterleavedPlanes(record, 1);
    } else {
        record.imageMode = kMode_RGBColor;
        if (bitsPerPixel == 24)
            SetInterleavedPlanes(record, 3, 1, {2, 1, 0});
        else
            SetInterleavedPlanes(record, 4, 1, {2, 1, 0, 3});
    }
    record.depth = isBitmap ? 1 : 8;
    record.planes = static_cast<int16_t>(record.hiPlane + 1);
}

// Rounded to an eighth of a pixel per inch.
void TakeResolution(uint32_t pixelsPerMetre, Fixed& resolution)
{
    constexpr int64_t kEighth = kFixedOne / 8;
    if (pixelsPerMetre == 0)
        return;
    const auto exact = static_cast<int64_t>(pixelsPerMetre * 1664.6144 + 0.5);
    const int64_t rounded = (exact + kEighth / 2) / kEighth * kEighth;
    resolution = static_cast<Fixed>(std::min<int64_t>(rounded, std::numeric_limits<Fixed>::max()));
}

// Cuts one channel out of the pixels and widens it to 8 bits.
class ChannelReader {
public:
    explicit ChannelReader(uint32_t mask)
        : m_mask(mask)
        , m_shift(mask ? std::countr_zero(mask) : 0)
        , m_maximum(mask ? mask >> m_shift : 1)
    {
        for (uint32_t value = 0; value <= std::min(m_maximum, 255u); ++value)
            m_levels[value] = Widen(value);
    }

    uint8_t operator()(uint32_t pixel) const
    {
        const uint32_t value = (pixel & m_mask) >> m_shift;
        return m_maximum <= 255 ? m_levels[value] : Widen(value);
    }

private:
    uint8_t Widen(uint32_t value) const
    {
        return static_cast<uint8_t>((uint64_t{value} * 255 + m_maximum / 2) / m_maximum);
    }

    uint32_t m_mask;
    uint32_t m_shift;
    uint32_t m_maximum;
    uint8_t m_levels[256] = {};
};

struct PixelReader {
    explicit PixelReader(const BMPMasks& masks)
        : red(masks[kBMP_Red])
        , green(masks[kBMP_Green])
        , blue(masks[kBMP_Blue])
        , alpha(masks[kBMP_Alpha])
    {
    }

    template <typename Pixel>
    void ReadRow(const char* from, uint8_t* to, int32_t width) const
    {
        for (int32_t column = 0; column < width; ++column, from += sizeof(Pixel), to += 4) {
            Pixel pixel;
            std::memcpy(&pixel, from, sizeof(pixel));
            to[0] = blue(pixel);
            to[1] = green(pixel);
            to[2] = red(pixel);
            to[3] = alpha(pixel);
        }
    }

    ChannelReader red;
    ChannelReader green;
    ChannelReader blue;
    ChannelReader alpha;
};

ResultCode ReadMaskedRows(BMPGlobals& globals)
{
    BMPGlobals::Run& run = globals.run;
    const BMPFileOptions& options = FileOptionsOf(globals);
    const PixelReader pixels(options.masks);
    return run.bands.Read(*globals.record, [&](char* row) {
        run.file.Read(run.fileRow.Data(), run.fileRowBytes);
        auto* to = reinterpret_cast<uint8_t*>(row);
        if (options.bitsPerPixel == 16)
            pixels.ReadRow<uint16_t>(run.fileRow.Data(), to, options.width);
        else
            pixels.ReadRow<uint32_t>(run.fileRow.Data(), to, options.width);
        return run.file.Error();
    });
}

// Several indexes in a byte, the first in its highest bits.
template <int32_t bits>
ResultCode ReadPackedRows(BMPGlobals& globals)
{
    constexpr int32_t kInByte = 8 / bits;
    BMPGlobals::Run& run = globals.run;
    const int32_t width = FileOptionsOf(globals).width;
    return run.bands.Read(*globals.record, [&](char* row) {
        run.file.Read(run.fileRow.Data(), run.fileRowBytes);
        const uint8_t* packed = run.fileRow.Bytes();
        for (int32_t column = 0; column < width; ++column) {
            const int32_t shift = (kInByte - 1 - column % kInByte) * bits;
            row[column] = static_cast<char>(packed[column / kInByte] >> shift & ((1 << bits) - 1));
        }
        return run.file.Error();
    });
}

ResultCode ReadRunLengthRows(BMPGlobals& globals)
{
    BMPGlobals::Run& run = globals.run;
    const BMPFileOptions& options = FileOptionsOf(globals);
    return run.bands.Read(*globals.record, [&](char* row) {
        auto* pixels = reinterpret_cast<uint8_t*>(row);
        std::fill_n(pixels, options.width, uint8_t{0});
        BMPDecodeRLERow(run.runLength, run.file, options.bitsPerPixel, pixels, options.width);
        return run.file.Error();
    });
}

ResultCode ReadPlainRows(BMPGlobals& globals)
{
    BMPGlobals::Run& run = globals.run;
    return run.bands.Read(*globals.record, [&](char* row) {
        run.file.Read(row, run.fileRowBytes);
        if (run.isInverted)
            std::transform(row, row + run.fileRowBytes, row, [](char bits) { return ~bits; });
        return run.file.Error();
    });
}

}  // namespace

ResultCode BMPReadStart(BMPGlobals& globals)
{
    FormatRecord& record = *globals.record;
    BMPGlobals::Run& run = globals.run;
    if (!run.file.OpenForReading(record))
        return kOutOfMemory;
    if (const ResultCode error = CreateOptions<BMPFileOptions>(record))
        return error;
    BMPFileOptions& options = FileOptionsOf(globals) = {};
    if (const ResultCode error = BMPReadHeader(run.file, options))
        return error;
    if (const ResultCode error = BMPReadPalette(run.file, options, record))
        return error;
    if (options.width == 0)
        return kWithoutColumns;

    options.isTopDown = options.height < 0;
    options.height = std::abs(options.height);
    SetImageSize(record, options.width, options.height);
    run.isInverted = options.bitsPerPixel == 1 && PutWhiteFirst(record);
    DescribePixels(record, options.bitsPerPixel);
    if (record.planes == 4)
        options.chosenFor = NeedsOf(record);  // the host gets a fourth channel also where the file has none
    if (!AcceptsMode(record, static_cast<ImageMode>(record.imageMode)))
        return kFormatBadParameters;
    TakeResolution(options.horizontalPixelsPerMetre, record.hRes);
    TakeResolution(options.verticalPixelsPerMetre, record.vRes);

    run.fileRowBytes = BMPRowBytes(options.bitsPerPixel, options.width);
    if (const ResultCode error = run.fileRow.Allocate(record, run.fileRowBytes))
        return error;
    run.file.Seek(options.dataOffset);
    return run.bands.Allocate(record, BMPRowBytes(record.depth * record.columnBytes, options.width),
                              options.isTopDown ? RowOrder::TopDown : RowOrder::BottomUp);
}

ResultCode BMPReadContinue(BMPGlobals& globals)
{
    const BMPFileOptions& options = FileOptionsOf(globals);
    if (IsRunLength(options))
        return ReadRunLengthRows(globals);
    if (options.bitsPerPixel == 16 || options.compression == kBMP_Masks)
        return ReadMaskedRows(globals);
    if (options.bitsPerPixel == 4)
        return ReadPackedRows<4>(globals);
    if (globals.record->imageMode == kMode_IndexedColor && options.bitsPerPixel == 1)
        return ReadPackedRows<1>(globals);
    return ReadPlainRows(globals);
}

// One bit is written for black and white only, so a save proposes the next depth that holds all colours.
ResultCode BMPReadFinish(BMPGlobals& globals)
{
    BMPFileOptions& options = FileOptionsOf(globals);
    if (globals.record->imageMode == kMode_IndexedColor && options.bitsPerPixel == 1)
        options.bitsPerPixel = 8;
    return kNoError;
}

}  // namespace Project

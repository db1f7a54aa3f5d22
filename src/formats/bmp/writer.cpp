#include "formats/bmp/globals.h"
#include "formats/common/alpha.h"

#include <bit>
#include <cstring>

namespace Project {

namespace {

constexpr int64_t kFileSizeField = 2;

void WriteEntry(HostFile& file, const BMPFileOptions& options, uint8_t red, uint8_t green, uint8_t blue)
{
    const uint8_t entry[4] = {blue, green, red, 0};
    file.Write(entry, options.isOS2 ? 3 : 4);
}

// White then black, or all levels of grey from black on.
void WriteUsualTable(HostFile& file, const BMPFileOptions& options)
{
    const int32_t last = (1 << options.bitsPerPixel) - 1;
    for (int32_t index = 0; index <= last; ++index) {
        const int32_t step = options.bitsPerPixel == 1 ? last - index : index;
        const auto level = static_cast<uint8_t>(step * 255 / last);
        WriteEntry(file, options, level, level, level);
    }
}

void WriteColorTable(HostFile& file, const BMPFileOptions& options, const FormatRecord& record)
{
    if (options.bitsPerPixel > 8)
        return;
    if (record.imageMode != kMode_IndexedColor) {
        WriteUsualTable(file, options);
        return;
    }
    const uint32_t count = options.isOS2 ? 1 << options.bitsPerPixel : options.colorsUsed;
    for (uint32_t index = 0; index < count; ++index)
        WriteEntry(file, options, record.redTable[index], record.greenTable[index], record.blueTable[index]);
}

void WriteOS2Header(HostFile& file, const BMPFileOptions& options)
{
    file.WriteLittleEndian<uint32_t>(12);
    file.WriteLittleEndian(static_cast<uint16_t>(options.width));
    file.WriteLittleEndian(static_cast<uint16_t>(options.height));
    file.WriteLittleEndian<uint16_t>(1);
    file.WriteLittleEndian(options.bitsPerPixel);
}

void WriteWindowsHeader(HostFile& file, const BMPFileOptions& options, int64_t& imageSizeField)
{
    const bool hasMasks = options.compression == kBMP_Masks;
    const bool isFull = options.bitsPerPixel <= 8 && options.colorsUsed == 1u << options.bitsPerPixel;
    file.WriteLittleEndian<uint32_t>(hasMasks ? 56 : 40);
    file.WriteLittleEndian(options.width);
    file.WriteLittleEndian(options.isTopDown ? -options.height : options.height);
    file.WriteLittleEndian<uint16_t>(1);
    file.WriteLittleEndian(options.bitsPerPixel);
    file.WriteLittleEndian(options.compression);
    imageSizeField = file.Position();
    file.WriteLittleEndian<uint32_t>(0);
    file.WriteLittleEndian(options.horizontalPixelsPerMetre);
    file.WriteLittleEndian(options.verticalPixelsPerMetre);
    file.WriteLittleEndian(isFull ? 0 : options.colorsUsed);
    file.WriteLittleEndian(isFull ? 0 : options.importantColors);
    if (hasMasks) {
        for (const uint32_t mask : options.masks)
            file.WriteLittleEndian(mask);
    }
}

// The sizes are known at the end.
void BMPWriteHeader(BMPGlobals& globals)
{
    HostFile& file = globals.run.file;
    const BMPFileOptions& options = FileOptionsOf(globals);
    file.Write("BM", 2);
    file.WriteZeros(8);
    file.WriteLittleEndian(static_cast<uint32_t>(options.dataOffset));
    if (options.isOS2)
        WriteOS2Header(file, options);
    else
        WriteWindowsHeader(file, options, globals.run.imageSizeField);
    WriteColorTable(file, options, *globals.record);
}

// The fourth is the transparency, or else the first further channel.
void AskForPlanes(FormatRecord& record, int32_t bitsPerPixel)
{
    if (bitsPerPixel <= 8) {
        SetInterleavedPlanes(record, 1);
        return;
    }
    int32_t fourth = TransparencyPlane(record);
    if (!fourth && record.planes >= 4)
        fourth = 3;
    if (bitsPerPixel == 24 || !fourth)
        SetInterleavedPlanes(record, 3, 1, {2, 1, 0});
    else
        SetInterleavedPlanes(record, 4, 1, {2, 1, 0, static_cast<int16_t>(fourth)});
}

// What each sample adds to a pixel's value.
struct PixelWriter {
    explicit PixelWriter(const BMPMasks& masks)
    {
        constexpr BMPChannel kBufferOrder[] = {kBMP_Blue, kBMP_Green, kBMP_Red, kBMP_Alpha};
        for (size_t plane = 0; plane < 4; ++plane) {
            const uint32_t mask = masks[kBufferOrder[plane]];
            const uint32_t shift = mask ? std::countr_zero(mask) : 0;
            for (uint64_t sample = 0; sample < 256; ++sample)
                bits[plane][sample] =
                    static_cast<uint32_t>((sample * (mask >> shift) + 127) / 255 << shift) & mask;
        }
    }

    template <typename Pixel, int32_t planes>
    void WriteRow(const uint8_t* from, char* to, int32_t width) const
    {
        for (int32_t column = 0; column < width; ++column, from += planes, to += sizeof(Pixel)) {
            const uint8_t alpha = planes == 4 ? from[3] : 255;
            const auto pixel =
                static_cast<Pixel>(bits[0][from[0]] | bits[1][from[1]] | bits[2][from[2]] | bits[3][alpha]);
            std::memcpy(to, &pixel, sizeof(pixel));
        }
    }

    uint32_t bits[4][256];
};

using WriteRow = void (PixelWriter::*)(const uint8_t* from, char* to, int32_t width) const;

WriteRow ChooseWriteRow(int32_t bitsPerPixel, int32_t planes)
{
    if (bitsPerPixel == 16)
        return planes == 4 ? &PixelWriter::WriteRow<uint16_t, 4> : &PixelWriter::WriteRow<uint16_t, 3>;
    return planes == 4 ? &PixelWriter::WriteRow<uint32_t, 4> : &PixelWriter::WriteRow<uint32_t, 3>;
}

ResultCode WriteMaskedRows(BMPGlobals& globals)
{
    BMPGlobals::Run& run = globals.run;
    const BMPFileOptions& options = FileOptionsOf(globals);
    const PixelWriter pixels(options.masks);
    const WriteRow writeRow = ChooseWriteRow(options.bitsPerPixel, globals.record->hiPlane + 1);
    return run.bands.Write(*globals.record, [&](const char* row) {
        (pixels.*writeRow)(reinterpret_cast<const uint8_t*>(row), run.fileRow.Data(), options.width);
        return run.file.Write(run.fileRow.Data(), run.fileRowBytes);
    });
}

// The usual 32 bits are the samples themselves.
ResultCode WriteWidenedRows(BMPGlobals& globals)
{
    BMPGlobals::Run& run = globals.run;
    const int32_t width = FileOptionsOf(globals).width;
    return run.bands.Write(*globals.record, [&](const char* row) {
        AddOpaqueAlpha(row, run.fileRow.Data(), width);
        return run.file.Write(run.fileRow.Data(), run.fileRowBytes);
    });
}

void PackPairs(const uint8_t* row, int32_t width, char* pairs)
{
    for (int32_t column = 0; column < width; column += 2)
        pairs[column / 2] = static_cast<char>(row[column] << 4 | (column + 1 < width ? row[column + 1] : 0));
}

// Levels of grey, or indexes, of 4 or 8 bits.
ResultCode WriteOnePlane(BMPGlobals& globals)
{
    BMPGlobals::Run& run = globals.run;
    const BMPFileOptions& options = FileOptionsOf(globals);
    const bool isIndexed = globals.record->imageMode == kMode_IndexedColor;
    std::vector<uint8_t> codes;
    return run.bands.Write(*globals.record, [&](char* row) {
        auto* pixels = reinterpret_cast<uint8_t*>(row);
        if (isIndexed) {
            FitIndexes(globals.colors, static_cast<int32_t>(options.colorsUsed), pixels, options.width);
        } else if (options.bitsPerPixel == 4) {
            for (int32_t column = 0; column < options.width; ++column)
                pixels[column] >>= 4;
        }
        if (options.compression == kBMP_Plain && options.bitsPerPixel == 8)
            return run.file.Write(row, run.fileRowBytes);
        if (options.compression == kBMP_Plain) {
            PackPairs(pixels, options.width, run.fileRow.Data());
            return run.file.Write(run.fileRow.Data(), run.fileRowBytes);
        }
        codes.clear();
        (options.bitsPerPixel == 8 ? BMPEncodeRLE8Row : BMPEncodeRLE4Row)(pixels, options.width, codes);
        return run.file.Write(codes.data(), static_cast<int64_t>(codes.size()));
    });
}

ResultCode WritePlainRows(BMPGlobals& globals)
{
    BMPGlobals::Run& run = globals.run;
    return run.bands.Write(*globals.record,
                           [&](const char* row) { return run.file.Write(row, run.fileRowBytes); });
}

}  // namespace

ResultCode BMPWriteStart(BMPGlobals& globals)
{
    FormatRecord& record = *globals.record;
    BMPGlobals::Run& run = globals.run;
    if (const ResultCode error = BMPInitOptions(globals))
        return error;
    ResultCode fit = BMPPixelFormat(globals);
    if (fit == kBMP_DoesNotFit)
        fit = BMPStartOptions(globals);
    if (fit)
        return fit;
    if (!run.file.OpenForWriting(record))
        return kOutOfMemory;
    BMPWriteHeader(globals);
    if (run.file.Error())
        return run.file.Error();

    const BMPFileOptions& options = FileOptionsOf(globals);
    AskForPlanes(record, options.bitsPerPixel);
    run.fileRowBytes = BMPRowBytes(options.bitsPerPixel, options.width);
    if (const ResultCode error = run.fileRow.Allocate(record, run.fileRowBytes))
        return error;
    const int64_t bitsPerColumn = options.bitsPerPixel == 1 ? 1 : (record.hiPlane + 1) * 8;
    const RowOrder order = options.isTopDown ? RowOrder::TopDown : RowOrder::BottomUp;
    if (const ResultCode error = run.bands.Allocate(record, BMPRowBytes(bitsPerColumn, options.width), order))
        return error;
    run.bands.AskForFirst(record);
    return kNoError;
}

ResultCode BMPWriteContinue(BMPGlobals& globals)
{
    const BMPFileOptions& options = FileOptionsOf(globals);
    const bool hasFourPlanes = globals.record->hiPlane == 3;
    if (options.bitsPerPixel == 32 && options.compression == kBMP_Plain)
        return hasFourPlanes ? WritePlainRows(globals) : WriteWidenedRows(globals);
    if (options.bitsPerPixel == 16 || options.bitsPerPixel == 32)
        return WriteMaskedRows(globals);
    return options.bitsPerPixel == 4 || options.bitsPerPixel == 8 ? WriteOnePlane(globals)
                                                                  : WritePlainRows(globals);
}

ResultCode BMPWriteFinish(BMPGlobals& globals)
{
    BMPGlobals::Run& run = globals.run;
    HostFile& file = run.file;
    const BMPFileOptions& options = FileOptionsOf(globals);
    if (IsRunLength(options)) {
        file.Seek(file.Position() - 2);  // the end of the bitmap takes the place of the last row's
        file.WriteLittleEndian<uint16_t>(0x0100);
    }
    file.WriteZeros(-file.Size() & 3);
    const int64_t size = file.Size();
    file.Seek(kFileSizeField);
    file.WriteLittleEndian(static_cast<uint32_t>(size));
    if (run.imageSizeField) {
        file.Seek(run.imageSizeField);
        file.WriteLittleEndian(static_cast<uint32_t>(size - options.dataOffset));
    }
    return file.Close();
}

}  // namespace Project

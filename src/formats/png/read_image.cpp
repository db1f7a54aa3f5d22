#include "formats/png/globals.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace Project {

using namespace Velmar;

namespace {

// A deflate match gives up to 258 bytes and can take as few as two bits, so a byte holds four at
// most: 4 * 258 = 1032.
constexpr int64_t kLargestExpansion = 1032;  // no compressed byte gives more

// Needs the palette's transparency, so it can't run before the chunks are read. An indexed image
// whose palette needs alpha is described as RGB with a fourth plane, and ReadRow has to convert
// its rows to match.
void DescribeImage(FormatRecord& record, const PNGPixels& pixels, const PNGPalette& palette)
{
    const bool isDeep = pixels.bitDepth == 16;
    const bool isGray = pixels.colorType == kPNG_Gray || pixels.colorType == kPNG_GrayAlpha;
    const bool isIndexed = pixels.colorType == kPNG_Indexed;
    const bool hasAlpha = isIndexed
                              ? palette.hasAlpha
                              : pixels.colorType == kPNG_GrayAlpha || pixels.colorType == kPNG_ColorAlpha;
    // Tested before gray, since a bitmap has the gray colour type too.
    if (pixels.IsBitmap())
        record.imageMode = kMode_Bitmap;
    else if (isGray)
        record.imageMode = isDeep ? kMode_Gray16 : kMode_GrayScale;
    else if (isIndexed && !hasAlpha)
        record.imageMode = kMode_IndexedColor;
    else
        record.imageMode = isDeep ? kMode_RGB48 : kMode_RGBColor;

    // Samples of 2 and 4 bits are announced as 8, because PNGConvertRow widens them to bytes.
    record.depth = static_cast<int16_t>(pixels.IsBitmap() ? 1 : std::max<int32_t>(pixels.bitDepth, 8));
    record.planes = static_cast<int16_t>(isIndexed && hasAlpha ? 4 : pixels.Channels());
    SetInterleavedPlanes(record, record.planes, isDeep ? 2 : 1);
    // Alpha is the last plane: 1 behind gray, 3 behind RGB.
    if (hasAlpha)
        record.transparencyPlane = record.planes - 1;
    if (isDeep)
        record.maximumSample = 65535;
    if (record.imageMode == kMode_IndexedColor) {
        record.transparentIndex = palette.transparentIndex;
        for (int32_t i = 0; i < static_cast<int32_t>(std::size(palette.colors)); ++i) {
            const PNGColor& color = palette.colors[i];
            SetColor(record, i, color.red, color.green, color.blue);
        }
    }
}

// Relies on what DescribeImage has put into the record. Bitmaps are packed, with the last byte
// filled up: 10 pixels take (10 + 7) / 8 = 2 bytes.
int64_t HostRowBytes(const FormatRecord& record)
{
    const int64_t width = ImageWidth(record);
    return record.depth == 1 ? (width + 7) / 8 : width * record.columnBytes;
}

// A later save filters like this file, if it has one filter for all rows.
void NoteFilter(PNGOptions& options, uint8_t filter)
{
    // Rows with filters 1, 1, 3 lead to 1, 1 and then kPNG_AdaptiveFilter, which no valid filter
    // equals, so it stays.
    if (options.filterChoice == kPNG_UnknownFilter)
        options.filterChoice = std::min<int32_t>(filter, kPNG_AdaptiveFilter);
    else if (options.filterChoice != filter)
        options.filterChoice = kPNG_AdaptiveFilter;
}

// The next row of the image or of a pass, with so many pixels, as the host takes it.
ResultCode ReadRow(PNGGlobals& globals, char* row, int32_t width)
{
    PNGGlobals::Run& run = globals.run;
    const int64_t rowBytes = run.pixels.RowBytes(width);
    uint8_t* filtered = run.fileRow.Bytes();
    // One byte more than the pixels, for the filter's number in front of them.
    if (const ResultCode error = run.imageReader.Read(run.file, filtered, rowBytes + 1))
        return error;
    uint8_t* fileRow = filtered + 1;
    ReconstructPNGRow(*filtered, fileRow, run.previousRow.Bytes() + 1, rowBytes, run.pixels.PixelBytes());
    NoteFilter(OptionsOf(globals), *filtered);
    // Colours are given only if the palette needs alpha. Otherwise indexed rows keep their
    // indexes, as the record says.
    PNGConvertRow(run.pixels, run.palette.hasAlpha ? run.palette.colors : nullptr, fileRow, row, width);
    // The finished row is the one above for the next call. Its buffer has to be kept unchanged
    // until then, as the filters refer to it.
    std::swap(run.fileRow, run.previousRow);
    return kNoError;
}

// The host gets the whole image at the end. Until then a pixel of each row keeps it informed.
ResultCode PNGReadInterlacedRow(PNGGlobals& globals, const PNGPass& pass, int32_t row)
{
    FormatRecord& record = *globals.record;
    PNGGlobals::Run& run = globals.run;
    const int32_t width = ImageWidth(record);
    char* passRow = run.hostRow.Data();
    if (const ResultCode error = AskAbort(record))
        return error;
    if (const ResultCode error = ReadRow(globals, passRow, static_cast<int32_t>(pass.GetWidth(width))))
        return error;
    // For all planes of a pixel together, as they lie side by side.
    const int32_t pixelBits = record.depth == 1 ? 1 : record.columnBytes * 8;
    PNGSpreadPixels(pass, pixelBits, passRow, run.image.Data() + int64_t{row} * record.rowBytes, width);
    record.data = passRow;
    // The first pixel of passRow belongs to column xOrigin, so this area of one pixel fits the
    // data just set.
    SetArea(record, {row, pass.xOrigin, row + 1, pass.xOrigin + 1});
    return AdvanceState(record);
}

ResultCode ReadInterlaced(PNGGlobals& globals)
{
    FormatRecord& record = *globals.record;
    PNGGlobals::Run& run = globals.run;
    const int32_t width = ImageWidth(record);
    const int32_t height = ImageHeight(record);
    const int64_t rowCount = PNGInterlacedRows(width, height);
    int64_t rowsDone = 0;
    for (const PNGPass& pass : kPNGPasses) {
        // Each pass is filtered as an image of its own, with zeros above its first row. The last
        // row of the pass before must not remain here.
        std::memset(run.previousRow.Data(), 0, run.previousRow.Size());
        // A pass that starts right of the image has no rows in the file, not even bytes for
        // filters, so nothing may be read for it. In an image one pixel wide, that is so for the
        // second pass, which starts at column 4.
        for (int32_t row = pass.yOrigin; row < height && pass.xOrigin < width; row += pass.yStep) {
            if (const ResultCode error = PNGReadInterlacedRow(globals, pass, row))
                return error;
            ReportProgress(record, ++rowsDone, rowCount);
        }
    }
    record.data = run.image.Data();
    SetArea(record, {0, 0, height, width});
    return AdvanceState(record);
}

}  // namespace

ResultCode PNGStartImage(PNGGlobals& globals, const PNGChunk& imageData)
{
    FormatRecord& record = *globals.record;
    PNGGlobals::Run& run = globals.run;
    // Comes first, because HostRowBytes reads the record's depth and column bytes.
    DescribeImage(record, run.pixels, run.palette);
    const int64_t fileRowBytes = run.pixels.RowBytes(ImageWidth(record)) + 1;
    const int64_t hostRowBytes = HostRowBytes(record);
    const int64_t height = ImageHeight(record);
    // Refuses sizes that the rest of the file can't fill, before memory is taken for them. RGB
    // with 8 bits and 10000 by 10000 pixels needs 30001 * 10000 bytes, and 300010000 / 1032 means
    // that at least 290707 must be left.
    if (SizeOf({fileRowBytes, height}) / kLargestExpansion > run.file.Left())
        return kFormatCannotRead;
    // Both have the same size, since ReadRow swaps them.
    for (LentBuffer* row : {&run.fileRow, &run.previousRow}) {
        if (const ResultCode error = row->Allocate(record, fileRowBytes))
            return error;
    }
    if (const ResultCode error = run.imageReader.Start(imageData))
        return error;
    if (!OptionsOf(globals).isInterlaced)
        return run.bands.Allocate(record, hostRowBytes, RowOrder::TopDown);
    // Enough for every pass, as none is wider than the image.
    if (const ResultCode error = run.hostRow.Allocate(record, hostRowBytes))
        return error;
    if (const ResultCode error = run.image.Allocate(record, SizeOf({hostRowBytes, height})))
        return error;
    record.rowBytes = static_cast<int32_t>(hostRowBytes);
    record.data = run.image.Data();
    return kNoError;
}

ResultCode PNGReadContinue(PNGGlobals& globals)
{
    FormatRecord& record = *globals.record;
    const int32_t width = ImageWidth(record);
    const ResultCode result =
        OptionsOf(globals).isInterlaced
            ? ReadInterlaced(globals)
            : globals.run.bands.Read(record, [&](char* row) { return ReadRow(globals, row, width); });
    // Done after errors too, so that the record doesn't keep a pointer into the run's buffers.
    record.data = nullptr;
    return result;
}

ResultCode PNGReadFinish(PNGGlobals& globals)
{
    const PropertyProcs* properties = globals.record->propertyProcs;
    const LentHandle& copyright = globals.run.copyright;
    if (copyright && properties && properties->set) {
        properties->set(kHostSignature, "capt"_4cc, 0, 0, copyright.Get());
        properties->set(kHostSignature, "cpyr"_4cc, 0, 1, nullptr);
    }
    return kNoError;
}

}  // namespace Project

#include "formats/iff/byte_runs.h"
#include "formats/iff/globals.h"
#include "formats/iff/planes.h"

#include <algorithm>

namespace Project {

namespace {

void WriteColors(AIFFGlobals& globals)
{
    const FormatRecord& record = *globals.record;
    HostFile& file = globals.run.file;
    const int32_t count = 1 << FileOptionsOf(globals).bits;
    file.WriteBigEndian("CMAP"_4cc);
    file.WriteBigEndian(3 * count);
    for (int32_t index = 0; index < count; ++index) {
        uint8_t color[3] = {};
        if (record.imageMode == kMode_GrayScale) {
            std::fill_n(color, 3, static_cast<uint8_t>(index));
        } else if (record.imageMode == kMode_Bitmap) {
            std::fill_n(color, 3, static_cast<uint8_t>(index ? 0 : 255));
        } else if (index < globals.colors.count) {
            color[0] = record.redTable[index];
            color[1] = record.greenTable[index];
            color[2] = record.blueTable[index];
        }
        file.Write(color, 3);
    }
}

void AIFFWriteHeader(AIFFGlobals& globals)
{
    const AIFFOptions& options = FileOptionsOf(globals);
    HostFile& file = globals.run.file;
    const auto width = static_cast<uint16_t>(options.width);
    const auto height = static_cast<uint16_t>(options.height);
    file.WriteBigEndian("FORM"_4cc);
    file.WriteZeros(4);  // its size, known at the end
    file.WriteBigEndian("ILBM"_4cc);
    file.WriteBigEndian("BMHD"_4cc);
    file.WriteBigEndian(20);
    file.WriteBigEndian(width);
    file.WriteBigEndian(height);
    file.WriteZeros(4);  // position
    file.WriteByte(static_cast<uint8_t>(options.bits));
    file.WriteByte(0);  // no mask
    file.WriteByte(1);  // packed
    file.WriteZeros(3);
    file.WriteByte(1);  // square pixels
    file.WriteByte(1);
    file.WriteBigEndian(width);
    file.WriteBigEndian(height);
    if (options.bits <= 8)
        WriteColors(globals);
    file.WriteBigEndian("BODY"_4cc);
    file.WriteZeros(4);
    globals.run.bodyPosition = file.Position();
}

ResultCode AllocateRows(AIFFGlobals& globals)
{
    constexpr int32_t kWithoutTransparency = 3;  // the bit planes have no place for it
    FormatRecord& record = *globals.record;
    AIFFGlobals::Run& run = globals.run;
    const AIFFOptions& options = FileOptionsOf(globals);
    const bool isBitmap = options.bits == 1 && record.imageMode == kMode_Bitmap;
    SetInterleavedPlanes(record, options.bits == 24 ? 3 : 1);
    record.depth = isBitmap ? 1 : 8;
    record.transparencyMode = options.bits == 24 && TransparencyPlane(record) ? kWithoutTransparency : 0;
    run.planes = options.bits;
    run.planeRowBytes = AIFFPlaneRowBytes(options.width);
    if (const ResultCode error = run.planeRows.Allocate(record, run.planes * run.planeRowBytes))
        return error;
    const int64_t packedBytes = run.planes * AIFFLargestPackedRow(run.planeRowBytes);
    if (const ResultCode error = run.packedRow.Allocate(record, packedBytes))
        return error;
    return run.bands.Allocate(record,
                              isBitmap ? run.planeRowBytes : int64_t{record.columnBytes} * options.width,
                              RowOrder::TopDown);
}

// The planes of a row, in the buffer or where the host has put them.
const uint8_t* SplitRow(const AIFFGlobals& globals, uint8_t* pixels)
{
    const FormatRecord& record = *globals.record;
    const AIFFGlobals::Run& run = globals.run;
    const int32_t width = FileOptionsOf(globals).width;
    if (record.imageMode == kMode_Bitmap)
        return pixels;
    if (record.imageMode == kMode_IndexedColor)
        FitIndexes(globals.colors, globals.colors.count, pixels, width);
    for (int32_t first = 0; first < run.planes; first += 8)
        AIFFPixelsToPlanes({pixels + first / 8, record.columnBytes, width},
                           run.planeRows.Bytes() + first * run.planeRowBytes, run.planeRowBytes,
                           std::min(8, run.planes - first));
    return run.planeRows.Bytes();
}

}  // namespace

ResultCode AIFFWriteStart(AIFFGlobals& globals)
{
    AIFFGlobals::Run& run = globals.run;
    if (const ResultCode error = AIFFOptionsFromDocument(globals))
        return error;
    if (!run.file.OpenForWriting(*globals.record))
        return kFormatCannotRead;
    AIFFFitForm(globals);
    if (FileOptionsOf(globals).isTiled)
        return AIFFStartWritingTiles(globals);
    AIFFWriteHeader(globals);
    if (const ResultCode error = AllocateRows(globals))
        return error;
    run.bands.AskForFirst(*globals.record);
    return run.file.Error();
}

ResultCode AIFFWriteContinue(AIFFGlobals& globals)
{
    if (FileOptionsOf(globals).isTiled)
        return AIFFWriteTiles(globals);
    AIFFGlobals::Run& run = globals.run;
    return run.bands.Write(*globals.record, [&](char* row) {
        const uint8_t* planes = SplitRow(globals, reinterpret_cast<uint8_t*>(row));
        uint8_t* end = run.packedRow.Bytes();
        for (int32_t plane = 0; plane < run.planes; ++plane)
            end = AIFFPackByteRun1(planes + plane * run.planeRowBytes, run.planeRowBytes, end);
        return run.file.Write(run.packedRow.Data(), end - run.packedRow.Bytes());
    });
}

ResultCode AIFFWriteFinish(AIFFGlobals& globals)
{
    const AIFFGlobals::Run& run = globals.run;
    HostFile& file = globals.run.file;
    const int64_t end = file.Size();
    file.Seek(end);
    file.WriteZeros(end & 1);
    const auto size = static_cast<uint32_t>(file.Size() - 8);
    file.Seek(run.bodyPosition - 4);
    file.WriteBigEndian(static_cast<uint32_t>(end - run.bodyPosition));
    file.Seek(4);
    file.WriteBigEndian(size);
    return file.Close();
}

}  // namespace Project

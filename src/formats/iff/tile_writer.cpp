#include "formats/iff/globals.h"

#include <algorithm>
#include <cstring>

namespace Project {

namespace {

constexpr int32_t kTileSide = 64;
constexpr int64_t kTilePixels = kTileSide * kTileSide;

int32_t CountTiles(int32_t side)
{
    return (side + kTileSide - 1) / kTileSide;
}

void AIFFWriteTiledHeader(AIFFGlobals& globals, bool hasAlpha)
{
    const AIFFOptions& options = FileOptionsOf(globals);
    HostFile& file = globals.run.file;
    file.WriteBigEndian("FOR4"_4cc);
    file.WriteZeros(4);  // its size, known at the end
    file.WriteBigEndian("CIMG"_4cc);
    file.WriteBigEndian("TBHD"_4cc);
    file.WriteBigEndian(32);
    file.WriteBigEndian(options.width);
    file.WriteBigEndian(options.height);
    file.WriteBigEndian<uint16_t>(1);  // square pixels
    file.WriteBigEndian<uint16_t>(1);
    file.WriteBigEndian(hasAlpha ? 3 : 1);
    file.WriteBigEndian<uint16_t>(options.hasDeepSamples);
    file.WriteBigEndian(static_cast<uint16_t>(CountTiles(options.width) * CountTiles(options.height)));
    file.WriteBigEndian(1);  // packed
    file.WriteZeros(8);      // position
    file.WriteBigEndian("FOR4"_4cc);
    file.WriteZeros(4);
    globals.run.bodyPosition = file.Position();
    file.WriteBigEndian("TBMP"_4cc);
}

void AskForTile(AIFFGlobals& globals, int32_t left, int32_t lowest)
{
    FormatRecord& record = *globals.record;
    const AIFFOptions& options = FileOptionsOf(globals);
    AIFFTile& tile = globals.run.tile;
    tile = {left, lowest, std::min(left + kTileSide, options.width) - 1,
            std::min(lowest + kTileSide, options.height) - 1};
    SetArea(record, tile.AreaIn(options.height));
    record.rowBytes = tile.Width() * record.columnBytes;
}

// From left to right, then upwards. False after the last tile.
bool AskForNextTile(AIFFGlobals& globals)
{
    const AIFFOptions& options = FileOptionsOf(globals);
    const AIFFTile& tile = globals.run.tile;
    if (tile.right + 1 < options.width)
        AskForTile(globals, tile.right + 1, tile.lowest);
    else if (tile.highest + 1 < options.height)
        AskForTile(globals, 0, tile.highest + 1);
    else
        return false;
    return true;
}

// The host's white is 32768, the file's 65535.
void ConvertDeepRow(const uint8_t* pixels, uint8_t* samples, int64_t bytes)
{
    for (int64_t at = 0; at < bytes; at += 2) {
        uint16_t sample;
        std::memcpy(&sample, pixels + at, 2);
        const uint32_t value = (std::min<uint32_t>(sample, 32768) * 65535 + 16384) / 32768;
        samples[at] = static_cast<uint8_t>(value >> 8);
        samples[at + 1] = static_cast<uint8_t>(value);
    }
}

// From the host's rows into fileTile.
void ConvertTile(AIFFGlobals& globals, const AIFFPixelLayout& layout)
{
    const AIFFGlobals::Run& run = globals.run;
    const int64_t rowBytes = int64_t{run.tile.Width()} * layout.PixelBytes();
    const uint8_t* pixels = run.hostTile.Bytes() + run.tile.Height() * rowBytes;
    uint8_t* samples = run.fileTile.Bytes();
    for (int32_t row = 0; row < run.tile.Height(); ++row, samples += rowBytes) {
        pixels -= rowBytes;
        if (layout.sampleBytes == 2)
            ConvertDeepRow(pixels, samples, rowBytes);
        else
            std::copy_n(pixels, rowBytes, samples);
    }
}

int64_t PackTile(const AIFFGlobals::Run& run, const AIFFPixelLayout& layout)
{
    uint8_t plane[kTilePixels];
    uint8_t* end = run.packedTile.Bytes();
    for (int32_t i = 0; i < layout.PixelBytes(); ++i) {
        AIFFSplitBytePlane(run.fileTile.Bytes(), run.tile.Pixels(), layout, i, plane);
        end = AIFFPackTileRuns(plane, run.tile.Pixels(), end);
    }
    return end - run.packedTile.Bytes();
}

// What went wrong is for the user to read; the host learns only that it did.
ResultCode Fail(const AIFFGlobals& globals, const char* text)
{
    AIFFReportError(globals, text);
    return kWriteError;
}

constexpr char kTileFailure[] = "$$$/private/AIFF/WriteErr4=File Write Error in tile data";

// Packed unless that makes it larger. A reader sees it by the size.
ResultCode WriteTile(AIFFGlobals& globals)
{
    const AIFFGlobals::Run& run = globals.run;
    HostFile& file = globals.run.file;
    const AIFFPixelLayout layout = {run.colorPlanes, globals.record->depth / 8};
    ConvertTile(globals, layout);
    const int64_t unpackedBytes = run.tile.Pixels() * layout.PixelBytes();
    const int64_t packedBytes = PackTile(run, layout);
    const bool isPacked = packedBytes < unpackedBytes;
    const int64_t bytes = std::min(packedBytes, unpackedBytes);
    file.WriteBigEndian("RGBA"_4cc);
    file.WriteBigEndian(static_cast<uint32_t>(bytes + 8));
    for (const int32_t bound : {run.tile.left, run.tile.lowest, run.tile.right, run.tile.highest})
        file.WriteBigEndian(static_cast<uint16_t>(bound));
    if (file.Error())
        return Fail(globals, kTileFailure);
    if (file.Write(isPacked ? run.packedTile.Data() : run.fileTile.Data(), bytes))
        return Fail(globals, isPacked ? kTileFailure : "$$$/private/AIFF/Err10=File write error in RGBA");
    file.WriteZeros(-bytes & 3);
    return file.Error() ? Fail(globals, "$$$/private/AIFF/Err11=File write error in padding") : kNoError;
}

}  // namespace

ResultCode AIFFStartWritingTiles(AIFFGlobals& globals)
{
    FormatRecord& record = *globals.record;
    AIFFGlobals::Run& run = globals.run;
    const bool hasAlpha = HasAlpha(record);
    AIFFWriteTiledHeader(globals, hasAlpha);
    run.colorPlanes = hasAlpha ? 4 : 3;
    record.depth = FileOptionsOf(globals).hasDeepSamples ? 16 : 8;
    record.transparencyMode = 0;
    AIFFSetTilePlanes(record, {run.colorPlanes, record.depth / 8});
    const int64_t tileBytes = kTilePixels * record.columnBytes;
    if (const ResultCode error = run.hostTile.Allocate(record, tileBytes))
        return error;
    if (const ResultCode error = run.fileTile.Allocate(record, tileBytes))
        return error;
    if (const ResultCode error = run.packedTile.Allocate(record, 2 * tileBytes))
        return error;
    record.data = run.hostTile.Data();
    AskForTile(globals, 0, 0);
    return run.file.Error();
}

ResultCode AIFFWriteTiles(AIFFGlobals& globals)
{
    FormatRecord& record = *globals.record;
    const AIFFTile& tile = globals.run.tile;
    while (true) {
        if (tile.left == 0) {
            if (const ResultCode error = AskAbort(record))
                return error;
            ReportProgress(record, tile.lowest, FileOptionsOf(globals).height);
        }
        if (const ResultCode error = WriteTile(globals))
            return error;
        if (!AskForNextTile(globals))
            break;
        if (const ResultCode error = AdvanceState(record))
            return error == kUserCancelled ? error : Fail(globals, kTileFailure);
    }
    record.data = nullptr;
    return kNoError;
}

}  // namespace Project

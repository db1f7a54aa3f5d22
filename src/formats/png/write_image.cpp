/*
 * Writes a PNG from pixels that the host supplies. PNGWriteStart puts out the signature and the
 * leading chunks and gets the filter, the compressor and the row buffers ready; PNGWriteContinue
 * passes the rows through the filter into the image writer; PNGWriteFinish closes the data and the
 * file. They share globals.run, so they have to be called in that order. Plain images arrive in
 * bands, interlaced ones row by row through AdvanceState.
 */
#include "formats/png/globals.h"

namespace Project {

using namespace Velmar;

namespace {

// A row of the image or of a pass, with so many pixels.
ResultCode WriteRow(PNGGlobals& globals, const char* row, int32_t width)
{
    // The extra byte is the filter type that PNG puts before each row: 100 pixels of 8-bit RGB
    // make 301 bytes.
    PNGGlobals::Run& run = globals.run;
    PNGStoreRow(run.pixels, row, run.rowFilter.Row(), width);
    return run.imageWriter.Write(run.file, run.rowFilter.PNGFilterRow(), run.pixels.RowBytes(width) + 1);
}

// The host gives whole rows, some of them in several passes.
ResultCode PNGWriteInterlaced(PNGGlobals& globals)
{
    FormatRecord& record = *globals.record;
    PNGGlobals::Run& run = globals.run;
    const int32_t width = ImageWidth(record);
    const int32_t height = ImageHeight(record);
    const int64_t rowCount = PNGInterlacedRows(width, height);
    int64_t rowsDone = 0;
    for (const PNGPass& pass : kPNGPasses) {
        // A narrow image can leave a pass without columns. Such a pass writes nothing at all, not
        // even filter bytes, so its rows are skipped.
        const auto passWidth = static_cast<int32_t>(pass.GetWidth(width));
        run.rowFilter.StartPass(run.pixels.RowBytes(passWidth));
        for (int32_t row = pass.yOrigin; row < height && passWidth > 0; row += pass.yStep) {
            if (const ResultCode error = AskAbort(record))
                return error;
            // The area has to be set before AdvanceState, which has the host fill hostRow with the
            // full row. The pass then picks its pixels out of it.
            SetArea(record, {row, 0, row + 1, width});
            ReportProgress(record, ++rowsDone, rowCount);
            if (const ResultCode error = AdvanceState(record))
                return error;
            PNGGatherPixels(pass, run.pixels.PixelBits(), run.hostRow.Data(), run.passRow.Data(), width);
            if (const ResultCode error = WriteRow(globals, run.passRow.Data(), passWidth))
                return error;
        }
    }
    return kNoError;
}

ResultCode StartRows(PNGGlobals& globals, int64_t rowBytes)
{
    FormatRecord& record = *globals.record;
    PNGGlobals::Run& run = globals.run;
    if (!OptionsOf(globals).isInterlaced) {
        if (const ResultCode error = run.bands.Allocate(record, rowBytes, RowOrder::TopDown))
            return error;
        run.bands.AskForFirst(record);
        return kNoError;
    }
    // Both buffers hold a full row, since a pass is never wider than the image.
    for (LentBuffer* row : {&run.hostRow, &run.passRow}) {
        if (const ResultCode error = row->Allocate(record, rowBytes))
            return error;
    }
    // The host writes to the same buffer throughout, so PNGWriteInterlaced moves just the area.
    record.rowBytes = static_cast<int32_t>(rowBytes);
    record.data = run.hostRow.Data();
    SetArea(record, {0, 0, 1, ImageWidth(record)});
    return kNoError;
}

}  // namespace

ResultCode PNGWriteStart(PNGGlobals& globals)
{
    FormatRecord& record = *globals.record;
    PNGGlobals::Run& run = globals.run;
    if (!CanExchangeBands(record))
        return kHostLacksCapability;
    if (const ResultCode error = PNGOptionsFromDocument(record, run.pixels))
        return error;
    if (!run.file.OpenForWriting(record))
        return kIoError;
    run.file.Write(kPNGSignature, sizeof(kPNGSignature));
    if (const ResultCode error = PNGWriteChunks(globals))
        return error;

    const PNGOptions& options = OptionsOf(globals);
    const int64_t rowBytes = run.pixels.RowBytes(ImageWidth(record));
    // Samples of 16 bits take two bytes in the host's buffer.
    SetInterleavedPlanes(record, run.pixels.Channels(), run.pixels.bitDepth == 16 ? 2 : 1);
    if (const ResultCode error = run.imageWriter.Start(run.file, options.compressionLevel))
        return error;
    if (const ResultCode error =
            run.rowFilter.Start(record, rowBytes, run.pixels.PixelBytes(), options.filterChoice))
        return error;
    return StartRows(globals, rowBytes);
}

ResultCode PNGWriteContinue(PNGGlobals& globals)
{
    FormatRecord& record = *globals.record;
    PNGGlobals::Run& run = globals.run;
    const int32_t width = ImageWidth(record);
    const ResultCode result =
        OptionsOf(globals).isInterlaced
            ? PNGWriteInterlaced(globals)
            : run.bands.Write(record, [&](const char* row) { return WriteRow(globals, row, width); });
    // A null pointer tells the host that no more rows are wanted, after a failure too. The
    // compressed stream is finished only if the rows succeeded.
    record.data = nullptr;
    return result ? result : run.imageWriter.Finish(run.file);
}

ResultCode PNGWriteFinish(PNGGlobals& globals)
{
    HostFile& file = globals.run.file;
    // The open image data chunk has to end before the empty IEND chunk, which must be the last.
    globals.run.imageWriter.EndChunk(file);
    PNGChunkWriter("IEND"_4cc).WriteTo(file);
    return file.Close();
}

}  // namespace Project

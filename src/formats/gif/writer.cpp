#include "formats/gif/globals.h"

#include <algorithm>
#include <bit>

namespace Project {

namespace {

bool IsInterlaced(const GIFGlobals& globals)
{
    return FileOptionsOf(globals).isInterlaced && globals.record->imageHeight > 4;
}

void WriteColorTable(GIFGlobals& globals)
{
    const FormatRecord& record = *globals.record;
    HostFile& file = globals.run.file;
    for (int32_t i = 0; i < globals.run.colorCount; ++i) {
        if (record.imageMode == kMode_IndexedColor) {
            file.WriteByte(record.redTable[i]);
            file.WriteByte(record.greenTable[i]);
            file.WriteByte(record.blueTable[i]);
            continue;
        }
        const auto level = static_cast<uint8_t>(record.imageMode == kMode_GrayScale ? i : i ? 0 : 255);
        for (int32_t channel = 0; channel < 3; ++channel)
            file.WriteByte(level);
    }
    file.WriteZeros(3 * ((1 << globals.run.bits) - globals.run.colorCount));
}

void GIFWriteHeader(GIFGlobals& globals)
{
    const FormatRecord& record = *globals.record;
    GIFGlobals::Run& run = globals.run;
    HostFile& file = run.file;
    file.Write("GIF89a", 6);
    file.WriteLittleEndian(record.imageWidth);
    file.WriteLittleEndian(record.imageHeight);
    file.WriteByte(static_cast<uint8_t>(0x80 | (run.bits - 1) << 4 | (run.bits - 1)));
    file.WriteZeros(2);  // the background's index, and square pixels
    WriteColorTable(globals);
    if (record.transparentIndex >= 0 && record.transparentIndex <= 255) {
        const uint8_t control[] = {kGIF_Extension,
                                   kGIF_GraphicControl,
                                   4,
                                   1,
                                   0,
                                   0,
                                   static_cast<uint8_t>(record.transparentIndex),
                                   0};
        file.Write(control, std::size(control));
    }
    file.WriteByte(kGIF_Image);
    file.WriteZeros(4);  // its position on the screen
    file.WriteLittleEndian(record.imageWidth);
    file.WriteLittleEndian(record.imageHeight);
    file.WriteByte(IsInterlaced(globals) ? kGIF_Interlaced : 0);
}

void AskForRow(GIFGlobals& globals)
{
    FormatRecord& record = *globals.record;
    const int32_t place = globals.run.rowsDone;
    const int32_t row = IsInterlaced(globals) ? GIFInterlacedRow(place, record.imageHeight) : place;
    SetArea(record, {row, 0, row + 1, record.imageWidth});
}

// The host's row with a byte for each pixel. Indexes behind the colour table's end wrap.
void ReadIndexes(GIFGlobals& globals)
{
    const uint8_t* row = globals.run.buffer.Bytes();
    const bool isBitmap = globals.record->depth == 1;
    const auto mask = static_cast<uint8_t>((1 << globals.run.bits) - 1);
    WorkBuffer<uint8_t>& indexes = globals.run.indexes;
    for (int64_t i = 0; i < indexes.Count(); ++i)
        indexes[i] = isBitmap ? row[i / 8] >> (7 - i % 8) & 1 : row[i] & mask;
}

}  // namespace

ResultCode GIFPrepareWriteOptions(GIFGlobals& globals)
{
    FormatRecord& record = *globals.record;
    GIFGlobals::Run& run = globals.run;
    switch (record.imageMode) {
    case kMode_Bitmap:
        run.colorCount = 2;
        break;
    case kMode_GrayScale:
        run.colorCount = 256;
        break;
    case kMode_IndexedColor:
        run.colorCount = std::clamp(record.colorTableSize, 2, 256);
        break;
    default:
        return kFormatBadParameters;
    }
    run.bits = std::bit_width(run.colorCount - 1u);
    return CreateOptions<GIFOptions>(record);
}

ResultCode GIFStartWriting(GIFGlobals& globals)
{
    constexpr int32_t kLeastCodeSize = 2;
    FormatRecord& record = *globals.record;
    GIFGlobals::Run& run = globals.run;
    if (!CanExchangeBands(record))
        return kHostLacksCapability;
    if (const ResultCode error = GIFPrepareWriteOptions(globals))
        return error;
    if (!run.file.OpenForWriting(record))
        return kOutOfMemory;
    GIFWriteHeader(globals);

    const bool isBitmap = record.imageMode == kMode_Bitmap;
    SetInterleavedPlanes(record, 1);
    record.depth = isBitmap ? 1 : 8;
    record.rowBytes = isBitmap ? (record.imageWidth + 15) / 16 * 2 : record.imageWidth;
    if (const ResultCode error = run.indexes.Allocate(record.imageWidth))
        return error;
    if (const ResultCode error = run.buffer.Allocate(record, record.rowBytes))
        return error;
    record.data = run.buffer.Data();
    AskForRow(globals);

    const int32_t codeSize = std::max(run.bits, kLeastCodeSize);
    run.file.WriteByte(static_cast<uint8_t>(codeSize));
    run.encoder.Start(run.file, codeSize);
    return run.file.Error();
}

ResultCode GIFEncodeImage(GIFGlobals& globals)
{
    FormatRecord& record = *globals.record;
    GIFGlobals::Run& run = globals.run;
    while (true) {
        if (const ResultCode error = AskAbort(record))
            return error;
        ReadIndexes(globals);
        run.encoder.Encode(run.indexes.Data(), record.imageWidth);
        if (run.file.Error())
            return run.file.Error();
        ReportProgress(record, ++run.rowsDone, record.imageHeight);
        if (run.rowsDone >= record.imageHeight)
            break;
        AskForRow(globals);
        if (const ResultCode error = AdvanceState(record))
            return error;
    }
    record.data = nullptr;
    return kNoError;
}

ResultCode GIFFinishWriting(GIFGlobals& globals)
{
    GIFGlobals::Run& run = globals.run;
    run.encoder.Finish();
    run.file.WriteByte(kGIF_Trailer);
    return run.file.Close();
}

}  // namespace Project

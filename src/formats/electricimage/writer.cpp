#include "formats/electricimage/globals.h"

#include <bit>
#include <cstring>

namespace Project {

namespace {

constexpr int64_t kHeaderBytes = 38;  // of the file and its frame
constexpr int64_t kDataSizeOffset = 30;

void WriteHeader(ElectricImageGlobals& globals)
{
    constexpr uint16_t kVersion = 5;
    const FormatRecord& record = *globals.record;
    const ElectricImageFrame& frame = globals.run.frame;
    HostFile& file = globals.run.file;
    file.WriteBigEndian(kVersion);
    file.WriteBigEndian(uint32_t{1});  // frame
    file.WriteZeros(8);
    file.WriteBigEndian(record.imageHeight);
    file.WriteBigEndian(record.imageWidth);
    file.WriteByte(frame.colorBits);
    file.WriteByte(frame.type);
    file.WriteZeros(4);
    file.WriteBigEndian(record.imageHeight);
    file.WriteBigEndian(record.imageWidth);
    file.WriteByte(frame.packing);
    file.WriteByte(frame.alphaBits);
    file.WriteZeros(4);  // the size of the data, known at the end
    file.WriteBigEndian(frame.colorCount);
    file.WriteZeros(2);
    for (int32_t i = 0; i < frame.colorCount; ++i) {
        const uint8_t color[] = {record.redTable[i], record.greenTable[i], record.blueTable[i]};
        file.Write(color, sizeof(color));
    }
}

// Alpha comes first in the file, and last from the host.
void MoveAlpha(char* row, int32_t width)
{
    for (char* pixel = row; pixel < row + 4 * int64_t{width}; pixel += 4) {
        uint32_t value = 0;
        std::memcpy(&value, pixel, 4);
        value = std::rotl(value, 8);
        std::memcpy(pixel, &value, 4);
    }
}

}  // namespace

ResultCode ElectricImageWriteStart(ElectricImageGlobals& globals)
{
    FormatRecord& record = *globals.record;
    ElectricImageGlobals::Run& run = globals.run;
    ElectricImageFrame& frame = run.frame;
    if (!CanExchangeBands(record))
        return kHostLacksCapability;
    frame.packing = 1;
    if (record.imageMode == kMode_GrayScale || record.imageMode == kMode_IndexedColor) {
        frame.colorBits = 8;
        frame.type = ElectricImageFrame::kIndexes;
        frame.colorCount = 256;
    } else if (record.imageMode == kMode_RGBColor) {
        frame.colorBits = 24;
        frame.alphaBits = record.planes > 3 ? 8 : 0;
        frame.colorCount = 1;
    } else {
        return kFormatBadParameters;
    }
    if (!run.file.OpenForWriting(record))
        return kFormatCannotRead;
    WriteHeader(globals);
    if (const ResultCode error = run.file.Error())
        return ElectricImageReportError(globals, "$$$/private/EI/Err8=File error, writing header", error);
    SetInterleavedPlanes(record, frame.PixelBits() / 8);
    if (const ResultCode error =
            run.bands.Allocate(record, int64_t{record.columnBytes} * record.imageWidth, RowOrder::TopDown))
        return error;
    run.bands.AskForFirst(record);
    return kNoError;
}

ResultCode ElectricImageWriteContinue(ElectricImageGlobals& globals)
{
    FormatRecord& record = *globals.record;
    ElectricImageGlobals::Run& run = globals.run;
    std::vector<char> packets;
    return run.bands.Write(record, [&](char* row) {
        const int32_t pixelBytes = run.frame.PixelBits() / 8;
        if (run.frame.alphaBits)
            MoveAlpha(row, record.imageWidth);
        packets.clear();
        EncodePackets(row, record.imageWidth, pixelBytes, PacketMark::Differs, packets);
        if (const ResultCode error = run.file.Write(packets.data(), packets.size()))
            return ElectricImageReportError(globals, "$$$/private/EI/Err13=File error, writing run value",
                                            error);
        return ResultCode{kNoError};
    });
}

ResultCode ElectricImageWriteFinish(ElectricImageGlobals& globals)
{
    HostFile& file = globals.run.file;
    const int64_t dataSize = file.Size() - kHeaderBytes - 3 * globals.run.frame.colorCount;
    file.Seek(kDataSizeOffset);
    file.WriteBigEndian(static_cast<uint32_t>(dataSize));
    if (const ResultCode error = file.Close())
        return ElectricImageReportError(globals, "$$$/private/EI/Err21=File error, writing frame", error);
    return kNoError;
}

}  // namespace Project

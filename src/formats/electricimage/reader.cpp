#include "formats/common/palette.h"
#include "formats/electricimage/globals.h"

#include <algorithm>
#include <cstring>

namespace Project {

namespace {

ElectricImageFrame ReadFrameHeader(HostFile& file)
{
    ElectricImageFrame frame;
    file.Skip(12);  // the size stands here, too, but the area counts
    frame.colorBits = file.ReadByte();
    frame.type = file.ReadByte();
    frame.area.top = file.ReadBigEndian<int16_t>();
    frame.area.left = file.ReadBigEndian<int16_t>();
    frame.area.bottom = file.ReadBigEndian<int16_t>();
    frame.area.right = file.ReadBigEndian<int16_t>();
    frame.packing = file.ReadByte();
    frame.alphaBits = file.ReadByte();
    frame.dataSize = file.ReadBigEndian<uint32_t>();
    frame.colorCount = file.ReadBigEndian<uint16_t>();
    file.Skip(2);
    return frame;
}

ResultCode ChooseFrame(ElectricImageGlobals& globals, uint32_t frameCount, int32_t& number)
{
    const FormatRecord& record = *globals.record;
    if (frameCount == 1 || record.openForPreview || IsSilent(record))
        return kNoError;
    if (const ResultCode error = RunElectricImageFormatDialog(globals, frameCount, number))
        return error;
    return number < 1 || static_cast<uint32_t>(number) > frameCount ? kFormatBadParameters : kNoError;
}

ResultCode FindFrame(ElectricImageGlobals& globals)
{
    constexpr int32_t kLatestVersion = 255;
    HostFile& file = globals.run.file;
    const auto version = file.ReadBigEndian<uint16_t>();
    const auto frameCount = file.ReadBigEndian<uint32_t>();
    if (file.Error() || version > kLatestVersion || frameCount == 0)
        return kFormatCannotRead;
    int32_t number = 1;
    if (const ResultCode error = ChooseFrame(globals, frameCount, number))
        return error;
    for (; number > 1; --number) {
        const ElectricImageFrame frame = ReadFrameHeader(file);
        file.Skip(int64_t{frame.dataSize} + 3 * frame.colorCount);
        if (file.Error() || file.Left() < 0)
            return ElectricImageReportError(
                globals, "$$$/private/EI/Err1=File error while skipping unread frames", kFormatCannotRead);
    }
    globals.run.frame = ReadFrameHeader(file);
    return file.Error() ? kFormatCannotRead : kNoError;
}

bool IsKnownPixel(const ElectricImageFrame& frame)
{
    if (frame.type == ElectricImageFrame::kDepths)
        return frame.PixelBits() == 32;
    if (frame.alphaBits)
        return frame.colorBits == 24;
    switch (frame.colorBits) {
    case 1:
    case 2:
    case 4:
    case 8:
    case 16:
    case 24:
    case 32:
        return true;
    default:
        return false;
    }
}

ResultCode CheckFrame(const ElectricImageGlobals& globals)
{
    const ElectricImageFrame& frame = globals.run.frame;
    const auto refuse = [&](const char* text) {
        return ElectricImageReportError(globals, text, kFormatCannotRead);
    };
    if (frame.type > ElectricImageFrame::kDepths || frame.dataSize == 0)
        return kFormatCannotRead;
    if (frame.packing > 1)
        return refuse("$$$/private/EI/Err2=Unknown frame packing, contact author");
    if (frame.alphaBits != 0 && frame.alphaBits != 8)
        return refuse("$$$/private/EI/Err3=Unknown alpha depth, contact author");
    if (!IsKnownPixel(frame))
        return refuse("$$$/private/EI/Err4=Unknown bit depth, contact author");
    return kNoError;
}

void ReadColorTable(ElectricImageGlobals& globals)
{
    FormatRecord& record = *globals.record;
    HostFile& file = globals.run.file;
    const int32_t count = globals.run.frame.colorCount;
    for (int32_t i = 0; i < 256; ++i) {
        uint8_t color[3] = {};
        if (i < count)
            file.Read(color, 3);
        SetColor(record, i, color[0], color[1], color[2]);
    }
    file.Skip(3 * std::max(count - 256, 0));
    record.colorTableSize = std::clamp(count, 1, 256);
}

// Of the nearest and the farthest pixel. Where they are too close, the frame itself tells.
void ReadDepthRange(ElectricImageGlobals::Run& run)
{
    constexpr float kLeast = 0.000001f;
    float limits[2] = {};
    run.file.Skip(4);
    run.file.Read(limits, sizeof(limits));
    if (limits[1] - limits[0] >= kLeast) {
        run.depths.Add(limits[0]);
        run.depths.Add(limits[1]);
    }
}

void DescribeImage(ElectricImageGlobals& globals)
{
    FormatRecord& record = *globals.record;
    const ElectricImageFrame& frame = globals.run.frame;
    const int32_t bits = frame.PixelBits();
    record.depth = 8;
    record.planes = 1;
    if (frame.type == ElectricImageFrame::kDepths) {
        record.imageMode = kMode_GrayScale;
        SetInterleavedPlanes(record, 1);
    } else if (bits <= 8) {
        record.imageMode = kMode_IndexedColor;
        SetInterleavedPlanes(record, 1);
    } else if (bits < 32) {
        record.imageMode = kMode_RGBColor;
        record.planes = 3;
        SetInterleavedPlanes(record, 3);
    } else {
        record.imageMode = kMode_RGBColor;
        record.planes = 4;
        SetInterleavedPlanes(record, 4, 1, {3, 0, 1, 2});
    }
    SetResolution(record, 72 * kFixedOne);
}

// Goes back to the frame's first row.
void StartRows(ElectricImageGlobals::Run& run)
{
    const int32_t pixelBytes = std::max(run.frame.PixelBits() / 8, 1);
    run.file.Seek(run.dataPosition);
    run.packets = PacketReader(PacketMark::Differs, pixelBytes);
}

// Into the run's buffer.
ResultCode ElectricImageDecodeRow(ElectricImageGlobals& globals)
{
    ElectricImageGlobals::Run& run = globals.run;
    uint8_t* row = run.fileRow.Data();
    const int64_t bytes = run.fileRow.Count();
    const int32_t pixelBytes = std::max(run.frame.PixelBits() / 8, 1);
    if (run.frame.packing)
        run.packets.DecodeRow(run.file, reinterpret_cast<char*>(row),
                              static_cast<int32_t>(bytes / pixelBytes));
    else
        run.file.Read(row, bytes);
    if (const ResultCode error = run.file.Error())
        return ElectricImageReportError(globals, "$$$/private/EI/Err23=RLE Decompression error", error);
    return kNoError;
}

float DepthAt(const uint8_t* row, int32_t column)
{
    float depth = 0;
    std::memcpy(&depth, row + column * sizeof(depth), sizeof(depth));
    return depth;
}

ResultCode MeasureDepths(ElectricImageGlobals& globals)
{
    ElectricImageGlobals::Run& run = globals.run;
    const FormatRecord& record = *globals.record;
    for (int32_t row = 0; row < record.imageHeight; ++row) {
        if (const ResultCode error = AskAbort(record))
            return error;
        if (const ResultCode error = ElectricImageDecodeRow(globals))
            return error;
        for (int32_t column = 0; column < record.imageWidth; ++column)
            run.depths.Add(DepthAt(run.fileRow.Data(), column));
    }
    StartRows(run);
    return kNoError;
}

// Five bits for each channel.
void ExpandColor(const uint8_t* from, uint8_t* to)
{
    const int32_t color = from[0] | from[1] << 8;
    for (int32_t channel = 0; channel < 3; ++channel) {
        const int32_t level = color >> (10 - 5 * channel) & 31;
        to[channel] = static_cast<uint8_t>(level << 3 | level >> 2);
    }
}

void ConvertRow(const ElectricImageGlobals::Run& run, int32_t width, uint8_t* to)
{
    const uint8_t* from = run.fileRow.Data();
    const int32_t bits = run.frame.PixelBits();
    if (run.frame.type == ElectricImageFrame::kDepths) {
        for (int32_t column = 0; column < width; ++column)
            to[column] = run.depths.LevelOf(DepthAt(from, column));
    } else if (bits < 8) {
        for (int32_t column = 0; column < width; ++column) {
            const int32_t first = column * bits;
            to[column] = from[first / 8] >> (8 - bits - first % 8) & ((1 << bits) - 1);
        }
    } else if (bits == 16) {
        for (int32_t column = 0; column < width; ++column)
            ExpandColor(from + 2 * column, to + 3 * column);
    } else {
        std::memcpy(to, from, run.fileRow.Count());
    }
}

}  // namespace

ResultCode ElectricImageReadStart(ElectricImageGlobals& globals)
{
    FormatRecord& record = *globals.record;
    ElectricImageGlobals::Run& run = globals.run;
    if (!CanExchangeBands(record))
        return kHostLacksCapability;
    if (!run.file.OpenForReading(record))
        return kFormatCannotRead;
    if (const ResultCode error = FindFrame(globals))
        return error;
    if (const ResultCode error = CheckFrame(globals))
        return error;
    const int32_t height = run.frame.area.bottom - run.frame.area.top;
    const int32_t width = run.frame.area.right - run.frame.area.left;
    if (std::min(width, height) < 1 || std::max(width, height) > std::numeric_limits<int16_t>::max())
        return kFormatCannotRead;
    if (run.frame.type == ElectricImageFrame::kDepths)
        ReadDepthRange(run);
    else
        ReadColorTable(globals);
    if (const ResultCode error = run.file.Error())
        return error;
    run.dataPosition = run.file.Position();
    DescribeImage(globals);
    SetImageSize(record, width, height);
    StartRows(run);
    if (const ResultCode error = run.fileRow.Allocate((int64_t{run.frame.PixelBits()} * width + 7) / 8))
        return error;
    return run.bands.Allocate(record, int64_t{record.planes} * width, RowOrder::TopDown);
}

ResultCode ElectricImageReadContinue(ElectricImageGlobals& globals)
{
    ElectricImageGlobals::Run& run = globals.run;
    FormatRecord& record = *globals.record;
    if (run.frame.type == ElectricImageFrame::kDepths && run.depths.IsEmpty()) {
        if (const ResultCode error = MeasureDepths(globals))
            return error;
    }
    return run.bands.Read(record, [&](char* row) {
        if (const ResultCode error = ElectricImageDecodeRow(globals))
            return error;
        ConvertRow(run, record.imageWidth, reinterpret_cast<uint8_t*>(row));
        return ResultCode{kNoError};
    });
}

}  // namespace Project

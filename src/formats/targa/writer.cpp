/*
 * Writes Targa files and estimates their size. ChooseLayout settles type, depth and packing for
 * both the estimate and the save, so the two agree. TargaWriteStart writes the header and the map
 * and asks for the first band; TargaWriteContinue converts and writes the rows, from the bottom
 * up, and adds the footer; TargaWriteFinish closes the file. What the later steps need of the
 * layout is kept in globals.run.
 */
#include "formats/common/alpha.h"
#include "formats/targa/globals.h"

#include <algorithm>
#include <cstring>

namespace Project {

namespace {

constexpr int64_t kDirectoryBytes = 14;  // of one entry, with two bytes of padding

// How a picture is stored, by its mode and the accepted options.
struct Layout {
    uint8_t imageType;
    int32_t bitsPerPixel;
    bool isRunLength;

    int64_t MapBytes() const { return imageType == kTarga_Indexed ? 256 * 3 : 0; }
};

ResultCode ChooseLayout(FormatRecord& record, Layout& layout)
{
    if (const ResultCode error = CreateOptions<TargaOptions>(record))
        return error;
    auto& options = OptionsOf<TargaOptions>(record);
    switch (record.imageMode) {
    case kMode_GrayScale:
        layout = {kTarga_Grey, 8, options.isRunLength};
        return kNoError;
    case kMode_IndexedColor:
        layout = {kTarga_Indexed, 8, options.isRunLength};
        return kNoError;
    case kMode_RGBColor:
        // A depth chosen for another kind of picture isn't kept: three planes give 24 bits, four
        // or more 32.
        if (!IsStillChosen<TargaOptions>(record))
            options.bitsPerPixel = std::min(record.planes * 8, 32);
        layout = {kTarga_Color, options.bitsPerPixel, options.isRunLength};
        return kNoError;
    default:
        return kFormatBadParameters;
    }
}

bool HasImageResources(const FormatRecord& record)
{
    return record.imageResources && record.imageResourcesSize > 0;
}

void TargaWriteHeader(HostFile& file, const FormatRecord& record, const Layout& layout)
{
    const bool hasMap = layout.imageType == kTarga_Indexed;
    file.WriteByte(0);
    file.WriteByte(hasMap);
    // A run-length colour picture gets type 2 + 8 = 10.
    file.WriteByte(layout.imageType + (layout.isRunLength ? kTarga_RunLength : 0));
    file.WriteLittleEndian<uint16_t>(0);
    file.WriteLittleEndian<uint16_t>(hasMap ? 256 : 0);
    file.WriteByte(hasMap ? 24 : 0);
    file.WriteZeros(4);
    file.WriteLittleEndian(record.imageWidth);
    file.WriteLittleEndian(record.imageHeight);
    file.WriteByte(static_cast<uint8_t>(layout.bitsPerPixel));
    // The bits for the row and column order stay clear, which means bottom-up and left to right.
    // That has to match the RowOrder given to the bands.
    file.WriteByte(layout.bitsPerPixel == 16 ? 1 : layout.bitsPerPixel == 32 ? 8 : 0);  // attribute bits
    // Runs backwards, since the host's table is in the reverse order and the pixels are inverted
    // on writing. Entries are stored as blue, green, red.
    for (int32_t index = 255; index >= 0 && hasMap; --index) {
        file.WriteByte(record.blueTable[index]);
        file.WriteByte(record.greenTable[index]);
        file.WriteByte(record.redTable[index]);
    }
}

// The resources are a part of the developer area.
void TargaWriteFooter(HostFile& file, const FormatRecord& record)
{
    // Taken before anything is written, as the directory begins right behind the pixels. The
    // footer repeats it, with 0 for no directory.
    const int64_t directory = HasImageResources(record) ? file.Position() : 0;
    if (directory) {
        file.WriteLittleEndian<uint16_t>(1);
        file.WriteLittleEndian(kTargaResourcesTag);
        // The resources follow the directory: 2 bytes of count, 2 of tag, 4 of offset, 4 of size
        // and 2 of padding make 14.
        file.WriteLittleEndian(static_cast<uint32_t>(directory + kDirectoryBytes));
        file.WriteLittleEndian(record.imageResourcesSize);
        file.WriteZeros(2);
        file.Write(*record.imageResources, record.imageResourcesSize);
    }
    file.WriteLittleEndian<uint32_t>(0);  // no extension area
    file.WriteLittleEndian(static_cast<uint32_t>(directory));
    // The size includes the closing zero: 18 bytes, which with the two offsets make the 26 of the
    // footer.
    file.Write(kTargaSignature, sizeof(kTargaSignature));
}

// The highest bit is set where the picture is opaque, as it is everywhere without a fourth plane.
template <int32_t planes>
void NarrowRow(const char* from, char* to, int32_t width)
{
    // Keeps the top bits of a sample: 200 in five bits is 200 >> 3 = 25. The cast to unsigned
    // keeps samples from 128 up from being shifted as negative numbers. A fourth plane counts as
    // opaque from 128 on.
    const auto highest = [](char sample, int32_t bits) { return static_cast<uint8_t>(sample) >> (8 - bits); };
    for (int32_t column = 0; column < width; ++column, from += planes, to += 2) {
        const int32_t opaque = planes == 4 ? highest(from[3], 1) : 1;
        // The host delivers blue first, so from[2] is red and goes to the higher bits.
        const auto pixel = static_cast<uint16_t>(opaque << 15 | highest(from[2], 5) << 10 |
                                                 highest(from[1], 5) << 5 | highest(from[0], 5));
        std::memcpy(to, &pixel, sizeof(pixel));
    }
}

}  // namespace

ResultCode TargaEstimate(TargaGlobals& globals)
{
    FormatRecord& record = *globals.record;
    Layout layout;
    if (const ResultCode error = ChooseLayout(record, layout))
        return error;
    const int64_t pixelBytes = layout.bitsPerPixel / 8;
    const int64_t resources = HasImageResources(record) ? kDirectoryBytes + record.imageResourcesSize : 0;
    // Counts the pixels as raw even if they will be run-length encoded, because the packed size
    // isn't known before the rows are there.
    StoreEstimate(record, kTargaHeaderBytes + layout.MapBytes() +
                              SizeOf({record.imageWidth, record.imageHeight, pixelBytes}) + resources +
                              kTargaFooterBytes);
    return kNoError;
}

ResultCode TargaWriteStart(TargaGlobals& globals)
{
    FormatRecord& record = *globals.record;
    TargaGlobals::Run& run = globals.run;
    Layout layout;
    if (const ResultCode error = ChooseLayout(record, layout))
        return error;
    if (layout.imageType != kTarga_Color)
        SetInterleavedPlanes(record, 1);
    else if (layout.bitsPerPixel != 24 && record.planes >= 4)
        SetInterleavedPlanes(record, 4, 1, {2, 1, 0, 3});
    else
        SetInterleavedPlanes(record, 3, 1, {2, 1, 0});

    run.bitsPerPixel = layout.bitsPerPixel;
    run.fileRowBytes = int64_t{record.imageWidth} * layout.bitsPerPixel / 8;
    run.isIndexed = layout.imageType == kTarga_Indexed;
    run.isRunLength = layout.isRunLength;
    if (!run.file.OpenForWriting(record))
        return kFormatCannotRead;
    TargaWriteHeader(run.file, record, layout);
    if (const ResultCode error = run.fileRow.Allocate(record, run.fileRowBytes))
        return error;
    // Uses the column size that belongs to the planes set above, so it can't move before them.
    const int64_t rowBytes = int64_t{record.imageWidth} * record.columnBytes;
    if (const ResultCode error = run.bands.Allocate(record, rowBytes, RowOrder::BottomUp))
        return error;
    run.bands.AskForFirst(record);
    return run.file.Error();
}

ResultCode TargaWriteContinue(TargaGlobals& globals)
{
    FormatRecord& record = *globals.record;
    TargaGlobals::Run& run = globals.run;
    const int32_t width = record.imageWidth;
    // Used just where the sizes of a pixel differ: 32 bits from three planes get an opaque alpha,
    // and 16 bits are packed from three or four planes.
    const auto convertRow = run.bitsPerPixel == 32    ? AddOpaqueAlpha
                            : record.columnBytes == 4 ? NarrowRow<4>
                                                      : NarrowRow<3>;
    std::vector<char> packets;
    const ResultCode result = run.bands.Write(record, [&](char* row) {
        const char* pixels = row;
        if (run.isIndexed) {
            // The complement turns the host's index 0 into 255, to fit the reversed map.
            std::transform(row, row + width, row, [](char index) { return ~index; });
        } else if (run.bitsPerPixel / 8 != record.columnBytes) {
            pixels = run.fileRow.Data();
            convertRow(row, run.fileRow.Data(), width);
        }
        if (!run.isRunLength)
            return run.file.Write(pixels, run.fileRowBytes);
        // Each row is encoded by itself; clearing keeps the memory for the next one.
        packets.clear();
        EncodePackets(pixels, width, run.bitsPerPixel / 8, PacketMark::Repeats, packets);
        return run.file.Write(packets.data(), static_cast<int64_t>(packets.size()));
    });
    // Has to follow the last row directly, as the footer takes the current position for the
    // directory.
    if (!result)
        TargaWriteFooter(run.file, record);
    return result ? result : run.file.Error();
}

ResultCode TargaWriteFinish(TargaGlobals& globals)
{
    OptionsOf<TargaOptions>(*globals.record).chosenFor = {};  // the next save chooses anew
    return globals.run.file.Close();
}

}  // namespace Project

/*
 * Reads a Targa file into the host's rows. TargaReadStart goes through the footer, the developer
 * directory, the header and the colour map, describes the picture in the record and leaves the
 * file at the first pixel. TargaReadContinue then decodes row by row from there, with what the
 * start step left in globals.run. Offsets are held in 64 bits, so that sums of the file's 32-bit
 * values can't overflow.
 */
#include "formats/common/palette.h"
#include "formats/targa/globals.h"

#include <algorithm>
#include <cstring>

namespace Project {

namespace {

// The header's values after decoding, with the offsets that follow from them: the id comes after
// the 18 fixed bytes, then the map, then the pixels. With an id of 10 bytes and a map of 256
// entries of 24 bits, the pixels begin at 18 + 10 + 768 = 796.
struct Header {
    uint8_t idBytes;
    uint8_t mapType;
    uint8_t imageType;  // without the run-length bit
    int32_t firstEntry;
    int32_t entryCount;
    int32_t entryBits;
    int32_t width;
    int32_t height;
    uint8_t bitsPerPixel;
    bool isRunLength;
    bool isRightToLeft;
    bool isTopDown;

    // Rounded up, as an entry of 15 bits takes 2 bytes.
    int64_t EntryBytes() const { return (entryBits + 7) / 8; }
    int64_t MapOffset() const { return kTargaHeaderBytes + idBytes; }
    // Counts a map of a colour picture too, which isn't used but has to be skipped.
    int64_t MapBytes() const { return mapType ? EntryBytes() * entryCount : 0; }
    int64_t DataOffset() const { return MapOffset() + MapBytes(); }
};

// Where the parts behind the picture begin; a part that the file doesn't have ends where it begins.
struct Areas {
    int64_t pictureEnd;
    int64_t directory = 0;  // of the developer area; 0 for none
};

// Repeats the top bits at the bottom, so that the full range is reached: 31 becomes 248 + 7 = 255,
// and 16 becomes 128 + 4 = 132. The mask lets callers pass a shifted pixel with higher bits still
// in it.
uint8_t WidenFiveBits(uint32_t value)
{
    value &= 31;
    return static_cast<uint8_t>(value << 3 | value >> 2);
}

ResultCode TargaReadFooter(HostFile& file, Areas& areas)
{
    // Without a footer the picture may reach to the end of the file. This stands when the file is
    // too short for one or the signature is missing.
    areas.pictureEnd = file.Size();
    const int64_t footer = file.Size() - kTargaFooterBytes;
    if (footer < kTargaHeaderBytes)
        return kNoError;
    file.Seek(footer);
    const int64_t extension = file.ReadLittleEndian<uint32_t>();
    const int64_t directory = file.ReadLittleEndian<uint32_t>();
    char signature[17] = {};
    file.Read(signature, sizeof(signature));
    if (file.Error())
        return kFormatCannotRead;
    if (std::memcmp(signature, kTargaSignature, 16) != 0)
        return kNoError;
    // A missing area gets the start of the next one. In a file of 1000 bytes the footer begins at
    // 974; with a directory at 900 and no extension the picture ends at 900, and with neither at
    // 974.
    const int64_t extensionStart = extension ? extension : footer;
    const int64_t directoryStart = directory ? directory : extensionStart;
    // The areas must come in the order directory, extension, footer.
    if (signature[16] != '.' || extensionStart > footer || directoryStart > extensionStart)
        return kFormatCannotRead;
    areas = {directoryStart, directory};
    return kNoError;
}

struct Part {
    int64_t offset = 0;
    int64_t size = 0;
};

// Looks for the first entry with the resources' tag. Without one, the part keeps its size of 0 and
// that counts as success. Checking the error in the loop keeps a cut-off directory from being read
// on to its full count.
ResultCode TargaReadDeveloperDirectory(HostFile& file, int64_t directory, Part& resources)
{
    file.Seek(directory);
    const int32_t count = file.ReadLittleEndian<uint16_t>();
    for (int32_t i = 0; i < count && !file.Error(); ++i) {
        const auto tag = file.ReadLittleEndian<uint16_t>();
        const int64_t offset = file.ReadLittleEndian<uint32_t>();
        const int64_t size = file.ReadLittleEndian<uint32_t>();
        if (tag != kTargaResourcesTag)
            continue;
        resources = {offset, size};
        return file.Error() || offset + size > file.Size() ? kFormatCannotRead : kNoError;
    }
    return file.Error() ? kFormatCannotRead : kNoError;
}

ResultCode TargaReadHeader(HostFile& file, Header& header)
{
    file.Seek(0);
    header.idBytes = file.ReadByte();
    header.mapType = file.ReadByte();
    header.imageType = file.ReadByte();
    header.firstEntry = file.ReadLittleEndian<int16_t>();
    header.entryCount = file.ReadLittleEndian<int16_t>();
    header.entryBits = file.ReadByte();
    file.Skip(4);  // origin
    // Read as signed, so a size above 32767 turns negative and is refused below.
    header.width = file.ReadLittleEndian<int16_t>();
    header.height = file.ReadLittleEndian<int16_t>();
    header.bitsPerPixel = file.ReadByte();
    const uint8_t descriptor = file.ReadByte();
    header.isRightToLeft = descriptor & 0x10;
    header.isTopDown = descriptor & 0x20;
    // Type 10 becomes 2 with the flag set. A bare 8 names no picture type, so it stays as it is
    // and fails the check below.
    header.isRunLength = header.imageType > kTarga_RunLength;
    if (header.isRunLength)
        header.imageType -= kTarga_RunLength;
    const bool isKnown = header.mapType <= 1 && header.imageType >= kTarga_Indexed &&
                         header.imageType <= kTarga_Grey && header.width > 0 && header.height > 0;
    return file.Error() || !isKnown ? kFormatCannotRead : kNoError;
}

// The host's colour table has them in the reverse order.
ResultCode TargaReadColourMap(HostFile& file, const Header& header, FormatRecord& record)
{
    const bool isKnown =
        header.entryBits == 15 || header.entryBits == 16 || header.entryBits == 24 || header.entryBits == 32;
    if (!isKnown || header.firstEntry < 0 || header.entryCount < 1)
        return kFormatCannotRead;
    file.Seek(header.MapOffset());
    // The host's table has 256 colours; with a first entry of 250 and 20 entries, just 250 to 255
    // are read.
    const int32_t end = std::min(header.firstEntry + header.entryCount, 256);
    for (int32_t index = header.firstEntry; index < end; ++index) {
        uint8_t entry[4] = {};
        file.Read(entry, header.EntryBytes());
        // Index 0 lands in place 255. TargaReadContinue inverts the pixels to match, so the two
        // have to change together.
        const int32_t place = 255 - index;
        if (header.entryBits <= 16) {
            // Five bits each for red, green and blue from the top down; the highest bit is
            // ignored.
            const uint32_t value = entry[0] | entry[1] << 8;
            SetColor(record, place, WidenFiveBits(value >> 10), WidenFiveBits(value >> 5),
                     WidenFiveBits(value));
        } else {
            SetColor(record, place, entry[2], entry[1], entry[0]);
        }
    }
    return file.Error() ? kFormatCannotRead : kNoError;
}

ResultCode DescribePixels(FormatRecord& record, const Header& header)
{
    const int32_t bits = header.bitsPerPixel;
    if (header.imageType == kTarga_Color) {
        record.imageMode = kMode_RGBColor;
        // Pixels of 16 bits are widened to red, green, blue, so the planes keep their order. The
        // others stay in the file's order of blue, green, red, and the plane map lets them go to
        // the host without swapping.
        if (bits == 16)
            SetInterleavedPlanes(record, 3);
        else if (bits == 24)
            SetInterleavedPlanes(record, 3, 1, {2, 1, 0});
        else if (bits == 32)
            SetInterleavedPlanes(record, 4, 1, {2, 1, 0, 3});
        else
            return kFormatBadParameters;
    } else {
        if (bits != 8 || (header.imageType == kTarga_Indexed && !header.mapType))
            return kFormatBadParameters;
        record.imageMode = header.imageType == kTarga_Indexed ? kMode_IndexedColor : kMode_GrayScale;
        SetInterleavedPlanes(record, 1);
    }
    record.depth = 8;
    // Relies on the planes having been set above.
    record.planes = static_cast<int16_t>(record.hiPlane + 1);
    return AcceptsMode(record, static_cast<ImageMode>(record.imageMode)) ? kNoError : kFormatBadParameters;
}

// The host takes them before the first row.
ResultCode ReadImageResources(TargaGlobals& globals, const Part& part)
{
    HostFile& file = globals.run.file;
    LentHandle& resources = globals.run.resources;
    if (part.size == 0)
        return kNoError;
    if (const ResultCode error = resources.Allocate(*globals.record, part.size))
        return error;
    file.Seek(part.offset);
    return file.Read(resources.Data(), part.size) ? kFormatCannotRead : kNoError;
}

void WidenRow(const char* from, char* to, int32_t width)
{
    for (int32_t column = 0; column < width; ++column, from += 2, to += 3) {
        uint16_t pixel;
        // Copied rather than cast, as the row needn't be aligned for 16-bit access.
        std::memcpy(&pixel, from, sizeof(pixel));
        to[0] = static_cast<char>(WidenFiveBits(pixel >> 10));
        to[1] = static_cast<char>(WidenFiveBits(pixel >> 5));
        to[2] = static_cast<char>(WidenFiveBits(pixel));
    }
}

// Swaps whole pixels from both ends, so the bytes within a pixel keep their order. With an odd
// width the middle pixel stays.
void ReverseRow(char* row, int32_t width, int32_t pixelBytes)
{
    char* last = row + (width - 1) * pixelBytes;
    for (; row < last; row += pixelBytes, last -= pixelBytes)
        std::swap_ranges(row, row + pixelBytes, last);
}

}  // namespace

ResultCode TargaReadStart(TargaGlobals& globals)
{
    FormatRecord& record = *globals.record;
    TargaGlobals::Run& run = globals.run;
    if (const ResultCode error = CreateOptions<TargaOptions>(record))
        return error;
    if (!run.file.OpenForReading(record) || run.file.Size() < kTargaHeaderBytes)
        return kFormatCannotRead;

    Areas areas = {};
    Part resources;
    Header header;
    // The footer comes first because it tells where the picture ends, which the header's offsets
    // are checked against.
    if (const ResultCode error = TargaReadFooter(run.file, areas))
        return error;
    if (areas.directory) {
        if (const ResultCode error = TargaReadDeveloperDirectory(run.file, areas.directory, resources))
            return error;
    }
    if (const ResultCode error = TargaReadHeader(run.file, header))
        return error;
    if (header.DataOffset() > areas.pictureEnd)
        return kFormatCannotRead;
    if (const ResultCode error = DescribePixels(record, header))
        return error;
    if (header.imageType == kTarga_Indexed) {
        if (const ResultCode error = TargaReadColourMap(run.file, header, record))
            return error;
    }
    // A later save starts from the depth of the file.
    if (header.imageType == kTarga_Color) {
        auto& options = OptionsOf<TargaOptions>(record);
        options.bitsPerPixel = header.bitsPerPixel;
        options.chosenFor = {};
    }
    if (const ResultCode error = ReadImageResources(globals, resources))
        return error;

    run.bitsPerPixel = header.bitsPerPixel;
    // Exact, since DescribePixels lets through just 8, 16, 24 and 32 bits.
    run.fileRowBytes = int64_t{header.width} * header.bitsPerPixel / 8;
    run.isIndexed = header.imageType == kTarga_Indexed;
    run.isRunLength = header.isRunLength;
    run.isRightToLeft = header.isRightToLeft;
    run.packets = PacketReader(PacketMark::Repeats, header.bitsPerPixel / 8);
    run.dataEnd = areas.pictureEnd;
    // Reading the map and the resources has moved the position, so this has to follow them.
    run.file.Seek(header.DataOffset());
    if (const ResultCode error = run.fileRow.Allocate(record, run.fileRowBytes))
        return error;
    SetImageSize(record, header.width, header.height);
    const RowOrder order = header.isTopDown ? RowOrder::TopDown : RowOrder::BottomUp;
    // Host rows have a byte for each plane: 100 pixels of 16 bits take 200 bytes in the file but
    // 300 here.
    if (const ResultCode error = run.bands.Allocate(record, int64_t{header.width} * record.planes, order))
        return error;
    SetResolution(record, 72 * kFixedOne);
    record.imageResources = run.resources.Get();
    record.imageResourcesSize = static_cast<int32_t>(resources.size);
    return kNoError;
}

ResultCode TargaTakeBackResources(TargaGlobals& globals)
{
    FormatRecord& record = *globals.record;
    // Clears the record only if it still holds this run's handle, so one that the host has put
    // there is left alone. This also makes a second call harmless.
    if (record.imageResources == globals.run.resources.Get()) {
        record.imageResources = nullptr;
        record.imageResourcesSize = 0;
    }
    return kNoError;
}

ResultCode TargaReadContinue(TargaGlobals& globals)
{
    FormatRecord& record = *globals.record;
    TargaGlobals::Run& run = globals.run;
    TargaTakeBackResources(globals);
    const int32_t width = ImageWidth(record);
    return run.bands.Read(record, [&](char* row) -> ResultCode {
        // Rows of 16 bits go through fileRow, because they grow when widened; the others are read
        // straight into the host's row.
        char* pixels = run.bitsPerPixel == 16 ? run.fileRow.Data() : row;
        if (run.isRunLength)
            run.packets.DecodeRow(run.file, pixels, width);
        else
            run.file.Read(pixels, run.fileRowBytes);
        // Checked after each row, so that neither a short file nor data running into the areas
        // behind the picture passes as pixels.
        if (run.file.Error() == kEndOfFile || run.file.Position() > run.dataEnd)
            return kFormatCannotRead;
        if (run.bitsPerPixel == 16)
            WidenRow(pixels, row, width);
        if (run.isIndexed)
            std::transform(row, row + width, row, [](char index) { return ~index; });
        // Comes after the widening, as the pixel size is then the host's and no longer the file's.
        if (run.isRightToLeft)
            ReverseRow(row, width, record.planes);
        return run.file.Error();
    });
}

}  // namespace Project

/*
 * Reads a PNG file from its signature up to its first IDAT chunk. PNGReadStart checks signature
 * and header, stores size and pixel layout in the record and in globals.run, then has ReadChunks
 * pass each further chunk to the reader that kChunks gives for its type. The readers leave what
 * they find in the run or the record, or give it to the host. PNGStartImage comes last, because
 * the image's description depends on the palette and its transparency.
 */
#include "formats/png/globals.h"
#include "formats/png/metadata.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <string>

namespace Project {

namespace {

// Sizes have 64 bits, so that the file's unsigned 32-bit values stay positive and can be compared
// with the longest side before PNGReadStart narrows them.
struct Header {
    int64_t width = 0;
    int64_t height = 0;
    PNGPixels pixels;
    bool isInterlaced = false;
};

// The pairs of colour type and depth that PNG allows. An indexed image with 16 bits is refused,
// for example, as is a colour image with 4. Later code relies on this: samples smaller than a byte
// occur only in images with one channel.
bool CanBe(const PNGPixels& pixels)
{
    const int32_t bits = pixels.bitDepth;
    const bool isSmall = bits == 1 || bits == 2 || bits == 4;
    switch (pixels.colorType) {
    case kPNG_Gray:
        return isSmall || bits == 8 || bits == 16;
    case kPNG_Indexed:
        return isSmall || bits == 8;
    case kPNG_Color:
    case kPNG_GrayAlpha:
    case kPNG_ColorAlpha:
        return bits == 8 || bits == 16;
    default:
        return false;
    }
}

// Expects the file just behind the signature, where IHDR has to be the first chunk. Fields are
// read in the order of the file, depth before colour type.
ResultCode PNGReadHeader(HostFile& file, int64_t longestSide, Header& header)
{
    constexpr int64_t kHeaderBytes = 13;
    PNGChunk chunk;
    if (PNGReadChunkHeader(file, chunk) || chunk.type != "IHDR"_4cc || chunk.length < kHeaderBytes)
        return kFormatCannotRead;
    header.width = file.ReadBigEndian<uint32_t>();
    header.height = file.ReadBigEndian<uint32_t>();
    header.pixels.bitDepth = file.ReadByte();
    header.pixels.colorType = file.ReadByte();
    file.Skip(2);  // the methods of compression and filtering, of which there is one each
    const uint8_t interlaceMethod = file.ReadByte();
    header.isInterlaced = interlaceMethod == 1;
    PNGSkipChunk(file, chunk);
    const bool hasSize =
        std::min(header.width, header.height) > 0 && std::max(header.width, header.height) <= longestSide;
    // The reads above aren't checked one by one; an error in one of them is caught here, before
    // the caller uses the header. Methods of interlacing other than 0 and 1 are refused.
    return file.Error() || !hasSize || !CanBe(header.pixels) || interlaceMethod > 1 ? kFormatCannotRead
                                                                                    : kNoError;
}

// The first one counts.
ResultCode PNGReadPalette(PNGGlobals& globals, const PNGChunk& chunk)
{
    // Fills only red, green and blue; the alpha values belong to ReadTransparency.
    PNGPalette& palette = globals.run.palette;
    HostFile& file = globals.run.file;
    if (palette.isRead)
        return kNoError;
    palette.isRead = true;
    // Whole colours only, and no more than the table holds: a chunk of 8 bytes gives 8 / 3 = 2
    // colours, and its last two bytes stay unread.
    const int64_t count = std::min<int64_t>(chunk.length / 3, std::size(palette.colors));
    for (int64_t i = 0; i < count; ++i) {
        palette.colors[i].red = file.ReadByte();
        palette.colors[i].green = file.ReadByte();
        palette.colors[i].blue = file.ReadByte();
    }
    return kNoError;
}

// The host can let one colour be transparent.
ResultCode ReadTransparency(PNGGlobals& globals, const PNGChunk& chunk)
{
    // Decides whether one transparent index is enough for the host or the image needs a plane of
    // alpha. PNGReadStart has to set run.pixels before the chunks are read, since only indexed
    // images are handled here.
    PNGPalette& palette = globals.run.palette;
    if (globals.run.pixels.colorType != kPNG_Indexed)
        return kNoError;
    if (chunk.length > static_cast<int64_t>(std::size(palette.colors)))
        return kFormatCannotRead;
    int32_t translucentColors = 0;
    palette.transparentIndex = -1;
    for (int32_t i = 0; i < static_cast<int32_t>(std::size(palette.colors)); ++i) {
        // The chunk may be shorter than the palette; colours without an entry are opaque.
        const uint8_t alpha = i < chunk.length ? globals.run.file.ReadByte() : 255;
        palette.colors[i].alpha = alpha;
        translucentColors += alpha < 255;
        // With several fully transparent colours the last index stays, but hasAlpha is then set as
        // well.
        if (alpha == 0)
            palette.transparentIndex = i;
    }
    // One fully transparent colour can be told to the host as an index, anything beyond that
    // can't. Alphas 255, 0 give one translucent colour and index 1, and 1 > 1 is false: no alpha
    // plane. A single alpha of 128 gives 1 > 0, and alphas 0, 0 give 2 > 1, so both need the
    // plane.
    palette.hasAlpha = translucentColors > (palette.transparentIndex >= 0 ? 1 : 0);
    return kNoError;
}

// Files say 2835 pixels per metre for 72 per inch, so what is nearly a whole number becomes it.
ResultCode ReadResolution(PNGGlobals& globals, const PNGChunk& chunk)
{
    constexpr int64_t kChunkBytes = 9;
    constexpr uint8_t kMetre = 1;
    constexpr Fixed kFraction = kFixedOne - 1;
    HostFile& file = globals.run.file;
    FormatRecord& record = *globals.record;
    const auto toPixelsPerInch = [](uint32_t pixelsPerMetre) {
        const double resolution = std::round(pixelsPerMetre * double{kFixedOne} / kPNGInchesPerMetre);
        // The cap leaves room for adding kFraction below, which then reaches INT32_MAX at most and
        // doesn't overflow.
        return static_cast<Fixed>(std::min<double>(resolution, INT32_MAX - kFraction));
    };
    const auto horizontal = file.ReadBigEndian<uint32_t>();
    const auto vertical = file.ReadBigEndian<uint32_t>();
    // A chunk that is too short, has another unit or holds a zero leaves the resolution that
    // PNGReadStart has set.
    if (chunk.length < kChunkBytes || file.ReadByte() != kMetre || horizontal == 0 || vertical == 0)
        return kNoError;
    record.hRes = toPixelsPerInch(horizontal);
    record.vRes = toPixelsPerInch(vertical);
    const Fixed fraction = record.hRes & kFraction;
    // The bounds are about 95 and 5 percent of one in 16.16 fixed point. 2835 pixels per metre are
    // 72.009 per inch, a fraction of about 590, and go down to 72. 11811 are 299.9994 and go up to
    // 300. The horizontal fraction decides for both directions, so that equal resolutions stay
    // equal.
    const bool isNearlyNext = fraction >= 62260;
    if (isNearlyNext || fraction < 3277) {
        // Adding kFraction before the low bits are cleared rounds up, and leaves a whole number as
        // it is.
        for (Fixed* resolution : {&record.hRes, &record.vRes})
            *resolution = (*resolution + (isNearlyNext ? kFraction : 0)) & ~kFraction;
    }
    return kNoError;
}

// The copyright becomes a record of the kind that news agencies use: data sets of their number, their length
// and their bytes. The host gets it when the file has been read.
ResultCode PNGReadText(PNGGlobals& globals, const PNGChunk& chunk)
{
    // Other keywords are passed over. The comparison includes the zero, so a longer keyword that
    // merely begins with this one doesn't match.
    constexpr char kCopyright[] = "Copyright";  // and its zero
    constexpr int64_t kLongestNotice = 128;
    HostFile& file = globals.run.file;
    char keyword[sizeof(kCopyright)] = {};
    if (chunk.length < static_cast<int64_t>(sizeof(keyword)) || file.Read(keyword, sizeof(keyword)) ||
        std::memcmp(keyword, kCopyright, sizeof(keyword)) != 0)
        return kNoError;
    // The limit also lets the length fit in the one byte that ends dataSets. A chunk of 40 bytes
    // has 40 - 10 = 30 bytes of notice, and the handle gets 12 + 30 = 42.
    const int64_t length = std::min<int64_t>(chunk.length - sizeof(keyword), kLongestNotice);
    const char dataSets[] = {28, 2, 0, 0, 2, 0, 2, 28, 2, 116, 0, static_cast<char>(length)};
    LentHandle& copyright = globals.run.copyright;
    if (copyright.Allocate(*globals.record, sizeof(dataSets) + length))
        return kNoError;
    std::memcpy(copyright.Data(), dataSets, sizeof(dataSets));
    file.Read(copyright.Data() + sizeof(dataSets), length);
    return kNoError;
}

ResultCode PNGReadXMP(PNGGlobals& globals, const PNGChunk& chunk)
{
    HostFile& file = globals.run.file;
    const FormatRecord& record = *globals.record;
    char keyword[sizeof(kPNGXMPKeyword)] = {};
    if (chunk.length <= kPNGXMPHeaderBytes || file.Read(keyword, sizeof(keyword)) ||
        std::memcmp(keyword, kPNGXMPKeyword, sizeof(keyword)) != 0)
        return kNoError;
    const int64_t length = chunk.length - kPNGXMPHeaderBytes;
    // The four bytes behind the keyword are the flag and method of compression and the zeros that
    // end an empty language and an empty translated keyword. Only a plain packet has zeros in all
    // of them. The length is compared with the rest of the file before memory is asked for it.
    if (file.ReadBigEndian<uint32_t>() != 0 || length > file.Left())
        return kFormatCannotRead;
    LentHandle packet;
    if (const ResultCode error = packet.Allocate(record, length))
        return error;
    if (file.Read(packet.Data(), length))
        return kFormatCannotRead;
    return record.propertyProcs && record.propertyProcs->set
               ? record.propertyProcs->set(kHostSignature, "xmpd"_4cc, 0, 0, packet.Get())
               : kNoError;
}

// What there is of it, if the data ends too early. False when it is damaged, or would fill the memory.
bool Inflate(z_stream& stream, std::string& packed, std::string& plain)
{
    // Expects avail_out to be 0 on entry, or the loop doesn't start, and packed not to be empty,
    // or the first step adds no room. The limit of 64 MiB is tested before each growth, so the
    // last step can go beyond it.
    constexpr size_t kMostBytes = 1 << 26;
    stream.next_in = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_in = static_cast<uInt>(packed.size());
    int result = Z_OK;
    // Output space left over means that the stream has ended or its input is used up. A full
    // buffer means there may be more.
    while (result == Z_OK && stream.avail_out == 0) {
        if (plain.size() > kMostBytes)
            return false;
        const size_t done = plain.size();
        // Grows to twice the packed size first and at least doubles after that: 1000 packed bytes
        // get 2000, then 4000, then 8000. The string may move, so next_out is set anew each time.
        plain.resize(done + std::max(done, 2 * packed.size()));
        stream.next_out = reinterpret_cast<Bytef*>(plain.data() + done);
        stream.avail_out = static_cast<uInt>(plain.size() - done);
        result = inflate(&stream, Z_SYNC_FLUSH);
    }
    // Cuts off the part of the last step that wasn't filled.
    plain.resize(plain.size() - stream.avail_out);
    // Z_BUF_ERROR only says that no progress was possible, as when the input ended just as the
    // buffer became full.
    return result == Z_OK || result == Z_STREAM_END || result == Z_BUF_ERROR;
}

// A damaged profile is none.
ResultCode PNGReadProfile(PNGGlobals& globals, const PNGChunk& chunk)
{
    HostFile& file = globals.run.file;
    const FormatRecord& record = *globals.record;
    // Unpacks the profile into run.colorProfile, which PNGReadStart passes to the host. Failed
    // reads and missing memory end the reading of the file, but a profile that can't be unpacked
    // is left out.
    const int64_t end = chunk.start + chunk.length;
    if (!record.canUseColorProfile)
        return kNoError;
    // Passes over the profile's name and its zero. The bound keeps a name without a zero from
    // running on into the next chunks.
    while (file.Position() < end && file.ReadByte() != 0) {
    }
    const uint8_t compressionMethod = file.ReadByte();
    // In a chunk of 2600 bytes, a name of 11 letters with its zero and the byte of the method
    // leave 2587 packed bytes. A name that fills the chunk leaves a negative length, as the method
    // was then read from behind the end.
    const int64_t length = end - file.Position();
    if (compressionMethod != 0 || length <= 0 || length > file.Left())
        return kNoError;
    std::string packed(length, '\0');
    if (file.Read(packed.data(), length))
        return kFormatCannotRead;
    const PNGInflateStream stream = PNGStartInflating();
    if (!stream)
        return kFormatCannotRead;
    std::string profile;
    if (!Inflate(*stream, packed, profile) || profile.empty())
        return kNoError;
    LentHandle& handle = globals.run.colorProfile;
    if (const ResultCode error = handle.Allocate(record, static_cast<int64_t>(profile.size())))
        return error;
    std::memcpy(handle.Data(), profile.data(), profile.size());
    globals.run.colorProfileSize = static_cast<int32_t>(profile.size());
    return kNoError;
}

// The chunk's contents aren't read; that it is there is enough to ask. Previews and silent runs go
// on without the question, and a refusal ends the reading.
ResultCode ReadForeignData(PNGGlobals& globals, const PNGChunk&)
{
    const FormatRecord& record = *globals.record;
    return record.openForPreview || IsSilent(record) || PNGReportForeignData() ? kNoError : kFormatDeclined;
}

// IDAT and IEND aren't listed, since ReadChunks handles them itself.
constexpr struct {
    FourCharCode type;
    ResultCode (*read)(PNGGlobals& globals, const PNGChunk& chunk);
} kChunks[] = {
    {"PLTE"_4cc, PNGReadPalette},  {"tRNS"_4cc, ReadTransparency}, {"pHYs"_4cc, ReadResolution},
    {"tEXt"_4cc, PNGReadText},     {"iTXt"_4cc, PNGReadXMP},       {"iCCP"_4cc, PNGReadProfile},
    {"mkTS"_4cc, ReadForeignData},
};

// Unknown types are no error, and the caller skips them.
ResultCode ReadChunk(PNGGlobals& globals, const PNGChunk& chunk)
{
    for (const auto& known : kChunks) {
        if (known.type == chunk.type)
            return known.read(globals, chunk);
    }
    return kNoError;
}

// Ends at the pixels.
ResultCode ReadChunks(PNGGlobals& globals, PNGChunk& chunk)
{
    // On success the header of the first IDAT is in chunk and its data are still unread, as
    // PNGStartImage needs them.
    HostFile& file = globals.run.file;
    while (true) {
        if (const ResultCode error = PNGReadChunkHeader(file, chunk))
            return error;
        if (chunk.type == "IDAT"_4cc)
            return kNoError;
        // The file ends without an image.
        if (chunk.type == "IEND"_4cc)
            return kFormatCannotRead;
        if (const ResultCode error = ReadChunk(globals, chunk))
            return error;
        // Called whether the reader took all of the chunk, a part or nothing, so readers may
        // return early.
        PNGSkipChunk(file, chunk);
    }
}

}  // namespace

ResultCode PNGReadStart(PNGGlobals& globals)
{
    FormatRecord& record = *globals.record;
    PNGGlobals::Run& run = globals.run;
    if (!CanExchangeBands(record))
        return kHostLacksCapability;
    if (const ResultCode error = CreateOptions<PNGOptions>(record))
        return error;
    ReportProgress(record, 0, 1024);
    uint8_t signature[sizeof(kPNGSignature)] = {};
    if (!run.file.OpenForReading(record) || run.file.Read(signature, sizeof(signature)) ||
        !std::ranges::equal(signature, kPNGSignature))
        return kFormatCannotRead;
    Header header;
    // Hosts without 32-bit coordinates get no side longer than 32767. Either limit makes the casts
    // below lossless.
    if (const ResultCode error =
            PNGReadHeader(run.file, record.pluginUses32BitCoordinates ? INT32_MAX : INT16_MAX, header))
        return error;
    SetImageSize(record, static_cast<int32_t>(header.width), static_cast<int32_t>(header.height));
    // Has to come before ReadChunks, where a pHYs chunk may replace it.
    SetResolution(record, 72 * kFixedOne);
    run.pixels = header.pixels;
    OptionsOf(globals).isInterlaced = header.isInterlaced;
    // Lets the first row that is read set the choice.
    OptionsOf(globals).filterChoice = kPNG_UnknownFilter;
    PNGChunk imageData;
    if (const ResultCode error = ReadChunks(globals, imageData))
        return error;
    if (const ResultCode error = PNGStartImage(globals, imageData))
        return error;
    // Comes after the last step that can fail, so that until then the profile stays with the run.
    record.colorProfile = run.colorProfile.Release();
    record.colorProfileSize = run.colorProfileSize;
    return kNoError;
}

}  // namespace Project

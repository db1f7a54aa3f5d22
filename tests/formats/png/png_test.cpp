/*
 * Tests the PNG format in both directions, with files assembled chunk by chunk instead of stored
 * samples. For reading, File and Chunk build the bytes, valid or deliberately wrong, and Read
 * opens them as a document. For writing, Save returns the file, from which FindChunk and RowsOf
 * take out single chunks and the unpacked rows, filter bytes included. The packing is done by
 * zlib, so the rows are compared unpacked.
 */
#include "standin/direct/formats.h"
#include "tests/formats/common/format_checks.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <zlib.h>

using namespace StandIn;

namespace {

const std::string kSignature = "\x89PNG\r\n\x1A\n";

// Each int is narrowed to a char, so values up to 255 and zero bytes can be listed as they stand
// in the file.
std::string Bytes(std::initializer_list<int> values)
{
    return {values.begin(), values.end()};
}

// Writes the highest byte first, as PNG wants it: 2835 becomes 0, 0, 11, 19.
std::string Number(uint32_t value)
{
    return Bytes({static_cast<int>(value >> 24), static_cast<int>(value >> 16 & 255),
                  static_cast<int>(value >> 8 & 255), static_cast<int>(value & 255)});
}

std::string Chunk(const std::string& type, const std::string& data)
{
    // The checksum covers the type and the data but not the length, and the length counts the data
    // alone. An empty chunk thus takes 12 bytes.
    const std::string content = type + data;
    const uLong checksum = crc32(0, reinterpret_cast<const Bytef*>(content.data()), content.size());
    return Number(data.size()) + content + Number(checksum);
}

std::string Compress(const std::string& plain)
{
    // The bound is the worst case. compress() then puts the real length into size, and without the
    // resize below zeros would trail the packed data.
    uLongf size = compressBound(plain.size());
    std::string packed(size, '\0');
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(plain.data()),
             plain.size());
    packed.resize(size);
    return packed;
}

// The tests fill this in by position, so the order of the fields matters. Nothing checks the rows
// against the size or depth, which lets a test build files that contradict themselves. Extra
// chunks land between the header and the pixels.
struct File {
    int width = 1;
    int height = 1;
    int bitDepth = 8;
    int colorType = 0;
    std::string rows;  // with the bytes of their filters
    std::string chunks = {};
    int isInterlaced = 0;

    std::string Header() const
    {
        return kSignature + Chunk("IHDR", Number(width) + Number(height) +
                                              Bytes({bitDepth, colorType, 0, 0, isInterlaced}));
    }
    // Being implicit, this lets a File be passed wherever the bytes of a file are expected.
    operator std::string() const
    {
        return Header() + chunks + Chunk("IDAT", Compress(rows)) + Chunk("IEND", "");
    }
};

Document Read(const std::string& file)
{
    return Open("PNG", file);
}

std::string SamplesOf(const Document& document)
{
    return {document.picture.samples.begin(), document.picture.samples.end()};
}

// The data of the only chunk of the type; nothing when there is none.
std::string FindChunk(const std::string& file, const std::string& type)
{
    for (size_t at = kSignature.size(); at + 8 <= file.size();) {
        const uint32_t length = _byteswap_ulong(*reinterpret_cast<const uint32_t*>(&file[at]));
        if (file.compare(at + 4, 4, type) == 0) {
            const std::string data = file.substr(at + 8, length);
            // Building the chunk again from its type and data also checks the stored checksum. The
            // 12 are the bytes of length, type and checksum around the data.
            EXPECT_EQ(file.substr(at, length + 12), Chunk(type, data));
            return data;
        }
        at += length + 12;
    }
    return {};
}

std::string RowsOf(const std::string& file)
{
    const std::string packed = FindChunk(file, "IDAT");
    // Enough for the tiny pictures used here. Rows that need more make uncompress() fail, and with
    // it the test.
    std::string rows(1000, '\0');
    uLongf size = rows.size();
    EXPECT_EQ(uncompress(reinterpret_cast<Bytef*>(rows.data()), &size,
                         reinterpret_cast<const Bytef*>(packed.data()), packed.size()),
              Z_OK);
    return rows.substr(0, size);
}

Document MakeGray(int32_t width, const std::string& samples)
{
    // The height follows from the number of samples, which must be a multiple of the width: 12
    // samples at width 3 make 4 rows.
    Document document(Picture(width, static_cast<int32_t>(samples.size()) / width, 1), kMode_GrayScale);
    document.picture.samples.assign(samples.begin(), samples.end());
    return document;
}

}  // namespace

TEST(PNG, KeepsItsPromisesToTheHost)
{
    const Script interlaced = {{"PGIT", Enumeration{"PGIA"}}};
    const Script fast = {{"Cmpr", 1}, {"PNGf", Enumeration{"PGPt"}}};
    CheckFormat("PNG", {}, MakeDocument(kMode_Bitmap, 1));
    CheckFormat("PNG", interlaced, MakeDocument(kMode_Bitmap, 1));
    CheckFormat("PNG", fast, MakeDocument(kMode_GrayScale, 2));
    CheckFormat("PNG", interlaced, MakeDocument(kMode_IndexedColor, 1));
    CheckFormat("PNG", fast, MakeDocument(kMode_RGBColor, 3));
    CheckFormat("PNG", fast, MakeDocument(kMode_Gray16, 1, 16));
    CheckFormat("PNG", interlaced, MakeDocument(kMode_RGB48, 4, 16, 20, 10));
}

TEST(PNG, SurvivesDamagedFiles)
{
    Document document = MakeDocument(kMode_RGBColor, 3);
    document.colorProfile = std::string(500, 'p');
    document.properties.Set("xmpd", std::string("<x:xmpmeta/>"));
    CheckDamagedFiles("PNG", Save("PNG", document));
    CheckDamagedFiles("PNG", Save("PNG", document, {{"PGIT", Enumeration{"PGIA"}}}));
    // Each row packs four pixels of 2 bits into one byte: 0x1B is 00 01 10 11, the indexes 0 to 3,
    // which the 12 bytes of the palette just cover. The transparency lists only two of the four
    // colours.
    const std::string colors = Chunk("PLTE", std::string(12, '\7')) + Chunk("tRNS", Bytes({255, 9})) +
                               Chunk("tEXt", "Copyright" + Bytes({0}) + "me");
    CheckDamagedFiles("PNG", File{4, 2, 2, 3, Bytes({0, 0x1B, 1, 0x1B}), colors});
}

TEST(PNG, ReadsEveryKindOfPixels)
{
    const std::string palette = Chunk("PLTE", Bytes({1, 2, 3, 4, 5, 6, 7, 8, 9}));
    // Gray samples are stretched to the full range: the 2 bits 01 become 85 and the 4 bits 0101
    // become 5 * 17 = 85, while indexes stay as they are. A half transparent colour (128) can't
    // stay an index, so that picture opens as RGB with alpha. With 16 bits the file's white 0xFFFF
    // becomes 0x8000, stored with the low byte first.
    const struct {
        File file;
        ImageMode mode;
        std::string samples;
    } cases[] = {
        {{3, 1, 1, 0, Bytes({0, 0x40})}, kMode_Bitmap, Bytes({0, 255, 0})},
        {{5, 1, 2, 0, Bytes({0, 0x1B, 0x80})}, kMode_GrayScale, Bytes({0, 85, 170, 255, 170})},
        {{1, 1, 4, 0, Bytes({0, 0x50})}, kMode_GrayScale, Bytes({85})},
        {{1, 1, 2, 3, Bytes({0, 0x80}), palette}, kMode_IndexedColor, Bytes({2})},
        {{2, 1, 4, 3, Bytes({0, 0x12}), palette}, kMode_IndexedColor, Bytes({1, 2})},
        {{2, 1, 1, 3, Bytes({0, 0x40}), palette + Chunk("tRNS", Bytes({255, 128}))},
         kMode_RGBColor,
         Bytes({1, 2, 3, 255, 4, 5, 6, 128})},
        {{1, 1, 16, 0, Bytes({0, 0xFF, 0xFF})}, kMode_Gray16, Bytes({0, 0x80})},
        {{1, 1, 8, 4, Bytes({0, 7, 8})}, kMode_GrayScale, Bytes({7, 8})},
        // The passes of 2 x 2 pixels, the last with a row of its own.
        {{2, 2, 8, 0, Bytes({0, 1, 0, 2, 1, 3, 1}), "", 1}, kMode_GrayScale, Bytes({1, 2, 3, 4})},
    };
    for (const auto& c : cases) {
        const Document document = Read(c.file);
        SCOPED_TRACE(testing::Message() << c.file.bitDepth << " bits, colour type " << c.file.colorType);
        EXPECT_EQ(document.mode, c.mode);
        EXPECT_EQ(SamplesOf(document), c.samples);
    }
}

TEST(PNG, KeepsATransparentIndex)
{
    Document document = MakeDocument(kMode_IndexedColor, 1);
    document.picture.palette[3].alpha = 0;
    const std::string file = Save("PNG", document);
    // The list stops at the last colour that isn't opaque, here index 3, though the palette is
    // written with all 256 colours. A fully transparent colour keeps the picture indexed, unlike
    // the half transparent one in ReadsEveryKindOfPixels.
    EXPECT_EQ(FindChunk(file, "tRNS"), Bytes({255, 255, 255, 0}));
    EXPECT_EQ(FindChunk(file, "PLTE").size(), 768u);
    const Document opened = Read(file);
    EXPECT_EQ(opened.mode, kMode_IndexedColor);
    EXPECT_EQ(opened.picture.palette, document.picture.palette);
}

TEST(PNG, ReadsDataInManyPieces)
{
    const File file = {2, 1, 8, 0, Bytes({1, 5, 1})};
    // Every packed byte gets a chunk of its own with an empty one after it, so an empty chunk must
    // not be taken for the end of the data. The row uses filter 1, which adds the pixel to the
    // left: 5, then 5 + 1 = 6.
    std::string pieces = file.Header() + Chunk("IDAT", "");
    for (const char byte : Compress(file.rows))
        pieces += Chunk("IDAT", std::string(1, byte)) + Chunk("IDAT", "");
    EXPECT_EQ(SamplesOf(Read(pieces + Chunk("IEND", ""))), Bytes({5, 6}));
}

TEST(PNG, ReadsTheResolution)
{
    // The result is rounded to whole pixels per inch: 2835 * 0.0254 = 72.009 gives 72, and 11811 *
    // 0.0254 = 299.9994 gives 300. Without a unit, or with a zero, 72 is used.
    const struct {
        uint32_t pixelsPerMetre;
        int unit;
        double pixelsPerInch;
    } cases[] = {{2835, 1, 72}, {3780, 1, 96}, {11811, 1, 300}, {3780, 0, 72}, {0, 1, 72}};
    for (const auto& c : cases) {
        const std::string chunk =
            Chunk("pHYs", Number(c.pixelsPerMetre) + Number(c.pixelsPerMetre) + Bytes({c.unit}));
        EXPECT_EQ(Read(File{1, 1, 8, 0, Bytes({0, 0}), chunk}).picture.resolution, c.pixelsPerInch)
            << c.pixelsPerMetre;
    }
}

TEST(PNG, CarriesProfileAndMetadata)
{
    Document document = MakeGray(1, "a");
    document.colorProfile = std::string(5000, 'p') + "rofile";
    document.properties.Set("xmpd", std::string("<x:xmpmeta/>"));
    const std::string file = Save("PNG", document);
    // The five zeros end the keyword, give the compression flag and method, and stand for an empty
    // language and an empty translated keyword.
    EXPECT_EQ(FindChunk(file, "iTXt"), "XML:com.adobe.xmp" + std::string(5, '\0') + "<x:xmpmeta/>");
    const Document opened = Read(file);
    EXPECT_EQ(opened.colorProfile, document.colorProfile);
    ASSERT_TRUE(opened.properties.Find("xmpd"));
    EXPECT_EQ(opened.properties.Find("xmpd")->content, "<x:xmpmeta/>");

    const std::string text = Chunk("tEXt", "Copyright" + Bytes({0}) + std::string(200, 'c'));
    const Document copyrighted = Read(File{1, 1, 8, 0, Bytes({0, 0}), text});
    ASSERT_TRUE(copyrighted.properties.Find("capt"));
    // The content is in IPTC form: a version entry, then entry 116 with its length of 128 in two
    // bytes. The 200 characters of the notice are cut to that length.
    EXPECT_EQ(copyrighted.properties.Find("capt")->content,
              Bytes({28, 2, 0, 0, 2, 0, 2, 28, 2, 116, 0, 128}) + std::string(128, 'c'));
    EXPECT_EQ(copyrighted.properties.Find("cpyr")->number, 1);
}

TEST(PNG, RefusesWhatItCantRead)
{
    // A filter byte and eight samples. The first case needs only four of these bytes and still
    // opens, so surplus data is no reason to refuse. The picture of 1 x 9 pixels needs 18.
    const std::string row = Bytes({0, 1, 2, 3, 4, 5, 6, 7, 8});
    const struct {
        std::string file;
        ResultCode result;
    } cases[] = {
        {File{1, 1, 8, 2, row}, kNoError},
        {File{1, 1, 4, 2, row}, kFormatCannotRead},
        {File{1, 1, 16, 3, row}, kFormatCannotRead},
        {File{1, 1, 8, 7, row}, kFormatCannotRead},
        {File{0, 1, 8, 0, row}, kFormatCannotRead},
        {File{1, 9, 8, 0, row}, kFormatCannotRead},  // the rows end too early
        {File{1, 1, 8, 0, row, "", 2}, kFormatCannotRead},
        {File{0x7FFFFFFF, 0x7FFFFFFF, 16, 6, row}, kFormatCannotRead},
        {File{1, 1, 8, 0, row, Chunk("IEND", "")}, kFormatCannotRead},
        {File{1, 1, 8, 3, row, Chunk("tRNS", std::string(257, '\0'))}, kFormatCannotRead},
        // A name that doesn't end in its chunk.
        {File{1, 1, 8, 0, row, Chunk("iCCP", "name") + Chunk("tEXt", "Copyright")}, kNoError},
        {File{1, 1, 8, 0, row, Chunk("mkTS", "another application's")}, kNoError},  // nobody is to be warned
        {kSignature.substr(1), kFormatCannotRead},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ResultOfOpening("PNG", c.file), c.result) << testing::PrintToString(c.file);
}

TEST(PNG, ChoosesAFilterForEachRow)
{
    // All sums are alike; a repeated value is best told by the pixel to the left, then by the row above.
    const Document document = MakeGray(3, Bytes({0, 0, 0, 9, 9, 9, 1, 5, 2, 1, 5, 2}));
    // The row 9 9 9 becomes 9 0 0 with filter 1. The row 1 5 2 adds up to 8 as it is and also as
    // differences to the left (1, 4, -3), and stays unfiltered. Its repetition is all zeros with
    // filter 2.
    EXPECT_EQ(RowsOf(Save("PNG", document)), Bytes({0, 0, 0, 0, 1, 9, 0, 0, 0, 1, 5, 2, 2, 0, 0, 0}));
    // A filter named in the script is used for every row, even where it doesn't pay. Differences
    // wrap around at 256: 1 - 9 = -8 is written as 248.
    EXPECT_EQ(RowsOf(Save("PNG", document, {{"PNGf", Enumeration{"PGUp"}}})),
              Bytes({2, 0, 0, 0, 2, 9, 9, 9, 2, 248, 252, 249, 2, 0, 0, 0}));
}

TEST(PNG, FiltersLikeTheFileThatWasOpened)
{
    const Document document = Read(File{1, 2, 8, 0, Bytes({2, 1, 2, 1})});
    // Both rows of the opened file used filter 2, so it is kept even for the first row, where it
    // gains nothing. The mixed file below gives no such hint, and each row gets its own choice
    // again.
    EXPECT_EQ(RowsOf(Save("PNG", document)), Bytes({2, 1, 2, 1}));
    const Document mixed = Read(File{1, 2, 8, 0, Bytes({2, 1, 1, 2})});
    EXPECT_EQ(RowsOf(Save("PNG", mixed)), Bytes({0, 1, 2, 1}));
}

TEST(PNG, WritesLargeSamplesUpToTheFilesWhite)
{
    Document document(Picture(3, 1, 1, 16), kMode_Gray16);
    // The host's white is 32768 and the file's is 65535. The middle, 16384, comes to 32767.5 and
    // is rounded up to 0x8000, written with the high byte first.
    const uint16_t samples[] = {0, 16384, 32768};
    std::ranges::copy(samples, document.picture.Row<uint16_t>(0));
    EXPECT_EQ(RowsOf(Save("PNG", document, {{"PNGf", Enumeration{"PGNo"}}})),
              Bytes({0, 0, 0, 0x80, 0, 0xFF, 0xFF}));
}

TEST(PNG, PinsTheCompressionLevel)
{
    const std::filesystem::path file = std::filesystem::temp_directory_path() / "png_level_test";
    Document document = MakeGray(1, "a");
    const FormatOutcome outcome =
        Format(FindFormat(Module::Built(), "PNG")).Write(document, file, {.script = {{"Cmpr", 12}}});
    std::filesystem::remove(file);
    // The level recorded is the one really used, 9, the highest that zlib knows, and not the 12
    // that was asked for.
    EXPECT_EQ(*outcome.recorded->Find("Cmpr"), Value(9));
}

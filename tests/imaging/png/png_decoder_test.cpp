/*
 * Builds PNG files in memory and checks what the decoder makes of them. Pixels go through
 * FilterRows, Compress and MakeFile, and Decode turns the bytes into a pixmap whose samples are
 * compared with the original ones. Since the encoder here is written separately from the decoder,
 * it can also produce files that are wrong in one chosen way. GetError turns the exception of a
 * failed decoding into a text, empty when nothing was thrown. The random generators start from
 * their default seed, so each run sees the same images.
 */
#include "imaging/png/png_decoder.h"

#include "foundation/error/exception.h"
#include "foundation/stream/container.h"

#include <array>
#include <gtest/gtest.h>
#include <random>
#include <vector>
#include <zlib.h>

using namespace Velmar;

namespace {

using Bytes = std::vector<uint8_t>;

// PNG numbers have their highest byte first.
void Append32(Bytes& bytes, uint32_t value)
{
    for (int shift = 24; shift >= 0; shift -= 8)
        bytes.push_back(static_cast<uint8_t>(value >> shift));
}

void AppendChunk(Bytes& file, const char* type, const Bytes& data)
{
    Append32(file, static_cast<uint32_t>(data.size()));
    file.insert(file.end(), type, type + 4);
    file.insert(file.end(), data.begin(), data.end());
    Append32(file, 0);  // nobody checks it
}

struct Image {
    uint32_t width = 0;
    uint32_t height = 0;
    uint8_t colourType = 0;
    int channels = 1;
    Bytes pixels;  // the channels side by side

    uint8_t* At(uint32_t x, uint32_t y) { return &pixels[(y * width + x) * channels]; }
};

// Filters the rows of every pass in a different way each.
Bytes FilterRows(Image& image, bool isInterlaced)
{
    using Pass = std::array<uint32_t, 4>;  // x and y of its first pixel, and the steps
    // The seven passes of Adam7 interlacing. Each pass is filtered as if it were a small image of
    // its own.
    const std::vector<Pass> interlaced = {{0, 0, 8, 8}, {4, 0, 8, 8}, {0, 4, 4, 8}, {2, 0, 4, 4},
                                          {0, 2, 2, 4}, {1, 0, 2, 2}, {0, 1, 1, 2}};
    Bytes data;
    // Counts on across rows and passes, so an image with five rows or more uses all five filters.
    uint8_t filter = 0;
    for (const auto& [xOrigin, yOrigin, xStep, yStep] :
         isInterlaced ? interlaced : std::vector<Pass>{{0, 0, 1, 1}}) {
        // Starts empty for each pass and is then resized, which fills it with zeros: the first row
        // of a pass has nothing above it.
        Bytes previous;
        // A pass without columns writes nothing, not even filter bytes. In an image 2 wide, for
        // example, the pass that starts at x = 4 is left out.
        for (uint32_t y = yOrigin; y < image.height && xOrigin < image.width; y += yStep) {
            Bytes row;
            for (uint32_t x = xOrigin; x < image.width; x += xStep)
                row.insert(row.end(), image.At(x, y), image.At(x, y) + image.channels);
            previous.resize(row.size());
            data.push_back(filter);
            for (size_t i = 0; i < row.size(); ++i) {
                const bool isFirst = i < static_cast<size_t>(image.channels);
                const int left = isFirst ? 0 : row[i - image.channels];
                const int up = previous[i];
                const int corner = isFirst ? 0 : previous[i - image.channels];
                const int sum = left + up - corner;
                const int toLeft = std::abs(sum - left), toUp = std::abs(sum - up),
                          toCorner = std::abs(sum - corner);
                // The Paeth predictor. The order of the tests settles ties in favour of left, then
                // up, as the decoder must do too. With left 50, up 60 and corner 40 the sum is 70,
                // the distances are 20, 10 and 30, and up is taken.
                const int nearest = toLeft <= toUp && toLeft <= toCorner ? left
                                    : toUp <= toCorner                   ? up
                                                                         : corner;
                const int predictions[] = {0, left, up, (left + up) / 2, nearest};
                // The difference wraps at 8 bits: 10 - 50 is stored as 216, and adding 50 again
                // gives 10.
                data.push_back(static_cast<uint8_t>(row[i] - predictions[filter]));
            }
            // Keeps the unfiltered samples, because the decoder predicts from rows it has already
            // restored.
            previous = row;
            filter = (filter + 1) % 5;
        }
    }
    return data;
}

Bytes Compress(const Bytes& data)
{
    Bytes packed(compressBound(static_cast<uLong>(data.size())));
    // Goes in as the room available and comes out as the bytes used, to which the vector is then
    // cut.
    auto size = static_cast<uLong>(packed.size());
    compress(packed.data(), &size, data.data(), static_cast<uLong>(data.size()));
    packed.resize(size);
    return packed;
}

Bytes MakeHeader(uint32_t width, uint32_t height, uint8_t depth, uint8_t colourType, uint8_t filterMethod = 0,
                 uint8_t interlaceMethod = 0)
{
    Bytes header;
    Append32(header, width);
    Append32(header, height);
    // With two numbers of 4 bytes before them, these five make the 13 bytes of a header. The 0 in
    // the middle is the compression method.
    header.insert(header.end(), {depth, colourType, 0, filterMethod, interlaceMethod});
    return header;
}

struct Chunk {
    const char* type;
    Bytes data;
};

Bytes MakeFile(const std::vector<Chunk>& chunks)
{
    Bytes file = {137, 'P', 'N', 'G', 13, 10, 26, 10};
    for (const Chunk& chunk : chunks)
        AppendChunk(file, chunk.type, chunk.data);
    return file;
}

// Adds a gAMA chunk that has no effect on the expected pixels. Extra chunks go before the image
// data, where a palette and its transparency have to be.
Bytes MakeFile(Image& image, bool isInterlaced, std::vector<Chunk> extraChunks = {})
{
    std::vector<Chunk> chunks = {
        {"IHDR", MakeHeader(image.width, image.height, 8, image.colourType, 0, isInterlaced)},
        {"gAMA", {1, 2, 3, 4}}};
    std::ranges::move(extraChunks, std::back_inserter(chunks));
    const Bytes packed = Compress(FilterRows(image, isInterlaced));
    // Splitting the compressed data makes the decoder carry its state from one IDAT chunk into the
    // next.
    const auto middle = packed.begin() + packed.size() / 2;
    chunks.push_back({"IDAT", Bytes(packed.begin(), middle)});
    chunks.push_back({"IDAT", Bytes(middle, packed.end())});
    chunks.push_back({"IEND", {}});
    return MakeFile(chunks);
}

// The result can be null without an exception, as for an image with no channels and no samples.
std::unique_ptr<CMemoryPixmap> Decode(const Bytes& file)
{
    CMemoryBlock block(file.data(), 0, file.size());
    CBlockContainer container(block);
    return CPNGDecoder().DecodeFromStart(container);
}

Image MakeImage(std::mt19937& random, uint8_t colourType, int channels, uint32_t width, uint32_t height)
{
    Image image{width, height, colourType, channels, Bytes(width * height * channels)};
    // Eleven values from 0 to 250 in steps of 25, so equal neighbours and large jumps both occur.
    std::ranges::generate(image.pixels, [&] { return static_cast<uint8_t>(random() % 11 * 25); });
    return image;
}

Bytes GetPixel(const CMemoryPixmap& pixmap, int x, int y)
{
    Bytes samples;
    for (int plane = 0; plane < pixmap.GetPlaneCount(); ++plane)
        samples.push_back(pixmap.GetPixelBuffer(x, y).GetRow(plane, 0)[0]);
    return samples;
}

std::string GetError(const Bytes& file)
{
    try {
        Decode(file);
    } catch (const CException& error) {
        CString message;
        error.GetMessage(message);
        // Some exceptions carry their text as the explanation only.
        if (message.IsEmpty())
            error.GetExplanation(message);
        const std::string text = message.ToStdString();
        // Keeps the key before the equals sign, so the wording after it can change freely. Without
        // such a sign the whole text stays.
        return text.substr(0, text.find('='));
    }
    return "";
}

}  // namespace

TEST(PNGDecoder, ReadsAllFiltersAndPasses)
{
    std::mt19937 random;
    const struct {
        uint8_t type;
        int channels;
    } kinds[] = {{0, 1}, {2, 3}, {4, 2}, {6, 4}};
    for (const auto& [type, channels] : kinds) {
        for (const bool isInterlaced : {false, true}) {
            // The small sizes leave some interlaced passes without rows or columns: 1 by 1 fills
            // only the first. 37 by 21 fills all seven.
            for (const auto& [width, height] : {std::pair{1u, 1u}, {2u, 9u}, {5u, 3u}, {37u, 21u}}) {
                Image image = MakeImage(random, type, channels, width, height);
                const auto pixmap = Decode(MakeFile(image, isInterlaced));
                ASSERT_EQ(pixmap->GetPlaneCount(), channels);
                for (uint32_t y = 0; y < height; ++y) {
                    for (uint32_t x = 0; x < width; ++x)
                        ASSERT_EQ(GetPixel(*pixmap, x, y), Bytes(image.At(x, y), image.At(x, y) + channels));
                }
            }
        }
    }
}

TEST(PNGDecoder, GivesTransparentColoursAnAlpha)
{
    Image grey{3, 1, 0, 1, {0, 44, 200}};
    // The transparent grey is stored in 16 bits, so 0, 44 means 44. The match gets alpha 0 and
    // other samples 255.
    const auto keyed = Decode(MakeFile(grey, false, {{"tRNS", {0, 44}}}));
    EXPECT_EQ(GetPixel(*keyed, 1, 0), (Bytes{44, 0}));
    EXPECT_EQ(GetPixel(*keyed, 2, 0), (Bytes{200, 255}));
    const auto neverKeyed = Decode(MakeFile(grey, false, {{"tRNS", {1, 44}}}));  // 300
    // 300 matches no 8-bit sample. It must not be cut to its low byte, 44, though the alpha plane
    // is still added.
    EXPECT_EQ(GetPixel(*neverKeyed, 1, 0), (Bytes{44, 255}));

    Image rgb{2, 1, 2, 3, {1, 2, 3, 1, 2, 4}};
    const auto rgbKeyed = Decode(MakeFile(rgb, false, {{"tRNS", {0, 1, 0, 2, 0, 3}}}));
    EXPECT_EQ(GetPixel(*rgbKeyed, 0, 0), (Bytes{1, 2, 3, 0}));
    EXPECT_EQ(GetPixel(*rgbKeyed, 1, 0), (Bytes{1, 2, 4, 255}));

    Image indexed{4, 1, 3, 1, {0, 1, 2, 9}};
    const Chunk palette{"PLTE", {10, 20, 30, 40, 50, 60, 70, 80, 90}};
    // An empty tRNS chunk adds no alpha plane, so a pixel has three samples.
    const auto plain = Decode(MakeFile(indexed, false, {palette, {"tRNS", {}}}));
    EXPECT_EQ(GetPixel(*plain, 1, 0), (Bytes{40, 50, 60}));
    // Two alphas for three palette entries: the entries without one are opaque.
    const auto faded = Decode(MakeFile(indexed, false, {palette, {"tRNS", {7, 8}}}));
    EXPECT_EQ(GetPixel(*faded, 1, 0), (Bytes{40, 50, 60, 8}));
    EXPECT_EQ(GetPixel(*faded, 2, 0), (Bytes{70, 80, 90, 255}));
    // Index 9 lies beyond the three entries of the palette and comes out as opaque black.
    EXPECT_EQ(GetPixel(*faded, 3, 0), (Bytes{0, 0, 0, 255}));
}

TEST(PNGDecoder, SaysWhatIsWrong)
{
    // One row of one pixel: filter 0, then the sample 5.
    const Bytes oneByte = Compress({0, 5});
    const auto file = [&](const Bytes& header, const Bytes& data) {
        return MakeFile({{"IHDR", header}, {"IDAT", data}, {"IEND", {}}});
    };
    const std::string kHeader = "$$$/Velmar/PNGDecoder/Error/InvalidHeader";
    const std::string kDepth = "$$$/Velmar/PNGDecoder/Error/InvalidDepth";
    const std::string kMemory = "$$$/Velmar/CPNGDecoder/Error/MemoryError";
    const std::string kEnd = "$$$/Velmar/Container/Error/EndOfData";
    // The first case is a good file, so the others fail because of what they change. A header must
    // be the first chunk and have 13 bytes, and neither side may be 0 or above 0x7FFFFFFF. Sides
    // that are allowed singly are refused when the image gets too large: 0x08000000 pixels of 4
    // bytes in 0x7FFFFFFF rows come to about 2^60 bytes.
    const struct {
        Bytes file;
        std::string error;
    } cases[] = {
        {file(MakeHeader(1, 1, 8, 0), oneByte), ""},
        {Bytes(20, 'x'), "$$$/Velmar/PNGDecoder/Error/InvalidSig"},
        {MakeFile({{"gAMA", Bytes(13)}}), kHeader},
        {MakeFile({{"IHDR", Bytes(12)}}), kHeader},
        {file(MakeHeader(0, 1, 8, 0), oneByte), kHeader},
        {file(MakeHeader(1, 0x80000000, 8, 0), oneByte), kHeader},
        {file(MakeHeader(0x08000000, 0x7FFFFFFF, 8, 6), oneByte), kHeader},
        {file(MakeHeader(1, 1, 8, 0, 1), oneByte), kHeader},
        {file(MakeHeader(1, 1, 16, 0), oneByte), kDepth},
        {file(MakeHeader(1, 1, 4, 3), oneByte), kDepth},
        {file(MakeHeader(1, 1, 8, 5), oneByte), kMemory},  // no channels: a row has no place for the pixel
        {file(MakeHeader(1, 1, 8, 0), {1, 2, 3}), kMemory},
        {file(MakeHeader(100000, 1000, 8, 0), oneByte), kMemory},
        {MakeFile({{"IHDR", MakeHeader(1, 1, 8, 0)}, {"IDAT", oneByte}}), kEnd},
    };
    for (const auto& c : cases)
        EXPECT_EQ(GetError(c.file), c.error);
    // With just a filter byte, colour type 5 raises no error but gives no pixmap either.
    EXPECT_EQ(Decode(file(MakeHeader(1, 1, 8, 5), Compress({0}))), nullptr);
    // The data holds the first of three rows, and the rows that never arrive read as 0.
    EXPECT_EQ(GetPixel(*Decode(file(MakeHeader(1, 3, 8, 0), oneByte)), 0, 2), (Bytes{0}));  // ends early
}

TEST(PNGDecoder, SurvivesDamage)
{
    std::mt19937 random;
    for (const bool isInterlaced : {false, true}) {
        // Most of the random indices lie beyond the palette, whose 30 bytes make 10 entries.
        Image image = MakeImage(random, 3, 1, 9, 7);
        const Bytes file = MakeFile(image, isInterlaced, {{"PLTE", Bytes(30, 9)}, {"tRNS", {1, 2, 3}}});
        int refused = 0;
        for (size_t i = 0; i < file.size(); ++i) {
            // Each shorter beginning of the file must be refused, from no bytes at all to the lack
            // of just the last one.
            Bytes cut(file.begin(), file.begin() + i);
            EXPECT_NE(GetError(cut), "") << i;
            // 0x00 leaves the file whole, so it adds nothing to the count. The others flip the
            // lowest bit, all but the highest, or all eight.
            for (const uint8_t value : {0x00, 0x01, 0x7F, 0xFF}) {
                Bytes changed = file;
                changed[i] ^= value;
                refused += GetError(changed) != "";
            }
        }
        // Only a lower bound, because some changes go unnoticed, such as those in the checksums.
        // Reaching this line also shows that no damaged file brought the test down.
        EXPECT_GT(refused, 200);
    }
}

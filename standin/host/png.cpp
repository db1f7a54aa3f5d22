#include "standin/host/png.h"

#include <zlib.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <iterator>
#include <stdexcept>

namespace StandIn {

namespace {

constexpr std::string_view kSignature("\x89PNG\r\n\x1A\n", 8);
constexpr char kPerMetre = 1;
constexpr double kMetresPerInch = 0.0254;

enum ColorType : uint8_t { kGrey = 0, kColor = 2, kPalette = 3, kGreyAlpha = 4, kColorAlpha = 6 };

uint32_t ReadBig32(const char* bytes)
{
    uint32_t value = 0;
    for (int i = 0; i < 4; ++i)
        value = value << 8 | static_cast<uint8_t>(bytes[i]);
    return value;
}

void AppendBig32(std::string& text, uint32_t value)
{
    for (int shift = 24; shift >= 0; shift -= 8)
        text += static_cast<char>(value >> shift);
}

uint16_t ReadBig16(const uint8_t* bytes)
{
    return static_cast<uint16_t>(bytes[0] << 8 | bytes[1]);
}

// Black to white is 0 to 65535 in the file and 0 to 32768 in the host.
uint16_t ToHostSample(uint32_t sample)
{
    return static_cast<uint16_t>((sample * 32768 + 32767) / 65535);
}
uint32_t ToFileSample(uint32_t sample)
{
    return (std::min<uint32_t>(sample, 32768) * 65535 + 16384) / 32768;
}

// The byte that a filter expects, from the bytes to the left, above and above to the left.
template <int Filter>
uint8_t Predict(int left, int above, int aboveLeft)
{
    if constexpr (Filter == 0)
        return 0;
    if constexpr (Filter == 1)
        return static_cast<uint8_t>(left);
    if constexpr (Filter == 2)
        return static_cast<uint8_t>(above);
    if constexpr (Filter == 3)
        return static_cast<uint8_t>((left + above) / 2);
    const int toLeft = std::abs(above - aboveLeft);
    const int toAbove = std::abs(left - aboveLeft);
    const int toAboveLeft = std::abs(left + above - 2 * aboveLeft);
    if (toLeft <= toAbove && toLeft <= toAboveLeft)
        return static_cast<uint8_t>(left);
    return static_cast<uint8_t>(toAbove <= toAboveLeft ? above : aboveLeft);
}

// A row and the one above it, each behind one pixel of zeros, so that the filters need no case for the edge.
class RowPair {
public:
    RowPair(size_t rowBytes, size_t pixelBytes)
        : m_above(pixelBytes + rowBytes)
        , m_row(pixelBytes + rowBytes)
        , m_rowBytes(rowBytes)
        , m_pixelBytes(pixelBytes)
    {
    }

    uint8_t* Row() { return m_row.data() + m_pixelBytes; }
    void Advance() { std::swap(m_above, m_row); }

    template <int Filter>
    void AddFilter(uint8_t* filtered) const
    {
        const uint8_t* row = m_row.data();
        const uint8_t* above = m_above.data();
        for (size_t i = 0; i < m_rowBytes; ++i)
            filtered[i] = row[i + m_pixelBytes] - Predict<Filter>(row[i], above[i + m_pixelBytes], above[i]);
    }

    template <int Filter>
    void RemoveFilter()
    {
        uint8_t* row = m_row.data();
        const uint8_t* above = m_above.data();
        for (size_t i = 0; i < m_rowBytes; ++i)
            row[i + m_pixelBytes] += Predict<Filter>(row[i], above[i + m_pixelBytes], above[i]);
    }

private:
    std::vector<uint8_t> m_above;
    std::vector<uint8_t> m_row;
    size_t m_rowBytes;
    size_t m_pixelBytes;
};

// Every pass holds the pixels of a grid of its own; a plain picture is one pass.
struct Pass {
    int32_t left, top, columnStep, rowStep;

    int32_t Columns(int32_t width) const { return (width - left + columnStep - 1) / columnStep; }
    int32_t Rows(int32_t height) const { return (height - top + rowStep - 1) / rowStep; }
};
constexpr Pass kPlainPass[] = {{0, 0, 1, 1}};
constexpr Pass kInterlacedPasses[] = {{0, 0, 8, 8}, {4, 0, 8, 8}, {0, 4, 4, 8}, {2, 0, 4, 4},
                                      {0, 2, 2, 4}, {1, 0, 2, 2}, {0, 1, 1, 2}};

class Decoder {
public:
    Picture Decode(std::string_view content)
    {
        if (!IsPng(content))
            throw std::runtime_error("this is no PNG");
        ReadChunks(content.substr(kSignature.size()));
        const std::vector<uint8_t> rows = Inflate();
        picture = Picture(width, height, filePlanes, bits == 16 ? 16 : 8);
        picture.resolution = resolution;
        const uint8_t* at = rows.data();
        ForEachPass([&](const Pass& pass, int32_t columns, int32_t passRows) {
            RowPair pair(RowBytes(columns), std::max(1, filePlanes * bits / 8));
            for (int32_t row = 0; row < passRows; ++row) {
                std::copy_n(at + 1, RowBytes(columns), pair.Row());
                RemoveFilter(*at, pair);
                PlaceRow(pair.Row(), pass, columns, pass.top + row * pass.rowStep);
                pair.Advance();
                at += 1 + RowBytes(columns);
            }
        });
        if (colorType == kPalette)
            picture.palette = std::move(palette);
        else if (!transparency.empty())
            AddTransparency();
        return std::move(picture);
    }

private:
    void ReadChunks(std::string_view rest)
    {
        while (true) {
            if (rest.size() < 12 || rest.size() - 12 < ReadBig32(rest.data()))
                throw std::runtime_error("the PNG is cut off");
            const uint32_t length = ReadBig32(rest.data());
            const std::string_view type = rest.substr(4, 4);
            const std::string_view data = rest.substr(8, length);
            const auto* checked = reinterpret_cast<const Bytef*>(type.data());
            if (crc32(0, checked, 4 + length) != ReadBig32(data.data() + length))
                throw std::runtime_error("the PNG is damaged");
            if (width == 0 && type != "IHDR")
                throw std::runtime_error("the PNG has no header");
            if (type == "IEND")
                return;
            ReadChunk(type, data);
            rest.remove_prefix(12 + length);
        }
    }

    void ReadChunk(std::string_view type, std::string_view data)
    {
        if (type == "IHDR")
            ReadHeader(data);
        else if (type == "PLTE")
            ReadPalette(data);
        else if (type == "tRNS")
            ReadTransparency(data);
        else if (type == "pHYs")
            ReadResolution(data);
        else if (type == "IDAT")
            packed += data;
    }

    void ReadHeader(std::string_view data)
    {
        if (data.size() != 13)
            throw std::runtime_error("the PNG has a damaged header");
        width = static_cast<int32_t>(ReadBig32(data.data()));
        height = static_cast<int32_t>(ReadBig32(data.data() + 4));
        bits = data[8];
        colorType = data[9];
        interlaced = data[12] == 1;
        static constexpr int kPlanes[] = {1, 0, 3, 1, 2, 0, 4};
        filePlanes = colorType <= 6 ? kPlanes[colorType] : 0;
        const bool mayBeNarrow = colorType == kGrey || colorType == kPalette;
        const bool knownDepth = bits == 8 || (bits == 16 && colorType != kPalette) ||
                                (mayBeNarrow && (bits == 1 || bits == 2 || bits == 4));
        if (width <= 0 || height <= 0 || !filePlanes || !knownDepth)
            throw std::runtime_error("the PNG has a damaged header");
    }

    // Whole pixels per metre: a tenth of a pixel per inch is as much as they tell.
    void ReadResolution(std::string_view data)
    {
        if (data.size() == 9 && data[8] == kPerMetre)
            resolution = std::round(ReadBig32(data.data()) * kMetresPerInch * 10) / 10;
    }

    void ReadPalette(std::string_view data)
    {
        palette.resize(std::min<size_t>(data.size() / 3, 256));
        for (size_t i = 0; i < palette.size(); ++i) {
            const auto* color = reinterpret_cast<const uint8_t*>(data.data()) + 3 * i;
            palette[i] = {color[0], color[1], color[2]};
        }
    }

    void ReadTransparency(std::string_view data)
    {
        if (colorType == kPalette) {
            for (size_t i = 0; i < std::min(data.size(), palette.size()); ++i)
                palette[i].alpha = static_cast<uint8_t>(data[i]);
        } else if (static_cast<int>(data.size()) == 2 * filePlanes) {
            for (int plane = 0; plane < filePlanes; ++plane)
                transparency.push_back(ReadBig16(reinterpret_cast<const uint8_t*>(data.data()) + 2 * plane));
        }
    }

    size_t RowBytes(int32_t columns) const
    {
        return (static_cast<size_t>(columns) * filePlanes * bits + 7) / 8;
    }

    template <typename Action>
    void ForEachPass(Action action) const
    {
        const Pass* passes = interlaced ? std::begin(kInterlacedPasses) : std::begin(kPlainPass);
        for (int i = 0; i < (interlaced ? 7 : 1); ++i) {
            const int32_t columns = passes[i].Columns(width);
            const int32_t rows = passes[i].Rows(height);
            if (columns > 0 && rows > 0)
                action(passes[i], columns, rows);
        }
    }

    std::vector<uint8_t> Inflate() const
    {
        size_t size = 0;
        ForEachPass(
            [&](const Pass&, int32_t columns, int32_t rows) { size += (1 + RowBytes(columns)) * rows; });
        // No data shrinks to less than a thousandth, so a lying header costs no memory.
        if (size / 1100 > packed.size())
            throw std::runtime_error("the PNG is cut off");
        std::vector<uint8_t> rows(size);
        uLongf length = static_cast<uLongf>(size);
        const int result = uncompress(rows.data(), &length, reinterpret_cast<const Bytef*>(packed.data()),
                                      static_cast<uLong>(packed.size()));
        if (result != Z_OK || length != size)
            throw std::runtime_error("the PNG is damaged");
        return rows;
    }

    static void RemoveFilter(uint8_t filter, RowPair& pair)
    {
        switch (filter) {
        case 0:
            return pair.RemoveFilter<0>();
        case 1:
            return pair.RemoveFilter<1>();
        case 2:
            return pair.RemoveFilter<2>();
        case 3:
            return pair.RemoveFilter<3>();
        case 4:
            return pair.RemoveFilter<4>();
        default:
            throw std::runtime_error("the PNG is damaged");
        }
    }

    void PlaceRow(const uint8_t* from, const Pass& pass, int32_t columns, int32_t row)
    {
        for (int32_t column = 0; column < columns; ++column) {
            const size_t to = static_cast<size_t>(pass.left + column * pass.columnStep) * filePlanes;
            for (int plane = 0; plane < filePlanes; ++plane) {
                const size_t sample = static_cast<size_t>(column) * filePlanes + plane;
                if (bits == 16)
                    picture.Row<uint16_t>(row)[to + plane] = ToHostSample(ReadBig16(from + 2 * sample));
                else
                    picture.Row(row)[to + plane] = NarrowSample(from, sample);
            }
        }
    }

    uint8_t NarrowSample(const uint8_t* from, size_t sample) const
    {
        if (bits == 8)
            return from[sample];
        const size_t bit = sample * bits;
        const int white = (1 << bits) - 1;
        const int value = from[bit / 8] >> (8 - bits - bit % 8) & white;
        return static_cast<uint8_t>(colorType == kPalette ? value : value * 255 / white);
    }

    // One colour of the file stands for "nothing here".
    void AddTransparency()
    {
        const Picture opaque = std::move(picture);
        picture = Picture(width, height, filePlanes + 1, opaque.depth);
        if (opaque.depth == 16)
            AddTransparency<uint16_t>(opaque, 32768, [](uint16_t sample) { return ToHostSample(sample); });
        else
            AddTransparency<uint8_t>(opaque, 255, [this](uint16_t sample) {
                return static_cast<uint8_t>(sample * 255 / ((1 << bits) - 1));
            });
    }

    template <typename Sample, typename Convert>
    void AddTransparency(const Picture& opaque, Sample white, Convert convert)
    {
        std::vector<Sample> nothing;
        std::transform(transparency.begin(), transparency.end(), std::back_inserter(nothing), convert);
        const Sample* from = opaque.Row<Sample>(0);
        Sample* to = picture.Row<Sample>(0);
        for (size_t pixels = static_cast<size_t>(width) * height; pixels > 0; --pixels, from += filePlanes) {
            const bool isNothing = std::equal(nothing.begin(), nothing.end(), from);
            to = std::copy_n(from, filePlanes, to);
            *to++ = isNothing ? 0 : white;
        }
    }

    int32_t width = 0;
    int32_t height = 0;
    int bits = 0;
    int colorType = 0;
    int filePlanes = 0;
    bool interlaced = false;
    std::string packed;
    double resolution = 0;
    std::vector<PaletteColor> palette;
    std::vector<uint16_t> transparency;
    Picture picture;
};

void AppendChunk(std::string& png, std::string_view type, std::string_view data)
{
    AppendBig32(png, static_cast<uint32_t>(data.size()));
    const size_t checked = png.size();
    png.append(type).append(data);
    const auto* bytes = reinterpret_cast<const Bytef*>(png.data() + checked);
    AppendBig32(png, crc32(0, bytes, static_cast<uInt>(png.size() - checked)));
}

void CopyFileRow(const Picture& picture, int32_t row, uint8_t* to)
{
    if (picture.depth == 8) {
        std::copy_n(picture.Row(row), picture.RowBytes(), to);
        return;
    }
    const uint16_t* from = picture.Row<uint16_t>(row);
    for (size_t i = 0; i < picture.RowBytes() / 2; ++i) {
        const uint32_t sample = ToFileSample(from[i]);
        *to++ = static_cast<uint8_t>(sample >> 8);
        *to++ = static_cast<uint8_t>(sample);
    }
}

// Every row stands behind the number of its filter: the one that leaves the smallest numbers, which pack
// best.
std::vector<uint8_t> FilterRows(const Picture& picture)
{
    static constexpr struct {
        uint8_t number;
        void (RowPair::*add)(uint8_t*) const;
    } kFilters[] = {{1, &RowPair::AddFilter<1>}, {2, &RowPair::AddFilter<2>}, {4, &RowPair::AddFilter<4>}};

    const size_t rowBytes = picture.RowBytes();
    std::vector<uint8_t> filtered((1 + rowBytes) * picture.height);
    std::vector<uint8_t> candidate(rowBytes);
    RowPair pair(rowBytes, picture.PixelBytes());
    uint8_t* to = filtered.data();
    for (int32_t row = 0; row < picture.height; ++row, to += 1 + rowBytes) {
        CopyFileRow(picture, row, pair.Row());
        size_t least = SIZE_MAX;
        for (const auto& filter : kFilters) {
            (pair.*filter.add)(candidate.data());
            size_t sum = 0;
            for (const uint8_t byte : candidate)
                sum += std::abs(static_cast<int8_t>(byte));
            if (sum < least) {
                least = sum;
                to[0] = filter.number;
                std::copy(candidate.begin(), candidate.end(), to + 1);
            }
        }
        pair.Advance();
    }
    return filtered;
}

}  // namespace

bool IsPng(std::string_view content)
{
    return content.starts_with(kSignature);
}

Picture DecodePng(std::string_view content)
{
    return Decoder().Decode(content);
}

std::string EncodePng(const Picture& picture)
{
    if (picture.depth == 32)
        return EncodePng(ConvertDepth(picture, 16));
    if (!picture.palette.empty())
        return EncodePng(ExpandPalette(picture));
    if (picture.planes < 1 || picture.planes > 4)
        throw std::runtime_error("a PNG holds 1 to 4 planes, not " + std::to_string(picture.planes) +
                                 "; a PAM holds any number");

    std::string header;
    AppendBig32(header, picture.width);
    AppendBig32(header, picture.height);
    static constexpr uint8_t kTypes[] = {kGrey, kGreyAlpha, kColor, kColorAlpha};
    header += static_cast<char>(picture.depth);
    header += static_cast<char>(kTypes[picture.planes - 1]);
    header.append(3, '\0');

    const std::vector<uint8_t> rows = FilterRows(picture);
    uLongf length = compressBound(static_cast<uLong>(rows.size()));
    std::string packed(length, '\0');
    if (compress2(reinterpret_cast<Bytef*>(packed.data()), &length, rows.data(),
                  static_cast<uLong>(rows.size()), Z_BEST_SPEED) != Z_OK)
        throw std::runtime_error("the PNG can't be packed");
    packed.resize(length);

    std::string png(kSignature);
    AppendChunk(png, "IHDR", header);
    if (picture.resolution > 0) {
        const auto perMetre = static_cast<uint32_t>(std::lround(picture.resolution / kMetresPerInch));
        std::string resolution;
        AppendBig32(resolution, perMetre);
        AppendBig32(resolution, perMetre);
        resolution += kPerMetre;
        AppendChunk(png, "pHYs", resolution);
    }
    AppendChunk(png, "IDAT", packed);
    AppendChunk(png, "IEND", "");
    return png;
}

}  // namespace StandIn

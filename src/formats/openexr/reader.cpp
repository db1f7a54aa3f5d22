#include "formats/openexr/globals.h"
#include "formats/openexr/samples.h"

#include <Iex.h>
#include <ImfHeader.h>
#include <ImfTileDescription.h>
#include <ImfVersion.h>

#include <algorithm>
#include <limits>

namespace Project {

namespace {

struct ImageSize {
    explicit ImageSize(const Imath::Box2i& window)
        : width(int64_t{window.max.x} - window.min.x + 1)
        , height(int64_t{window.max.y} - window.min.y + 1)
    {
    }
    int64_t width;
    int64_t height;
};

// The library also makes room for a row of tiles. They may reach beyond a small picture, but not by much.
bool HasCredibleTiles(const Imf::Header& header, const ImageSize& size)
{
    constexpr int64_t kMostSparePixels = 1 << 22;
    if (!header.hasTileDescription())
        return true;
    const Imf::TileDescription& tile = header.tileDescription();
    const int64_t pixels = SizeOf({std::max<int64_t>(size.width, tile.xSize), tile.ySize});
    return pixels <= 4 * size.width * size.height + kMostSparePixels;
}

// The library makes room for rows of any length that a header names. No file of so few bytes holds so many
// pixels, however well they are packed.
bool HasCredibleSize(OpenEXR::QXInputStream& stream)
{
    constexpr int64_t kMostPixelsInAByte = 1 << 14;
    constexpr int64_t kLargestPixel = 4 * sizeof(float);
    char magic[4];
    uint32_t version = 0;
    stream.read(magic, sizeof(magic));
    stream.read(reinterpret_cast<char*>(&version), sizeof(version));
    if (!Imf::isImfMagic(magic))
        return false;
    Imf::Header header;
    auto versionOfHeader = static_cast<int>(version);
    header.readFrom(stream, versionOfHeader);
    stream.seekg(0);
    const ImageSize size(header.dataWindow());
    return size.width >= 1 && size.height >= 1 &&
           size.width <= std::numeric_limits<int32_t>::max() / kLargestPixel &&
           size.height <= std::numeric_limits<int32_t>::max() &&
           SizeOf({size.width, size.height}) / kMostPixelsInAByte <= stream.Size() &&
           HasCredibleTiles(header, size);
}

ResultCode OpenFile(OpenEXRGlobals& globals)
{
    auto input = std::make_unique<OpenEXRGlobals::Input>();
    if (!input->stream.Open(*globals.record))
        return kOutOfMemory;
    try {
        if (!HasCredibleSize(input->stream))
            return kFormatCannotRead;
        input->file.emplace(input->stream, 1);
    } catch (const Iex::InputExc&) {
        return kFormatCannotRead;
    } catch (...) {
        return kOpenEXRFailure;
    }
    globals.run.input = std::move(input);
    return kNoError;
}

void DescribeImage(const Imf::RgbaInputFile& file, FormatRecord& record)
{
    constexpr Fixed kUsualResolution = 72 * kFixedOne;
    const ImageSize size(file.dataWindow());
    const double resolution = file.pixelAspectRatio() * double{kUsualResolution} + 0.5;
    SetImageSize(record, static_cast<int32_t>(size.width), static_cast<int32_t>(size.height));
    record.imageMode = kMode_RGBColor;
    record.depth = 32;
    record.planes = file.channels() == Imf::WRITE_RGB ? 3 : 4;
    record.hRes = static_cast<Fixed>(std::min(resolution, double{std::numeric_limits<Fixed>::max()}));
    record.vRes = kUsualResolution;
    SetInterleavedPlanes(record, record.planes, sizeof(float));
}

// Asks the library for several rows at a time, as most files have them packed together.
class RowReader {
public:
    RowReader(Imf::RgbaInputFile& file, const LentBuffer& buffer, int32_t width, int32_t height)
        : m_file(file)
        , m_first(file.dataWindow().min)
        , m_pixels(reinterpret_cast<Imf::Rgba*>(buffer.Data()))
        , m_width(width)
        , m_height(height)
        , m_mostRows(static_cast<int32_t>(buffer.Size() / BytesFor(width, 1)))
    {
    }

    static int64_t BytesFor(int64_t width, int64_t rows)
    {
        return width * rows * static_cast<int64_t>(sizeof(Imf::Rgba));
    }

    // The rows are asked for one after another.
    const Imf::Rgba* Read(int32_t row)
    {
        if (row == m_end)
            ReadFrom(row);
        return m_pixels + int64_t{row - m_start} * m_width;
    }

private:
    void ReadFrom(int32_t row)
    {
        m_start = row;
        m_end = std::min(m_height - row, m_mostRows) + row;
        // The library wants to know where the pixel (0, 0) would be, though that may be no address at all.
        const int64_t distance = BytesFor(m_width, int64_t{m_first.y} + row) + BytesFor(m_first.x, 1);
        const auto origin = reinterpret_cast<uintptr_t>(m_pixels) - static_cast<uintptr_t>(distance);
        m_file.setFrameBuffer(reinterpret_cast<Imf::Rgba*>(origin), 1, m_width);
        m_file.readPixels(m_first.y + row, m_first.y + m_end - 1);
    }

    Imf::RgbaInputFile& m_file;
    Imath::V2i m_first;
    Imf::Rgba* m_pixels;
    int32_t m_width;
    int32_t m_height;
    int32_t m_mostRows;
    int32_t m_start = 0;
    int32_t m_end = 0;
};

ResultCode AllocateRows(OpenEXRGlobals& globals)
{
    constexpr int64_t kUsualBytes = 1 << 22;
    constexpr int64_t kMostRows = 32;
    FormatRecord& record = *globals.record;
    const int64_t width = ImageWidth(record);
    const int64_t rows = std::clamp<int64_t>(kUsualBytes / RowReader::BytesFor(width, 1), 1, kMostRows);
    if (const ResultCode error = globals.run.rows.Allocate(record, RowReader::BytesFor(width, rows)))
        return error;
    return globals.run.bands.Allocate(record, width * record.columnBytes, RowOrder::TopDown);
}

}  // namespace

ResultCode OpenEXRReadStart(OpenEXRGlobals& globals)
{
    FormatRecord& record = *globals.record;
    OpenEXRGlobals::Run& run = globals.run;
    if (!CanExchangeBands(record) || !record.hostSupports32BitCoordinates)
        return kHostLacksCapability;
    Use32BitCoordinates(record);
    if (const ResultCode error = OpenEXRRunOptions(globals, OpenEXRTask::Read))
        return error;
    if (const ResultCode error = OpenFile(globals))
        return error;
    DescribeImage(*run.input->file, record);
    return AllocateRows(globals);
}

ResultCode OpenEXRReadContinue(OpenEXRGlobals& globals)
{
    FormatRecord& record = *globals.record;
    OpenEXRGlobals::Run& run = globals.run;
    if (!run.input)
        return kFormatCannotRead;
    const auto& options = OptionsOf<OpenEXROptions>(record);
    globals.alphaIsTransparency = options.alphaIsTransparency;
    if (record.planes == 4 && options.alphaIsTransparency) {
        record.transparencyPlane = 3;
        record.transparencyMode = kOpenEXRAlphaIsTransparency;
    }
    const int32_t width = ImageWidth(record);
    RowReader rows(*run.input->file, run.rows, width, ImageHeight(record));
    try {
        return run.bands.Read(record, [&](char* row) {
            OpenEXRToFloats(rows.Read(run.bands.RowsDone()), width, record.planes,
                            reinterpret_cast<float*>(row));
            return ResultCode{kNoError};
        });
    } catch (...) {
        return kOpenEXRFailure;
    }
}

}  // namespace Project

#include "formats/openexr/globals.h"
#include "formats/openexr/samples.h"

#include <Iex.h>
#include <openexr.h>

#include <algorithm>
#include <limits>

namespace Project {

namespace {

struct ImageSize {
    ImageSize(int64_t minimumX, int64_t minimumY, int64_t maximumX, int64_t maximumY)
        : width(maximumX - minimumX + 1)
        , height(maximumY - minimumY + 1)
    {
    }
    explicit ImageSize(const Imath::Box2i& window)
        : ImageSize(window.min.x, window.min.y, window.max.x, window.max.y)
    {
    }
    int64_t width;
    int64_t height;
};

// The header as the library's core reads it. Unlike the rest of the library, the core makes no room for what
// the file can't hold: it reports an attribute of a wrong size, and goes on behind it.
class CoreHeader {
public:
    explicit CoreHeader(OpenEXR::QXInputStream& stream)
        : m_stream(stream)
    {
        exr_context_initializer_t setup = EXR_DEFAULT_CONTEXT_INITIALIZER;
        setup.user_data = this;
        setup.size_fn = [](exr_const_context_t, void* self) {
            return static_cast<CoreHeader*>(self)->m_stream.Size();
        };
        setup.read_fn = [](exr_const_context_t, void* self, void* bytes, uint64_t count, uint64_t position,
                           exr_stream_error_func_ptr_t) {
            return static_cast<CoreHeader*>(self)->m_stream.ReadAt(position, bytes, count);
        };
        setup.error_handler_fn = [](exr_const_context_t context, exr_result_t error, const char*) {
            void* self = nullptr;
            const bool isSize = error == EXR_ERR_ATTR_SIZE_MISMATCH || error == EXR_ERR_INVALID_ATTR;
            if (isSize && !exr_get_user_data(context, &self))
                static_cast<CoreHeader*>(self)->m_hasWrongSizes = true;
        };
        m_isSound = !exr_start_read(&m_context, "the picture", &setup) &&
                    !exr_get_data_window(m_context, 0, &m_window) && !m_hasWrongSizes;
    }
    ~CoreHeader() { exr_finish(&m_context); }
    CoreHeader(const CoreHeader&) = delete;
    CoreHeader& operator=(const CoreHeader&) = delete;

    explicit operator bool() const { return m_isSound; }
    ImageSize Size() const { return {m_window.min.x, m_window.min.y, m_window.max.x, m_window.max.y}; }
    const exr_attr_tiledesc_t* Tiles() const  // null without any
    {
        const exr_attribute_t* attribute = nullptr;
        const bool hasTiles = !exr_get_attribute_by_name(m_context, 0, "tiles", &attribute) &&
                              attribute->type == EXR_ATTR_TILEDESC;
        return hasTiles ? attribute->tiledesc : nullptr;
    }

private:
    OpenEXR::QXInputStream& m_stream;
    exr_context_t m_context = nullptr;
    exr_attr_box2i_t m_window = {};
    bool m_hasWrongSizes = false;
    bool m_isSound = false;
};

// The library also makes room for a row of tiles. They may reach beyond a small picture, but not by much.
bool HasCredibleTiles(const CoreHeader& header)
{
    constexpr int64_t kMostSparePixels = 1 << 22;
    const exr_attr_tiledesc_t* tiles = header.Tiles();
    if (!tiles)
        return true;
    const ImageSize size = header.Size();
    const int64_t pixels = SizeOf({std::max<int64_t>(size.width, tiles->x_size), tiles->y_size});
    return pixels <= 4 * size.width * size.height + kMostSparePixels;
}

// The library makes room for rows of any length that a header names. No file of so few bytes holds so many
// pixels, however well they are packed.
bool HasCredibleSize(OpenEXR::QXInputStream& stream)
{
    constexpr int64_t kMostPixelsInAByte = 1 << 14;
    constexpr int64_t kLargestPixel = 4 * sizeof(float);
    const CoreHeader header(stream);
    if (!header)
        return false;
    const ImageSize size = header.Size();
    return size.width >= 1 && size.height >= 1 &&
           size.width <= std::numeric_limits<int32_t>::max() / kLargestPixel &&
           size.height <= std::numeric_limits<int32_t>::max() &&
           SizeOf({size.width, size.height}) / kMostPixelsInAByte <= stream.Size() &&
           HasCredibleTiles(header);
}

ResultCode OpenFile(OpenEXRGlobals& globals)
{
    auto input = std::make_unique<OpenEXRGlobals::Input>();
    if (!input->stream.Open(*globals.record))
        return kOutOfMemory;
    try {
        if (!HasCredibleSize(input->stream))
            return kFormatCannotRead;
        input->stream.seekg(0);
        input->file.emplace(input->stream, 1);
        // Layers with names and depths alone would open black.
        if (!(input->file->channels() & (Imf::WRITE_RGB | Imf::WRITE_Y)))
            return kFormatCannotRead;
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
    constexpr double kMostResolution = std::numeric_limits<Fixed>::max();
    const ImageSize size(file.dataWindow());
    // Wide pixels have a low horizontal resolution.
    const double resolution = kUsualResolution / double{file.pixelAspectRatio()} + 0.5;
    SetImageSize(record, static_cast<int32_t>(size.width), static_cast<int32_t>(size.height));
    record.imageMode = kMode_RGBColor;
    record.depth = 32;
    record.planes = file.channels() == Imf::WRITE_RGB ? 3 : 4;
    record.hRes = static_cast<Fixed>(std::min(resolution, kMostResolution));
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

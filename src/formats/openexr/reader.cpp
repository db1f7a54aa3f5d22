#include "formats/openexr/globals.h"
#include "formats/openexr/samples.h"

#include <Iex.h>
#include <ImfHeader.h>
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
           SizeOf({size.width, size.height}) / kMostPixelsInAByte <= stream.Size();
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
    const int64_t width = ImageWidth(record);
    if (const ResultCode error = run.row.Allocate(record, width * sizeof(Imf::Rgba)))
        return error;
    return run.bands.Allocate(record, width * record.columnBytes, RowOrder::TopDown);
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
    try {
        Imf::RgbaInputFile& file = *run.input->file;
        const Imath::V2i first = file.dataWindow().min;
        auto* pixels = reinterpret_cast<Imf::Rgba*>(run.row.Data());
        // Every row comes to lie in the same place.
        file.setFrameBuffer(pixels - first.x, 1, 0);
        return run.bands.Read(record, [&](char* row) {
            file.readPixels(first.y + run.bands.RowsDone());
            OpenEXRToFloats(pixels, ImageWidth(record), record.planes, reinterpret_cast<float*>(row));
            return ResultCode{kNoError};
        });
    } catch (...) {
        return kOpenEXRFailure;
    }
}

}  // namespace Project

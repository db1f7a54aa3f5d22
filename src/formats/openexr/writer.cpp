#include "formats/openexr/globals.h"
#include "formats/openexr/samples.h"

#include <ImfHeader.h>

namespace Project {

namespace {

// The file compresses blocks of up to 32 rows, and takes a whole one faster than row by row.
constexpr int32_t kRowsPerCall = 32;

// Wide pixels have a low horizontal resolution.
float PixelAspectRatio(const FormatRecord& record)
{
    if (record.hRes <= 0 || record.vRes <= 0)
        return 1;
    return static_cast<float>(record.vRes) / static_cast<float>(record.hRes);
}

int32_t AlphaPlane(const FormatRecord& record)
{
    const int32_t source = OptionsOf<OpenEXROptions>(record).alphaSource;
    if (record.planes == 4)
        return 3;
    const bool isChosen = source == kOpenEXR_Transparency || source == kOpenEXR_Channel;
    return record.planes > 4 && isChosen ? source : kOpenEXR_Opaque;
}

ResultCode CreateFile(OpenEXRGlobals& globals)
{
    const FormatRecord& record = *globals.record;
    auto output = std::make_unique<OpenEXRGlobals::Output>();
    if (!output->stream.Open(*globals.record))
        return kOutOfMemory;
    try {
        const auto compression = static_cast<Imf::Compression>(OptionsOf<OpenEXROptions>(record).compression);
        const Imf::Header header(ImageWidth(record), ImageHeight(record), PixelAspectRatio(record),
                                 Imath::V2f(0, 0), 1, Imf::INCREASING_Y, compression);
        output->file.emplace(output->stream, header, record.planes == 3 ? Imf::WRITE_RGB : Imf::WRITE_RGBA,
                             1);
        // The first question makes the lock that the file takes when it closes, where a shortage of memory
        // would end the process.
        output->file->currentScanLine();
    } catch (...) {
        return kOpenEXRFailure;
    }
    globals.run.output = std::move(output);
    return kNoError;
}

}  // namespace

ResultCode OpenEXRWriteStart(OpenEXRGlobals& globals)
{
    FormatRecord& record = *globals.record;
    OpenEXRGlobals::Run& run = globals.run;
    if (const ResultCode error = OpenEXRInitOptions(globals))
        return error;
    const bool isColor = record.imageMode == kMode_RGBColor || record.imageMode == kMode_RGB96;
    if (!isColor || record.depth != 32)
        return kFormatBadParameters;
    if (!record.hostSupports32BitCoordinates)
        return kHostLacksCapability;
    if (const ResultCode error = CreateFile(globals))
        return error;
    if (record.planes > 3 && OptionsOf<OpenEXROptions>(record).alphaIsTransparency)
        record.transparencyMode = kOpenEXRAlphaIsTransparency;
    SetInterleavedPlanes(record, record.planes, sizeof(float));
    const int64_t width = ImageWidth(record);
    if (const ResultCode error = run.rows.Allocate(record, width * kRowsPerCall * sizeof(Imf::Rgba)))
        return error;
    if (const ResultCode error = run.bands.Allocate(record, width * record.columnBytes, RowOrder::TopDown))
        return error;
    run.bands.AskForFirst(record);
    return kNoError;
}

ResultCode OpenEXRWriteContinue(OpenEXRGlobals& globals)
{
    FormatRecord& record = *globals.record;
    OpenEXRGlobals::Run& run = globals.run;
    const int32_t alphaPlane = AlphaPlane(record);
    const int64_t width = ImageWidth(record);
    try {
        Imf::RgbaOutputFile& file = *run.output->file;
        auto* pixels = reinterpret_cast<Imf::Rgba*>(run.rows.Data());
        return run.bands.Write(record, [&](const char* row) {
            const int32_t number = run.bands.RowsDone();
            const int32_t waiting = number % kRowsPerCall;
            OpenEXRFromFloats(reinterpret_cast<const float*>(row), ImageWidth(record), record.planes,
                              alphaPlane, pixels + waiting * width);
            if (waiting + 1 < kRowsPerCall && number + 1 < ImageHeight(record))
                return ResultCode{kNoError};
            // The library counts from the image's first row.
            file.setFrameBuffer(pixels - (number - waiting) * width, 1, width);
            file.writePixels(waiting + 1);
            return ResultCode{kNoError};
        });
    } catch (...) {
        return kOpenEXRFailure;
    }
}

ResultCode OpenEXRWriteFinish(OpenEXRGlobals& globals)
{
    if (!globals.run.output)
        return kNoError;
    OpenEXR::QXOutputStream& stream = globals.run.output->stream;
    globals.run.output->file.reset();  // completes what it has written
    const ResultCode error = stream.Close();
    return error || stream.HasLastBlock() ? error : kOpenEXRFailure;
}

}  // namespace Project

#include "formats/iff/byte_runs.h"
#include "formats/iff/globals.h"
#include "formats/iff/planes.h"

#include <algorithm>

namespace Project {

namespace {

struct ColorMap {
    int32_t count = 0;
    uint8_t colors[256][3] = {};

    // From an Amiga of 4096 colours.
    bool HasFourBitLevels() const
    {
        return std::ranges::none_of(&colors[0][0], &colors[0][0] + sizeof(colors),
                                    [](uint8_t level) { return level & 15; });
    }
};

// Six planes of a map of 16 colours hold colours that change the last one.
bool IsHoldAndModify(const AIFFOptions& options, const ColorMap& map)
{
    return map.count == 16 && options.bits == 6 && options.indexPlanes == 6;
}

// The screen makes colours that the map doesn't have: darker ones, or changes of eight planes.
bool HasUnknownColors(const AIFFGlobals& globals, const ColorMap& map)
{
    enum ViewMode : uint32_t { kExtraHalfBrite = 0x80, kHoldAndModify = 0x800 };
    const AIFFOptions& options = FileOptionsOf(globals);
    if ((options.bits != 6 && options.bits != 8) || map.count >= 1 << options.bits)
        return false;
    const uint32_t mode = globals.run.viewMode;
    return (mode & kExtraHalfBrite && options.bits == 6) ||
           (mode & kHoldAndModify && !IsHoldAndModify(options, map));
}

ResultCode AIFFReadColorMap(HostFile& file, int64_t position, ColorMap& map)
{
    file.Seek(position);
    const auto size = file.ReadBigEndian<uint32_t>();
    if (size % 3 != 0 || size < 3 || size > sizeof(map.colors))
        return kFormatCannotRead;
    map.count = static_cast<int32_t>(size / 3);
    file.Read(map.colors, size);
    if (map.HasFourBitLevels()) {
        for (auto& color : map.colors) {
            for (uint8_t& level : color)
                level += level / 16;
        }
    }
    return file.Error();
}

// The place in the map of the colour that the file's planes give for an index: they are laid into the picked
// ones of the destination's.
int32_t PlaceInMap(const AIFFOptions& options, int32_t index)
{
    int32_t place = 0;
    for (int32_t plane = 0; plane < options.indexPlanes; ++plane) {
        const bool isPicked = options.planePick >> plane & 1;
        const int32_t bit = isPicked ? index & 1 : options.planeOnOff >> plane & 1;
        place |= bit << plane;
        if (isPicked)
            index >>= 1;
    }
    return place & options.planeMask;
}

void AIFFBuildColorTable(const AIFFOptions& options, const ColorMap& map, FormatRecord& record)
{
    const int32_t count = 1 << options.bits;
    for (int32_t index = 0; index < count; ++index) {
        const uint8_t* color = map.colors[PlaceInMap(options, index)];
        SetColor(record, index, color[0], color[1], color[2]);
    }
    FillColorsFrom(record, count);
}

// 72 pixels per inch in the direction in which pixels are larger.
void SetResolutions(const AIFFOptions& options, FormatRecord& record)
{
    constexpr int32_t kUsual = 72 * kFixedOne;
    const int64_t smaller = std::min(options.xAspect, options.yAspect);
    record.hRes = static_cast<Fixed>(smaller * kUsual / options.xAspect);
    record.vRes = static_cast<Fixed>(smaller * kUsual / options.yAspect);
}

// Some programs name the aspect of another screen than the picture's.
void CorrectAspect(AIFFOptions& options)
{
    if (options.xAspect == 0 || options.yAspect == 0)
        options.xAspect = options.yAspect = 1;
    const auto is = [&](int32_t width, int32_t height, int32_t xAspect) {
        return options.width == width && options.height == height && options.xAspect == xAspect;
    };
    if (options.yAspect != 11)
        return;
    if (is(320, 400, 10))
        options.xAspect = 20;
    else if (is(320, 200, 20) || is(640, 400, 20))
        options.xAspect = 10;
}

void DescribeColors(AIFFGlobals& globals)
{
    constexpr int32_t kWhite = 65535;
    FormatRecord& record = *globals.record;
    AIFFGlobals::Run& run = globals.run;
    const AIFFOptions& options = FileOptionsOf(globals);
    const int32_t sampleBytes = options.hasDeepSamples ? 2 : 1;
    run.colorPlanes = std::max(3, options.bits / (8 * sampleBytes));
    record.imageMode = options.hasDeepSamples ? kMode_RGB48 : kMode_RGBColor;
    record.depth = static_cast<int16_t>(8 * sampleBytes);
    record.maximumSample = kWhite;
    record.planes = static_cast<int16_t>(run.colorPlanes + run.hasDepthBuffer);
    SetInterleavedPlanes(record, run.colorPlanes, sampleBytes);
}

// Two planes of which one is black and one white are a bitmap.
void DescribeIndexes(AIFFGlobals& globals)
{
    FormatRecord& record = *globals.record;
    AIFFGlobals::Run& run = globals.run;
    const bool hasTwoColors = FileOptionsOf(globals).indexPlanes == 1 && run.planes == 1;
    const bool isBitmap = hasTwoColors && IsGrayLevel(record, 0, 255) && IsGrayLevel(record, 1, 0);
    run.isInverted = hasTwoColors && IsGrayLevel(record, 0, 0) && IsGrayLevel(record, 1, 255);
    record.imageMode = isBitmap || run.isInverted ? kMode_Bitmap : kMode_IndexedColor;
    record.depth = record.imageMode == kMode_Bitmap ? 1 : 8;
    record.planes = 1;
    SetInterleavedPlanes(record, 1);
}

ResultCode AllocateRows(AIFFGlobals& globals)
{
    FormatRecord& record = *globals.record;
    AIFFGlobals::Run& run = globals.run;
    const int32_t width = FileOptionsOf(globals).width;
    const bool isBitmap = record.imageMode == kMode_Bitmap;
    run.planeRowBytes = AIFFPlaneRowBytes(width);
    if (const ResultCode error = run.planeRows.Allocate(record, run.planes * run.planeRowBytes))
        return error;
    return run.bands.Allocate(record, isBitmap ? run.planeRowBytes : int64_t{record.columnBytes} * width,
                              RowOrder::TopDown);
}

// Turns the planes of a row into the host's pixels.
void ConvertRow(AIFFGlobals& globals, uint8_t* pixels)
{
    const FormatRecord& record = *globals.record;
    AIFFGlobals::Run& run = globals.run;
    const AIFFOptions& options = FileOptionsOf(globals);
    const uint8_t* planes = run.planeRows.Bytes();
    if (record.imageMode == kMode_Bitmap) {
        const uint8_t inversion = run.isInverted ? 255 : 0;
        std::transform(planes, planes + run.planeRowBytes, pixels,
                       [&](uint8_t bits) { return bits ^ inversion; });
    } else if (run.indexRow) {
        uint8_t* values = run.indexRow.Bytes();
        AIFFPlanesToPixels(planes, run.planeRowBytes, options.bits, {values, 1, options.width});
        AIFFExpandHoldAndModify(values, options.width, {record.redTable, record.greenTable, record.blueTable},
                                pixels);
    } else {
        for (int32_t first = 0; first < options.bits; first += 8)
            AIFFPlanesToPixels(planes + first * run.planeRowBytes, run.planeRowBytes,
                               std::min(8, options.bits - first),
                               {pixels + first / 8, record.columnBytes, options.width});
    }
}

}  // namespace

ResultCode AIFFReadStart(AIFFGlobals& globals)
{
    FormatRecord& record = *globals.record;
    AIFFGlobals::Run& run = globals.run;
    if (!CanExchangeBands(record))
        return kHostLacksCapability;
    if (const ResultCode error = CreateOptions<AIFFOptions>(record))
        return error;
    if (!run.file.OpenForReading(record))
        return kFormatCannotRead;
    if (const ResultCode error = AIFFParseHeader(globals))
        return error;

    AIFFOptions& options = FileOptionsOf(globals);
    ColorMap map;
    if (run.colorMapPosition) {
        if (const ResultCode error = AIFFReadColorMap(run.file, run.colorMapPosition, map))
            return error;
    }
    if (HasUnknownColors(globals, map))
        return kFormatCannotRead;
    const bool isHoldAndModify = IsHoldAndModify(options, map);
    run.planes = options.bits + (options.masking == 1);
    if (options.bits <= 8)
        AIFFBuildColorTable(options, map, record);
    if (options.bits > 8 || isHoldAndModify)
        DescribeColors(globals);
    else
        DescribeIndexes(globals);
    if (!AcceptsMode(record, static_cast<ImageMode>(record.imageMode)))
        return kFormatBadParameters;
    SetImageSize(record, options.width, options.height);
    CorrectAspect(options);
    SetResolutions(options, record);
    if (FileOptionsOf(globals).isTiled)
        return AIFFStartReadingTiles(globals);
    if (isHoldAndModify) {
        if (const ResultCode error = run.indexRow.Allocate(record, options.width))
            return error;
    }
    return AllocateRows(globals);
}

ResultCode AIFFReadContinue(AIFFGlobals& globals)
{
    if (FileOptionsOf(globals).isTiled)
        return AIFFReadTiles(globals);
    AIFFGlobals::Run& run = globals.run;
    const bool isPacked = FileOptionsOf(globals).compression == 1;
    const int64_t rowBytes = run.planes * run.planeRowBytes;
    run.file.Seek(run.bodyPosition);
    AIFFByteRunReader packed(run.file, run.bodyBytes);
    return run.bands.Read(*globals.record, [&](char* row) {
        uint8_t* planes = run.planeRows.Bytes();
        if (const ResultCode error =
                isPacked ? packed.Read(planes, rowBytes) : run.file.Read(planes, rowBytes))
            return error;
        ConvertRow(globals, reinterpret_cast<uint8_t*>(row));
        return ResultCode{kNoError};
    });
}

}  // namespace Project

#include "formats/iff/globals.h"

namespace Project {

namespace {

constexpr uint32_t kLargestSide = 30000;

bool IsSize(int64_t width, int64_t height)
{
    return width >= 1 && width <= kLargestSide && height >= 1 && height <= kLargestSide;
}

// Chunks begin at multiples of two bytes, in the tiled form of four.
void SkipChunk(HostFile& file, const AIFFOptions& options, int64_t size)
{
    const int64_t alignment = options.isTiled ? 4 : 2;
    file.Skip((size + alignment - 1) & -alignment);
}

// Other chunks may stand before the picture, and groups around it.
ResultCode FindPicture(AIFFGlobals& globals)
{
    HostFile& file = globals.run.file;
    if (file.Size() < 8)
        return kFormatCannotRead;
    AIFFOptions& options = FileOptionsOf(globals) = {};
    while (!file.Error()) {
        const bool isFirst = file.Position() == 0;
        const auto chunk = file.ReadBigEndian<FourCharCode>();
        const auto size = file.ReadBigEndian<uint32_t>();
        if (chunk == "CAT "_4cc) {
            file.Skip(4);  // what the group holds
        } else if (chunk == "FORM"_4cc || chunk == "FOR4"_4cc) {
            options.isTiled = chunk == "FOR4"_4cc;
            if (file.ReadBigEndian<FourCharCode>() == (options.isTiled ? "CIMG"_4cc : "ILBM"_4cc))
                break;
        } else if (isFirst) {
            return kFormatCannotRead;
        } else {
            SkipChunk(file, options, size);
        }
    }
    return file.Error();
}

ResultCode ReadBitmapHeader(HostFile& file, uint32_t size, AIFFOptions& options)
{
    if (size != 20)
        return kFormatCannotRead;
    options = {};
    options.width = file.ReadBigEndian<uint16_t>();
    options.height = file.ReadBigEndian<uint16_t>();
    file.Skip(4);  // position
    options.bits = options.indexPlanes = file.ReadByte();
    options.masking = file.ReadByte();
    options.compression = file.ReadByte();
    file.Skip(3);  // transparent colour
    options.xAspect = file.ReadByte();
    options.yAspect = file.ReadByte();
    file.Skip(4);  // page size
    const bool hasPlanes = (options.bits >= 1 && options.bits <= 8) || options.bits == 24;
    const bool isSound = IsSize(options.width, options.height) && hasPlanes && options.masking <= 3 &&
                         options.compression <= 1;
    return isSound ? kNoError : kFormatCannotRead;
}

ResultCode ReadDestination(HostFile& file, uint32_t size, AIFFOptions& options)
{
    if (size != 8)
        return kFormatCannotRead;
    options.indexPlanes = file.ReadByte();
    file.Skip(1);
    options.planePick = file.ReadBigEndian<uint16_t>();
    options.planeOnOff = file.ReadBigEndian<uint16_t>();
    options.planeMask = file.ReadBigEndian<uint16_t>();
    return options.indexPlanes >= 1 && options.indexPlanes <= 8 ? kNoError : kFormatCannotRead;
}

ResultCode ReadTiledHeader(AIFFGlobals& globals, AIFFOptions& options)
{
    enum Flags : uint32_t { kHasColor = 1, kHasAlpha = 2, kHasDepthBuffer = 4 };
    HostFile& file = globals.run.file;
    const auto width = file.ReadBigEndian<uint32_t>();
    const auto height = file.ReadBigEndian<uint32_t>();
    file.Skip(4);  // pixel ratio
    const auto flags = file.ReadBigEndian<uint32_t>();
    const bool isDeep = file.ReadBigEndian<uint16_t>() != 0;
    file.Skip(2);  // count of tiles
    const auto compression = file.ReadBigEndian<uint32_t>();
    file.Skip(8);  // position
    // Without colours there is nothing to show, alpha or not.
    if (!IsSize(width, height) || !(flags & kHasColor) || compression > 1)
        return kFormatCannotRead;
    options = {.isTiled = true};
    options.width = static_cast<int32_t>(width);
    options.height = static_cast<int32_t>(height);
    options.bits = options.indexPlanes =
        static_cast<uint16_t>((flags & kHasAlpha ? 32 : 24) * (isDeep ? 2 : 1));
    options.hasDeepSamples = isDeep;
    globals.run.hasDepthBuffer = flags & kHasDepthBuffer;
    return kNoError;
}

ResultCode ReadChunk(AIFFGlobals& globals, FourCharCode chunk, uint32_t size, bool& hasHeader)
{
    AIFFGlobals::Run& run = globals.run;
    AIFFOptions& options = FileOptionsOf(globals);
    switch (chunk) {
    case "BMHD"_4cc:
        hasHeader = true;
        return ReadBitmapHeader(run.file, size, options);
    case "TBHD"_4cc:
        hasHeader = true;
        return ReadTiledHeader(globals, options);
    case "DEST"_4cc:
        return ReadDestination(run.file, size, options);
    case "CAMG"_4cc:
        if (size != sizeof(run.viewMode))
            break;
        run.viewMode = run.file.ReadBigEndian<uint32_t>();
        return kNoError;
    case "CMAP"_4cc:
        run.colorMapPosition = run.file.Position() - 4;
        break;
    default:
        break;
    }
    SkipChunk(run.file, options, size);
    return kNoError;
}

// The chunk in which the pixels are. Tiles stand in a group of their own, whose beginning may be missing.
ResultCode EnterBody(AIFFGlobals& globals, FourCharCode chunk, uint32_t size)
{
    AIFFGlobals::Run& run = globals.run;
    run.bodyPosition = run.file.Position();
    run.bodyBytes = size;
    if (chunk == "TBMP"_4cc) {
        run.bodyPosition -= 4;
        run.bodyBytes = 0;  // not told
    }
    if (chunk != "FOR4"_4cc)
        return kNoError;
    run.bodyBytes -= 4;
    run.bodyPosition += 4;
    return run.file.ReadBigEndian<FourCharCode>() == "TBMP"_4cc ? kNoError : kFormatCannotRead;
}

ResultCode ReadChunks(AIFFGlobals& globals, bool& hasHeader)
{
    HostFile& file = globals.run.file;
    while (!file.Error()) {
        const auto chunk = file.ReadBigEndian<FourCharCode>();
        const auto size = file.ReadBigEndian<uint32_t>();
        const bool isOfPlanes = chunk == "BMHD"_4cc || chunk == "BODY"_4cc;
        const bool isOfTiles = chunk == "TBHD"_4cc || chunk == "FOR4"_4cc || chunk == "TBMP"_4cc;
        if (FileOptionsOf(globals).isTiled ? isOfPlanes : isOfTiles)
            return kFormatCannotRead;
        if (chunk == "BODY"_4cc || chunk == "FOR4"_4cc || chunk == "TBMP"_4cc)
            return EnterBody(globals, chunk, size);
        if (const ResultCode error = ReadChunk(globals, chunk, size, hasHeader))
            return error;
    }
    return file.Error();
}

}  // namespace

ResultCode AIFFParseHeader(AIFFGlobals& globals)
{
    if (const ResultCode error = FindPicture(globals))
        return error;
    bool hasHeader = false;
    if (const ResultCode error = ReadChunks(globals, hasHeader))
        return error;
    const bool needsColors = FileOptionsOf(globals).bits <= 8;
    return hasHeader && (!needsColors || globals.run.colorMapPosition) ? kNoError : kFormatCannotRead;
}

}  // namespace Project

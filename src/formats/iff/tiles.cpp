#include "formats/iff/tiles.h"

#include "formats/common/record.h"

#include <algorithm>
#include <cstring>

namespace Project {

namespace {

constexpr uint8_t kIsRepeated = 128;
constexpr int64_t kLongestPiece = 128;

int64_t CountEqual(const uint8_t* bytes, int64_t count)
{
    return std::find_if(bytes, bytes + count, [&](uint8_t byte) { return byte != *bytes; }) - bytes;
}

// Up to the next two bytes that are alike.
int64_t CountLiteral(const uint8_t* bytes, int64_t count)
{
    return std::adjacent_find(bytes, bytes + count) - bytes;
}

}  // namespace

void AIFFSetTilePlanes(FormatRecord& record, const AIFFPixelLayout& layout)
{
    if (layout.channels == 4)
        SetInterleavedPlanes(record, 4, layout.sampleBytes, {3, 2, 1, 0});
    else
        SetInterleavedPlanes(record, 3, layout.sampleBytes, {2, 1, 0});
}

void AIFFJoinBytePlanes(const uint8_t* planes, int64_t pixels, const AIFFPixelLayout& layout,
                        uint8_t* samples)
{
    const int32_t step = layout.PixelBytes();
    for (int32_t plane = 0; plane < step; ++plane, planes += pixels) {
        uint8_t* to = samples + layout.ByteOfPlane(plane);
        for (int64_t pixel = 0; pixel < pixels; ++pixel)
            to[pixel * step] = planes[pixel];
    }
}

void AIFFSplitBytePlane(const uint8_t* samples, int64_t pixels, const AIFFPixelLayout& layout, int32_t plane,
                        uint8_t* bytes)
{
    const int32_t step = layout.PixelBytes();
    const uint8_t* from = samples + layout.ByteOfPlane(plane);
    for (int64_t pixel = 0; pixel < pixels; ++pixel)
        bytes[pixel] = from[pixel * step];
}

bool AIFFUnpackTileRuns(const uint8_t* packed, int64_t packedBytes, uint8_t* bytes, int64_t count)
{
    const uint8_t* const end = packed + packedBytes;
    while (count > 0) {
        if (end - packed < 2)
            return false;
        const uint8_t control = *packed++;
        const int64_t piece = std::min<int64_t>((control & ~kIsRepeated) + 1, count);
        if (control & kIsRepeated) {
            std::memset(bytes, *packed++, piece);
        } else {
            if (end - packed < piece)
                return false;
            std::memcpy(bytes, packed, piece);
            packed += piece;
        }
        bytes += piece;
        count -= piece;
    }
    return true;
}

uint8_t* AIFFPackTileRuns(const uint8_t* bytes, int64_t count, uint8_t* packed)
{
    while (count > 0) {
        const bool isRepeated = count > 1 && bytes[0] == bytes[1];
        int64_t run = isRepeated ? CountEqual(bytes, count) : CountLiteral(bytes, count);
        count -= run;
        while (run > 0) {
            const int64_t piece = std::min(run, kLongestPiece);
            *packed++ = static_cast<uint8_t>((piece - 1) | (isRepeated ? kIsRepeated : 0));
            packed = std::copy_n(bytes, isRepeated ? 1 : piece, packed);
            bytes += piece;
            run -= piece;
        }
    }
    return packed;
}

}  // namespace Project

#pragma once
// The tiles of a picture, in two states: samples as they lie in the file unpacked, pixel by pixel, the most
// significant byte first; and byte planes, in which each byte of a pixel has a plane of its own, packed by a
// run-length code.

#include "host/records.h"

#include <cstdint>

namespace Project {

// Rows are counted from the lowest one upwards. Both ends belong to the tile.
struct AIFFTile {
    int32_t left = 0;
    int32_t lowest = 0;
    int32_t right = 0;
    int32_t highest = 0;

    int32_t Width() const { return right - left + 1; }
    int32_t Height() const { return highest - lowest + 1; }
    int64_t Pixels() const { return int64_t{Width()} * Height(); }
    Rect32 AreaIn(int32_t imageHeight) const
    {
        return {imageHeight - 1 - highest, left, imageHeight - lowest, right + 1};
    }
};

struct AIFFPixelLayout {
    int32_t channels;
    int32_t sampleBytes;

    int32_t PixelBytes() const { return channels * sampleBytes; }
    // The planes hold the first bytes of all channels, then their second ones.
    int32_t ByteOfPlane(int32_t plane) const { return plane % channels * sampleBytes + plane / channels; }
};

// The host's planes stand in the file's order: alpha, blue, green, red.
void AIFFSetTilePlanes(FormatRecord& record, const AIFFPixelLayout& layout);

void AIFFJoinBytePlanes(const uint8_t* planes, int64_t pixels, const AIFFPixelLayout& layout,
                        uint8_t* samples);
// Only one of the planes.
void AIFFSplitBytePlane(const uint8_t* samples, int64_t pixels, const AIFFPixelLayout& layout, int32_t plane,
                        uint8_t* bytes);

// A control byte's lower seven bits are a count less one, of equal bytes when the highest bit is set.
constexpr int64_t kAIFFMostUnpacked = 64;  // bytes that one packed byte can stand for
bool AIFFUnpackTileRuns(const uint8_t* packed, int64_t packedBytes, uint8_t* bytes, int64_t count);
// Answers the end of the packed bytes, which are never more than twice as many.
uint8_t* AIFFPackTileRuns(const uint8_t* bytes, int64_t count, uint8_t* packed);

}  // namespace Project

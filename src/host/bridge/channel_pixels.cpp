#include "host/bridge/channel_pixels.h"

#include "foundation/error/exception.h"
#include "imaging/kernels/copy.h"

#include <bit>
#include <cmath>

namespace Velmar {

namespace {

void AbortIfFailed(int32_t answer)
{
    if (answer)
        throw CAbort(true, false);
}

uint32_t SampleFor(float level, int32_t depth)
{
    if (depth == 32)
        return std::bit_cast<uint32_t>(level);
    return static_cast<uint32_t>(std::lround(level * (depth == 16 ? 32768.0f : 255.0f)));
}

// Answers which part the host has read.
CRectI ReadPart(const ChannelPortsSuite<3>& suite, ChannelPort port, const CRectI& part, CBasicPixmap& image,
                int32_t plane)
{
    const CPixelBuffer pixels = image.GetClippedPixelBuffer(part, {plane, 1});
    const int32_t depth = image.GetDepth();
    const PixelMemory memory = {pixels.planePtrs[0], pixels.rowBytes * 8, depth, 0, depth};
    Rect32 read = {part.top, part.left, part.bottom, part.right};
    AbortIfFailed(suite.read(port, 0, &read, &memory));
    return IntersectRects(part, ToIntRect(read));
}

void Deepen(const CPixelBuffer& to, const CPixelBuffer& from, int32_t depth)
{
    const auto bytes = from.GetPlane<uint8_t>(0);
    if (depth == 16) {
        ForEachPixel(
            to, [](uint16_t& sample, uint8_t byte) { sample = (byte * 32768 + 128) / 255; },
            to.GetPlane<uint16_t>(0), bytes);
    } else {
        ForEachPixel(
            to, [](float& sample, uint8_t byte) { sample = byte / 255.0f; }, to.GetPlane<float>(0), bytes);
    }
}

}  // namespace

void ReadChannelPixels(const ChannelPortsSuite<3>& suite, ChannelPort port, CBasicPixmap& image,
                       int32_t plane, float levelOutside)
{
    const uint32_t outside = SampleFor(levelOutside, image.GetDepth());
    PixFillPixmap(image, &outside, {plane, 1});
    int32_t depth = 0;
    Rect32 bounds = {};
    AbortIfFailed(suite.getDepth(port, 0, &depth));
    AbortIfFailed(suite.getPixelBounds(port, 0, &bounds));
    const CRectI part = IntersectRects(image.GetBounds(), ToIntRect(bounds));
    if (IsEmptyRect(part))
        return;
    if (depth != 8 || image.GetDepth() == 8) {
        ReadPart(suite, port, part, image, plane);
        return;
    }
    CMemoryPixmap bytes(part, 8, 1);
    const CRectI read = ReadPart(suite, port, part, bytes, 0);
    Deepen(image.GetClippedPixelBuffer(read, {plane, 1}), bytes.GetClippedPixelBuffer(read),
           image.GetDepth());
}

}  // namespace Velmar

#pragma once
// The kernels for which a sample is so many bits: copying, filling, inverting, and completing the margins
// around a rectangle. The ones over pixel buffers are templates of the sample's type: uint8_t, uint16_t or
// uint32_t. Values come one for each plane, in that type.
//
// The ones over images take any that are 8, 16 or 32 bits deep. They change nothing when the two rectangles,
// as far as the images have them, differ in size, or the images in depth, or the source has fewer planes.

#include "foundation/memory/memory.h"
#include "imaging/kernels/samples.h"
#include "imaging/pixmap/pixmap.h"

#include <algorithm>
#include <cstdint>

namespace Velmar {

void PixCopyRect(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect,
                 const CRectI& sourceRect, PlaneRange destinationPlanes = {}, PlaneRange sourcePlanes = {});
void PixCopyPixmap(CPixmap& destination, const CPixmap& source, PlaneRange destinationPlanes = {},
                   PlaneRange sourcePlanes = {});

void PixFillRect(CPixmap& pixmap, const CRectI& rect, const void* values, PlaneRange planes = {});
void PixFillPixmap(CPixmap& pixmap, const void* values, PlaneRange planes = {});  // null: zeros

void PixInvertRect(CPixmap& pixmap, const CRectI& rect, PlaneRange planes = {});
void PixInvertPixmap(CPixmap& pixmap);

template <class Sample>
void PixCopyBuffer(const CPixelBuffer& destination, const CPixelBuffer& source)
{
    for (int32_t plane = 0; plane < destination.GetPlaneCount(); ++plane) {
        for (int32_t row = 0; row < destination.height; ++row)
            MoveBytes(source.GetRow(plane, row), destination.GetRow(plane, row),
                      destination.width * sizeof(Sample));
    }
}

template <class Sample>
void PixFillBuffer(const CPixelBuffer& buffer, const Sample* values)
{
    for (int32_t plane = 0; plane < buffer.GetPlaneCount(); ++plane) {
        const Sample value = values ? values[plane] : 0;
        for (int32_t row = 0; row < buffer.height; ++row)
            std::fill_n(buffer.GetRow<Sample>(plane, row), buffer.width, value);
    }
}

template <class Sample>
void PixInvertBuffer(const CPixelBuffer& buffer)
{
    ForEachSample<Sample>(buffer, [](Sample& sample) { sample = ~sample; });
}

inline void PixInvertCopy8(const CPixelBuffer& destination, const CPixelBuffer& source)
{
    ForEachSample(
        destination, [](uint8_t& to, uint8_t from) { to = ~from; }, source);
}

// The buffer shows the outer rectangle. These two complete what the inner one leaves of it: with a value for
// each plane, or by drawing out the samples at the inner one's edges.
template <class Sample>
void PixFillMargins(const CPixelBuffer& buffer, const CRectI& outer, const CRectI& inner,
                    const Sample* values)
{
    const int32_t width = RectWidth(outer);
    const int32_t left = inner.left - outer.left;
    const int32_t right = outer.right - inner.right;
    for (int32_t plane = 0; plane < buffer.GetPlaneCount(); ++plane) {
        const Sample value = values ? values[plane] : 0;
        for (int32_t y = outer.top; y < outer.bottom; ++y) {
            Sample* row = buffer.GetRow<Sample>(plane, y - outer.top);
            if (y < inner.top || y >= inner.bottom) {
                std::fill_n(row, width, value);
            } else {
                std::fill_n(row, left, value);
                std::fill_n(row + width - right, right, value);
            }
        }
    }
}

template <class Sample>
void PixExtendEdges(const CPixelBuffer& buffer, const CRectI& outer, const CRectI& inner)
{
    const int32_t width = RectWidth(outer);
    const int32_t left = inner.left - outer.left;
    const int32_t right = outer.right - inner.right;
    for (int32_t plane = 0; plane < buffer.GetPlaneCount(); ++plane) {
        const auto rowAt = [&](int32_t y) { return buffer.GetRow<Sample>(plane, y - outer.top); };
        for (int32_t y = inner.top; y < inner.bottom; ++y) {
            std::fill_n(rowAt(y), left, rowAt(y)[left]);
            std::fill_n(rowAt(y) + width - right, right, rowAt(y)[width - right - 1]);
        }
        for (int32_t y = outer.top; y < outer.bottom; ++y)
            MoveBytes(rowAt(std::clamp<int32_t>(y, inner.top, inner.bottom - 1)), rowAt(y),
                      width * sizeof(Sample));
    }
}

template <class Sample>
void PixMoveBackward(const Sample* source, Sample* destination, size_t count)
{
    std::copy_backward(source, source + count, destination + count);
}

}  // namespace Velmar

#pragma once
// What every pixel kernel works on: where a rectangle of an image lies in memory, plane by plane. It owns no
// pixels, and holds until the image changes its size. With an empty one the kernels do nothing.

#include "imaging/pixmap/rectangles.h"

#include <cstdint>
#include <vector>

namespace Velmar {

// A run of planes. Whoever takes one cuts it to the planes that there are; -1 is all from the first.
struct PlaneRange {
    int32_t first = 0;
    int32_t count = -1;

    PlaneRange CutTo(int32_t planeCount) const;
};

// One plane's part in a rectangle.
template <class Sample>
struct PixelPlane {
    Sample* GetRow(int32_t row) const
    {
        return reinterpret_cast<Sample*>(start + static_cast<int64_t>(row) * rowBytes);
    }
    PixelPlane GetPart(int32_t x, int32_t y) const
    {
        return {reinterpret_cast<uint8_t*>(GetRow(y) + x), rowBytes};
    }

    uint8_t* start;
    int32_t rowBytes;
};

struct CPixelBuffer {
    std::vector<uint8_t*> planePtrs;  // the byte with the rectangle's first sample, in every plane
    int32_t bitOffset = 0;            // of that sample in its byte, where samples are smaller than bytes
    int32_t left = 0;                 // in the image's coordinates
    int32_t top = 0;
    int32_t width = 0;
    int32_t height = 0;
    int32_t firstPlane = 0;
    int32_t rowBytes = 0;   // from one row to the next
    int32_t pixelBits = 0;  // from one sample to the next

    int32_t GetPlaneCount() const { return static_cast<int32_t>(planePtrs.size()); }
    CRectI GetBounds() const { return {left, top, left + width, top + height}; }
    // Has samples for another buffer's whole size and all its planes.
    bool Covers(const CPixelBuffer& other) const
    {
        return width >= other.width && height >= other.height && planePtrs.size() >= other.planePtrs.size();
    }

    // Aims it at another rectangle of the same memory. Nothing is clipped.
    void MoveTo(const CRectI& rect);

    template <class Sample = uint8_t>
    PixelPlane<Sample> GetPlane(int32_t plane) const
    {
        return {planePtrs.empty() ? nullptr : planePtrs[plane], rowBytes};
    }
    template <class Sample = uint8_t>
    Sample* GetRow(int32_t plane, int32_t row) const
    {
        return GetPlane<Sample>(plane).GetRow(row);
    }

private:
    void SetBounds(const CRectI& rect);
};

}  // namespace Velmar

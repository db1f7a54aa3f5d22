#pragma once
// Fills the connected region of pixels around a seed, run by run. Which pixels belong to it is the region's
// own business: it answers Contains(x, y), which turns false once Fill(x, y) has been called for the pixel.
// Pixels that touch only at their corners are not connected.

#include "cropphotos/image.h"

#include <new>

namespace CropPhotos {

// All bounds are included.
struct FillBounds {
    int32_t x0 = 0;
    int32_t y0 = 0;
    int32_t x1 = 0;
    int32_t y1 = 0;
};

// The run from xl to xr of row y is filled; the row at y + dy is still to be explored along it.
struct FloodFillSegment {
    int32_t y;
    int32_t xl;
    int32_t xr;
    int32_t dy;
};

template <typename Region>
void FloodFillScanline(int32_t seedX, int32_t seedY, const FillBounds& bounds, Region& region)
{
    if (seedX < bounds.x0 || seedX > bounds.x1 || seedY < bounds.y0 || seedY > bounds.y1)
        return;

    std::vector<FloodFillSegment> segments;
    const auto push = [&](int32_t y, int32_t xl, int32_t xr, int32_t dy) {
        if (y + dy >= bounds.y0 && y + dy <= bounds.y1)
            segments.push_back({y, xl, xr, dy});
    };
    push(seedY, seedX, seedX, 1);
    push(seedY + 1, seedX, seedX, -1);  // explored first: the seed's own row
    while (!segments.empty()) {
        const FloodFillSegment parent = segments.back();
        segments.pop_back();
        const int32_t xl = parent.xl;
        const int32_t xr = parent.xr;
        const int32_t dy = parent.dy;
        const int32_t y = parent.y + dy;

        int32_t x = xl;
        const auto finishRun = [&](int32_t start) {
            for (; x <= bounds.x1 && region.Contains(x, y); ++x)
                region.Fill(x, y);
            push(y, start, x - 1, dy);
            if (x > xr + 1)
                push(y, xr + 1, x - 1, -dy);  // leaked past the right end of the parent run
        };

        for (; x >= bounds.x0 && region.Contains(x, y); --x)
            region.Fill(x, y);
        if (x < xl) {
            const int32_t start = x + 1;
            if (start < xl)
                push(y, start, xl - 1, -dy);  // leaked past its left end
            x = xl + 1;
            finishRun(start);
        }
        for (;;) {
            for (++x; x <= xr && !region.Contains(x, y); ++x) {
            }
            if (x > xr)
                break;
            finishRun(x);
        }
    }
}

// Turns an exception into the detector's code; the pixels filled so far stay filled.
template <typename Region>
DetectorCode FloodFillGuarded(int32_t seedX, int32_t seedY, const FillBounds& bounds, Region& region)
{
    try {
        FloodFillScanline(seedX, seedY, bounds, region);
        return kNoError;
    } catch (const std::bad_alloc&) {
        return kNoMemory;
    } catch (...) {
        return kFailed;
    }
}

}  // namespace CropPhotos

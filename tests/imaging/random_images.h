/*
 * Gives imaging tests a fixture that makes noisy images and a reference copy to check them by. A
 * test takes a Samples of an image, changes the copy as it expects the image to change, runs the
 * code under test and compares with a fresh Samples. Both the copy and the noise go through
 * WithSample, which finds one sample by its tile. The fixture sets up the shared virtual heap
 * before a test and destroys the services after it.
 */
#pragma once
// Images of random size, place, depth and tiling, in memory or in the virtual heap, and a plain copy of their
// samples to compare with. The copy reads an image sample by sample, without the walks and the kernels.

#include "foundation/error/service.h"
#include "foundation/files/entries.h"
#include "imaging/pixmap/virtual_pixmap.h"

#include <cstring>
#include <gtest/gtest.h>
#include <memory>
#include <random>
#include <vector>

// Each sample takes 32 bits whatever the depth. The vector starts as zeros and only the sample's
// own bytes are copied in, so the rest stay zero and whole values can be compared.
class Samples {
public:
    explicit Samples(const Velmar::CPixmap& pixmap)
        : m_bounds(pixmap.GetBounds())
        , m_planes(pixmap.GetPlaneCount())
        , m_values(static_cast<size_t>(pixmap.GetWidth()) * pixmap.GetHeight() * m_planes)
    {
        for (int plane = 0; plane < m_planes; ++plane) {
            for (int y = m_bounds.top; y < m_bounds.bottom; ++y) {
                for (int x = m_bounds.left; x < m_bounds.right; ++x)
                    WithSample(pixmap, plane, x, y, [&](void* sample) {
                        std::memcpy(&At(plane, x, y), sample, pixmap.GetBytesPerSample());
                    });
            }
        }
    }

    // Takes image coordinates, not offsets. In bounds 10 wide and 5 high that start at (3, 4), the
    // point (5, 6) of plane 1 has the index (5 + 2) * 10 + 2 = 72.
    uint32_t& At(int plane, int x, int y)
    {
        return m_values[(static_cast<size_t>(plane) * Velmar::RectHeight(m_bounds) + y - m_bounds.top) *
                            Velmar::RectWidth(m_bounds) +
                        x - m_bounds.left];
    }

    // Looks at the values alone, so both copies should come from images of the same size and plane
    // count.
    friend bool operator==(const Samples& a, const Samples& b) { return a.m_values == b.m_values; }

    template <class Function>
    static void WithSample(const Velmar::CPixmap& pixmap, int plane, int x, int y, Function function)
    {
        const int column = pixmap.GetTileColumn(x);
        const int row = pixmap.GetTileRow(y);
        Velmar::CTileLock tile = pixmap.LockTile(column, row, plane);
        function(tile.GetData() + (y - pixmap.GetTop(row)) * pixmap.GetRowBytes() +
                 (x - pixmap.GetLeft(column)) * pixmap.GetBytesPerSample());
        // Set after reading too, as the function may have written through the pointer.
        tile.MarkDirty();
    }

private:
    Velmar::CRectI m_bounds;
    // Must stay declared before m_values, whose size is computed from it.
    int m_planes;
    std::vector<uint32_t> m_values;
};

class RandomImages : public testing::Test {
protected:
    RandomImages()
    {
        auto* heap = Velmar::CVirtualHeap::Instance();
        heap->Init({Velmar::CDirectory(Velmar::kFolder_Temporary).GetPath()});
        heap->SetLimit(16 * 1024);  // so that tiles come and go all the time
    }
    ~RandomImages() override { Velmar::CService::DestroyAll(); }

    // Both ends can come up, and lowest must not exceed highest.
    int Pick(int lowest, int highest) { return std::uniform_int_distribution(lowest, highest)(random); }

    std::unique_ptr<Velmar::CPixmap> MakeImage(int depth, int width, int height, int planes)
    {
        std::unique_ptr<Velmar::CPixmap> image;
        if (Pick(0, 2) == 0) {
            // One image in three is in memory, the others are in the virtual heap.
            image = std::make_unique<Velmar::CMemoryPixmap>(depth, width, height, planes, 1 << Pick(0, 2));
        } else {
            // The virtual pixmap takes the depth as a power of two: 8 is 3, 16 is 4 and 32 is 5.
            const int depthShift = depth == 8 ? 3 : depth == 16 ? 4 : 5;
            image = std::make_unique<Velmar::CVirtualPixmap>(depthShift, width, height, planes, Pick(0, 3),
                                                             Pick(0, 1), Pick(0, 1));
        }
        // Origins on both sides of zero show up code that mixes up coordinates and offsets.
        image->SetOrigin(Pick(-20, 20), Pick(-20, 20));
        FillWithNoise(*image);
        return image;
    }
    std::unique_ptr<Velmar::CPixmap> MakeImage(int depth)
    {
        return MakeImage(depth, Pick(1, 60), Pick(1, 60), Pick(1, 5));
    }

    void FillWithNoise(Velmar::CPixmap& image)
    {
        for (int plane = 0; plane < image.GetPlaneCount(); ++plane) {
            const Velmar::CRectI bounds = image.GetBounds();
            for (int y = bounds.top; y < bounds.bottom; ++y) {
                for (int x = bounds.left; x < bounds.right; ++x)
                    Samples::WithSample(image, plane, x, y, [&](void* sample) {
                        // One draw for each sample, of which a shallow image keeps only some
                        // bytes. At 32 bits any pattern can occur, also those that are no number
                        // as a float.
                        const uint32_t value = random();
                        std::memcpy(sample, &value, image.GetBytesPerSample());
                    });
            }
        }
    }

    // Often inside, sometimes across an edge or beside the image.
    Velmar::CRectI PickRect(const Velmar::CPixmap& image)
    {
        const Velmar::CRectI bounds = image.GetBounds();
        // At bounds.right the rectangle lies wholly beside the image, and a width or height of 0
        // makes it empty.
        const int left = Pick(bounds.left - 5, bounds.right);
        const int top = Pick(bounds.top - 5, bounds.bottom);
        return {left, top, left + Pick(0, 50), top + Pick(0, 50)};
    }

    // The size must not exceed the image's, or Pick gets a reversed range.
    Velmar::CRectI PickRectInside(const Velmar::CPixmap& image, int width, int height)
    {
        const Velmar::CRectI bounds = image.GetBounds();
        const int left = Pick(bounds.left, bounds.right - width);
        const int top = Pick(bounds.top, bounds.bottom - height);
        return {left, top, left + width, top + height};
    }

    Velmar::PlaneRange PickPlanes() { return {Pick(-1, 4), Pick(-1, 3)}; }

    // The fixed seed starts each test with the same sequence, as gtest makes a new fixture for
    // each.
    std::mt19937 random{20240229};
};

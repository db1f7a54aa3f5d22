/*
 * Checks how pixmaps lay out their memory and how a large one works through little of it. The
 * early tests compare the pointers and bit offsets in pixel buffers with addresses computed from
 * the base, row bytes and plane bytes. The later ones look at tile sizes and tile order, then send
 * an image through a virtual heap smaller than itself. That last test works in strips, and the
 * heap limit has to be set before the image is filled.
 */
#include "imaging/pixmap/virtual_pixmap.h"

#include "imaging/pixmap/pixmap_cache.h"

#include "imaging/kernels/copy.h"
#include "imaging/random_images.h"

using namespace Velmar;

TEST(Pixmaps, AlignTheirRows)
{
    // A row is rounded up to whole bytes and then to the alignment: 9 pixels of 1 bit take 2
    // bytes, and 3 pixels of 16 bits take 6, padded to 8.
    const struct {
        int depth, width, alignment, rowBytes;
    } cases[] = {{8, 13, 4, 16}, {32, 3, 4, 12}, {1, 9, 1, 2}, {8, 0, 4, 0}, {16, 3, 4, 8}};
    for (const auto& [depth, width, alignment, rowBytes] : cases)
        EXPECT_EQ(CMemoryPixmap(depth, width, 2, 1, alignment).GetRowBytes(), rowBytes);
}

TEST(Pixmaps, ShowPartsOfTheirPlanes)
{
    const CMemoryPixmap image({10, 20, 18, 26}, 16, 3);
    // The rectangle is cut to the image, giving 12, 20, 18, 23, and the plane, too high for three
    // planes, becomes the last.
    const CPixelBuffer part = image.GetClippedPixelBuffer({12, 15, 100, 23}, {7, 1});
    EXPECT_EQ(part.GetBounds(), (CRectI{12, 20, 18, 23}));
    EXPECT_EQ(part.firstPlane, 2);
    // Two pixels in from the left edge at 2 bytes each make the 4. The part starts in the top row,
    // so no row bytes are added.
    EXPECT_EQ(part.planePtrs,
              (std::vector<uint8_t*>{image.GetBaseAddress() + 2 * image.GetPlaneBytes() + 4}));
    EXPECT_EQ(image.GetPixelBuffer(0, 0, 0, 0, {-2, -1}).GetPlaneCount(), 3);
    // Right edges are exclusive, so a rectangle that starts at 18 shares no pixel with the image.
    EXPECT_TRUE(image.GetClippedPixelBuffer({18, 20, 30, 30}).planePtrs.empty());

    CMemoryPixmap bits(1, 40, 2, 1);
    CPixelBuffer buffer = bits.GetPixelBuffer(11, 1);
    // Pixel 11 is bit 3 of byte 1, as 11 = 8 + 3.
    EXPECT_EQ(buffer.bitOffset, 3);
    EXPECT_EQ(buffer.planePtrs[0], bits.GetBaseAddress() + bits.GetRowBytes() + 1);
    // Moving left from 11 to 6 crosses a byte boundary, so the pointer has to step back a byte
    // while the bit offset grows to 6.
    buffer.MoveTo({6, 1, 20, 2});
    EXPECT_EQ(buffer.bitOffset, 6);
    EXPECT_EQ(buffer.planePtrs[0], bits.GetBaseAddress() + bits.GetRowBytes());
}

TEST(Pixmaps, CopyTheirPixelsAndNeverOutgrowTheirMemory)
{
    CMemoryPixmap image(8, 5, 5, 1);
    image.GetBaseAddress()[7] = 42;
    CMemoryPixmap copy(image);
    EXPECT_EQ(copy.GetBaseAddress()[7], 42);
    EXPECT_NE(copy.GetBaseAddress(), image.GetBaseAddress());
    // The size must not wrap to something small that can be allocated. After the failure the image
    // is empty and does not claim its old or new size.
    EXPECT_ANY_THROW(image.SetSize(0x7FFFFFF0, 0x7FFFFFF0));
    EXPECT_EQ(image.GetSize(), (CPointI{0, 0}));
    // A row of 0x40000000 pixels at 4 bytes is exactly 2^32 bytes, which would be 0 in 32 bits.
    EXPECT_ANY_THROW(CMemoryPixmap(32, 0x40000000, 1, 1));
}

TEST(Pixmaps, KeepTheirDescriptorUpToDate)
{
    CPixmapCache cache({0, 0, 4, 4}, 8, 2);
    CPixmapCache copy(cache);
    // The descriptor holds raw pointers, so a copy needs its own, pointing at its own memory and
    // not at the original's. The same goes for assignment below.
    EXPECT_EQ(copy.GetBuffer().planePtrs[0], copy.GetPixmap().GetBaseAddress());
    cache.SetBounds({5, 5, 100, 100});
    EXPECT_EQ(cache.GetBuffer().GetBounds(), (CRectI{5, 5, 100, 100}));
    EXPECT_EQ(cache.GetBuffer().planePtrs[0], cache.GetPixmap().GetBaseAddress());
    copy = cache;
    EXPECT_EQ(copy.LockRect({0, 0, 7, 7}, {1, 1}).planePtrs[0],
              copy.GetPixmap().GetBaseAddress() + copy.GetPixmap().GetPlaneBytes());
    cache.Reset();
    EXPECT_TRUE(cache.GetBuffer().planePtrs.empty());
}

TEST(Pixmaps, DivideVirtualOnesIntoTiles)
{
    // A plain tile size s gives tiles of 256 << s bytes: 4 at 8 bits makes 4096 bytes, or 64 by
    // 64. Where no square fits, the tile is twice as wide as high. The presets here give squares
    // of 128 and 256.
    const struct {
        int depthShift, tileSize, width, height;
    } cases[] = {{0, 0, 64, 32},
                 {3, 4, 64, 64},
                 {5, 6, 64, 64},
                 {5, 15, 2048, 1024},
                 {3, kTilePreset + 1, 128, 128},
                 {5, kTilePreset + 2, 256, 256}};
    for (const auto& [depthShift, tileSize, width, height] : cases) {
        const CVirtualPixmap image(depthShift, 300, 200, 1, tileSize, false, false);
        EXPECT_EQ(image.GetTileWidth(), width);
        EXPECT_EQ(image.GetTileHeight(), height);
    }
    const CVirtualPixmap planeAfterPlane(3, 200, 200, 3, kTilePreset + 1, false, false);
    const CVirtualPixmap interleaved(3, 200, 200, 3, kTilePreset + 1, true, false);
    // 200 by 200 pixels need 2 by 2 tiles of 128, so a plane has 4 tiles: 2 * 4 + 1 * 2 + 1 = 11.
    // Interleaved, the three planes of one tile come first, so the next column starts at 3.
    EXPECT_EQ(planeAfterPlane.TileIndex(1, 1, 2), 11u);
    EXPECT_EQ(planeAfterPlane.TileIndex(1, 0, 0), 1u);
    EXPECT_EQ(interleaved.TileIndex(1, 0, 0), 3u);
    CService::DestroyAll();
}

class LargeImage : public RandomImages {};

// 16 MiB go through 4 MiB of memory, strip by strip as a filter does it, and back.
TEST_F(LargeImage, PassesThroughLittleMemory)
{
    constexpr int kSize = 2048;
    auto* heap = CVirtualHeap::Instance();
    heap->SetLimit(4 << 20);
    CVirtualPixmap image(3, kSize, kSize, 4, kTilePreset + 2, true, false);
    CMemoryPixmap strip(8, kSize, 64, 4);
    for (int y = 0; y < kSize; y += 64) {
        // Moves the strip to its place in the image without touching its samples, so one rectangle
        // serves as source and destination.
        strip.SetOrigin(0, y);
        for (int plane = 0; plane < 4; ++plane) {
            for (int row = 0; row < 64; ++row) {
                uint8_t* samples = strip.GetWholePixelBuffer().GetRow(plane, row);
                // The value follows from the position alone, so the way back can compute it again
                // without keeping 16 MiB to compare with.
                for (int x = 0; x < kSize; ++x)
                    samples[x] = static_cast<uint8_t>(x * 7 + (y + row) * 13 + plane * 50);
            }
        }
        PixCopyRect(image, strip, strip.GetBounds(), strip.GetBounds());
        ASSERT_LE(heap->GetBytesInUse(), heap->GetLimit());
    }
    // Reads and writes the whole image, so tiles have to come back into memory and leave it again
    // changed.
    PixInvertPixmap(image);
    for (int y = 0; y < kSize; y += 64) {
        strip.SetOrigin(0, y);
        PixCopyRect(strip, image, strip.GetBounds(), strip.GetBounds());
        // One count for a strip spares an assertion for each of its 524288 samples.
        int wrong = 0;
        for (int plane = 0; plane < 4; ++plane) {
            for (int row = 0; row < 64; ++row) {
                const uint8_t* samples = strip.GetWholePixelBuffer().GetRow(plane, row);
                for (int x = 0; x < kSize; ++x)
                    wrong += samples[x] != static_cast<uint8_t>(255 - (x * 7 + (y + row) * 13 + plane * 50));
            }
        }
        ASSERT_EQ(wrong, 0) << y;
    }
}

#include "cropphotos/memory_image.h"
#include "cropphotos/plane_ops.h"

#include <gtest/gtest.h>

using namespace CropPhotos;

namespace {

// Reads 6 x 4 pixels from (-3, -1) of an image of 3 x 3, row by row.
std::vector<int> ReadBeyondEdges(PaddingMode mode)
{
    const MemoryImage image({"123", "456", "789"});
    OwnBuffer buffer(6, 4);
    EXPECT_EQ(image.GetPixels(0, buffer.Rect(), -3, -1, buffer.Bytes(), 6, 4, mode, 5), kNoError);
    return {buffer.Bytes(), buffer.Bytes() + 24};
}

}  // namespace

TEST(CropImage, Padding)
{
    EXPECT_EQ(ReadBeyondEdges(kPad_Mirror),
              (std::vector<int>{0, 60, 50, 40, 50, 60, 0, 30, 20, 10, 20, 30,  //
                                0, 60, 50, 40, 50, 60, 0, 90, 80, 70, 80, 90}));
    EXPECT_EQ(ReadBeyondEdges(kPad_Replicate),
              (std::vector<int>{10, 10, 10, 10, 20, 30, 10, 10, 10, 10, 20, 30,  //
                                40, 40, 40, 40, 50, 60, 70, 70, 70, 70, 80, 90}));
    EXPECT_EQ(ReadBeyondEdges(kPad_Constant), (std::vector<int>{5, 5, 5, 5,  5,  5,  5, 5, 5, 10, 20, 30,  //
                                                                5, 5, 5, 40, 50, 60, 5, 5, 5, 70, 80, 90}));
}

TEST(TileIterator, CoresCoverTheArea)
{
    const TileIterator plain({0, 0, 10, 10}, {4, 4});
    ASSERT_EQ(plain.Count(), 9);
    EXPECT_EQ(plain[2].Core(), (CropRect{0, 8, 4, 10}));
    EXPECT_EQ(plain[3].Core(), (CropRect{4, 0, 8, 4}));
    EXPECT_EQ(plain.TileAt(9, 4).Core(), plain[5].Core());

    const TileIterator banded({0, 0, 12, 12}, {6, 6}, 1, 1);
    ASSERT_EQ(banded.Count(), 9);
    EXPECT_EQ(banded[0].Core(), (CropRect{1, 1, 5, 5}));
    EXPECT_EQ(banded[0].LocalRect(), (CropRect{0, 0, 6, 6}));
    EXPECT_EQ(banded[8].Core(), (CropRect{9, 9, 11, 11}));

    EXPECT_EQ(TileIterator({0, 0, 0, 10}, {4, 4}).Count(), 0);
}

TEST(PlaneOperations, ThresholdAndBounds)
{
    MemoryImage image({"..12.", "...1.", "....."});
    OwnBuffer buffer(2, 2);
    const TiledImage tiled = {image, image.GetBounds(), {2, 2}, buffer};
    CropRect bounds;
    EXPECT_EQ(NonzeroBounds(tiled, bounds, nullptr), kNoError);
    EXPECT_EQ(bounds, (CropRect{0, 2, 2, 4}));

    EXPECT_EQ(ThresholdToZero(tiled, 10, image, nullptr), kNoError);
    EXPECT_EQ(image.Plane(), MemoryImage({"...2.", ".....", "....."}).Plane());

    EXPECT_EQ(FillImagePlane(tiled, 0, 0, nullptr), kNoError);
    EXPECT_EQ(NonzeroBounds(tiled, bounds, nullptr), kNoError);
    EXPECT_EQ(bounds, CropRect());
}

TEST(PlaneOperations, TransparencyMasksTheColors)
{
    const CropRect area = {0, 0, 1, 4};
    MemoryImage colors(2, area);
    MemoryImage mask(1, area);
    MemoryImage joined(3, area);
    const uint8_t cases[][3] = {{255, 255, 255}, {128, 255, 128}, {255, 128, 128}, {1, 127, 0}};
    for (int32_t x = 0; x < 4; ++x) {
        colors.At(x, 0, 1) = cases[x][0];
        mask.At(x, 0) = cases[x][1];
    }
    OwnBuffer first(4, 1), second(4, 1), maskBuffer(16, 1);
    const CropBuffer planes[] = {first, second};
    EXPECT_EQ(MaskImagePlanes(colors, planes, {mask, area, {4, 1}, maskBuffer}, joined, nullptr), kNoError);
    for (int32_t x = 0; x < 4; ++x)
        EXPECT_EQ(joined.At(x, 0, 1), cases[x][2]);
    EXPECT_EQ(joined.Plane(2), mask.Plane());

    bool found = false;
    EXPECT_EQ(HasPixelBelow255({mask, area, {2, 1}, first}, found, nullptr), kNoError);
    EXPECT_TRUE(found);
    EXPECT_EQ(HasPixelBelow255({mask, {0, 0, 1, 2}, {2, 1}, first}, found, nullptr), kNoError);
    EXPECT_FALSE(found);
}

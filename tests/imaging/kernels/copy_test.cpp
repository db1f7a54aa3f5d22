#include "imaging/kernels/copy.h"

#include "imaging/random_images.h"

using namespace Velmar;

namespace {

// Calls function(plane of the range, pixmap plane, x, y) for what the image has of the rectangle.
template <class Function>
void ForEachPlace(const CPixmap& image, const CRectI& rect, PlaneRange planes, Function function)
{
    planes = planes.CutTo(image.GetPlaneCount());
    const CRectI part = IntersectRects(rect, image.GetBounds());
    for (int plane = 0; plane < planes.count; ++plane) {
        for (int y = part.top; y < part.bottom; ++y) {
            for (int x = part.left; x < part.right; ++x)
                function(plane, planes.first + plane, x, y);
        }
    }
}

class PixCopy : public RandomImages {};

}  // namespace

TEST_F(PixCopy, CopiesAnyRectangleOfAnyTiling)
{
    int copies = 0;
    for (int round = 0; round < 400; ++round) {
        const int depth = 8 << Pick(0, 2);
        const auto source = MakeImage(depth);
        const auto destination = MakeImage(depth);
        const PlaneRange from = PickPlanes(), to = PickPlanes();
        const int width = Pick(1, std::min(source->GetWidth(), destination->GetWidth()));
        const int height = Pick(1, std::min(source->GetHeight(), destination->GetHeight()));
        CRectI sourceRect = PickRectInside(*source, width, height);
        CRectI target = PickRectInside(*destination, width, height);
        if (round % 4 == 0) {  // beyond the edges, and by different amounts
            sourceRect = PickRect(*source);
            target.right += Pick(0, 20);
        }

        Samples expected(*destination);
        const CRectI taken = IntersectRects(sourceRect, source->GetBounds());
        const CRectI given = IntersectRects(target, destination->GetBounds());
        const PlaneRange read = from.CutTo(source->GetPlaneCount());
        if (RectWidth(taken) == RectWidth(given) && RectHeight(taken) == RectHeight(given) &&
            read.count >= to.CutTo(destination->GetPlaneCount()).count) {
            Samples samples(*source);
            ForEachPlace(*destination, target, to, [&](int i, int plane, int x, int y) {
                expected.At(plane, x, y) =
                    samples.At(read.first + i, x - given.left + taken.left, y - given.top + taken.top);
                ++copies;
            });
        }
        PixCopyRect(*destination, *source, target, sourceRect, to, from);
        ASSERT_EQ(Samples(*destination), expected) << round;
    }
    EXPECT_GT(copies, 10000);
}

TEST_F(PixCopy, FillsAndInvertsNothingButTheRectangle)
{
    for (int round = 0; round < 300; ++round) {
        const int depth = 8 << Pick(0, 2);
        const auto image = MakeImage(depth);
        const CRectI rect = PickRect(*image);
        const PlaneRange planes = PickPlanes();
        const uint8_t values8[] = {1, 2, 3, 4, 5};
        const uint16_t values16[] = {1001, 1002, 1003, 1004, 1005};
        const uint32_t values32[] = {100001, 100002, 100003, 100004, 100005};
        const void* values = depth == 8    ? values8
                             : depth == 16 ? static_cast<const void*>(values16)
                                           : values32;
        const uint32_t mask = depth == 32 ? UINT32_MAX : (1u << depth) - 1;

        Samples expected(*image);
        ForEachPlace(*image, rect, planes,
                     [&](int, int plane, int x, int y) { expected.At(plane, x, y) ^= mask; });
        PixInvertRect(*image, rect, planes);
        ASSERT_EQ(Samples(*image), expected);

        ForEachPlace(*image, rect, planes, [&](int i, int plane, int x, int y) {
            expected.At(plane, x, y) = (depth == 8 ? 0 : depth == 16 ? 1000 : 100000) + i + 1;
        });
        PixFillRect(*image, rect, values, planes);
        ASSERT_EQ(Samples(*image), expected);
    }
}

TEST_F(PixCopy, LeavesOtherDepthsAlone)
{
    CMemoryPixmap deep(64, 3, 3, 1);
    std::memset(deep.GetBaseAddress(), 7, 72);
    deep.Clear();
    EXPECT_EQ(deep.GetBaseAddress()[71], 7);

    CMemoryPixmap narrow(8, 3, 3, 1);
    narrow.Clear();
    CMemoryPixmap wide(32, 3, 3, 1);
    PixCopyPixmap(wide, narrow);
    PixCopyPixmap(deep, deep);
    EXPECT_EQ(deep.GetBaseAddress()[0], 7);
}

TEST_F(PixCopy, CompletesMargins)
{
    for (int round = 0; round < 200; ++round) {
        const CRectI inner{Pick(-3, 3), Pick(-3, 3), Pick(4, 8), Pick(4, 8)};
        const CRectI outer{inner.left - Pick(0, 5), inner.top - Pick(0, 5), inner.right + Pick(0, 5),
                           inner.bottom + Pick(0, 5)};
        CMemoryPixmap image(outer, 16, 2);
        FillWithNoise(image);
        Samples extended(image);
        Samples filled = extended;
        const uint16_t values[] = {500, 600};
        ForEachPlace(image, outer, {}, [&](int, int plane, int x, int y) {
            const int nearestX = std::clamp<int>(x, inner.left, inner.right - 1);
            const int nearestY = std::clamp<int>(y, inner.top, inner.bottom - 1);
            extended.At(plane, x, y) = extended.At(plane, nearestX, nearestY);
            if (x != nearestX || y != nearestY)
                filled.At(plane, x, y) = values[plane];
        });

        PixFillMargins(image.GetWholePixelBuffer(), outer, inner, values);
        ASSERT_EQ(Samples(image), filled);
        PixExtendEdges<uint16_t>(image.GetWholePixelBuffer(), outer, inner);
        ASSERT_EQ(Samples(image), extended);
    }
}

/*
 * Checks the steps that place the sides of a photograph's outline: summing pixels along a line,
 * measuring edge strengths beside it, extending an outline to the scan's border, squaring it up,
 * turning a quad into a rectangle and moving sides onto strong edges. Most expected values are
 * small enough to work out by hand. Where edges matter, a test draws lines of known strength into
 * an EdgeImage, hands its tiled view to the function and compares the resulting segment, profile
 * or quad. The functions that read tiles return an error code, which is asserted before their
 * result is looked at.
 */
#include "cropphotos/border_extend.h"
#include "cropphotos/memory_image.h"
#include "cropphotos/quad_rectangle.h"
#include "cropphotos/side_refine.h"
#include "cropphotos/square_up.h"

#include <gtest/gtest.h>

using namespace CropPhotos;

namespace {

constexpr CropRect kArea = {0, 0, 100, 100};

// An image of edge strengths to draw lines into.
struct EdgeImage {
    // The order of these members matters: tiled is made from image and buffer, so both must be
    // declared before it.
    MemoryImage image = MemoryImage(1, kArea);
    OwnBuffer buffer = OwnBuffer(40, 40);
    TiledImage tiled = {image, kArea, {32, 32}, buffer};

    // The right end is exclusive, so a line that shall include x = 80 needs 81.
    void DrawRow(int32_t y, int32_t left, int32_t right, uint8_t strength)
    {
        for (int32_t x = left; x < right; ++x)
            image.At(x, y) = strength;
    }
    void DrawColumn(int32_t x, int32_t top, int32_t bottom, uint8_t strength)
    {
        for (int32_t y = top; y < bottom; ++y)
            image.At(x, y) = strength;
    }
};

// Corners are compared by index, so the same rectangle with its corners starting elsewhere fails.
// The index in the message tells which corner is off.
void ExpectNear(const CropQuad& found, const CropQuad& expected, double tolerance = 1e-9)
{
    for (int32_t i = 0; i < 4; ++i) {
        EXPECT_NEAR(found.corners[i].x, expected.corners[i].x, tolerance) << i;
        EXPECT_NEAR(found.corners[i].y, expected.corners[i].y, tolerance) << i;
    }
}

}  // namespace

TEST(LineProfile, PixelsAlongALine)
{
    // Every pixel tells its place.
    MemoryImage image(1, {0, 0, 10, 10});
    // A pixel's value is 10 * y + x, so a sum shows which pixels were visited: 32 is x = 2, y = 3.
    for (int32_t i = 0; i < 100; ++i)
        image.At(i % 10, i / 10) = static_cast<uint8_t>(i);
    // Both ends count, so from x = 2 to x = 5 there are four pixels. A walk ends at its last pixel
    // or where it leaves the image: the third one passes x = 4 at y = 2 instead of 3 and so runs
    // on to x = 9.
    const struct {
        Segment segment;
        double sum;
        int32_t count;
    } cases[] = {
        {{{2, 3}, {5, 3}}, 32 + 33 + 34 + 35, 4},
        {{{4, 6}, {4, 2}}, 24 + 34 + 44 + 54 + 64, 5},
        {{{0, 0}, {4, 3}}, 0 + 1 + 12 + 23 + 24 + 35 + 46 + 57 + 58 + 69, 10},  // misses its end and goes on
        {{{2, 0}, {-3, 9}}, 2 + 12 + 21 + 31 + 40 + 50, 6},                     // leaves on the left
    };
    for (const auto& [segment, sum, count] : cases) {
        const LineSum found = SumPixelsAlongLine(image.Plane().data(), image.GetBounds(), 10, segment);
        EXPECT_EQ(found.sum, sum);
        EXPECT_EQ(found.count, count);
    }
}

TEST(LineProfile, ClipsToTheRectangle)
{
    // The line rises by 1 in y for every 2 in x: it enters at x = 0 with y = 10 and reaches the
    // bottom, y = 15, at x = 10.
    Segment crossing = {{-10, 5}, {30, 25}};
    ASSERT_TRUE(ClipSegmentToRect(crossing, 0, 0, 20, 15));
    EXPECT_EQ(crossing.start, (CropPoint{0, 10}));
    EXPECT_EQ(crossing.end, (CropPoint{10, 15}));
    // On this line x + y is -5 throughout, which no point of the rectangle has.
    Segment missing = {{-10, 5}, {5, -10}};
    EXPECT_FALSE(ClipSegmentToRect(missing, 0, 0, 20, 15));
}

TEST(LineProfile, MeansAcrossTiles)
{
    EdgeImage edges;
    edges.DrawRow(48, 0, 100, 90);
    DoubleMatrix profile(0, 0, -3, 3);
    // With tiles 32 pixels wide, the way from x = 10 to x = 90 crosses several of them.
    const Segment segment = {{10, 50}, {90, 50}};
    ASSERT_EQ(ScanEdgeProfile(edges.tiled, segment, -3, 3, 0, 0, profile, nullptr), kNoError);
    for (int32_t offset = -3; offset <= 3; ++offset)
        EXPECT_EQ(profile(0, offset), offset == 2 ? 90 : 0);  // up is positive
    // Nothing of this line lies in the image. The profile is used again on purpose: the 90 of the
    // first scan has to be overwritten with zero.
    const Segment beyond = {{10, 200}, {90, 200}};
    ASSERT_EQ(ScanEdgeProfile(edges.tiled, beyond, -3, 3, 0, 0, profile, nullptr), kNoError);
    EXPECT_EQ(profile.Cells(), std::vector<double>(7));
}

TEST(BorderExtension, EdgesThatGoOnLeadToTheBorder)
{
    const CropQuad quad = CropQuad::Upright(10, 20, 60, 70);
    // The left side moves only if both the top and the bottom edge go on and the region itself
    // touches the border. One edge that stops at x = 10, or a region that begins at 5, leaves it
    // at 10.
    const struct {
        bool topGoesOn, bottomGoesOn;
        int32_t regionLeft;
        double left;
    } cases[] = {{true, true, 0, 0}, {true, false, 0, 10}, {true, true, 5, 10}};
    for (const auto& [topGoesOn, bottomGoesOn, regionLeft, left] : cases) {
        EdgeImage edges;
        edges.DrawRow(20, topGoesOn ? 0 : 10, 60, 50);
        edges.DrawRow(70, bottomGoesOn ? 0 : 10, 60, 50);
        CropCandidate candidate = {regionLeft, 20, 60, 70, quad};
        ASSERT_EQ(ExtendQuadToBorder(candidate, edges.tiled, 10, 2, nullptr), kNoError);
        ExpectNear(candidate.quad, CropQuad::Upright(left, 20, 60, 70));
    }
}

TEST(BorderExtension, TiltedOutlinesKeepTheirRightAngles)
{
    // Tilted counterclockwise by atan(1 / 10): the lower left corner reaches the border last.
    EdgeImage edges;
    for (int32_t y = 0; y < 100; ++y)
        edges.DrawRow(y, 0, 100, 50);
    // The top edge climbs 4 pixels in 40, so going back from x = 20 to x = 0 puts its corner at y
    // = 30 + 2 = 32. The perpendicular from there meets the bottom edge at (3, 62), which is why
    // the lower left corner stays off the border.
    const CropQuad quad = {{{20, 30}, {60, 26}, {63, 56}, {23, 60}}};
    CropCandidate candidate = {0, 26, 63, 60, quad};
    ASSERT_EQ(ExtendQuadToBorder(candidate, edges.tiled, 10, 2, nullptr), kNoError);
    const auto& [a, b, c, d] = candidate.quad.corners;
    EXPECT_NEAR(a.x, 0, 1e-9);
    EXPECT_NEAR(a.y, 32, 1e-9);
    EXPECT_GT(d.x, 0);
    EXPECT_NEAR(Dot2(Sub2(b, a), Sub2(d, a)), 0, 1e-9);
    EXPECT_EQ(b, quad.corners[1]);
    EXPECT_EQ(c, quad.corners[2]);

    // Every pixel is equally strong here, so it is the tilt and not a missing edge that keeps this
    // outline as it is.
    const CropQuad clockwise = {{{20, 26}, {60, 30}, {57, 60}, {17, 56}}};  // by more than three degrees
    candidate = {0, 26, 60, 60, clockwise};
    ASSERT_EQ(ExtendQuadToBorder(candidate, edges.tiled, 10, 2, nullptr), kNoError);
    EXPECT_EQ(candidate.quad, clockwise);
}

TEST(SquareUp, OnlyHardlyTiltedOutlinesBeyondTheScan)
{
    const CropQuad inside = {{{0, 1}, {50, 0}, {51, 50}, {1, 51}}};
    // A tilt of 1 in 50 is about 1.1 degrees, and a corner lies at x = -0.5. The upright result is
    // the innermost of each side: left 0.5, top 1, right 49.5, bottom 50. The last quad overhangs
    // as well, but its 5 in 50 are about 5.7 degrees.
    const CropQuad overhanging = {{{-0.5, 1}, {49.5, 0}, {50.5, 50}, {0.5, 51}}};
    const CropQuad tilted = {{{-0.5, 5}, {49.5, 0}, {54.5, 50}, {4.5, 55}}};
    CropQuadList quads = {inside, overhanging, tilted};
    SquareUpOverhangingQuads(quads, kArea, 2.0);
    EXPECT_EQ(quads, (CropQuadList{inside, CropQuad::Upright(0.5, 1, 49.5, 50), tilted}));
}

TEST(QuadRectangle, ARectangleStaysOne)
{
    // The sides (80, 60) and (-24, 32) are perpendicular, with lengths 100 and 40, so this is an
    // exact rectangle.
    const CropQuad tilted = {{{24, 0}, {104, 60}, {80, 92}, {0, 32}}};
    ExpectNear(InscribedRectangle(tilted), tilted);
    ExpectNear(EnclosingRectangle(tilted), tilted);
}

TEST(QuadRectangle, InsideWhenItCoversEnough)
{
    const struct {
        CropQuad quad, inscribed, enclosing;
    } cases[] = {
        {{{{0, 0}, {100, 0}, {100, 50}, {0, 60}}},
         CropQuad::Upright(0, 0, 100, 50),
         CropQuad::Upright(0, 0, 100, 60)},
        {{{{0, 0}, {100, 0}, {90, 50}, {5, 50}}},
         CropQuad::Upright(5, 0, 90, 50),
         CropQuad::Upright(0, 0, 100, 50)},
        {{{{0, 0}, {80, 0}, {100, 50}, {-10, 50}}},
         CropQuad::Upright(0, 0, 80, 50),
         CropQuad::Upright(-10, 0, 100, 50)},
    };
    for (const auto& [quad, inscribed, enclosing] : cases) {
        ExpectNear(InscribedRectangle(quad), inscribed);
        ExpectNear(EnclosingRectangle(quad), enclosing);
        // The inner rectangles cover between 72 and 92 percent, whether measured against the quad
        // or the enclosing rectangle. So 0.5 accepts each of them and 0.999 none.
        ExpectNear(RectangleFromQuad(quad, 0.5), inscribed);
        ExpectNear(RectangleFromQuad(quad, 0.999), enclosing);
    }
}

TEST(SideRefinement, TheOutermostStrongEdgeWins)
{
    const double angles[] = {-1, 0, 1};
    const double offsets[] = {-6, -5, -4, -3, -2, -1, 0, 1, 2, 3, 4, 5, 6};
    const SideSearch search = {angles, offsets, 30, 0.5, 0.98};
    // The side starts at y = 50 and up is outward. An outer edge of 120 is more than half of 200
    // and wins; 80 is less, so the side goes to the inner one. Edges of 20 and 10 are both below
    // 30 and leave the side where it was.
    const struct {
        uint8_t inner, outer;
        double top;
    } cases[] = {{200, 120, 45}, {200, 80, 52}, {20, 10, 50}};
    for (const auto& [inner, outer, top] : cases) {
        EdgeImage edges;
        edges.DrawRow(52, 0, 100, inner);
        edges.DrawRow(45, 0, 100, outer);
        Segment side = {{20, 50}, {80, 50}};
        ASSERT_EQ(RefineQuadSide(edges.tiled, search, side, nullptr), kNoError);
        EXPECT_EQ(side.start.y, top);
        EXPECT_EQ(side.end.y, top);
    }
}

TEST(SideRefinement, OutlinesMoveOntoTheirEdges)
{
    const double angles[] = {0};
    const double offsets[] = {-4, -3, -2, -1, 0, 1, 2, 3, 4};
    const SideSearch search = {angles, offsets, 30, 0.5, 0.98};
    EdgeImage edges;
    edges.DrawRow(20, 20, 81, 200);
    edges.DrawRow(70, 20, 81, 200);
    edges.DrawColumn(20, 20, 71, 200);
    edges.DrawColumn(80, 20, 71, 200);
    // Each side is off by 1 to 3 pixels, within the 4 that the offsets reach.
    const CropQuad near = CropQuad::Upright(22, 19, 79, 73);
    DetectionParameters parameters;
    parameters.maximumAspectRatio = 10;
    CropQuadList quads = {near};
    ASSERT_EQ(RefineQuadSides(edges.tiled, search, parameters, quads, nullptr), kNoError);
    ExpectNear(quads[0], CropQuad::Upright(20, 20, 80, 70));

    // The whole image has only 10000 pixels, so the refined outline is refused and the quad keeps
    // its former corners.
    parameters.minimumAreaPixels = 1e6;  // too small for a photograph now
    quads = {near};
    ASSERT_EQ(RefineQuadSides(edges.tiled, search, parameters, quads, nullptr), kNoError);
    EXPECT_EQ(quads[0], near);
}

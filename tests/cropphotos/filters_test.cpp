#include "cropphotos/gradient.h"
#include "cropphotos/memory_image.h"
#include "cropphotos/plane_ops.h"
#include "cropphotos/reduction.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

using namespace CropPhotos;

namespace {

MemoryImage Noise(int32_t planes, int32_t width, int32_t height)
{
    MemoryImage image(planes, {0, 0, height, width});
    std::minstd_rand random(1);
    for (int32_t plane = 0; plane < planes; ++plane) {
        for (int32_t y = 0; y < height; ++y) {
            for (int32_t x = 0; x < width; ++x)
                image.At(x, y, plane) = static_cast<uint8_t>(random() >> 8);
        }
    }
    return image;
}

// The gradient with the given tile size.
struct GradientFixture {
    GradientFixture(int32_t planes, TileSize tile, int32_t radius)
        : tile(tile)
        , radius(radius)
        , pixels(tile.width + 2 * radius, tile.height + 2 * radius)
        , sums(pixels.width, pixels.height, 32)
        , magnitude(pixels.width, pixels.height)
        , direction(pixels.width, pixels.height)
    {
        for (int32_t i = 0; i < 2 * planes; ++i)
            words.push_back(std::make_unique<OwnBuffer>(pixels.width, pixels.height, 32));
        for (int32_t i = 0; i < planes; ++i)
            derivatives.push_back({*words[2 * i], *words[2 * i + 1]});
    }

    MemoryImage Run(const MemoryImage& source, MemoryImage* directions = nullptr)
    {
        MemoryImage magnitudes(1, source.GetBounds());
        EXPECT_EQ(GradientStage(source, source.GetBounds(), radius, tile,
                                {pixels, sums, derivatives, magnitude, direction}, magnitudes, directions,
                                nullptr),
                  kNoError);
        return magnitudes;
    }

    TileSize tile;
    int32_t radius;
    OwnBuffer pixels, sums, magnitude, direction;
    std::vector<std::unique_ptr<OwnBuffer>> words;
    std::vector<DerivativeBuffers> derivatives;
};

}  // namespace

TEST(GaussianKernels, WholeTaps)
{
    using Taps = std::vector<int16_t>;
    const struct {
        int32_t radius;
        Taps gaussian, derivative;
    } cases[] = {
        {1, {4, 100, 4}, {100, 0, -100}},
        {2, {4, 46, 100, 46, 4}, {19, 100, 0, -100, -19}},
        {3, {4, 25, 71, 100, 71, 25, 4}, {19, 71, 100, 0, -100, -71, -19}},
    };
    for (const auto& [radius, gaussian, derivative] : cases) {
        const auto kernels = IntegerGaussianDerivativeKernels(radius);
        EXPECT_EQ(kernels.gaussian.taps, gaussian);
        EXPECT_EQ(kernels.derivative.taps, derivative);
    }
    // The sums join both sides of the centre, so the taps have to mirror each other exactly.
    for (int32_t radius = 1; radius <= 40; ++radius) {
        const auto kernels = IntegerGaussianDerivativeKernels(radius);
        for (int32_t t = 0; t <= radius; ++t) {
            EXPECT_EQ(kernels.gaussian.Centre()[t], kernels.gaussian.Centre()[-t]);
            EXPECT_EQ(kernels.derivative.Centre()[t], -kernels.derivative.Centre()[-t]);
        }
    }
}

TEST(Reduction, MeansOfTheNeighbourhood)
{
    const int32_t width = 41;
    const int32_t height = 30;
    const MemoryImage source = Noise(2, width, height);
    for (const int32_t factor : {2, 3, 4}) {
        const ReducedGrid grid = ReducedGridTransforms(source.GetBounds(), factor);
        EXPECT_EQ(grid.width, (width + factor - 1) / factor);
        MemoryImage reduced(2, {0, 0, grid.height, grid.width});
        const TileSize tile = {16, 13};
        OwnBuffer pixels(16 + 2 * factor, 13 + 2 * factor);
        OwnBuffer sums(pixels.width, pixels.height, 32), result(pixels.width, pixels.height);
        ASSERT_EQ(ReduceImageStage(source, source.GetBounds(), factor, tile, pixels, sums, result, reduced,
                                   nullptr),
                  kNoError);

        const IntegerKernel kernel = IntegerGaussianKernel(factor);
        for (int32_t y = 0; y < grid.height; ++y) {
            for (int32_t x = 0; x < grid.width; ++x) {
                int32_t sum = 0;
                for (int32_t dy = -factor; dy <= factor; ++dy) {
                    for (int32_t dx = -factor; dx <= factor; ++dx) {
                        const int32_t column = std::clamp(factor * x + dx, 0, width - 1);
                        const int32_t row = std::clamp(factor * y + dy, 0, height - 1);
                        sum +=
                            source.Plane(1)[row * width + column] * kernel.Centre()[dx] * kernel.Centre()[dy];
                    }
                }
                const double mean = sum * (kernel.inverseScale * kernel.inverseScale);
                ASSERT_EQ(reduced.At(x, y, 1), static_cast<int32_t>(std::min(255.0, mean) + 0.5));
            }
        }
    }
}

TEST(Reduction, PointsGoThereAndBack)
{
    const ReducedGrid grid = ReducedGridTransforms({20, 10, 320, 1010}, 3);
    EXPECT_EQ(grid.width, 334);
    EXPECT_EQ(grid.toFull.Apply({5, 7}), (CropPoint{25, 41}));
    const CropPoint reduced = grid.toReduced.Apply({25, 41});
    EXPECT_NEAR(reduced.x, 5, 1e-9);
    EXPECT_NEAR(reduced.y, 7, 1e-9);
}

TEST(Reduction, EvenPlanesStayNearlyEven)
{
    const struct {
        int32_t factor, before, after;
    } cases[] = {{2, 255, 254}, {3, 255, 255}, {4, 255, 253}, {2, 100, 100}, {150, 200, 200}};
    for (const auto& [factor, before, after] : cases) {
        MemoryImage source(1, {0, 0, 400, 400});
        OwnBuffer pixels(700, 700), sums(700, 700, 32), result(700, 700);
        ASSERT_EQ(FillImagePlane({source, source.GetBounds(), {400, 400}, pixels}, 0,
                                 static_cast<uint8_t>(before), nullptr),
                  kNoError);
        const ReducedGrid grid = ReducedGridTransforms(source.GetBounds(), factor);
        MemoryImage reduced(1, {0, 0, grid.height, grid.width});
        ASSERT_EQ(ReduceImageStage(source, source.GetBounds(), factor, {400, 400}, pixels, sums, result,
                                   reduced, nullptr),
                  kNoError);
        EXPECT_NEAR(reduced.At(0, 0), after, factor > 4 ? 1 : 0) << factor;
    }
}

TEST(Gradient, TilesMakeNoDifference)
{
    const MemoryImage source = Noise(3, 70, 50);
    const MemoryImage whole = GradientFixture(3, {70, 50}, 5).Run(source);
    EXPECT_EQ(GradientFixture(3, {16, 9}, 5).Run(source).Plane(), whole.Plane());
}

TEST(Gradient, StrengthAndDirectionOfEdges)
{
    const CropRect area = {0, 0, 20, 20};
    MemoryImage even(1, area);
    MemoryImage vertical(1, area), horizontal(1, area), inOneOfThree(3, area);
    for (int32_t y = 0; y < 20; ++y) {
        for (int32_t x = 0; x < 20; ++x) {
            even.At(x, y) = 200;
            vertical.At(x, y) = x < 10 ? 0 : 100;
            horizontal.At(x, y) = y < 10 ? 0 : 100;
            inOneOfThree.At(x, y, 1) = vertical.At(x, y);
        }
    }
    GradientFixture gradient(1, {20, 20}, 2);
    MemoryImage directions(1, area);
    EXPECT_EQ(gradient.Run(even).Plane(), std::vector<uint8_t>(400, 0));
    const int32_t strength = gradient.Run(vertical, &directions).At(10, 5);
    EXPECT_NEAR(strength, 100, 1);
    EXPECT_EQ(directions.At(10, 5), 180);
    EXPECT_EQ(gradient.Run(horizontal, &directions).At(5, 10), strength);
    EXPECT_EQ(directions.At(5, 10), 90);
    EXPECT_NEAR(GradientFixture(3, {20, 20}, 2).Run(inOneOfThree).At(10, 5), strength / std::sqrt(3.0), 1);
}

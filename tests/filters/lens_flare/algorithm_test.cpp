#include "filters/lens_flare/canvas.h"

#include <gtest/gtest.h>

#include <vector>

using namespace Project;

namespace {

constexpr int32_t kLength = 200'000;

int32_t RedAt(const FlareLayer& layer, int32_t distance)
{
    FlareProfile profile;
    EXPECT_EQ(profile.Allocate(kLength), kNoError);
    profile.Add(layer);
    return profile.At(distance)[0];
}

// A black picture of 20 x 11 pixels.
template <typename Sample>
struct DarkRoom {
    static constexpr int32_t kWidth = 20;
    static constexpr int32_t kHeight = 11;

    Sample Red(int32_t x, int32_t y) const { return samples[(y * kWidth + x) * 3]; }

    std::vector<Sample> samples = std::vector<Sample>(kWidth * kHeight * 3);
    LensFlareScene scene = {
        .pixels = {reinterpret_cast<char*>(samples.data()), kWidth * 3 * sizeof(Sample), 3 * sizeof(Sample)},
        .width = kWidth,
        .height = kHeight,
        .depth = 8 * sizeof(Sample)};
    WorkerPool pool;
    FlareCanvas canvas{scene, pool};
};

template <typename Sample>
Sample RedOfPlacedDisc()
{
    FlareProfile profile;
    EXPECT_EQ(profile.Allocate(320), kNoError);
    profile.Add({FlareShape::Disc, 3, {255, 0, 0}});
    DarkRoom<Sample> room;
    room.canvas.PlaceProfile(profile, {5, 5}, 3, false);
    EXPECT_EQ(room.Red(5, 8), 0);
    EXPECT_EQ(room.Red(5, 7), room.Red(3, 5));
    return room.Red(7, 5);
}

}  // namespace

TEST(LensFlareAlgorithm, LayersFadeFromTheirCentre)
{
    const struct {
        FlareLayer layer;
        int32_t distance;
        int32_t red;
    } cases[] = {
        {{FlareShape::Glow, 2, {255, 0, 0}}, 0, 191},  // 7 * 7 / 8 = 6 of 8 parts
        {{FlareShape::Glow, 2, {255, 0, 0}}, 7, 0},
        {{FlareShape::Glow, 2, {1000, 0, 0}}, 0, 255},
        {{FlareShape::Glow, 12'000, {255, 0, 0}}, 0, 254},
        {{FlareShape::HollowDisc, 4, {200, 0, 0}}, 0, 1},
        {{FlareShape::HollowDisc, 4, {200, 0, 0}}, 4, 75},   // 5 * 5 / 8 = 3 of 8 parts
        {{FlareShape::HollowDisc, 4, {200, 0, 0}}, 8, 199},  // the disc's rim: 255 of 256 parts
        {{FlareShape::Ring, 5, {200, 0, 0}, 8}, 12, 199},
        {{FlareShape::Ring, 5, {200, 0, 0}, 8}, 14, 149},  // 255 - 2 * 32 of 256 parts
        {{FlareShape::Ring, 5, {200, 0, 0}, 8}, 10, 149},
        {{FlareShape::SoftDisc, 5, {200, 0, 0}, 8}, 10, 199},
        {{FlareShape::SoftDisc, 5, {200, 0, 0}, 8}, 14, 149},
        {{FlareShape::Disc, 3, {255, 0, 0}}, 4, 254},
        {{FlareShape::Disc, 3, {255, 0, 0}}, 8, 126},
        {{FlareShape::Disc, 3, {255, 0, 0}}, 12, 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(RedAt(c.layer, c.distance), c.red)
            << "shape " << static_cast<int>(c.layer.shape) << " at " << c.distance;
}

TEST(LensFlareAlgorithm, LaterLayersAddTheirLight)
{
    FlareProfile profile;
    ASSERT_EQ(profile.Allocate(100), kNoError);
    profile.Add({FlareShape::Disc, 3, {128, 0, 0}});
    profile.Add({FlareShape::Disc, 3, {128, 0, 0}});
    EXPECT_EQ(profile.At(0)[0], 191);  // 127 + 127 - 127 * 127 / 255
    profile.Clear();
    EXPECT_EQ(profile.At(0)[0], 0);
}

TEST(LensFlareAlgorithm, ProfilesArePlacedAtEveryDepth)
{
    EXPECT_EQ(RedOfPlacedDisc<uint8_t>(), 126);
    EXPECT_EQ(RedOfPlacedDisc<uint16_t>(), (126 * 257 + 1) / 2);
    EXPECT_NEAR(RedOfPlacedDisc<float>(), 0.28107, 0.0001);  // (126 / 255) ^ 1.8
}

TEST(LensFlareAlgorithm, EveryPixelShowsTheProfileAtItsDistance)
{
    constexpr int32_t width = 800;
    constexpr int32_t height = 200;
    FlareProfile profile;
    ASSERT_EQ(profile.Allocate(16 * width), kNoError);
    profile.Add({FlareShape::Glow, 300, {255, 0, 0}});
    uint16_t lengths[kHypotEntries];
    LoadHypotTable(lengths);
    for (const bool hasRays : {false, true}) {
        std::vector<uint8_t> samples(width * height * 3);
        const LensFlareScene scene = {.pixels = {reinterpret_cast<char*>(samples.data()), width * 3, 3},
                                      .width = width,
                                      .height = height,
                                      .depth = 8};
        WorkerPool pool;
        pool.Start();
        FlareCanvas(scene, pool).PlaceProfile(profile, {398.3f, 99.6f}, 400, hasRays);
        RandomSequence random;
        for (int32_t row = 0; row < height; ++row) {
            for (int32_t column = 0; column < width; ++column) {
                int32_t distance = ApproxHypot(lengths, 1593 - 4 * column, 398 - 4 * row);
                if (hasRays)  // up to 63 parts of the radius and its margin
                    distance += static_cast<int32_t>(static_cast<float>((random.Next() & 63) * distance) *
                                                     (1 / 402.0f));
                ASSERT_EQ(samples[(row * width + column) * 3], profile.At(distance)[0])
                    << row << ", " << column << (hasRays ? " with rays" : "");
            }
        }
    }
}

TEST(LensFlareAlgorithm, StreaksFadeFromTheirPeak)
{
    DarkRoom<uint8_t> room;
    room.canvas.DrawStreak({{2, 5}, {12, 5}, {1, 0, 0}});
    EXPECT_EQ(room.Red(2, 5), 0);
    EXPECT_EQ(room.Red(3, 4), 206);  // covers 9 tenths, 9 tenths of its length are left
    EXPECT_EQ(room.Red(3, 5), 206);
    EXPECT_EQ(room.Red(11, 5), 22);
    EXPECT_EQ(room.Red(3, 6), 0);

    DarkRoom<uint8_t> upright;
    upright.canvas.DrawStreak({{5.5f, 1}, {5.5f, 9}, {1, 0, 0}, StreakPeak::Middle});
    EXPECT_EQ(upright.Red(4, 5), 102);  // 4 tenths
    EXPECT_EQ(upright.Red(5, 5), 255);
    EXPECT_EQ(upright.Red(6, 5), 102);
    EXPECT_EQ(upright.Red(6, 3), 51);
    EXPECT_EQ(upright.Red(5, 3), 255);  // pixels that are covered whole don't fade
}

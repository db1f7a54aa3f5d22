#include "filters/common/seeded_random.h"
#include "filters/wind/globals.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

#include <numeric>

using namespace StandIn;
using namespace Project;

namespace {

using Bytes = std::vector<uint8_t>;

// A table of columns with this one, followed by the last one, where no streak begins.
std::vector<uint16_t> OneStreak(int32_t column, int32_t width)
{
    std::vector<uint16_t> columns(kWindEntries, static_cast<uint16_t>(width - 1));
    columns[0] = static_cast<uint16_t>(column);
    return columns;
}

// The steps of a streak one after the other: from each column, `step` on, while it changes something.
class PlainStreak {
public:
    PlainStreak(Bytes& row, int32_t planes)
        : m_row(row)
        , m_planes(planes)
        , m_last(static_cast<int32_t>(row.size()) / planes - 1)
    {
    }

    void Blow(WindMethod method, WindDirection direction, int32_t column)
    {
        const bool isLeft = direction == kWind_Left;
        if (column == m_last)
            return;
        if (method == kWind_Wind && isLeft) {
            for (int32_t x = column; x >= 1 && Brightness(x) < Brightness(x + 1); --x)
                Mix(x, x + 1);
        } else if (method == kWind_Wind) {
            for (int32_t x = column; x < m_last && Brightness(x) > Brightness(x + 1); ++x)
                Mix(x + 1, x);
        } else if (method == kWind_Blast && isLeft) {
            for (int32_t x = column; x >= 0 && x > column - 10 && Brightness(x + 1) > Brightness(x); --x)
                Copy(x, x + 1);
        } else if (method == kWind_Blast) {
            for (int32_t x = column + 1; x < m_last && x <= column + 10 && Brightness(x) > Brightness(x + 1);
                 ++x)
                Copy(x + 1, x);
        } else if (isLeft) {
            for (int32_t x = column; x < m_last && Brightness(x) <= Brightness(x + 1); ++x)
                Swap(x);
        } else {
            for (int32_t x = column; x >= 1 && Brightness(x + 1) <= Brightness(x); --x)
                Swap(x);
        }
    }

private:
    uint8_t* Pixel(int32_t x) { return &m_row[x * m_planes]; }
    int32_t Brightness(int32_t x) { return std::accumulate(Pixel(x), Pixel(x) + m_planes, 0); }
    void Copy(int32_t to, int32_t from) { std::copy_n(Pixel(from), m_planes, Pixel(to)); }
    void Swap(int32_t x) { std::swap_ranges(Pixel(x), Pixel(x) + m_planes, Pixel(x + 1)); }
    void Mix(int32_t to, int32_t from)
    {
        for (int32_t i = 0; i < m_planes; ++i)
            Pixel(to)[i] = static_cast<uint8_t>((Pixel(to)[i] + Pixel(from)[i]) >> 1);
    }

    Bytes& m_row;
    int32_t m_planes;
    int32_t m_last;
};

// Every row has one colour, so wherever the wind begins, it finds nothing to blow.
Picture MakeCalmPicture(int32_t width, int32_t height, int32_t planes, int32_t depth)
{
    Picture picture = MakePicture(width, height, planes, depth);
    for (int32_t row = 0; row < height; ++row) {
        for (int32_t column = 1; column < width; ++column)
            std::copy_n(picture.Row(row), picture.PixelBytes(),
                        picture.Row(row) + column * picture.PixelBytes());
    }
    return picture;
}

}  // namespace

TEST(WindAlgorithm, AStreakRunsUntilItMeetsItsEqual)
{
    const struct {
        WindMethod method;
        WindDirection direction;
        int32_t column;
        int32_t planes;
        Bytes row;
        Bytes blown;
    } cases[] = {
        {kWind_Wind, kWind_Left, 3, 1, {0, 0, 0, 0, 100, 0}, {0, 12, 25, 50, 100, 0}},
        {kWind_Wind, kWind_Right, 1, 1, {0, 100, 0, 0, 0, 0}, {0, 100, 50, 25, 12, 6}},
        {kWind_Wind, kWind_Left, 1, 3, {1, 1, 1, 0, 0, 9, 10, 3, 0}, {1, 1, 1, 5, 1, 4, 10, 3, 0}},
        {kWind_Blast,
         kWind_Left,
         11,
         1,
         {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 9},
         {0, 0, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9}},
        {kWind_Blast,
         kWind_Right,
         0,
         1,
         {0, 9, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0},
         {0, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 0}},
        {kWind_Stagger, kWind_Left, 1, 1, {5, 3, 7, 9, 2, 8}, {5, 7, 9, 3, 2, 8}},
        {kWind_Stagger, kWind_Right, 2, 1, {5, 9, 7, 3, 2, 8}, {5, 3, 9, 7, 2, 8}},
        {kWind_Stagger, kWind_Right, 5, 1, {5, 9, 7, 3, 2, 8}, {5, 9, 7, 3, 2, 8}},
    };
    for (const auto& c : cases) {
        const int32_t width = static_cast<int32_t>(c.row.size()) / c.planes;
        Bytes row = c.row;
        WindBlowRow({row.data(), width, c.planes}, c.method, c.direction, OneStreak(c.column, width).data(),
                    0);
        EXPECT_EQ(row, c.blown) << c.method << ", " << c.direction;
    }
}

TEST(WindAlgorithm, ManyStreaksAreTheSameAsStepByStep)
{
    SeededRandom random(5);
    std::vector<uint16_t> columns(kWindEntries);
    for (uint16_t& column : columns)
        column = static_cast<uint16_t>(random.Next() % 200);
    for (const int32_t planes : {1, 2, 3, 4}) {
        for (const WindMethod method : {kWind_Wind, kWind_Blast, kWind_Stagger}) {
            for (const WindDirection direction : {kWind_Left, kWind_Right}) {
                Bytes row(200 * planes);
                for (uint8_t& sample : row)
                    sample = static_cast<uint8_t>(random.Next() % 20);
                Bytes plain = row;
                WindBlowRow({row.data(), 200, planes}, method, direction, columns.data(), 65'500);
                for (int32_t i = 0; i < 200; ++i)
                    PlainStreak(plain, planes).Blow(method, direction, columns[(65'500 + i) % kWindEntries]);
                EXPECT_EQ(row, plain) << planes << " planes, " << method << ", " << direction;
            }
        }
    }
}

TEST(Wind, KeepsItsPromisesToTheHost)
{
    CheckFilter("Wind", {{"WndM", Enumeration{"Blst"}}, {"Drct", Enumeration{"Rght"}}}, MakeCalmPicture);
}

TEST(Wind, BlowsToTheLeftUnlessToldOtherwise)
{
    const struct {
        Script script;
        Script recorded;
        bool isLeft;
    } cases[] = {
        {{}, {{"WndM", Enumeration{"Wnd "}}, {"Drct", Enumeration{"Left"}}}, true},
        {{{"WndM", Enumeration{"Stgr"}}, {"Drct", Enumeration{"Rght"}}},
         {{"WndM", Enumeration{"Stgr"}}, {"Drct", Enumeration{"Rght"}}},
         false},
        {{{"WndM", Enumeration{"Blst"}}, {"Drct", Enumeration{"Rght"}}},
         {{"WndM", Enumeration{"Blst"}}, {"Drct", Enumeration{"Rght"}}},
         false},
    };
    for (const auto& c : cases) {
        Picture source(100, 100, 1);
        for (int32_t row = 0; row < 100; ++row)
            std::fill_n(source.Row(row) + 40, 20, 200);
        Document document(source);
        const FilterOutcome outcome = Filter("Wind").Run(document, {.script = c.script});
        ASSERT_TRUE(outcome.recorded);
        EXPECT_EQ(*outcome.recorded, c.recorded);
        int32_t left = 0;
        int32_t right = 0;
        for (int32_t row = 0; row < 100; ++row) {
            const uint8_t* samples = document.picture.Row(row);
            left += std::any_of(samples, samples + 40, [](uint8_t sample) { return sample > 0; });
            right += std::any_of(samples + 60, samples + 100, [](uint8_t sample) { return sample > 0; });
        }
        EXPECT_EQ(left > 0, c.isLeft);
        EXPECT_EQ(right > 0, !c.isLeft);
    }
}

TEST(Wind, SaysSoWhenTheUserStopsIt)
{
    Document document(MakePicture(20, 20, 3));
    EXPECT_EQ(Filter("Wind").Run(document, {.cancel = 1}).result, kUserCancelled);
}

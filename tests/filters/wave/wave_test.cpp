#include "filters/wave/globals.h"
#include "tests/filters/common/displacement.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

using namespace Project;
using namespace StandIn;

namespace {

constexpr Fraction kQuarterTurn = 25736;  // as the lowest bits of a draw

constexpr double kFullScale = 0.78125;  // what a scale of 100 percent leaves of a wave

// One wave, 20 pixels high and 10 long.
WaveSettings EqualWaves(WaveType type)
{
    return {.generators = 1,
            .type = type,
            .minimumAmplitude = 20,
            .maximumAmplitude = 20,
            .minimumWavelength = 10,
            .maximumWavelength = 10};
}

class WavedArea {
public:
    WavedArea(const AreaSize& size, bool repeatsEdges, const WaveSettings& settings,
              const WaveDraw& draw = {}, int32_t reduction = 1)
    {
        EXPECT_EQ(ClearWaves(m_field, size.width, size.height, repeatsEdges), kNoError);
        for (int32_t generator = 0; generator < settings.generators; ++generator)
            AddWave(m_field, WorkerPool(), settings, reduction, draw);
        WrapWaves(m_field);
    }

    double Down(int32_t column) const { return m_field.down[column].distance / 65536.0; }
    double Across(int32_t row) const { return m_field.across[row].distance / 65536.0; }

    MapPoint At(int32_t row, int32_t column, const std::vector<uint8_t>& mask = {}) const
    {
        return MapOfRow(m_field.width, row, mask,
                        [&](const MapStrip& strip) { WaveWorker(m_field, strip); })[column];
    }

private:
    WaveField m_field;
};

}  // namespace

TEST(Wave, KeepsItsPromisesToTheHost)
{
    for (const char* edges : {"RptE", "WrpA"}) {
        SCOPED_TRACE(edges);
        CheckFilter("Wave", {{"RndS", 12345}, {"UndA", Enumeration{edges}}});
    }
}

TEST(Wave, ShapesAreOfTheDrawnSize)
{
    const WavedArea sine({100, 100}, true, EqualWaves(kWave_Sine), {0, 0, 0, kQuarterTurn});
    const WavedArea triangle({100, 100}, true, EqualWaves(kWave_Triangle));
    const WavedArea square({100, 100}, true, EqualWaves(kWave_Square));
    const struct {
        int32_t position;
        double sineDown, sineAcross, triangle, square;  // in parts of the height
    } expected[] = {
        {0, 1, 0, -0.4, 1},   {5, 0, -1, 0.6, -1}, {7, -0.588, -0.809, 0.2, -1},
        {10, -1, 0, -0.4, 1}, {15, 0, 1, 0.6, -1}, {20, 1, 0, -0.4, 1},
    };
    for (const auto& e : expected) {
        SCOPED_TRACE(e.position);
        constexpr double height = 20 * kFullScale;
        EXPECT_NEAR(sine.Down(e.position), e.sineDown * height, 0.01);
        EXPECT_NEAR(sine.Across(e.position), e.sineAcross * height, 0.01);
        EXPECT_NEAR(triangle.Down(e.position), e.triangle * height, 0.01);
        EXPECT_NEAR(triangle.Across(e.position), e.triangle * height, 0.01);
        EXPECT_NEAR(square.Down(e.position), e.square * height, 0.01);
        EXPECT_NEAR(square.Across(e.position), e.square * height, 0.01);
    }
}

TEST(Wave, PreviewsShowAsManyCrestsAsTheResult)
{
    constexpr int32_t reduction = 8;
    for (const WaveType type : {kWave_Sine, kWave_Triangle, kWave_Square}) {
        WaveSettings settings = EqualWaves(type);
        settings.maximumWavelength = 120;
        const WaveDraw draw = {0, 0x4321, 0, 0};
        const WavedArea result({4000, 3000}, true, settings, draw);
        const WavedArea preview({500, 375}, true, settings, draw, reduction);
        for (int32_t column = 0; column < 500; column += 7)
            EXPECT_NEAR(preview.Down(column), result.Down(column * reduction) / reduction, 0.01)
                << "type " << type << ", column " << column;
    }
}

TEST(Wave, DrawsLieWithinTheLimits)
{
    WaveSettings settings = EqualWaves(kWave_Square);
    settings.maximumAmplitude = 40;
    settings.maximumWavelength = 30;
    settings.horizontalScale = 1;
    // Half way: 20 pixels long and 30 high.
    const WavedArea area({100, 100}, true, settings, {0, 0x8000, 0x8000, 0});
    EXPECT_NEAR(area.Down(9), 30 * kFullScale, 0.01);
    EXPECT_NEAR(area.Down(10), -30 * kFullScale, 0.01);
    EXPECT_NEAR(area.Across(0), 30 * kFullScale / 100, 0.01);
}

TEST(Wave, PositionsBeyondThePictureWrapOrRepeatTheEdge)
{
    // 15.625 pixels forwards in the first 5 columns and rows, then backwards.
    const WavedArea repeating({40, 30}, true, EqualWaves(kWave_Square));
    const WavedArea wrapping({40, 30}, false, EqualWaves(kWave_Square));
    ExpectPosition(repeating.At(21, 30), 21 + 15.625, 30 + 15.625);
    ExpectPosition(wrapping.At(21, 30), 21 + 15.625 - 30, 30 + 15.625 - 40);
    ExpectPosition(repeating.At(6, 7), 6 - 15.625, 7 - 15.625);
    ExpectPosition(wrapping.At(6, 7), 6 - 15.625 + 30, 7 - 15.625 + 40);

    const std::vector<uint8_t> half(40, 128);
    ExpectPosition(repeating.At(6, 7, half), 6 - 7.8125, 7 - 7.8125);
    ExpectPosition(wrapping.At(6, 7, half), 6 - 7.8125 + 30, 7 - 7.8125 + 40);
    ExpectPosition(wrapping.At(0, 7, half), -7.8125, 7 + 7.8125);  // the first row doesn't wrap
    ExpectPosition(wrapping.At(6, 7, std::vector<uint8_t>(40)), 6, 7);
}

TEST(Wave, ManyHighWavesAddUpWithoutTurningOver)
{
    WaveSettings settings = EqualWaves(kWave_Square);
    settings.minimumAmplitude = settings.maximumAmplitude = 999;
    settings.generators = 100;
    const WavedArea area({40, 30}, true, settings);
    EXPECT_NEAR(area.Down(0), 999 * 100 * kFullScale, 1);
    EXPECT_EQ(area.At(0, 0).v, INT32_MAX);
    EXPECT_EQ(area.At(9, 9).v, INT32_MIN);
}

TEST(Wave, TheSeedDecidesAndIsRecorded)
{
    const Picture source = MakePicture(60, 50, 3);
    const auto run = [&](const Script& script) {
        Document document(source);
        const FilterOutcome outcome = Filter("Wave").Run(document, {.script = script});
        EXPECT_TRUE(outcome.recorded);
        return std::pair(document.picture, *outcome.recorded);
    };
    const auto [first, recorded] = run({{"RndS", 1}, {"NmbG", 2000}, {"Wvtp", Enumeration{"WvSq"}}});
    EXPECT_EQ(recorded, (Script{{"Wvtp", Enumeration{"WvSq"}},
                                {"NmbG", 999},
                                {"WLMn", 10},
                                {"WLMx", 120},
                                {"AmMn", 5},
                                {"AmMx", 35},
                                {"SclH", 100},
                                {"SclV", 100},
                                {"UndA", Enumeration{"RptE"}},
                                {"RndS", 1}}));
    EXPECT_NE(run({{"RndS", 12345}, {"NmbG", 999}, {"Wvtp", Enumeration{"WvSq"}}}).first, first);
}

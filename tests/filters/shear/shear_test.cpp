#include "filters/shear/globals.h"
#include "tests/filters/common/displacement.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

using namespace Project;
using namespace StandIn;

namespace {

struct CurvePoint {
    double offset;
    double row;
};

Value PointList(const std::vector<CurvePoint>& points)
{
    Value::List list;
    for (const CurvePoint& point : points)
        list.push_back(Object{"Pnt ", {{"Hrzn", point.offset}, {"Vrtc", point.row}}});
    return list;
}

Script Curve(const std::vector<CurvePoint>& points, const char* edges = "WrpA")
{
    return {{"ShrP", PointList(points)},
            {"UndA", Enumeration{edges}},
            {"ShrS", 0},
            {"ShrE", static_cast<int32_t>(points.size()) - 1}};
}

ShearParameters Through(const std::vector<CurvePoint>& points)
{
    ShearParameters parameters;
    parameters.points = static_cast<uint16_t>(points.size());
    parameters.last = parameters.points - 1;
    for (size_t i = 0; i < points.size(); ++i) {
        parameters.offsets[i] = static_cast<Fixed>(points[i].offset * kFixedOne);
        parameters.rows[i] = static_cast<int32_t>(points[i].row);
    }
    return parameters;
}

template <typename Coordinate>
std::vector<double> Columns(Fixed shift, bool repeatsEdges, int32_t width)
{
    std::vector<Coordinate> columns(width);
    FindShearColumns(shift, repeatsEdges, width, columns.data());
    std::vector<double> pixels;
    for (const Coordinate column : columns)
        pixels.push_back(static_cast<double>(column) / kFixedOne);
    return pixels;
}

}  // namespace

TEST(Shear, KeepsItsPromisesToTheHost)
{
    for (const char* edges : {"RptE", "WrpA"}) {
        SCOPED_TRACE(edges);
        CheckFilter("Shear", Curve({{-20, 1}, {30, 50}, {-10, 128}}, edges));
    }
}

TEST(Shear, TheCurveIsANaturalSpline)
{
    // Half way between three equidistant points, of which the middle one lies off by 1, it is at 0.6875.
    Fixed offsets[kShearGridRows + 1] = {};
    InterpolateShearCurve(Through({{0, 1}, {64, 51}, {0, 101}}), offsets);
    const struct {
        int32_t row;
        double offset;
    } cases[] = {{1, 0}, {26, 44}, {51, 64}, {76, 44}, {101, 0}, {102, 0}};
    for (const auto& c : cases)
        EXPECT_NEAR(offsets[c.row] / 65536.0, c.offset, 0.01) << c.row;
}

TEST(Shear, ShiftsGrowWithTheImage)
{
    const ShearParameters slant = Through({{-10, 1}, {10, 128}});
    const struct {
        int32_t height, row;
        double shift;
    } cases[] = {
        {128, 1, 10}, {128, 128, -10}, {1280, 1, 100},      {1280, 1280, -100}, {1280, 640, 0.08},
        {64, 64, -5}, {64, 32, 0.04},  {30000, 1, 2343.75}, {1, 1, -0.08},      {30000, 30000, -2343.75},
    };
    for (const auto& c : cases) {
        WorkBuffer<Fixed> shifts;
        ASSERT_EQ(BuildShearShifts(slant, c.height, shifts), kNoError);
        EXPECT_NEAR(shifts[c.row] / 65536.0, c.shift, 0.1) << c.height << ", " << c.row;
    }
}

TEST(Shear, RowsWrapOrRepeatTheEdge)
{
    EXPECT_EQ(Columns<int32_t>(0x18000, false, 4), (std::vector{1.5, 2.5, 3.5, 0.5}));
    EXPECT_EQ(Columns<int32_t>(-0x18000, false, 4), (std::vector{2.5, 3.5, 0.5, 1.5}));
    EXPECT_EQ(Columns<int64_t>(-8 * kFixedOne, false, 4), (std::vector{0., 1., 2., 3.}));
    EXPECT_EQ(Columns<int32_t>(-0x18000, true, 4), (std::vector{-1.5, -0.5, 0.5, 1.5}));
    EXPECT_EQ(Columns<int32_t>(-kFixedOne, false, 30000)[0], 29999);
    EXPECT_NEAR(Columns<int32_t>(20000 * kFixedOne, true, 30000)[29999], 32768, 0.1);
}

TEST(Shear, TheStraightCurveChangesNothing)
{
    for (const int32_t depth : {8, 16, 32}) {
        const Picture source = MakePicture(70, 300, 3, depth);
        Document document(source);
        ASSERT_TRUE(Filter("Shear").Run(document).Succeeded());
        EXPECT_EQ(document.picture, source) << depth;
    }
}

TEST(Shear, LeavesWhatIsNotSelected)
{
    const Picture source = MakePicture(60, 200, 1);
    Document document(source);
    document.selection = Picture(60, 200, 1);
    std::fill_n(document.selection.samples.begin(), 60 * 100, 255);
    document.area = Rect32{0, 0, 200, 60};
    ASSERT_TRUE(Filter("Shear").Run(document, {.script = Curve({{16, 1}, {16, 128}})}).Succeeded());
    // 25 pixels to the right
    EXPECT_EQ(document.picture.Row(50)[30], source.Row(50)[5]);
    EXPECT_EQ(document.picture.Row(50)[10], source.Row(50)[45]);
    EXPECT_EQ(memcmp(document.picture.Row(100), source.Row(100), 60 * 100), 0);
}

TEST(Shear, UnusableCurvesGiveWayToTheStraightOne)
{
    const Script straight = Curve({{0, 1}, {0, 128}});
    std::vector<CurvePoint> tooMany, first50;
    for (int32_t i = 1; i <= 60; ++i) {
        tooMany.push_back({1, i + 0.5});
        if (i <= 50)
            first50.push_back({1, double(i)});
    }
    const struct {
        Script script;
        Script recorded;
    } cases[] = {
        {{}, straight},
        {Curve({{3, 1}, {5, 60}, {4.5, 128}}, "RptE"), Curve({{3, 1}, {5, 60}, {4.5, 128}}, "RptE")},
        {Curve({}), straight},
        {Curve({{5, 20}}), straight},
        {Curve({{5, 20}, {6, 20}}), straight},
        {Curve({{5, -5}, {6, 20}}), straight},
        {Curve({{5, 1}, {6, 1e30}}), straight},
        {Curve(tooMany), Curve(first50)},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        Document document(MakeColumnRamp(10, 10));
        const FilterOutcome outcome = Filter("Shear").Run(document, {.script = c.script});
        ASSERT_TRUE(outcome.recorded);
        EXPECT_EQ(*outcome.recorded, c.recorded);
    }
}

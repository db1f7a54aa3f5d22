#include "dialogs/shear_curve.h"

#include <gtest/gtest.h>

#include <vector>

using namespace Project;

namespace {

struct GridPoint {
    int32_t column;
    int32_t row;

    friend bool operator==(const GridPoint&, const GridPoint&) = default;
    friend std::ostream& operator<<(std::ostream& stream, const GridPoint& point)
    {
        return stream << point.column << ", " << point.row;
    }
};

struct ShearCurveTest : testing::Test {
    void SetPoints(const std::vector<GridPoint>& points)
    {
        parameters.points = static_cast<uint16_t>(points.size());
        parameters.last = parameters.points - 1;
        for (size_t i = 0; i < points.size(); ++i) {
            parameters.offsets[i] = (points[i].column - ShearCurve::kMiddleColumn) * kFixedOne;
            parameters.rows[i] = points[i].row;
        }
    }
    std::vector<GridPoint> GetPoints() const
    {
        EXPECT_EQ(parameters.last, parameters.points - 1);
        std::vector<GridPoint> points;
        for (int32_t i = 0; i < parameters.points; ++i)
            points.push_back({curve.GetColumn(i), parameters.rows[i]});
        return points;
    }

    ShearParameters parameters;
    ShearCurve curve{parameters};
};

}  // namespace

TEST_F(ShearCurveTest, AClickTakesAPointOfNearlyTheSameRowOrMakesOne)
{
    EXPECT_EQ(curve.FindPoint(5), 0);
    EXPECT_EQ(curve.FindPoint(6), ShearCurve::kNoPoint);
    EXPECT_EQ(curve.FindPoint(124), 1);

    EXPECT_EQ(curve.InsertPoint(20, 60), 1);
    EXPECT_EQ(curve.InsertPoint(100, 30), 1);
    EXPECT_EQ(GetPoints(), (std::vector<GridPoint>{{64, 1}, {100, 30}, {20, 60}, {64, 128}}));
}

TEST_F(ShearCurveTest, TheRowsKeepRisingWhereverTheUserClicks)
{
    SetPoints({{64, 20}, {64, 60}, {64, 63}, {64, 66}, {64, 100}});
    EXPECT_EQ(curve.InsertPoint(64, 110), ShearCurve::kNoPoint);
    EXPECT_EQ(curve.InsertPoint(64, 64), ShearCurve::kNoPoint);
    EXPECT_EQ(curve.InsertPoint(70, 3), 1);
    EXPECT_TRUE(curve.MovePoint(1, 80, 128));  // as far as the next one
    EXPECT_TRUE(curve.MovePoint(3, 80, 3));    // no room between its neighbours
    EXPECT_TRUE(IsShearCurve(parameters));
    EXPECT_EQ(GetPoints(),
              (std::vector<GridPoint>{{64, 20}, {80, 55}, {64, 60}, {80, 63}, {64, 66}, {64, 100}}));
}

TEST_F(ShearCurveTest, PointsBetweenTheEndsLeaveTheGridSideways)
{
    SetPoints({{64, 1}, {30, 40}, {90, 80}, {64, 128}});
    EXPECT_TRUE(curve.MovePoint(1, 128, 40));
    EXPECT_FALSE(curve.MovePoint(1, 129, 40));
    EXPECT_TRUE(curve.MovePoint(0, -50, 70));
    EXPECT_TRUE(curve.MovePoint(2, 300, 70));
    EXPECT_EQ(GetPoints(), (std::vector<GridPoint>{{0, 1}, {90, 80}, {127, 128}}));
}

TEST_F(ShearCurveTest, FiftyPointsAreTheMost)
{
    std::vector<GridPoint> points;
    for (int32_t i = 0; i < kMostShearPoints - 1; ++i)
        points.push_back({64, 1 + i});
    points.push_back({64, 128});
    SetPoints(points);
    EXPECT_TRUE(curve.IsFull());
    EXPECT_EQ(curve.InsertPoint(64, 90), ShearCurve::kNoPoint);
    EXPECT_EQ(GetPoints(), points);
}

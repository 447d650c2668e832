#include <gtest/gtest.h>

#include "core/geometry/PointCalculators.h"
#include "core/geometry/RectI.h"
#include "platform/values/Exception.h"

namespace zarn {
namespace {

static_assert(Point2I(7, -7) / 2 == Point2I(3, -3));
static_assert(Point2I(7, INT32_MIN) / 0 == Point2I::Zero);
static_assert(Point2I(7, INT32_MIN) / -1 == Point2I(-7, INT32_MIN));
static_assert(4 * Point2I(2, 3) == Point2I(8, 12));
static_assert(Point2I::DistanceSqr({1, 1}, {4, 5}) == 25);
static_assert(Point3I(1, 2, -8).GetHashCode() == (1 ^ 8 ^ -2));

static_assert(RectI({3, 1}, {0, 4}) == RectI(0, 1, 3, 3));
static_assert(!RectI(0, 0, 10, 5).Contains(10, 0) && RectI(0, 0, 10, 5).Contains(9, 4));
static_assert(RectI(0, 0, 10, 10).Intersects(RectI(10, 0, 5, 5)));
static_assert(!RectI(0, 0, 10, 10).Intersects(RectI(11, 0, 5, 5)));
static_assert(RectI::MinMaxRect(5, 5, 2, 2).Width() == -3);
static_assert(RectI(0, 0, 10, 10).EnsureWithinRect(Point2I(12, -1)) == Point2I(9, 0));
static_assert(RectI(0, 0, 10, 10).EnsureWithinRect(RectI(5, 5, 10, 10)) == RectI(5, 5, 5, 5));
static_assert(RectI(0, 0, 10, 10).EnsureWithinRect(RectI(20, 20, 5, 5)) == RectI(20, 20, -10, -10));

TEST(RectITest, Changes) {
    const struct {
        void (*Change)(RectI&);
        RectI Before, After;
    } cases[] = {
        {[](RectI& rect) { rect.SetXMin(2); }, {0, 0, 10, 10}, {2, 0, 8, 10}},
        {[](RectI& rect) { rect.SetXMax(4); }, {0, 0, 10, 10}, {0, 0, 4, 10}},
        {[](RectI& rect) { rect.SetCenter({10, 10}); }, {0, 0, 5, 5}, {8, 8, 5, 5}},
        {[](RectI& rect) { rect.Union({5, 5, 1, 1}); }, {0, 0, 2, 2}, {0, 0, 6, 6}},
        {[](RectI& rect) { rect.Inflate(1); }, {0, 0, 2, 2}, {-1, -1, 4, 4}},
    };
    for (const auto& [change, before, after] : cases) {
        RectI rect = before;
        change(rect);
        EXPECT_EQ(rect, after) << rect.ToString();
    }
}

TEST(RectITest, FractionsAreComparedWithTheSameEdges) {
    const RectI rect(0, 0, 10, 5);
    EXPECT_TRUE(rect.Contains(Vector2(9.5f, 4.9f)));
    EXPECT_FALSE(rect.Contains(Vector2(10, 0)));
    EXPECT_TRUE(rect.NearCenter({5, 4.9f}, 3));
    EXPECT_FALSE(rect.NearCenter({5, 5}, 3));
    EXPECT_EQ(RectI(0, 0, 3, 4).Diagonal(), 5);
}

TEST(PointCalculatorsTest, Linear) {
    const LinearPointCalculator calculator(0, 10, 100, 50, 0.001f);
    const struct {
        float Time, Point;
        bool IsOver;
    } cases[] = {{90, 0, false}, {125, 5, false}, {150, 10, true}, {200, 10, true}};
    for (const auto& [time, point, isOver] : cases) {
        EXPECT_FLOAT_EQ(calculator.Calculate(time).Point, point);
        EXPECT_EQ(calculator.Calculate(time).IsOver, isOver);
    }
    EXPECT_EQ(LinearPointCalculator(0, 10, 100, 0, 0.001f).Calculate(0).Point, 10);
    EXPECT_THROW(LinearPointCalculator(0, 10, 100, -1, 0.001f), ArgumentOutOfRangeException);
}

TEST(PointCalculatorsTest, ClampedFriction) {
    const ClampedFrictionLinearCalculator calculator(0, 1, 0, 1000, 1000, 0, 1, 0.001f);
    EXPECT_FLOAT_EQ(calculator.Calculate(500).Point, 0.75f);
    EXPECT_FLOAT_EQ(calculator.Calculate(1000).Point, 1);
    EXPECT_TRUE(calculator.Calculate(1000).IsOver);

    const ClampedFrictionLinearCalculator halfWay(0, 5, 0, 100, 300, 0, 10, 0.001f);
    EXPECT_FALSE(halfWay.Calculate(199).IsOver);
    EXPECT_TRUE(halfWay.Calculate(200).IsOver);

    EXPECT_EQ(ClampedFrictionLinearCalculator(1, 1.0001f, 0, 1, 1, 0, 2, 0.001f).Calculate(0).Point, 1);
    EXPECT_THROW(ClampedFrictionLinearCalculator(-1, 1, 0, 2, 1, 0, 1, 0.001f), ArgumentException);
    EXPECT_THROW(ClampedFrictionLinearCalculator(-1, 1, 0, 1, 1, 0, 1, 0.001f), ArgumentOutOfRangeException);
}

TEST(PointCalculatorsTest, FrictionOnAPlane) {
    const FrictionPlaneCalculator calculator({0, 0}, {10, 0}, 0, 0.1f, 100, 1000, 0.001f);
    EXPECT_NEAR(calculator.Calculate(0.6f).Point.x, 47.5f, 1e-4f);
    EXPECT_NEAR(calculator.Calculate(2).Point.x, 60, 1e-4f);
    EXPECT_TRUE(calculator.Calculate(1.11f).IsOver);
    EXPECT_TRUE(FrictionPlaneCalculator({0, 0}, {10, 0}, 0, 0.1f, 100, 50, 0.001f).Calculate(0.61f).IsOver);
    EXPECT_EQ(FrictionPlaneCalculator({0, 0}, {0, 0}, 0, 1, 1, 1, 0.001f).Calculate(5).Point, Vector2(0, 0));

    constexpr double kWeek = 7 * 24 * 3600;
    const FrictionPlaneCalculator late({0, 0}, {10, 0}, kWeek, kWeek + 0.1, 100, 1000, 0.001f);
    EXPECT_NEAR(late.Calculate(kWeek + 0.6).Point.x, 47.5f, 1e-3f);
}

}  // namespace
}  // namespace zarn

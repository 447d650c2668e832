#include "core/geometry/Util3d.h"

#include <gmock/gmock.h>

namespace zarn::Util3d {
namespace {

TEST(Util3dTest, Angles) {
    EXPECT_EQ(NormalizeAngle360(-30), 330);
    EXPECT_EQ(NormalizeAngle360(720), 0);
    EXPECT_EQ(NormalizeAngle360(-1e-9f), 0);
    EXPECT_FLOAT_EQ(AngleAroundAxis({0, 5, 1}, {2, -1, 0}, kUp), 90);
    EXPECT_FLOAT_EQ(AngleAroundAxis({1, 0, 0}, {0, 0, 1}, kUp), -90);
    EXPECT_EQ(AngleAroundAxis(kUp, {1, 0, 0}, kUp), 0);
}

TEST(Util3dTest, PointsInShapes) {
    const auto inTriangle = [](Vector2 point) { return PointInTriangle({0, 0}, {4, 0}, {0, 4}, point); };
    EXPECT_TRUE(inTriangle({1, 1}));
    for (const Vector2 point : {Vector2(0, 0), {2, 0}, {2, 2}, {5, 1}}) EXPECT_FALSE(inTriangle(point));

    const Vector2 notched[] = {{0, 0}, {4, 0}, {4, 4}, {2, 1}, {0, 4}};
    EXPECT_TRUE(PointInPolygon({2, 0.5f}, notched));
    EXPECT_FALSE(PointInPolygon({2, 2}, notched));
    EXPECT_FALSE(PointInPolygon({1, -1}, notched));
}

TEST(Util3dTest, Rectangles) {
    EXPECT_EQ(RectToRecti({0.5f, 1.5f, 1, 1}), RectI(0, 2, 2, 0));
    const Point2I points[] = {{3, 9}, {5, 2}, {4, 4}};
    EXPECT_EQ(CalculateBounds(points), RectI(3, 2, 2, 7));

    std::vector<std::string> calls;
    const auto note = [&](char what) {
        return [&calls, what](int x, int y) { calls.push_back(fmt::format("{}{}{}", what, x, y)); };
    };
    ProcessCells({0, 0, 2, 2}, {1, 1, 2, 1}, note('-'), note('+'));
    EXPECT_THAT(calls, testing::ElementsAre("-00", "-10", "-01", "+11", "+21"));
}

}  // namespace
}  // namespace zarn::Util3d

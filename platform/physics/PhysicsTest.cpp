/*
 * Checks ray casts, nearest points and bounds of the three collider shapes, and rays against
 * planes. The fixture supplies a frame loop and scenes, and the tests place bodies through Add and
 * compare hits with positions worked out by hand. No test moves the loop on, so changes between
 * two casts have to show within the same frame.
 */
#include "platform/physics/Physics.h"

#include <gtest/gtest.h>

#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

class PhysicsTest : public testing::Test {
 protected:
    template <class T>
    T& Add(Vector3 position, int layer = 0) {
        // The layer is set before the collider registers, so the sorting that follows sees it.
        SceneObject& object = SceneObject::Create("Body");
        object.Layer = layer;
        object.GetTransform().SetPosition(position);
        return object.AddComponent<T>();
    }
    // Starts at height 1000, so a hit at height y has the distance 1000 - y.
    static Ray Down(float x, float z) { return {{x, 1000, z}, {0, -1, 0}}; }
    static void ExpectNear(Vector3 one, Vector3 other) { EXPECT_LT(glm::distance(one, other), 1e-3); }

    // The loop is built before the scenes and outlives them.
    FrameLoop m_loop;
    Scenes m_scenes;
};

TEST_F(PhysicsTest, FindsTheNearestColliderOfTheLayers) {
    // Its top lies at height 0 and it reaches from -50 to 50 along x and z.
    BoxCollider& ground = Add<BoxCollider>({0, -0.5, 0}, 4);
    ground.Size = {100, 1, 100};
    Collider& unit = Add<SphereCollider>({3, 0.5, 3}, 17);

    EXPECT_EQ(CastRay(Down(3, 3))->Body, &unit);
    // Leaves out layer 17, so the ray passes the sphere and goes on to the ground.
    const auto hit = CastRay(Down(3, 3), 1 << 4 | 1 << 12);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->Body, &ground);
    ExpectNear(hit->Point, {3, 0, 3});
    ExpectNear(hit->Normal, kUp);
    EXPECT_FALSE(CastRay(Down(3, 3), 1 << 12));
    // Ends at height 10, above both bodies.
    EXPECT_FALSE(CastRay(Down(3, 3), kAllLayers, 990));
    EXPECT_FALSE(CastRay(Down(80, 3)));

    // Disabling, deactivating and destroying must each take a collider out of the registry at
    // once.
    unit.SetEnabled(false);
    EXPECT_EQ(CastRay(Down(3, 3))->Body, &ground);
    EXPECT_TRUE(unit.CastRay(Down(3, 3), kUnlimited));  // asked by itself it still answers
    ground.Object().SetActive(false);
    EXPECT_FALSE(CastRay(Down(3, 3)));
    ground.Object().SetActive(true);
    EXPECT_TRUE(CastRay(Down(3, 3)));
    ground.Object().DestroyNow();
    EXPECT_FALSE(CastRay(Down(3, 3)));
}

TEST_F(PhysicsTest, ShapesAreHitWhereTheyStand) {
    BoxCollider& box = Add<BoxCollider>({0, 0, 0});
    box.GetTransform().SetLocalEulerAngles({0, 45, 0});
    box.GetTransform().SetLocalScale({2, 1, 2});
    const Ray ray{{-10, 0, 0.25f}, {1, 0, 0}};
    auto hit = box.CastRay(ray, kUnlimited);
    ASSERT_TRUE(hit);
    // Seen from above the box is a square of side 2 standing on its corner, with corners at
    // sqrt(2) from the center. At z = 0.25 its edge is 0.25 nearer to the center.
    ExpectNear(hit->Point, {-std::numbers::sqrt2_v<float> + 0.25f, 0, 0.25f});
    ExpectNear(hit->Normal, glm::normalize(Vector3(-1, 0, 1)));
    EXPECT_FALSE(box.CastRay({{0, 0, 0}, {1, 0, 0}}, kUnlimited));  // from inside
    EXPECT_FALSE(box.CastRay({{-10, 0, 0}, Vector3(0)}, kUnlimited));

    MeshCollider& slope = Add<MeshCollider>({1, 0, 0});
    // Locally the height equals x. The object stands at x = 1, so the ray at x = 2 meets the slope
    // at local x = 1, at height 1.
    slope.SetTriangles({{0, 0, 0}, {0, 0, 4}, {4, 4, 0}}, {0, 1, 2});
    hit = slope.CastRay(Down(2, 1), kUnlimited);
    ASSERT_TRUE(hit);
    ExpectNear(hit->Point, {2, 1, 1});
    ExpectNear(hit->Normal, glm::normalize(Vector3(-1, 1, 0)));
    EXPECT_FALSE(slope.CastRay({{2, -5, 1}, kUp}, kUnlimited));  // from behind
    // Locally (3, 3), past the edge where x + z = 4.
    EXPECT_FALSE(slope.CastRay(Down(4, 3), kUnlimited));
    EXPECT_THROW(slope.SetTriangles({{0, 0, 0}}, {0, 1, 2}), ArgumentException);
}

TEST_F(PhysicsTest, KnowsTheNearestPointAndTheBounds) {
    const BoxCollider& box = Add<BoxCollider>({5, 0, 0});
    ExpectNear(box.ClosestPoint({0, 0.25, 0}), {4.5, 0.25, 0});
    ExpectNear(box.ClosestPoint({5.25, 0, 0}), {5.25, 0, 0});
    SphereCollider& sphere = Add<SphereCollider>({5, 0, 0});
    sphere.GetTransform().SetLocalScale(Vector3(2));
    // Locally the point is 4 above the center and is drawn in to the radius 0.5, which the scale
    // of 2 turns into 1.
    ExpectNear(sphere.ClosestPoint({5, 8, 0}), {5, 1, 0});
    EXPECT_EQ(sphere.WorldBounds(), (Bounds{{5, 0, 0}, Vector3(1)}));
}

TEST(PlaneTest, IsMetByRaysTowardsIt) {
    const Plane ground;
    // The ray sinks 1 / sqrt(2) for each unit of its length, so 2 units down take 2 * sqrt(2).
    EXPECT_FLOAT_EQ(*ground.Intersect({{0, 2, 0}, glm::normalize(Vector3(0, -1, 1))}),
                    2 * std::numbers::sqrt2_v<float>);
    EXPECT_FALSE(ground.Intersect({{0, 2, 0}, kUp}));
    EXPECT_FALSE(ground.Intersect({{0, 2, 0}, kForward}));
    // Unlike a mesh triangle, a plane is met from below too.
    EXPECT_FLOAT_EQ(*ground.Intersect({{0, -3, 0}, kUp}), 3);
    // The offset of -1 puts the plane at height 1, 2 below the start.
    EXPECT_FLOAT_EQ(*Plane(kUp, -1).Intersect({{0, 3, 0}, -kUp}), 2);
}

TEST_F(PhysicsTest, RaysFindALandscapeFromEverySideAndAllThatLiesOnTheirWay) {
    constexpr int kSize = 40;
    // The height is linear, so it also holds between the vertices, inside the triangles.
    const auto heightAt = [](float x, float z) { return 0.25f * x + 0.1f * z; };
    std::vector<Vector3> vertices;
    std::vector<int> corners;
    for (int z = 0; z <= kSize; ++z) {
        for (int x = 0; x <= kSize; ++x) {
            const int here = static_cast<int>(vertices.size()), ahead = here + kSize + 1;
            vertices.emplace_back(x, heightAt(x, z), z);
            // Two triangles for each cell, wound to face up: the first cell gives 0, 41, 42 and 0,
            // 42, 1.
            if (x < kSize && z < kSize)
                corners.insert(corners.end(), {here, ahead, ahead + 1, here, ahead + 1, here + 1});
        }
    }
    SceneObject::Create("Land").AddComponent<MeshCollider>().SetTriangles(vertices, corners);

    // The last eye stands straight above the first place, which tries a vertical ray onto a vertex
    // that several triangles share.
    for (const Vector3 eye : {Vector3(-30, 20, -9), Vector3(70, 40, 20), Vector3(7, 50, 31)}) {
        for (const Vector2 place : {Vector2(7, 31), Vector2(0.5f, 0.5f), Vector2(39, 12.25f)}) {
            const Vector3 aim(place.x, heightAt(place.x, place.y), place.y);
            const auto hit = CastRay({eye, glm::normalize(aim - eye)});
            ASSERT_TRUE(hit);
            EXPECT_LT(glm::distance(hit->Point, aim), 0.01f);
        }
    }

    BoxCollider& box = SceneObject::Create("Box").AddComponent<BoxCollider>();
    box.Center = {5, 10, 5};
    const std::vector<RayHit> hits = CastRayAll({{5, 20, 5}, -kUp});
    ASSERT_EQ(hits.size(), 2u);
    // The land was added first, so the box leads by distance: 9.5 against 18.25.
    EXPECT_EQ(hits[0].Body, &box);
}

}  // namespace
}  // namespace zarn

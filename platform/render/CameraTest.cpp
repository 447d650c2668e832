/*
 * Builds small scenes in front of one camera on a screen of 800 x 400 pixels and checks where
 * points project, which boxes count as seen and what ends up in the picture. The fixture owns the
 * loop, scenes and screen that the objects live in; the tests then move the camera or change its
 * fields and ask again. The later tests go on from the camera to the draw list and the renderers,
 * down to pixels read back from a picture.
 */
#include "platform/render/Camera.h"

#include <gtest/gtest.h>

#include "platform/render/DrawList.h"
#include "platform/render/Renderer.h"
#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/values/Failures.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

class CameraTest : public testing::Test {
 protected:
    static void ExpectNear(Vector3 one, Vector3 other) {
        EXPECT_LT(glm::distance(one, other), 2e-3) << one.x << " " << one.y << " " << one.z;
    }
    Renderer& AddBox(Vector3 position, Color color) {
        SceneObject& object = SceneObject::Create("Box");
        object.GetTransform().SetPosition(position);
        object.AddComponent<MeshFilter>().Mesh = m_box;
        Renderer& renderer = object.AddComponent<MeshRenderer>();
        renderer.SharedMaterials = {std::make_shared<Material>()};
        renderer.SharedMaterials[0]->SetColor("_Color", color);
        return renderer;
    }

    // Members are built in this order, so the loop, the scenes and the screen are there before the
    // camera's object is created, and they outlast the reference to it.
    FrameLoop m_loop;
    Scenes m_scenes;
    Screen m_screen{800, 400};
    Camera& m_camera = SceneObject::Create("Camera").AddComponent<Camera>();
    std::shared_ptr<Mesh> m_box = std::make_shared<Mesh>(Mesh::MakeBox({1, 1, 1}));
};

TEST_F(CameraTest, ProjectsPointsOntoTheScreen) {
    m_camera.FieldOfView = 90;
    m_camera.GetTransform().SetPosition({1, 2, -10});
    // With 90 degrees the picture's half height at distance 10 is 10 * tan 45 = 10, and its half
    // width is twice that. So 10 up meets the upper edge at 400, and 20 to the right meets the
    // edge at 800.
    ExpectNear(m_camera.WorldToScreenPoint({1, 2, 0}), {400, 200, 10});
    ExpectNear(m_camera.WorldToScreenPoint({1, 12, 0}), {400, 400, 10});
    ExpectNear(m_camera.WorldToScreenPoint({21, 2, 0}), {800, 200, 10});
    EXPECT_LT(m_camera.WorldToScreenPoint({1, 2, -20}).z, 0);

    m_camera.GetTransform().SetLocalEulerAngles({0, 90, 0});  // now to the right
    // The camera now looks along +x, and its right is -z. From (1, 2, -10) the point lies 10 ahead
    // and 10 to the right, half of the half width of 20: 400 + 200 = 600.
    ExpectNear(m_camera.WorldToScreenPoint({11, 2, -20}), {600, 200, 10});

    m_camera.IsOrthographic = true;
    m_camera.OrthographicSize = 20;
    // Distance has no effect on the place here: 10 up out of a half height of 20 gives 200 + 100 =
    // 300, even 499 ahead.
    ExpectNear(m_camera.WorldToScreenPoint({500, 12, -10}), {400, 300, 499});
}

TEST_F(CameraTest, RaysAndPointsLeadBack) {
    m_camera.GetTransform().SetPosition({3, 20, -15});
    m_camera.GetTransform().SetLocalEulerAngles({50, 30, 0});
    m_camera.GetTransform().SetLocalScale(Vector3(3));  // has no say in what is seen
    for (const bool isOrthographic : {false, true}) {
        m_camera.IsOrthographic = isOrthographic;
        for (const Vector2 point : {Vector2(0, 0), Vector2(400, 200), Vector2(731, 12)}) {
            const Ray ray = m_camera.ScreenPointToRay(point);
            EXPECT_NEAR(glm::length(ray.Direction), 1, 1e-5);
            // There is a hit to dereference because the camera looks 50 degrees down and the
            // picture reaches 30 degrees above its middle, so the rays still fall.
            const Vector3 ground = ray.At(*Plane().Intersect(ray));
            EXPECT_NEAR(ground.y, 0, 1e-4);
            const Vector3 back = m_camera.WorldToScreenPoint(ground);
            // The chosen point has no depth, so x and y alone are compared; the depth found on the
            // way is what leads back to the ground in the next line.
            ExpectNear({Vector2(back), 0}, {point, 0});
            ExpectNear(m_camera.ScreenToWorldPoint(back), ground);
        }
    }
}

TEST_F(CameraTest, TheMainOneIsKnownByItsTag) {
    EXPECT_EQ(Camera::Main(), nullptr);
    m_camera.Object().Tag = "MainCamera";
    EXPECT_EQ(Camera::Main(), &m_camera);
    m_camera.SetEnabled(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}

TEST_F(CameraTest, KnowsWhatIsInThePicture) {
    const Renderer &ahead = AddBox({0, 0, 10}, {}), &behind = AddBox({0, 0, -10}, {});
    // At 60 degrees the half width at distance 10 is about 11.5, short of this box's near side at
    // 13.5. At 70 degrees it is about 14, which takes in a part of the box, and that is enough.
    const Renderer &beside = AddBox({14, 0, 10}, {}), &far = AddBox({0, 0, 2000}, {});
    EXPECT_TRUE(ahead.IsVisible());
    EXPECT_FALSE(behind.IsVisible());
    EXPECT_FALSE(beside.IsVisible());
    EXPECT_FALSE(far.IsVisible());
    m_camera.FieldOfView = 70;
    EXPECT_TRUE(beside.IsVisible());
    // The mask 2 has the bit of layer 1 set and no other, so a box on layer 0 drops out though it
    // is still ahead.
    m_camera.CullingMask = 2;
    EXPECT_FALSE(ahead.IsVisible());
    m_camera.SetEnabled(false);
    EXPECT_TRUE(behind.IsVisible());  // nobody could ever see it
    behind.Object().SetActive(false);
    EXPECT_FALSE(behind.IsVisible());
}

TEST_F(CameraTest, DrawsNearThingsOverFarOnes) {
    AddBox({0, 0, 4}, {1, 0, 0});
    AddBox({0, 0, 8}, {0, 1, 0});
    Renderer& ground = AddBox({0, -2, 0}, {1, 1, 1});
    ground.GetTransform().SetLocalScale({1000, 1, 1000});  // also behind the camera
    ground.PropertyBlock.SetColor("_Color", {0, 0, 1});
    m_camera.Background = {0, 0, 0};
    Picture picture(800, 400);
    Painter painter(picture);
    Camera::DrawAll(painter);
    EXPECT_GT(ToColor(picture.Row(200)[400]).R, 0.3);
    EXPECT_LT(ToColor(picture.Row(200)[400]).G, 0.01);
    // Row 0 is the top, so this is 30 pixels below the middle. The near box reaches about 49
    // pixels down and the far one 23, so the near box must hide the blue ground here.
    EXPECT_LT(ToColor(picture.Row(230)[400]).B, 0.01);
    EXPECT_GT(ToColor(picture.Row(390)[10]).B, 0.3);
    EXPECT_EQ(ToColor(picture.Row(10)[10]), (Color{0, 0, 0}));
}

TEST_F(CameraTest, ABrokenRendererHidesNoOther) {
    struct Broken final : Renderer {
        void Draw(const Camera&, DrawList&) override { throw IOException("It is broken"); }
    };
    int failures = 0;
    const FailureHook before =
        SetFailureHook([&failures](const std::exception_ptr&, std::string_view) { ++failures; });
    // Declared after the counter and the old hook, so it goes first at the end of the test and
    // puts the old hook back while both still exist.
    const Subscription back([&before] { SetFailureHook(before); });
    SceneObject::Create("Broken").AddComponent<Broken>();
    AddBox({0, 0, 5}, {});
    DrawList list;
    list.Clear();
    m_camera.Collect(list);
    EXPECT_EQ(list.InOrder().size(), 1u);
    EXPECT_EQ(failures, 1);
}

TEST_F(CameraTest, ARendererGetsItsOwnMaterialsOnce) {
    Renderer &one = AddBox({}, {1, 0, 0}), &other = AddBox({}, {});
    // Copies the pointers, so both renderers now share one material, and a change made through it
    // would show on both.
    other.SharedMaterials = one.SharedMaterials;
    const auto own = one.OwnMaterials()[0];
    EXPECT_NE(own, other.SharedMaterials[0]);
    EXPECT_EQ(one.OwnMaterials()[0], own);
    own->SetFloat("_Alpha", 0.5f);
    EXPECT_FALSE(other.SharedMaterials[0]->Has("_Alpha"));
    EXPECT_EQ(own->GetColor("_Color"), (Color{1, 0, 0}));
    EXPECT_EQ(own->GetFloat("_Missing"), 0);
}

}  // namespace
}  // namespace zarn

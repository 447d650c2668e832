/*
 * Draws whole frames of a small world into a picture and compares the colours of single pixels. A
 * camera above the ground sees exactly its 8 x 8 cells, so a test can name a point of the ground
 * and At finds the pixel over it. Tests change materials, property blocks, meshes or global values
 * between two calls of At, each of which runs and draws a new frame. The last one builds its
 * objects from a JSON template instead.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "platform/render/Atmosphere.h"
#include "platform/render/DataTexture.h"
#include "platform/render/Graphics.h"
#include "platform/render/Renderer.h"
#include "platform/scene/Scenes.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

/// Looks straight down on white ground of 8 x 8 cells.
class DrawingTest : public testing::Test {
 protected:
    // OrthographicSize is half the height, so 4 covers 8 cells, and a screen of 128 x 128 gives
    // each cell 16 pixels. The camera stands over the middle of the ground and looks down with +z
    // at the top of the picture.
    DrawingTest() {
        m_camera.GetTransform().SetPosition({4, 20, 4});
        m_camera.GetTransform().SetLocalEulerAngles({90, 0, 0});
        m_camera.IsOrthographic = true;
        m_camera.OrthographicSize = 4;
        m_ground.GetTransform().SetLocalScale({8, 1, 8});
    }
    // The global values and the quality outlive the fixture, so what one test sets would otherwise
    // colour the next.
    ~DrawingTest() override {
        GlobalShaderValues::Current().Clear();
        DrawingQuality::Current() = {};
    }

    Renderer& Add(const std::shared_ptr<Mesh>& mesh, Vector3 position, const char* shader = "Lit") {
        SceneObject& object = SceneObject::Create("Thing");
        object.GetTransform().SetPosition(position);
        object.AddComponent<MeshFilter>().Mesh = mesh;
        Renderer& renderer = object.AddComponent<MeshRenderer>();
        // A material for each thing, so a test may change one without touching the others, while
        // the mesh is shared.
        renderer.SharedMaterials = {std::make_shared<Material>(shader)};
        return renderer;
    }

    /// Draws a frame, and gives the colour over that point of the ground.
    Color At(float x, float z) {
        m_loop.RunFrame();
        const Picture picture = Graphics::Render(m_camera);
        // Rows count from the top, hence 8 - z: the point (5, 6) is row 32, column 80. Here z must
        // be above 0, as 0 would give row 128, one past the last.
        return ToColor(picture.Row(static_cast<int>((8 - z) * 16))[static_cast<int>(x * 16)]);
    }

    FrameLoop m_loop;
    Scenes m_scenes;
    Screen m_screen{128, 128};
    Camera& m_camera = SceneObject::Create("Camera").AddComponent<Camera>();
    const std::shared_ptr<Mesh> m_box = std::make_shared<Mesh>(Mesh::MakeBox(Vector3(1)));
    const std::shared_ptr<Mesh> m_quad = std::make_shared<Mesh>(Mesh::MakeGroundQuad());
    // Last, because Add needs the scenes and m_quad to exist already.
    Renderer& m_ground = Add(m_quad, {4, 0, 4});
};

TEST_F(DrawingTest, TheSunThrowsShadowsUnlessTheQualityForbids) {
    Add(m_box, {2, 2, 4});
    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    // The light falls 45 degrees towards +x, so the box at height 2 throws its shadow 2 to the
    // side, onto (4, 4). The point (4, 6) stays lit.
    sun.GetTransform().LookAt({1, -1, 0});
    sun.CastsShadows = true;
    for (const bool isSoft : {false, true}) {
        DrawingQuality::Current() = {.HasSoftShadows = isSoft, .Samples = isSoft ? 4 : 1};
        EXPECT_LT(At(4, 4).R, At(4, 6).R - 0.3f);
    }
    DrawingQuality::Current().ShadowMapSize = 0;
    EXPECT_EQ(At(4, 4), At(4, 6));
}

TEST_F(DrawingTest, EffectsChangeOnlyTheirOwnInstance) {
    // With a share of 1 at each vertex the side colour covers the whole box, also the top that the
    // camera sees.
    m_box->SideShares.assign(m_box->Vertices.size(), 1);
    // On black ground a box at half alpha shows half of its own colour and nothing else, which the
    // comparison of (3, 1) with (5, 1) needs.
    m_ground.PropertyBlock.SetColor("_Color", {0, 0, 0});
    Add(m_box, {1, 1, 1}).PropertyBlock.SetColor("_SideColor", {1, 0, 0});
    Add(m_box, {3, 1, 1}).PropertyBlock.SetFloat("_AlphaValue", 0.5f);
    Add(m_box, {5, 1, 1}).PropertyBlock.SetColor("_OutlineColor", {0, 1, 0});
    Renderer& grey = Add(m_box, {7, 1, 1});
    grey.PropertyBlock.SetColor("_SideColor", {1, 0, 0});
    grey.SharedMaterials[0]->Keywords.insert("_APPLY_GRAYSCALE");

    EXPECT_GT(At(1, 1).R, 0.8f);
    EXPECT_EQ(At(1, 1).G, 0);
    EXPECT_NEAR(At(3, 1).G, At(5, 1).G / 2, 0.03);
    // The box ends at 5.5, so this pixel lies just outside it, where the outline alone can be.
    EXPECT_EQ(At(5.52f, 1), (Color{0, 1, 0}));
    EXPECT_NEAR(At(7, 1).R, At(7, 1).G, 0.05);
}

TEST_F(DrawingTest, MoreThingsOfAKindTakeNoMoreCalls) {
    Add(m_box, {1, 1, 1});
    // Draws the frame that the counters below are read from; the colour does not matter.
    At(1, 1);
    const DrawCounters few = Graphics::Counters();
    constexpr int kMore = 600;  // their places take more than one row of the table
    // Makes 599 boxes, and the red one after them is the 600th, each of 12 triangles. Their
    // materials differ, but Lit does not keep the material in the batch's Kind, so they join the
    // first box.
    for (int i = 1; i < kMore; ++i)
        Add(m_box, {i % 8, 1, 2}).PropertyBlock.SetColor("_SideColor", {0.001f * i, 0, 0});
    Add(m_box, {5, 1, 6}).PropertyBlock.SetColor("_Color", {1, 0, 0});
    Add(m_box, {100, 1, 1});  // out of sight
    EXPECT_EQ(At(5, 6).G, 0);
    EXPECT_EQ(Graphics::Counters().DrawCalls, few.DrawCalls);
    EXPECT_EQ(Graphics::Counters().Triangles, few.Triangles + kMore * 12);
}

TEST_F(DrawingTest, TheFogOfWarFollowsItsMapAndFades) {
    // The map has one texel more than the ground on each side, so the cell (x, z) is the texel (x
    // + 1, z + 1).
    const auto fog = std::make_shared<DataTexture>(10, 10, DataTexture::Texel{255, 255, 255, 255});
    GlobalShaderValues& global = GlobalShaderValues::Current();
    global.SetData("_FogMap", fog);
    global.SetVector("_MapSize", {8, 8, 0, 0});
    const float dark = At(2.5f, 5.5f).G;
    EXPECT_LT(dark, 0.4f);

    // Clears the cells 1 to 3 across and 4 to 6 ahead. The first is the cell (1, 4), at index (4 +
    // 1) * 10 + 2 = 52.
    for (int cell = 0; cell < 9; ++cell) fog->Texels()[(4 + cell / 3 + 1) * 10 + 1 + cell % 3 + 1].R = 0;
    fog->Apply();
    // The changed map is not seen yet: _FogTime still stands at its start, and the cleared cells
    // appear once it reaches 1.
    EXPECT_EQ(At(2.5f, 5.5f).G, dark);
    global.SetFloat("_FogTime", 1);
    EXPECT_GT(At(2.5f, 5.5f).G, 0.8f);
    EXPECT_EQ(At(5.5f, 2.5f).G, dark);
    // This cell is the first one beyond the cleared ones and still gets some of their light.
    EXPECT_GT(At(4.5f, 5.5f).G, dark) << "the edge is soft";
}

TEST_F(DrawingTest, AMarkLiesOnTheGroundUnderWhatStandsThere) {
    const auto picture = std::make_shared<Picture>(16, 16, ToPixel({0, 0, 1}));
    // Rows 0 to 7 are the upper half, so red must lie towards +z and blue towards the camera's
    // lower edge.
    for (int y = 0; y < 8; ++y) std::fill_n(picture->Row(y), 16, ToPixel({1, 0, 0}));
    Renderer& mark = Add(m_quad, {4, 0, 4}, "Unlit");
    mark.GetTransform().SetLocalScale(Vector3(4));
    mark.PropertyBlock.SetTexture("_MainTex", picture);
    Add(m_box, {5, 0.5f, 5}).PropertyBlock.SetColor("_Color", {0, 1, 0});

    EXPECT_EQ(At(3, 5), (Color{1, 0, 0})) << "the picture's top lies ahead";
    EXPECT_EQ(At(3, 3), (Color{0, 0, 1}));
    // Unlit is blended and drawn after the solid box, yet its red must not cover the green.
    EXPECT_EQ(At(5, 5).R, 0);
}

TEST_F(DrawingTest, AChangedMeshIsDrawnAnew) {
    Add(m_box, {1, 1, 1}).PropertyBlock.SetColor("_Color", {0, 0, 0});
    EXPECT_GT(At(4, 1).R, 0);
    // The mesh is changed in place behind the same pointer. The box moves from x = 1 to 4, where
    // its black replaces the white ground.
    for (Vector3& vertex : m_box->Vertices) vertex.x += 3;
    // Culling goes by the bounds, so they have to follow the vertices.
    m_box->RecalculateBounds();
    EXPECT_EQ(At(4, 1).R, 0);
}

TEST_F(DrawingTest, EveryShaderShowsSomething) {
    m_ground.PropertyBlock.SetColor("_Color", {0, 0, 0});
    Renderer& thing = Add(m_box, {1, 1, 1});
    for (const char* shader : {"Lit", "Foliage", "Water", "Unlit", "Additive", "Grid"}) {
        // The shader's name is read from the material again in each frame, so changing it between
        // two calls of At is enough.
        thing.SharedMaterials[0]->Shader = shader;
        EXPECT_GT(At(1, 1).R, 0.5f) << shader;
    }
}

struct Follower : Component {
    void DataParts(DataFields& data) { data("Target", Target); }
    Live<Renderer> Target;
};
// Built before the tests run, so the template below can name Follower as a component.
const TemplateClass<Follower> kFollower;

TEST_F(DrawingTest, ATemplateDescribesThingsOfTheWorld) {
    const BuiltInResources resources;
    m_ground.PropertyBlock.SetColor("_Color", {0, 0, 0});
    SceneObject& made = ApplyTemplate(DataFields::Json::parse(R"({
        "Follower": {"Target": "./Mark"},
        "Children": {
            "Mark": {"Transform": {"Position": [1, 0, 1]}, "MeshRenderer": {"Mesh": "Quad", "Color": "#ff0000"}},
            "Sparks": {
                "Transform": {"Position": [4, 1, 1]},
                "ParticleSystem": {"Burst": 1, "Rate": 0, "Radius": 0, "StartSpeed": 0, "StartColor": "#00ff00", "Shader": "Additive"}
            },
            "Range": {
                "Transform": {"Position": [4, 0, 5], "Rotation": [90, 0, 0]},
                "WorldCanvas": {},
                "Children": {"Circle": {"RectTransform": {"Size": [4, 4]}, "Image": {"Color": "#0000ff", "CornerRadius": 2}}}
            }
        }
    })"),
                                      "Things", SceneObject::Create("Holder").GetTransform(), nullptr);

    // The path starts at the object with the Follower and leads to a child; the field gets that
    // child's renderer.
    EXPECT_EQ(made.GetComponent<Follower>()->Target->Object().Name, "Mark");
    EXPECT_EQ(At(1, 1), (Color{1, 0, 0}));
    // One particle without speed or spread stays at (4, 1, 1). Additive light on black ground
    // leaves its colour unchanged.
    EXPECT_EQ(At(4, 1), (Color{0, 1, 0}));
    EXPECT_EQ(At(5, 6), (Color{0, 0, 1}));
    // The circle has radius 2 around (4, 5). This point is about 2.7 away, inside the square of
    // the image but cut off by its round corner, while (5, 6) is 1.4 away.
    EXPECT_EQ(At(5.9f, 6.9f), (Color{0, 0, 0}));
}

}  // namespace
}  // namespace zarn

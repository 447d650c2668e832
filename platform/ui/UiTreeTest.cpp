/*
 * Checks that the two ways of showing the screen agree, and that canvases of equal order are
 * stacked as the scene has them. The first test paints each state both into a picture and through
 * a kept layer into the window, then compares the pixels. The second reads the stacking from the
 * order of the hits.
 */
#include "platform/ui/UiTree.h"

#include "platform/draw/KeptLayer.h"
#include "platform/render/Graphics.h"
#include "platform/render/Renderer.h"
#include "platform/testing/UiTest.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

using UiTreeTest = UiTest;

/// In the part of a pixel in which they differ most, from 0 to 255.
int Difference(const Picture& one, const Picture& other) {
    const auto bytes = [](const Picture& picture) {
        return std::as_bytes(std::span(picture.Row(0), picture.Width() * picture.Height()));
    };
    const auto first = bytes(one), second = bytes(other);
    // Pictures of different sizes count as wholly different, which also keeps the loop within
    // both.
    if (first.size() != second.size()) return 255;
    int most = 0;
    for (std::size_t i = 0; i < first.size(); ++i)
        most = std::max(most, std::abs(static_cast<int>(first[i]) - static_cast<int>(second[i])));
    return most;
}

TEST_F(UiTreeTest, TheWindowShowsWhatAPictureOfTheScreenDoesFrameAfterFrame) {
    m_screen.Resize(300, 150);
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    SceneObject& box = SceneObject::Create("Box");
    box.GetTransform().SetPosition({1, 1, 4});
    box.AddComponent<MeshFilter>().Mesh = std::make_shared<Mesh>(Mesh::MakeBox(Vector3(1)));
    box.AddComponent<MeshRenderer>();
    Image& panel = Add<Image>({100, 50, 600, 200});
    // Half transparent, so the box drawn by the camera also counts where the panel covers it.
    panel.Color = {1, 0, 0, 0.5f};
    TextLabel& label = Add<TextLabel>({200, 100, 500, 300});
    label.FontSize = 120;

    // The changes add up, each starting from the state the last one left. They touch the text,
    // place and activity of elements, then the screen's size, then the camera and the canvas.
    const std::function<void()> changes[] = {[&] { label.SetText("12"); },
                                             [&] { label.SetText("13"); },
                                             [&] { RectOf(panel).SetAnchoredPosition({330, 170}); },
                                             [&] { panel.Object().SetActive(false); },
                                             [&] { m_screen.Resize(250, 161); },
                                             [&] { camera.Viewport = {0, 0, 0.5f, 1}; },
                                             [&] { camera.ClearsBackground = false; },
                                             [&] { camera.SetEnabled(false); },
                                             [&] { m_canvas.SetEnabled(false); }};
    // Kept for all frames, so each change has to bring an already painted layer up to date.
    KeptLayer layer;
    for (int frame = 0; const auto& change : changes) {
        change();
        // Made anew in each frame, as one of the changes resizes the screen.
        Picture whole(m_screen.Width(), m_screen.Height());
        Painter painter(whole);
        DrawScreen(painter);
        DrawScreenIntoWindow(layer);
        // The two ways may differ by rounding, so up to 3 of 255 is accepted.
        EXPECT_LE(Difference(Graphics::ReadWindow(), whole), 3) << frame++;
    }
}

TEST_F(UiTreeTest, CanvasesOfEqualOrderLieAsInTheScene) {
    const auto addCanvas = [this](Transform* parent) -> SceneObject& {
        SceneObject& canvas = SceneObject::Create<RectTransform>("Canvas", parent);
        canvas.AddComponent<Canvas>();
        // Large enough to cover the tested point wherever the canvas stands. The image's object is
        // returned, as that is what a ray cast finds; the canvas is its parent.
        return Add<Image>({-9000, -9000, 20000, 20000}, &canvas.GetTransform()).Object();
    };
    Transform& holder = SceneObject::Create("Holder").GetTransform();
    SceneObject &root = addCanvas(nullptr), &held = addCanvas(&holder);
    // The topmost comes first: the root canvas was made after the holder and so lies above what it
    // holds.
    EXPECT_THAT(UiRayCast({5, 5}), testing::ElementsAre(&root, &held));
    holder.SetAsLastSibling();
    EXPECT_THAT(UiRayCast({5, 5}), testing::ElementsAre(&held, &root));
    root.GetTransform().Parent()->Object().SurviveSceneLoads();
    // An object that survives scene loads comes after those of the scene, although the holder is
    // the last sibling there.
    EXPECT_THAT(UiRayCast({5, 5}), testing::ElementsAre(&root, &held));
    holder.Object().SetActive(false);
    EXPECT_THAT(UiRayCast({5, 5}), testing::ElementsAre(&root));
}

}  // namespace
}  // namespace zarn

/*
 * Measures whole frames of a crowded user interface: the frame loop, new positions, new texts and
 * the drawing. The elements are made once, before the timed loop, and are only changed within it.
 */
#include <benchmark/benchmark.h>

#include "platform/scene/Scenes.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/ui/UiTree.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"
#include "platform/window/Screen.h"

namespace zarn {
namespace {

/// 2,000 boxes with a text on each cover the screen. In every frame all of them move and all texts are new.
void LayOutAndDraw2000Elements(benchmark::State& state) {
    // Columns stand 51 apart and rows 9, so the grid takes 1275 by 720 of the 1280 by 720 screen.
    constexpr int kColumns = 25, kRows = 80;
    FrameLoop loop;
    Screen screen(1280, 720);
    Scenes scenes;
    Canvas& canvas = SceneObject::Create<RectTransform>("Canvas").AddComponent<Canvas>();
    canvas.ReferenceSize = {1280, 720};
    canvas.Fit();

    std::vector<RectTransform*> boxes;
    std::vector<TextLabel*> labels;
    for (int i = 0; i < kColumns * kRows; ++i) {
        SceneObject& box = SceneObject::Create("Box", &canvas.GetTransform());
        box.AddComponent<Image>().Color = {0.2f, 0.25f + 0.1f * static_cast<float>(i % 2), 0.4f};
        boxes.push_back(&RectOf(box));
        // With anchors and pivot at the lower left corner, the positions set below count from the
        // canvas's corner.
        boxes.back()->SetAnchors({0, 0});
        boxes.back()->SetPivot({0, 0});
        boxes.back()->SetSizeDelta({50, 9});
        SceneObject& text = SceneObject::Create("Text", &box.GetTransform());
        RectOf(text).Fill();
        labels.push_back(&text.AddComponent<TextLabel>());
        labels.back()->FontSize = 8;
    }
    Picture picture(1280, 720);
    Painter painter(picture);
    int frame = 0;
    std::string text;
    for (auto _ : state) {
        ++frame;
        loop.RunFrame();
        for (int i = 0; i < kColumns * kRows; ++i) {
            // The boxes swing by one unit: frame % 2 alternates between 0 and 1.
            boxes[i]->SetAnchoredPosition({i % kColumns * 51 + frame % 2, i / kColumns * 9});
            // The number differs from that of the frame before, as SetText returns early for an
            // equal text and would keep the old layout.
            text.assign("Item ").append(std::to_string(i + frame % 10));
            labels[i]->SetText(text);
        }
        DrawUi(painter);
    }
}
BENCHMARK(LayOutAndDraw2000Elements)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zarn

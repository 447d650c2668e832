#include <benchmark/benchmark.h>

#include "client/gui/BindSettings.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/chests/ChestStage.h"
#include "client/meta/preview/StagePicture.h"
#include "platform/draw/KeptLayer.h"
#include "platform/ui/UiTree.h"

namespace zarn::chests {
namespace {

/// A full HD screen with nothing but the picture of an open chest.
struct Window final : GuiTest {
    explicit Window(int mostPixels) {
        App.Platform.Screen.Resize(1920, 1080);
        Start();
        Picture = MakeFrom(R"({"Use": "Element", "Width": 960, "Height": 860, "StagePicture": {}})")
                      .GetComponent<preview::StagePicture>();
        Picture->MostPixels = mostPixels;
        ChestType type;
        type.Category = ChestCategoryEnum::COMMON;
        type.Rarity = ChestRarityEnum::COMMON;
        ChestModelView& chest = LoadSettings<ChestOpenConfig>()->CreatePreviewScene(type);
        Picture->Show(chest.Object());
        chest.PlayAnimation(ChestAnimation::OpenedIdle);
    }
    void TestBody() override {}
    void Frame() {
        App.Platform.Loop.RunFrame(Seconds(1.0 / 60));
        DrawScreenIntoWindow(m_layer);
    }

    Live<preview::StagePicture> Picture;

 private:
    KeptLayer m_layer;
};

/// A whole frame, by the most pixels from side to side of the picture; 0 hides it.
void DrawChest(benchmark::State& state) {
    const int pixels = static_cast<int>(state.range());
    Window window(pixels);
    if (pixels == 0) window.Picture->Object().SetActive(false);
    for (int i = 0; i < 60; ++i) window.Frame();
    for (auto _ : state) window.Frame();
}
BENCHMARK(DrawChest)->Arg(0)->Arg(320)->Arg(640)->Arg(960)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace zarn::chests

#include <thread>

#include "client/meta/testing/TestMainScene.h"
#include "platform/draw/KeptLayer.h"
#include "platform/testing/FrameCosts.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTree.h"

namespace zarn::main_screen {
namespace {

/// A player on a full HD screen, at 60 frames a second.
class Visitor final : public TestMainScene {
 public:
    Visitor() {
        StartAtMainScreen([this] { Client->Screen.Resize(1920, 1080); });
        OpenDarkArmy();
    }
    void TestBody() override {}

    /// The cost of each frame of a second, in milliseconds of the main thread.
    std::vector<double> Watch() {
        FrameCosts frames;
        for (int i = 0; i < 60; ++i) {
            std::this_thread::sleep_for(Seconds(0.002));  // for the servers
            frames.Measure([this] {
                Client->Loop.RunFrame(Seconds(1.0 / 60));
                DrawScreenIntoWindow(m_layer);
            });
        }
        return frames.Times();
    }

    void Press(std::string_view name) {
        const SceneObject& button = *Live(Find(name));
        const Vector2 middle = Canvas::LocalToScreen(RectOf(button), RectOf(button).LocalRect().Center());
        Client->Input.PointerDown(0, middle);
        Client->Input.PointerUp(0, middle);
    }

    void GoBack() {
        Client->Input.KeyDown(Key::Escape);
        Client->Input.KeyUp(Key::Escape);
    }

 private:
    KeptLayer m_layer;
};

double MedianOf(std::vector<double> costs) {
    std::ranges::sort(costs);
    return costs[costs.size() / 2];
}

/// Opens what a button of the main screen leads to, again and again. `opening` is what the three frames after
/// the press cost together, and should stay under 50 ms; `first` is that of the first time. The screen then
/// moves in, and `moving` is the worst of those frames.
void OpenScreen(benchmark::State& state, const char* button) {
    constexpr int kFramesToOpen = 3;
    Visitor player;
    std::vector<double> openings, worst;
    for (auto _ : state) {
        player.Watch();
        player.Press(button);
        const std::vector<double> frames = player.Watch();
        const auto moving = frames.begin() + kFramesToOpen;
        openings.push_back(std::reduce(frames.begin(), moving));
        worst.push_back(*std::max_element(moving, frames.end()));
        player.GoBack();
    }
    state.counters["first"] = openings.front();
    state.counters["opening"] = MedianOf(openings);
    state.counters["moving"] = MedianOf(worst);
}

const bool kScreens = [] {
    for (const char* button : {"Army", "Talents", "Shop", "Clans", "BattlePass", "Chat", "Friends", "Mail",
                               "Settings", "OpenProfile", "Leagues", "Campaign", "Academy", "Arena"}) {
        benchmark::RegisterBenchmark(fmt::format("OpenScreen/{}", button).c_str(), OpenScreen, button)
            ->Iterations(5);
    }
    return true;
}();

}  // namespace
}  // namespace zarn::main_screen

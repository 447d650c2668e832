/*
 * Measures what one frame of a moving list costs, from the update to the drawing, for 50 and for
 * 10,000 players. Ranking builds the window and the list once; ScrollAndDraw then runs one frame
 * per call, and the benchmark times just that. Comparing the two counts shows whether the cost
 * grows with the list.
 */
#include "client/gui/elements/UI.h"
#include "client/gui/layers/ViewLoader.h"
#include "client/gui/players/AccountViewData.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/gui/testing/TestScreen.h"
#include "platform/draw/KeptLayer.h"
#include "platform/testing/FrameCosts.h"
#include "platform/ui/UiTree.h"
#include "platform/ui/controls/RecyclingList.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {
namespace {

/// Players with their avatars and leagues, as in the rating of a competition.
class PlayersList final : public RecyclingList {
 public:
    ItemStore<int> Ranks{*this};

 protected:
    std::shared_ptr<ViewsHolder> CreateViewsHolder(int index) override {
        const auto holder = std::make_shared<ViewsHolder>();
        holder->Init(ViewTemplate("Competitions/RatingRow"), Scroll().Content(), index);
        return holder;
    }
    void UpdateViewsHolder(ViewsHolder& holder) override {
        const int rank = Ranks[holder.ItemIndex];
        const std::string name = fmt::format("Commander {}", rank);
        holder.Root().GetComponentInChildren<UIProfileView>()->Initialize({}, name, rank % 2 == 0, "");
        holder.Root().GetComponentInChildren<TextLabel>()->SetText(std::to_string(rank));
    }
};

struct Ranking final : GuiTest {
    explicit Ranking(int players) {
        App.Platform.Screen.Resize(1920, 1080);
        Start();
        MakeFrom(R"({"Use": "Window", "Parts": {"Panel": {"Width": 1400, "Height": 880},
                     "Content": {"Children": {"List": {"Use": "Scroll", "Sprite": "Panel", "Margin": 0}}}}})");
        m_list = &Find("List")->AddComponent<PlayersList>();
        m_list->ItemSize = 120;
        std::vector<int> ranks(players);
        std::iota(ranks.begin(), ranks.end(), 1);
        m_list->Ranks.ResetItems(std::move(ranks));
    }
    // Needed only because the test base class is abstract without it; the benchmark does its work
    // through ScrollAndDraw.
    void TestBody() override {}

    void ScrollAndDraw() {
        // Starts over at the end so that the list keeps moving: 50 rows of 120 make 6000, which
        // about 25 per frame passes in some 240 frames at most, fewer than the 300 measured.
        if (m_list->ContentInsetFromEnd() >= 0) m_list->ScrollTo(0);
        // Set anew each frame, so that the list does not slow down.
        m_list->Scroll().SetVelocity({0, 1500});
        App.Platform.Loop.RunFrame(Seconds(1.0 / 60));
        DrawScreenIntoWindow(m_layer);
    }

 private:
    PlayersList* m_list;
    KeptLayer m_layer;
};

/// By the number of rows. On average it should take less than 4 ms, and never 8.
void ScrollingFrames(benchmark::State& state) {
    Ranking ranking(static_cast<int>(state.range()));
    // One frame beforehand keeps first-time work out of the measurement.
    ranking.ScrollAndDraw();
    FrameCosts frame;
    for (auto _ : state) frame.Measure([&] { ranking.ScrollAndDraw(); });
    frame.Report(state, "frame");
}
BENCHMARK(ScrollingFrames)->Arg(50)->Arg(10'000)->Iterations(300)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zarn

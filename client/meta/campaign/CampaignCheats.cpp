/*
 * Adds a button to the campaign screen that has the server count the selected mission as won and
 * then goes to the main screen. The button depends on the model's selection: without a mission it
 * is not offered, and WinAsync relies on that when it reads the mission's id.
 */
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/campaign/CampaignMapModel.h"
#include "client/meta/campaign/CampaignScreenView.h"
#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/cheats/OfFeatures.h"

namespace zarn::campaign {
namespace {

/// Testers win the selected mission without playing it. The result waits on the main screen.
class DebugCheatCompleteMissionButtonController final : public cheats::DebugCheatButtonControllerBase {
 public:
    struct Services {
        std::shared_ptr<CampaignScreenView> View;
        std::shared_ptr<CampaignMapModel> Model;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    DebugCheatCompleteMissionButtonController(Needs needs, Services services)
        : DebugCheatButtonControllerBase(std::move(needs)), m(std::move(services)) {}

 private:
    void SetupButtons() override {
        AddButton(*m.View, {"Win mission", [this] { return WinAsync(); }, "The mission is not won",
                            [this] { return Mission() != nullptr; }});
        // The condition above depends on the selection, so the buttons are updated whenever
        // another mission, or none, is selected.
        Subscriptions +=
            m.Model->SelectedMission().Changes().Subscribe([this](const auto&) { UpdateButtons(); });
    }

    const Ref<MissionDescription>& Mission() const { return m.Model->SelectedMission().Value(); }

    Task<> WinAsync() const {
        // Copied into the coroutine, so that the dispatcher can still be reached after the wait
        // even if this controller is gone by then.
        const std::shared_ptr<ScreenDispatcher> screens = m.Screens;
        co_await SendCheatCommandAsync(
            cheats::DebugCheatCommandType::Debug,
            fmt::format(R"("executeMission", "accountId": {}, "missionId": {})", AccountId(), Mission()->Id));
        screens->GoTo({LocationType::MainScreen});
    }

    const Services m;
};

}  // namespace

void UseCampaignCheats(Container& scene) {
    scene.BindInterfacesTo<DebugCheatCompleteMissionButtonController>();
}

}  // namespace zarn::campaign

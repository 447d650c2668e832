#include "client/battle/entry/matching/MatchingService.h"
#include "client/meta/arena/ArenaScreen.h"
#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/cheats/OfFeatures.h"
#include "core/time/TimeSource.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn::arena {
namespace {

using cheats::DebugCheatCommandType;

/// Testers win prizes, have them renewed, and fight bots.
class DebugCheatArenaController final : public cheats::DebugCheatButtonControllerBase {
 public:
    struct Services {
        std::shared_ptr<ITimeSource> Time;
        std::shared_ptr<view::MatchingService> Matching;
    };

    DebugCheatArenaController(Needs needs, ArenaScreen screen, Services services)
        : DebugCheatButtonControllerBase(std::move(needs)),
          m_screen(std::move(screen)),
          m(std::move(services)) {}

 private:
    void SetupButtons() override {
        Add({"Next prize", [this] { return ReachPrizeAsync(); },
             "Exception on arena scale add cheat button click"});
        Add({"New prizes", [this] { return EndScaleAsync(); },
             "DebugCheatArenaScaleUpdateButtonController.OnButtonClickedAsync::Error during update "
             "Arena Scale with cheat button: "});
        Add({"Fight bots", [this] {
                 return m.Matching->MatchForBattleAsync(view::MatchingParams::CreateArena(
                     /*canBeCancelled=*/false, m_screen.Factions->SelectedFaction().Value(),
                     MissionPlayersConfigEnum::C1x0x0));
             }});
    }
    void Add(cheats::CheatButton button) {
        AddButton(*m_screen.View, std::move(button), "Cheats/ArenaPanel");
    }

    Task<> ReachPrizeAsync() const {
        const auto& steps = m_screen.Scale->PrizeSteps();
        const auto next = std::ranges::find_if(steps, [](const Ref<AccountPrizeStep>& step) {
            return step->State == QuestStateEnum::STATE_IN_PROGRESS;
        });
        if (next == steps.end())
            co_return HVLogger::Info("On arena scale add cheat button click: no quest to complete");
        co_await SendCheatCommandAsync(DebugCheatCommandType::Debug,
                                       fmt::format(R"("completeQuest", "accountId": {}, "questId": {})",
                                                   AccountId(), (*next)->PrizeStep->Id));
    }

    Task<> EndScaleAsync() const {
        constexpr std::chrono::seconds kTimeLeft{5};
        const Ref<AccountPrizeScale> scale = m_screen.Scale->CurrentFactionPrizeScale().Value();
        if (!scale) co_return;
        co_await SendCheatCommandAsync(
            DebugCheatCommandType::Debug,
            fmt::format(R"("setRemainingMinutesToScalesByScaleId", "accountID": {}, "expirationTime": 5, )"
                        R"("timeUnit": "SECONDS", "scaleId": {})",
                        AccountId(), scale->ScaleType->Id));
        m_screen.Scale->OverrideCurrentEndTime(m.Time->GetDateTimeNow() + kTimeLeft);
    }

    const ArenaScreen m_screen;
    const Services m;
};

}  // namespace

void UseArenaCheats(Container& scene) { scene.BindInterfacesTo<DebugCheatArenaController>(); }

}  // namespace zarn::arena

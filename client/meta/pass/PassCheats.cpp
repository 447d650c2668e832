#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/pass/BattlePassRepository.h"
#include "client/meta/cheats/CheatButtons.h"
#include "client/meta/cheats/OfFeatures.h"
#include "client/meta/cheats/ValueWindow.h"
#include "client/meta/pass/PassSection.h"
#include "client/meta/pass/QuestRows.h"
#include "core/time/TimeSource.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn::pass {
namespace {

using cheats::DebugCheatCommandType;

/// Testers end the season, reach a level, and complete quests.
class DebugCheatBattlePassController final : public cheats::DebugCheatButtonControllerBase {
 public:
    struct Services {
        std::shared_ptr<ViewLoader<BattlePassView>> Screen;
        std::shared_ptr<QuestRows> Rows;
        std::shared_ptr<BattlePassRepository> Pass;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<cheats::DebugCheatSetValueWindow> Window;
        std::shared_ptr<ITimeSource> Time;
    };

    DebugCheatBattlePassController(Needs needs, Services services)
        : DebugCheatButtonControllerBase(std::move(needs)), m(std::move(services)) {}

 private:
    using Button = cheats::DebugCheatButtonView;
    struct Quest {
        int Id = 0;
        bool IsInProgress = false;
    };

    void SetupButtons() override {
        WhenMade<BattlePassView>(m.Screen, [this](BattlePassView& screen) {
            AddButton(screen,
                      {"End season", [this] { return EndSeasonAsync(); },
                       "DebugCheatBattlePassExpireButtonController.OnButtonClickAsync:: Error while "
                       "overriding end time"},
                      "Cheats/PassPanel");
            AddButton(screen,
                      {"Set level",
                       [this] {
                           return m.Window->Ask("Incorrect BattlePass Level",
                                                [this](int level) { return SetLevelAsync(level); });
                       }},
                      "Cheats/PassPanel");
        });
        Subscriptions += m.Rows->Shown.Subscribe(
            [this](const QuestView& row, const AccountQuest& quest) { OnQuestShown(row, quest); });
    }

    Task<> EndSeasonAsync() const {
        constexpr std::chrono::seconds kTimeLeft{5};
        co_await SendCheatCommandAsync(
            DebugCheatCommandType::Debug,
            fmt::format(R"("setRemainingMinutesToScalesByScaleId", "accountID": {}, "expirationTime": 5, )"
                        R"("timeUnit": "SECONDS", "scaleId": {})",
                        AccountId(), m.Pass->BattlePassScale().Value()->ScaleType->Id));
        m.Pass->OverrideCurrentEndTime(m.Time->GetDateTimeNow() + kTimeLeft);
    }

    /// Gives the points that the level still takes.
    Task<bool> SetLevelAsync(int level) const {
        const int levels = m.Pass->PrizeSteps().Count() / 2;  // each has a step on both tracks
        if (level < 1 || levels == 0) throw HVException("The battle pass has no such level");
        const int needed = m.Pass->PrizeSteps()[std::min(level, levels) - 1]->PrizeStep->ConditionAmount;
        const int missing = needed - m.Currencies->BattlePassPointsCurrency().Value();
        if (missing > 0) co_await GrantCurrencyAsync(Currency::ID_BATTLE_PASS_POINT, missing);
        co_return true;
    }

    /// A row stays when it shows another quest, and so does its button.
    void OnQuestShown(const QuestView& row, const AccountQuest& quest) {
        const bool isNew =
            !m_quests.contains(&row) || !row.Object().GetComponentInChildren<Button>(Inactive::Include);
        m_quests[&row] = {quest.Quest->Id, quest.State == QuestStateEnum::STATE_IN_PROGRESS};
        if (!isNew) return UpdateButtons();
        AddButton(row,
                  {"Complete", [this, &row] { return FillQuestAsync(m_quests[&row].Id); },
                   "DebugCheatBattlePassFillQuestButtonsController.FillQuestAsync:: Error while completing "
                   "quest",
                   [this, &row] { return m_quests[&row].IsInProgress; }},
                  "Cheats/QuestPanel");
    }
    Task<> FillQuestAsync(int questId) const {
        co_await SendCheatCommandAsync(
            DebugCheatCommandType::Debug,
            fmt::format(R"("completeQuest", "accountId": {}, "questId": {})", AccountId(), questId));
    }

    const Services m;
    std::map<const QuestView*, Quest> m_quests;  // by the rows in which they were last shown
};

}  // namespace

void UseBattlePassCheats(Container& scene) { scene.BindInterfacesTo<DebugCheatBattlePassController>(); }

}  // namespace zarn::pass

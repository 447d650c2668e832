#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/widgets/Countdown.h"
#include "client/meta/competitions/CompetitionScreen.h"
#include "client/meta/competitions/Installer.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/texts/LabelTexts.h"
#include "core/tasks/TaskUtils.h"

namespace zarn::competitions {
namespace {

/// The way into the battles of a competition, which begin every few minutes.
class CompetitionBattlePanelController final : public PlaceController {
 public:
    struct Needs {
        CompetitionScreen Screen;
        std::shared_ptr<CompetitionsVisualDataConfig> Visuals;
        std::shared_ptr<lobby::MatchingIntervalsRepository> Intervals;
        std::shared_ptr<view::MatchingService> Matching;
        std::shared_ptr<view::MatchingStateModel> State;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<TimerVisualizer> Timer;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    explicit CompetitionBattlePanelController(Needs needs)
        : PlaceController(LocationType::Competition), m(std::move(needs)) {}

 private:
    using MatchingState = CompetitionBattlePanelMatchingState;

    void OnOpen() override {
        // Also where one competition has followed the other while the player is here.
        WhileOpen += m.Screen.Model->CurrentSelection.Subscribe([this](const auto& selection) {
            const FactionEnum faction = selection.first;
            SetLocalizedText(*View().NameText, m.Screen.Competition()->NameStringId);
            View().SetFaction(faction, m.Visuals->GetCompetitionIcon(CompetitionId(), faction));
            m_stages.BeginAnew();
            m_stages +=
                m.Screen.Competition()->ClosestStageIndex().Subscribe([this](int) { FollowBattles(); });
            FollowInterval();
        });
        WhileOpen += SubscribeToAllDataReady([this] { FollowInterval(); }, m.Intervals);
        WhileOpen += m.State->CurrentMatchingParams.Changes().Subscribe(
            [this](const auto&) { UpdateMatchingState(); });
        WhileOpen += View().ToBattleButton->OnSinglePressEvent.Subscribe([this] { OnToBattleClick(); });
        WhileOpen += View().CancelButton->OnSinglePressEvent.Subscribe(
            [this] { m.Matching->CancelMatchingIfActive(); });
    }
    void OnClose() override {
        m.Timer->StopTimer();
        // No other screen could end the search. Who is promised a battle goes there from wherever they are.
        if (IsSearching() && !m.State->IsWaitWhileBattleStart()) m.Matching->CancelMatchingIfActive();
    }

    bool IsSearching() const {
        const auto& matching = m.State->CurrentMatchingParams.Value();
        return matching && matching->MatchingMode == view::MatchingMode::Competition;
    }

    CompetitionScreenBattlePanelView& View() const { return *m.Screen.View->BattlePanelView; }
    int CompetitionId() const { return m.Screen.Model->CompetitionId; }
    FactionEnum Faction() const { return m.Screen.Model->CurrentSelection.Value().first; }

    /// The one that is fought for now, whichever the player looks at. Null for an army without any.
    ClientCompetitionData::Stage PresentStage() const {
        return m.Screen.Competition()->GetClosestStage(Faction());
    }
    bool HasBattlesLeft() const {
        const auto stage = PresentStage();
        const int most = stage ? stage->Dates->MaxBattles : 0;
        return most == 0 || stage->BattlesPlayed.Value() < most;
    }

    void FollowBattles() {
        m_battles.BeginAnew();
        if (const auto stage = PresentStage())
            m_battles += stage->BattlesPlayed.Subscribe([this](int) { UpdateMatchingState(); });
    }

    std::optional<DateTime> NextMatching() const {
        const auto* interval = m.Intervals->CompetitionsMatchingIntervals().Find(CompetitionId());
        return interval ? (*interval)->NextMatchingDateTime().Value() : std::nullopt;
    }

    void FollowInterval() {
        m_interval.BeginAnew();
        const auto* interval = m.Intervals->CompetitionsMatchingIntervals().Find(CompetitionId());
        if (!interval) return UpdateMatchingState();
        m_interval += (*interval)->NextMatchingDateTime().Subscribe([this](std::optional<DateTime> next) {
            m.Timer->CountDownOn(*View().Timer, next);
            UpdateMatchingState();
        });
    }
    void UpdateMatchingState() const {
        View().SetMatchingState(!NextMatching()    ? MatchingState::MatchingDisabled
                                : IsSearching()    ? MatchingState::InMatching
                                : HasBattlesLeft() ? MatchingState::NotInMatching
                                                   : MatchingState::MatchingDisabled);
    }

    void OnToBattleClick() {
        if (m.Blocker->CheckIfActionIsBlockedWithFeedback()) return;
        if (!m.Intervals->IsMatchingQueueAvailable(CompetitionId()))
            return m.Screens->GoTo({LocationType::MatchingSubscribeWindow,
                                    std::make_shared<MatchingSubscribeDataToGo>(CompetitionId())});
        TaskUtils::HVForget(m.Matching->MatchForBattleAsync(
            view::MatchingParams::CreateCompetition(Faction(), CompetitionId())));
    }

    const Needs m;
    Period m_interval{WhileOpen}, m_stages{WhileOpen}, m_battles{m_stages};
};

}  // namespace

void UseBattlePanel(Container& scene) { scene.BindInterfacesTo<CompetitionBattlePanelController>(); }

}  // namespace zarn::competitions

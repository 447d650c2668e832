#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/BindSettings.h"
#include "client/gui/layers/HiddenView.h"
#include "client/gui/players/AccountsDataFactory.h"
#include "client/gui/widgets/Countdown.h"
#include "client/meta/competitions/CompetitionScreen.h"
#include "client/meta/competitions/Installer.h"
#include "client/meta/frame/MainSubSectionUILayer.h"
#include "client/meta/frame/UIMainContext.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/texts/LabelTexts.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/tasks/Timers.h"
#include "shared/protocol/account/Account.h"

namespace zarn::competitions {
namespace {

using Ids = LocalizationStringIds;
using enum ClientCompetitionStageState;

/// Shows one competition, in which each army has stages of its own.
class CompetitionUILayer final : public frame::MainSubSectionUILayer {
 public:
    struct Needs {
        CompetitionScreen Screen;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<ITimeSource> Time;
    };

    CompetitionUILayer(std::shared_ptr<frame::SectionFrame> frame, Needs needs)
        : MainSubSectionUILayer(
              std::move(frame), LocationType::Competition,
              {frame::MainSubSectionViewElements::FullTopBar, frame::ScreenBackground::Competitions}),
          m(std::move(needs)) {}

    /// Who comes back from another section finds the competition that was shown.
    void SetDataToGo(const std::shared_ptr<const IDataToGo>& data) override {
        const auto* wanted = dynamic_cast<const CompetitionDataToGo*>(data.get());
        const int shownId = m.Screen.Model->CompetitionId;
        if (!wanted && (data || !shownId))
            throw InvalidCompetitionDataToGoException("CompetitionDataToGo", data.get());
        m.Screen.Show(wanted ? wanted->CompetitionId : shownId, m.Factions->SelectedFaction().Value(),
                      m.Time->GetDateTimeNow());
    }

 private:
    void OpenInternal() override {
        WhileOpen += m.Factions->SelectedFaction().Subscribe([this](FactionEnum faction) {
            m.Screen.Select(faction, m.Screen.Model->CurrentSelection.Value().second);
        });
        m.Screen.View->Show();
    }
    void CloseInternal() override { m.Screen.View->Hide(); }

    const Needs m;
};

/// The tabs of the stages, and how far the player has come in the chosen one.
class CompetitionStagesPanelController final : public PlaceController {
 public:
    struct Needs {
        CompetitionScreen Screen;
        std::shared_ptr<CompetitionStagesService> Stages;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<AccountsDataFactory> Players;
        std::shared_ptr<ITimeSource> Time;
        std::shared_ptr<TimerVisualizer> Timer;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    explicit CompetitionStagesPanelController(Needs needs)
        : PlaceController(LocationType::Competition), m(std::move(needs)) {}

 private:
    static constexpr Seconds kTimeBetweenLooks{1};

    void OnOpen() override {
        const auto player = m.Players->GetItemData(m.Account->Account());
        ActiveStage().Profile->Initialize(player->AvatarData, player->Nickname(), player->IsPremium(),
                                          player->ClanName());
        WhileOpen += Model().CurrentSelection.Subscribe([this](const auto&) { RefreshView(); });
        WhileOpen += Tabs().TabChanged.Subscribe([this](const DynamicTab& tab) {
            Model().CurrentSelection = {Model().CurrentSelection.Value().first, tab.Id()};
        });
        WhileOpen += RunEvery(kTimeBetweenLooks, [this] { GoOn(); });
        WhileOpen += ActiveStage().RatingButton->OnSinglePressEvent.Subscribe([this] {
            m.Screens->GoTo({LocationType::CompetitionRating,
                             std::make_shared<CompetitionRatingDataToGo>(
                                 Model().CompetitionId, Model().CurrentSelection.Value().second)});
        });
    }
    void OnClose() override { m.Timer->StopTimer(); }

    CompetitionModel& Model() const { return *m.Screen.Model; }
    DynamicTabLayout& Tabs() const { return *m.Screen.View->TabsView; }
    CompetitionScreenActiveStageView& ActiveStage() const { return *m.Screen.View->ActiveStageView; }

    /// Whoever looks at a stage when it ends sees what comes next: another one, or another competition. Who
    /// has chosen one that was over stays there until the competition is. What is open above the screen stays
    /// open.
    void GoOn() const {
        const DateTime now = m.Time->GetDateTimeNow();
        const auto shown = m.Screen.Competition();
        shown->Refresh(now);
        if (!IsOver() || (m_wasOver && shown->IsOn(now))) return;
        int next = shown->CompetitionId;
        if (!shown->IsOn(now)) {
            const auto& all = m.Screen.Competitions->ActiveCompetitions();
            const auto other = std::ranges::find_if(all, [=](const auto& one) { return one->IsOn(now); });
            if (other == all.end()) return;
            next = (*other)->CompetitionId;
        }
        m.Screen.Show(next, Model().CurrentSelection.Value().first, now);
    }

    /// An army may have no stage at all.
    bool IsOver() const {
        const auto [faction, index] = Model().CurrentSelection.Value();
        const auto competition = m.Screen.Competition();
        return competition->GetStagesCount(faction) == 0 ||
               competition->GetStageDataByIndex(faction, index)->CurrentState.Value() == Ended;
    }

    void RefreshView() {
        m_stage.BeginAnew();
        m_wasOver = IsOver();
        const auto [faction, index] = Model().CurrentSelection.Value();
        const auto competition = m.Screen.Competition();
        m.Screen.View->SetFaction(faction);
        SetUpStageTabs(Tabs(), competition->GetStagesCount(faction));
        if (competition->GetStagesCount(faction) == 0) return;
        Tabs().SelectTab(index, false);
        FollowStage(competition->GetStageDataByIndex(faction, index));

        TaskUtils::HVForgetWithCancelling(
            m.Stages->SendCompetitionStageUpdateRequestAsync(Model().SelectedStage(), m_stage.Token()));
    }

    void FollowStage(const ClientCompetitionData::Stage& stage) {
        m_stage += stage->Points.Subscribe([this](int points) {
            ActiveStage().ResultText->SetText(std::to_string(points));
            ActiveStage().BestResultText->SetText(std::to_string(points));
        });
        m_stage += stage->Position.Subscribe([this](int position) { ActiveStage().SetPosition(position); });
        m_stage += stage->BattlesPlayed.Subscribe([this, stage](int battles) {
            SetLocalizedText(*ActiveStage().BattlesCountText, Ids::STAGE_BATTLES_LEFT,
                             fmt::format("{}/{}", battles, stage->Dates->MaxBattles));
        });
        m_stage += stage->CurrentState.Subscribe([this, stage](auto) { ShowState(*stage); });
    }

    void ShowState(const ClientCompetitionStageData& stage) const {
        const ClientCompetitionStageState state = stage.CurrentState.Value();
        CompetitionScreenLockedStageView& locked = *m.Screen.View->LockedStageView;
        locked.SetActive(state == NotStarted);
        SetLocalizedText(*locked.StageText, Ids::STAGE_NAME,
                         fmt::format("<size=50>{}</size>", stage.StageIndex + 1));
        ActiveStage().SetActive(state != NotStarted);
        ActiveStage().SetPanelsByStageState(state);
        m.Timer->CountDownOn(state == NotStarted ? *locked.Timer : *ActiveStage().Timer,
                             EndOf(state, *stage.Dates));
    }

    static std::optional<DateTime> EndOf(ClientCompetitionStageState state,
                                         const CompetitionStageData& dates) {
        switch (state) {
            case NotStarted:
                return dates.StageStartDate;
            case WaitingForFirstMatching:
                return dates.MatchingStartDate;
            case Active:
                return dates.MatchingFinishDate;
            case CalculatingRewards:
                return dates.StageFinishDate;
            case Ended:
                return std::nullopt;
        }
        return std::nullopt;
    }

    const Needs m;
    Period m_stage{WhileOpen};
    bool m_wasOver = false;  // the stage, when it was chosen
};

}  // namespace

void UseCompetitions(Container& scene, const frame::UIMainContext& context) {
    BindSettings<CompetitionsVisualDataConfig>(scene);
    scene.Bind<CompetitionStagesService>();
    scene.Bind<CompetitionModel>();
    BindHiddenView<CompetitionScreenView>(scene, "Competitions/Screen", context.BottomLayerRoot);
    scene.BindInterfacesTo<CompetitionStagesPanelController>();
    UseBattlePanel(scene);
    scene.BindInterfacesTo<CompetitionUILayer>().NonLazy();
    UseCompetitionWindows(scene);
    UseCompetitionPanels(scene);
}

}  // namespace zarn::competitions

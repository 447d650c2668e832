/*
 * Fills a row on the main screen with a panel for each competition that is on at present. The row
 * is set up again when its data becomes ready, the language or faction changes, or a look each
 * second finds other competitions than those shown. Each time the subscriptions of the former
 * panels are given up first, then panels are taken from a pool and tied to their button, next
 * battles and end. All of this lasts only while the main screen is open.
 */
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/elements/AnimationHelpers.h"
#include "client/gui/elements/CanvasGroupOf.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/lists/FillRow.h"
#include "client/gui/widgets/Countdown.h"
#include "client/meta/competitions/CompetitionScreen.h"
#include "client/meta/competitions/Installer.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/main_screen/tiles/TileMarks.h"
#include "client/texts/Localization.h"
#include "client/texts/Localizators.h"
#include "core/tasks/Period.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/SceneServices.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/Timers.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UiTweens.h"

namespace zarn::competitions {
namespace {

/// The way from the main screen to a competition. It counts down to the next battles, and to the end.
class UIMainModeViewCompetition final : public UIElement {
 public:
    Part<TextLabel> Caption{this, "Caption"};
    Part<UITimerView> NextBattles{this, "NextBattles"}, FullCompetitionTimer{this, "End"};

    UIButton& Button() const { return *Live(Object().GetComponent<UIButton>()); }
    void SetLook(FactionEnum faction, std::shared_ptr<const Sprite> icon) const {
        m_icon->Sprite = std::move(icon);
        m_ground.SetColorByFaction(faction);
    }
    void DataParts(DataFields& data) { data("Ground", m_ground); }

 private:
    Part<Image> m_icon{this, "Icon"};
    UIFactionSpecificColor m_ground{this, "Ground"};
};
const TemplateClass<UIMainModeViewCompetition> kCompetitionPanel;

class UIMainModeControllerCompetitions final : public PlaceController, public ILocalizable {
 public:
    using Interfaces = Types<IController, ILocalizable>;
    struct Needs {
        std::shared_ptr<main_screen::UIMainScreenView> MainScreen;
        std::shared_ptr<PersistentCompetitionsRepository> Competitions;
        std::shared_ptr<CompetitionsVisualDataConfig> Visuals;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<lobby::MatchingIntervalsRepository> Intervals;
        std::shared_ptr<ITimeSource> Time;
        std::shared_ptr<ScreenDispatcher> Screens;
    };

    explicit UIMainModeControllerCompetitions(Needs needs)
        : PlaceController(LocationType::MainScreen),
          m(std::move(needs)),
          m_row(*PartsNamed<RectTransform>(*m.MainScreen, "Competitions").at(0)) {}

    void Localize() override {
        // While the screen is closed nothing needs to be done, as opening it sets the panels up
        // with the texts of that time.
        if (WhileOpen.IsOn()) SetUpPanels();
    }

 private:
    using Competitions = std::vector<PersistentCompetitionsRepository::CompetitionPtr>;
    static constexpr Seconds kTimeBetweenLooks{1};

    void OnOpen() override {
        RowGroup().Alpha = 1;  // a fade may have ended early
        WhileOpen += SubscribeToAllDataReady([this] { SetUpPanels(); }, m.Competitions, m.Intervals);
        WhileOpen += m.Factions->SelectedFaction().Changes().Subscribe([this](FactionEnum) {
            // Each change starts a period of its own, so when the player switches back quickly the
            // newer fade takes over from the one still running.
            TaskUtils::HVForgetWithCancelling(ChangeFactionAsync(m_change.BeginAnew()));
        });
        WhileOpen += RunEvery(kTimeBetweenLooks, [this] {
            // Competitions begin and end by the clock, without a change in the repository that
            // would tell. Comparing the lists keeps the panels from being rebuilt each second for
            // nothing.
            if (m.Competitions->IsReady() && m_shown != PresentOnes()) SetUpPanels();
        });
    }

    CanvasGroup& RowGroup() const { return CanvasGroupOf(m_row.Object()); }

    /// Together with the tiles beside the row.
    Task<> ChangeFactionAsync(CancellationToken token) {
        const auto fadeTo = [&](float alpha) {
            return FadeTo(RowGroup(), alpha, UIAnimationsConstants::MAIN_SCREEN_FADE_DURATION)->Ended(token);
        };
        // The panels are exchanged while the row is invisible. Cancelled during the first fade,
        // the old panels stay; the change that took over, or the next opening, brings the row back
        // to full alpha.
        co_await fadeTo(0);
        SetUpPanels();
        co_await fadeTo(1);
    }

    /// They follow each other while the player is there.
    Competitions PresentOnes() const {
        Competitions present = m.Competitions->ActiveCompetitions();
        // The time is taken once, so that all are judged by the same moment.
        std::erase_if(present, [now = m.Time->GetDateTimeNow()](const auto& one) { return !one->IsOn(now); });
        return present;
    }

    void SetUpPanels() {
        // Must come before the panels are filled: they are reused, and an old subscription could
        // otherwise write the times of one competition into the panel of another.
        m_panels.BeginAnew();
        if (!m.Competitions->IsReady() || !m.Intervals->IsReady()) return;
        // Set only once both sources are ready. Until then it does not claim panels that were
        // never made, and the look each second tries again.
        m_shown = PresentOnes();
        FillRow<UIMainModeViewCompetition>(
            "Competitions/Panel", m_shown, m_pool, m_row,
            [this](const auto& competition, UIMainModeViewCompetition& panel) { SetUp(competition, panel); });
    }

    void SetUp(const PersistentCompetitionsRepository::CompetitionPtr& competition,
               const UIMainModeViewCompetition& panel) {
        const int id = competition->CompetitionId;
        const FactionEnum faction = m.Factions->SelectedFaction().Value();
        panel.SetLook(faction, m.Visuals->GetCompetitionMainScreenIcon(id, faction));
        panel.Caption->SetText(Localized(competition->NameStringId));
        m_panels += panel.Button().OnSinglePressEvent.Subscribe([this, id] {
            m.Screens->GoTo({LocationType::Competition, std::make_shared<CompetitionDataToGo>(id)});
        });
        // Hidden first, because a reused panel may still show the timer of another competition.
        // Without an interval for this one it stays hidden.
        panel.NextBattles->SetActive(false);
        if (const auto* interval = m.Intervals->CompetitionsMatchingIntervals().Find(id)) {
            m_panels += (*interval)->NextMatchingDateTime().Subscribe(
                [count = CountdownOn(*panel.NextBattles)](std::optional<DateTime> next) { count(next); });
        }
        panel.FullCompetitionTimer->SetActive(false);
        // Without stages for this faction there is no end to count to, and the index below would
        // be -1. With 3 stages the last is index 2.
        if (const int stages = competition->GetStagesCount(faction)) {
            const auto last = competition->GetStageDataByIndex(faction, stages - 1);
            m_panels += last->CurrentState.Subscribe(
                [last, count = CountdownOn(*panel.FullCompetitionTimer)](ClientCompetitionStageState state) {
                    // Counts to the finish of the stage itself, which comes later than its last
                    // battles. Once it has ended there is no date to pass on.
                    count(state == ClientCompetitionStageState::Ended
                              ? std::nullopt
                              : std::optional(last->Dates->StageFinishDate));
                });
        }
    }

    // Each call makes a timer of its own, shared because a std::function has to be copyable. The
    // view is held by reference, so the result must not outlive the panel; here it lives in the
    // subscriptions of m_panels.
    std::function<void(std::optional<DateTime>)> CountdownOn(UITimerView& view) const {
        return [&view, timer = std::make_shared<TimerVisualizer>(m.Time)](std::optional<DateTime> end) {
            timer->CountDownOn(view, end);
        };
    }

    // Has to stay before m_row, which the constructor initializes from it.
    const Needs m;
    RectTransform& m_row;
    std::vector<Live<UIMainModeViewCompetition>> m_pool;
    Competitions m_shown;
    Period m_panels{WhileOpen}, m_change{WhileOpen};
};

}  // namespace

void UseCompetitionPanels(Container& scene) { scene.BindInterfacesTo<UIMainModeControllerCompetitions>(); }

}  // namespace zarn::competitions

/*
 * Adds the tiles for ranked team battles, each served by two controllers. One extends the common
 * tile controller and answers a press by creating a team lobby; the other writes the mode's name,
 * runs the countdown to the next battles and shows the reminder mark. Both take the number of
 * players from the tile's own view, so the same code serves each size of team. The timer's
 * controller sets up its subscriptions again whenever intervals and reminders report that they are
 * ready.
 */
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/widgets/Countdown.h"
#include "client/meta/lobby/common/LobbyBattleServices.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/meta/lobby/matching/MatchingNotifyRepository.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/main_screen/tiles/ModeController.h"
#include "client/meta/main_screen/tiles/ModeTiles.h"
#include "client/meta/main_screen/tiles/TileMarks.h"
#include "client/texts/LocalizationStringIds.h"
#include "client/texts/ModeNameConstructor.h"
#include "core/tasks/TaskUtils.h"

// Teams fight each other at certain moments, to which their tiles count down.

namespace zarn::main_screen {
namespace {

using Pack = FeaturePackEffectEnum;

// Each side has its own pack, so team battles may be open for one faction and locked for the
// other.
constexpr LightOrDark<ModeLock> kTeamLock{
    {Pack::PvPTeamLight, LocalizationStringIds::PVP_TEAM_LIGHT_NOT_AVAILABLE_HINT},
    {Pack::PvPTeamDark, LocalizationStringIds::PVP_TEAM_DARK_NOT_AVAILABLE_HINT}};

// These must be the names of parts in the main screen: RankedView takes the first match and throws
// if there is none.
constexpr const char* kRankedTiles[] = {"Ranked2x2", "Ranked3x3"};

const UIMainModeViewRanked& RankedView(const UIMainScreenView& mainView, const char* tile) {
    return *PartsNamed<UIMainModeViewRanked>(mainView, tile).at(0);
}

/// A press gathers a team.
class UIMainModeControllerRanked final : public UIMainModeControllerAbstract {
 public:
    // HasMatchingPanel stays false, so the tile never shows a search panel. Naming PvpTeams still
    // matters: it keeps the tile uncovered during its own matching.
    UIMainModeControllerRanked(const char* tile, const std::shared_ptr<UIMainScreenView>& mainView,
                               std::shared_ptr<TileServices> services,
                               std::shared_ptr<lobby::LobbyCreationService> lobbies)
        : UIMainModeControllerAbstract({tile, kTeamLock, view::MatchingMode::PvpTeams}, *mainView,
                                       std::move(services)),
          m_playersConfig(RankedView(*mainView, tile).PlayersConfig),
          m_lobbies(std::move(lobbies)) {}

 private:
    // The lobby's creation is tied to this controller's token, unlike the search that the PvP tile
    // starts.
    void OnPanelButtonClicked() override {
        TaskUtils::HVForgetWithCancelling(m_lobbies->CreateLobbyAsync(
            LobbyTypeEnum::TEAM, MultiplayerMissionTypeEnum::PVP, m_playersConfig, Cts.Token()));
    }

    const MissionPlayersConfigEnum m_playersConfig;
    const std::shared_ptr<lobby::LobbyCreationService> m_lobbies;
};

/// Names the mode on its tile, counts down to its next battles, and marks it while the player wants to be
/// told of them.
class UIMainModeControllerRankedTimer final : public PlaceController, public ILocalizable {
 public:
    using Interfaces = Types<IController, ILocalizable>;
    struct Needs {
        std::shared_ptr<UIMainScreenView> MainView;
        std::shared_ptr<lobby::MatchingIntervalsRepository> Intervals;
        std::shared_ptr<lobby::MatchingNotifyRepository> Reminders;
        std::shared_ptr<TimerVisualizer> Timer;
    };

    UIMainModeControllerRankedTimer(const char* tile, Needs needs)
        : PlaceController(LocationType::MainScreen),
          m(std::move(needs)),
          m_view(RankedView(*m.MainView, tile)) {}

    // Runs on opening as well as on a change of language. The countdown is visible only while the
    // timer is active, and its present text is then produced again rather than waiting for the
    // next tick.
    void Localize() override {
        m_view.SetModeNameText(
            ModeNameConstructor::GetModeNameFull(Mode().MultiplayerMissionType, m_view.PlayersConfig, false));
        m_view.TimerView->SetActive(m.Timer->IsActive());
        if (m.Timer->IsActive()) m_view.TimerView->SetSeconds(m.Timer->ReVisualizeTime());
    }

 private:
    ModeInfo Mode() const { return {MultiplayerMissionTypeEnum::PVP, m_view.PlayersConfig}; }
    // Localize comes after the subscription because it reads whether the timer is active, which
    // OnDataReady may already have settled if the data was there.
    void OnOpen() override {
        WhileOpen += SubscribeToAllDataReady([this] { OnDataReady(); }, m.Intervals, m.Reminders);
        Localize();
    }
    // The timer is not held by WhileOpen, so it has to be stopped by hand.
    void OnClose() override { m.Timer->StopTimer(); }

    void OnDataReady() {
        // Drops the subscriptions made for the previous data; without this each new report would
        // add another set beside the old one.
        m_session.BeginAnew();
        if (const auto* interval = m.Intervals->MatchingIntervals().Find(Mode())) {
            m_session += (*interval)->NextMatchingDateTime().Subscribe(
                [this](std::optional<DateTime> next) { m.Timer->CountDownOn(*m_view.TimerView, next); });
        } else {
            // An empty date takes the place of a countdown left from earlier data, just as when an
            // interval has no next date.
            m.Timer->CountDownOn(*m_view.TimerView, {});
        }
        auto& reminders = m.Reminders->ScheduledMatchingNotifyDatas;
        m_session += reminders.ObserveCountChanged().Subscribe([this](int) { UpdateNotificationIcon(); });
        // The subscription reports changes in count, so the mark's first state is set by hand.
        UpdateNotificationIcon();
    }
    void UpdateNotificationIcon() const {
        // The notifiers are looked for even when hidden, so that a mark can come back after being
        // off.
        Live(m_view.Object().GetComponentInChildren<UIMainModeNotifiersView>(Inactive::Include))
            ->SetNotification(m.Reminders->IsModeScheduled(Mode()));
    }

    // Declared before m_view, and it must stay so: members are initialized in this order, and
    // m_view is found through MainView. It also keeps the screen alive to which that reference
    // points.
    const Needs m;
    const UIMainModeViewRanked& m_view;
    // Bound to WhileOpen but shorter: it is renewed with each set of data within one opening.
    Period m_session{WhileOpen};
};

}  // namespace

void UseRankedTiles(Container& scene) {
    // The two controllers of a tile share nothing but its name, through which each finds the same
    // view.
    for (const char* tile : kRankedTiles) {
        scene.BindInterfacesTo<UIMainModeControllerRanked>().WithArguments(tile);
        scene.BindInterfacesTo<UIMainModeControllerRankedTimer>().WithArguments(tile);
    }
}

}  // namespace zarn::main_screen

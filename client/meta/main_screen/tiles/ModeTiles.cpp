/*
 * Sets up the mode tiles of the main screen and says what a press on each does. A table gives the
 * name, lock and matching of the tiles that lead to sections, and one controller class serves them
 * all; the PvP tile has its own class, because a press there starts a search. Showing, locking and
 * covering a tile is left to the common base class. Two further controllers work across tiles: one
 * blinks the veils on a change of faction, the other marks the academy when it has unseen
 * missions.
 */
#include "client/meta/main_screen/tiles/ModeTiles.h"

#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/data/SmallModels.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/academy/AcademyMissionsRepository.h"
#include "client/meta/main_screen/MainSection.h"
#include "client/meta/main_screen/tiles/ModeController.h"
#include "client/meta/main_screen/tiles/TileMarks.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/phone/analytics/AnalyticsEventType.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn::main_screen {
namespace {

using Ids = LocalizationStringIds;
using Mode = view::MatchingMode;
using Pack = FeaturePackEffectEnum;

// For modes whose pack and hint are the same on both sides.
constexpr LightOrDark<ModeLock> ForBoth(ModeLock lock) { return {lock, lock}; }

constexpr ModeTile kPvp{"Pvp", ForBoth({Pack::PvPSolo, Ids::PVP_SOLO_NOT_AVAILABLE_HINT}), Mode::Pvp1X1,
                        /*HasMatchingPanel=*/true};

// Each side has its own pack here, so a change of faction alone can open or close the arena.
constexpr LightOrDark<ModeLock> kArenaLock{{Pack::ArenaLight, Ids::ARENA_LIGHT_NOT_AVAILABLE_HINT},
                                           {Pack::ArenaDark, Ids::ARENA_DARK_NOT_AVAILABLE_HINT}};

// Each row becomes one controller in UseModeTiles. "Campaign" has no lock and is open to everyone.
// It shares Mode::Pve with "Academy", so a search for such a battle leaves both uncovered.
// "Training" names no matching and is covered during any. The names must be those of parts in the
// main screen, or building the controller fails.
constexpr std::pair<ModeTile, LocationType> kTilesOfSections[] = {
    {{"Campaign", std::nullopt, Mode::Pve}, LocationType::Mission},
    {{"Arena", kArenaLock, Mode::Arena, /*HasMatchingPanel=*/true}, LocationType::Arena},
    {{"Academy", ForBoth({Pack::Academy, Ids::ACADEMY_NOT_AVAILABLE_HINT}), Mode::Pve},
     LocationType::Academy},
    {{"Training", ForBoth({Pack::Lobby, Ids::LOBBY_NOT_AVAILABLE_HINT})}, LocationType::LobbyList}};

class UIMainModeControllerPvp final : public UIMainModeControllerAbstract {
 public:
    UIMainModeControllerPvp(const std::shared_ptr<UIMainScreenView>& mainScreen,
                            std::shared_ptr<TileServices> services,
                            std::shared_ptr<view::MatchingService> matchingService,
                            std::shared_ptr<AnalyticsAdaptersMediator> analytics)
        : UIMainModeControllerAbstract(kPvp, *mainScreen, std::move(services)),
          m_matchingService(std::move(matchingService)),
          m_analytics(std::move(analytics)) {}

 private:
    // The faction is read at the press, so the battle is for the side selected then.
    void OnPanelButtonClicked() override {
        const auto battle = view::MatchingParams::CreatePvP(/*canBeCancelled=*/true, Faction());
        // No token of this controller is passed on, so closing the main screen does not cancel the
        // search through Cts.
        TaskUtils::HVForget(m_matchingService->MatchForBattleAsync(battle), m_matchingService);
        m_analytics->SendCustomEvent(AnalyticsEventType::Click_6_Menu_Battle);
    }

    const std::shared_ptr<view::MatchingService> m_matchingService;
    const std::shared_ptr<AnalyticsAdaptersMediator> m_analytics;
};

/// For a mode that has a section of its own.
class UIMainModeControllerSection final : public UIMainModeControllerAbstract {
 public:
    UIMainModeControllerSection(ModeTile tile, LocationType section,
                                const std::shared_ptr<UIMainScreenView>& mainScreen,
                                std::shared_ptr<TileServices> services,
                                std::shared_ptr<ScreenDispatcher> screens)
        : UIMainModeControllerAbstract(tile, *mainScreen, std::move(services)),
          m_section(section),
          m_screens(std::move(screens)) {}

 private:
    // Asked on each opening of the main screen. If the dispatcher does not know the section, the
    // base class neither shows the tile nor listens to its button, so GoTo is not called for a
    // location that is not there.
    bool LeadsSomewhere() const override { return m_screens->HasLocation(m_section); }
    void OnPanelButtonClicked() override { m_screens->GoTo({m_section}); }

    const LocationType m_section;
    const std::shared_ptr<ScreenDispatcher> m_screens;
};

/// Other modes may be locked for the other faction, so the veils blink while the tiles change.
class UIMainLockedModesController final : public PlaceController {
 public:
    UIMainLockedModesController(std::shared_ptr<UIMainScreenView> mainView,
                                std::shared_ptr<PersistentSelectedFactionRepository> factions)
        : PlaceController(LocationType::MainScreen),
          m_mainView(std::move(mainView)),
          m_factions(std::move(factions)) {}

 private:
    void OnOpen() override {
        // Skip(1) leaves out the faction already selected on opening; only a real change makes the
        // veils blink. The token comes from this controller, as the animation concerns only its
        // screen.
        WhileOpen += m_factions->SelectedFaction().AsObservable().Skip(1).Subscribe([this](FactionEnum) {
            TaskUtils::HVForgetWithCancelling(m_mainView->BlinkLockedModesAsync(Cts.Token()));
        });
    }

    const std::shared_ptr<UIMainScreenView> m_mainView;
    const std::shared_ptr<PersistentSelectedFactionRepository> m_factions;
};

/// Marks the academy's tile while it is open and has a mission that the player has not looked at.
class UIMainAcademyMarkController final : public PlaceController {
 public:
    UIMainAcademyMarkController(std::shared_ptr<UIMainScreenView> mainView,
                                std::shared_ptr<academy::AcademyMissionsRepository> missions,
                                std::shared_ptr<PersistentMissionsProgressRepository> progress,
                                std::shared_ptr<PersistentAcademyNewSystemRepository> viewed,
                                std::shared_ptr<PersistentFeaturePacksRepository> packs)
        : PlaceController(LocationType::MainScreen),
          m_mainView(std::move(mainView)),
          m_missions(std::move(missions)),
          m_progress(std::move(progress)),
          m_viewed(std::move(viewed)),
          m_packs(std::move(packs)) {}

 private:
    void OnOpen() override {
        // UpdateMark reads all three sources, so it runs only once each of them has data. The
        // mission progress is not among them, because UpdateMark does not read it.
        WhileOpen += SubscribeToAllDataReady([this] { UpdateMark(); }, m_missions, m_viewed, m_packs);
        // What a battle has opened is told only after the way back from it.
        WhileOpen += m_progress->MissionsProgress().ObserveCountChanged().Subscribe([this](int) {
            // A change in progress may come while one of the three sources is still loading. It
            // can be skipped then, since the subscription above updates the mark when they are
            // ready.
            if (DataSourcesUtils::AreReady(m_missions, m_viewed, m_packs)) UpdateMark();
        });
    }
    void UpdateMark() const {
        const auto isNew = [this](const Ref<MissionDescription>& mission) {
            return m_viewed->IsMissionIdNew(mission->Id);
        };
        // While the academy is closed the missions are not looked at and the mark is off. The same
        // holds for an empty list, for which any_of is false.
        const bool hasNew = m_packs->IsFeaturePackEnabled(Pack::Academy) &&
                            std::ranges::any_of(m_missions->GetAvailableMissions(), isNew);
        // The name must match the academy's row in kTilesOfSections, since both look for the same
        // part.
        const SceneObject& tile = PartsNamed<UIMainModeViewBase>(*m_mainView, "Academy").at(0)->Object();
        // The notifiers may be hidden at this moment, hence Inactive::Include. SetNew is called
        // with false too, which takes away a mark set earlier.
        Live(tile.GetComponentInChildren<UIMainModeNotifiersView>(Inactive::Include))->SetNew(hasNew);
    }

    const std::shared_ptr<UIMainScreenView> m_mainView;
    const std::shared_ptr<academy::AcademyMissionsRepository> m_missions;
    const std::shared_ptr<PersistentMissionsProgressRepository> m_progress;
    const std::shared_ptr<PersistentAcademyNewSystemRepository> m_viewed;
    const std::shared_ptr<PersistentFeaturePacksRepository> m_packs;
};

}  // namespace

void UseModeTiles(Container& scene) {
    scene.Bind<TileServices>();
    scene.BindInterfacesTo<UIMainModeControllerPvp>();
    // The same class is bound once per row; the arguments tell the controllers apart, so a new
    // tile with a section needs only a new row.
    for (const auto& [tile, section] : kTilesOfSections)
        scene.BindInterfacesTo<UIMainModeControllerSection>().WithArguments(tile, section);
    UseRankedTiles(scene);
    scene.BindInterfacesTo<UIMainLockedModesController>();
    scene.BindInterfacesTo<UIMainAcademyMarkController>();
}

}  // namespace zarn::main_screen

/*
 * Links the faction switch of the top bar with the stored selection. A press changes the view's
 * display faction first; the controller hears that, asks the repository to change the selection,
 * and sets the view to whatever is selected once the icons have stopped. A change of the selection
 * from elsewhere takes the opposite path and only updates the view. Separately, the location,
 * matching, the talents tab and the feature packs decide whether the switch is visible and can be
 * used.
 */
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/windows/BlockUIService.h"
#include "client/meta/faction/Installer.h"
#include "client/meta/faction/MainSelectedFactionView.h"
#include "client/meta/frame/TopBar.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/talents/TalentsScreen.h"
#include "client/phone/analytics/AnalyticsAdaptersMediator.h"
#include "client/phone/analytics/AnalyticsEventType.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/SceneServices.h"
#include "shared/protocol/economy/FeaturePacks.h"

namespace zarn::faction {
namespace {

using Pack = FeaturePackEffectEnum;

/// Says where the switch is, and lets it change the faction.
class FactionSelectorController final : public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<frame::UIMainDefaultTopBar> TopBar;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
        std::shared_ptr<lobby::LobbyRepository> Lobby;
        std::shared_ptr<talents::TalentsScreenModel> Talents;
        std::shared_ptr<ScreenDispatcher> Screens;
        std::shared_ptr<view::MatchingStateModel> Matching;
        std::shared_ptr<view::MatchingActionsBlocker> Blocker;
        std::shared_ptr<IBlockUIService> BlockUI;
        std::shared_ptr<AnalyticsAdaptersMediator> Analytics;
    };

    explicit FactionSelectorController(Needs needs)
        : m(std::move(needs)), m_view(Shared(m.TopBar->Element<MainSelectedFactionView>())) {}

    void Initialize() override {
        Subscriptions += m.Factions->SelectedFaction().Subscribe([this](FactionEnum) {
            TaskUtils::HVForgetWithCancelling(OnSelectedFactionChangedAsync(Cts.Token()));
        });
        Subscriptions += m_view->Shown.Subscribe([this] { OnSelectorShown(); });
        // The view may have been shown before this subscription, in which case Shown would not
        // tell of it.
        if (m_view->IsActive()) OnSelectorShown();
        const auto update = [this](const auto&) { UpdateVisualState(); };
        Subscriptions += m.Screens->ActiveLocation().Subscribe(update);
        Subscriptions += m.Matching->CurrentMatchingParams.Changes().Subscribe(update);
        Subscriptions += m.Talents->SelectedTab.Changes().Subscribe(update);
        SubscribeToAllDataReady([this] { UpdateVisualState(); }, Cts.Token(), m.Packs);
    }

 private:
    // The subscription to the display faction lives in its own period, so it has to be ended along
    // with the controller.
    void DisposeInternal() override { m_whileShown.End(); }

    void UpdateVisualState() {
        // Packs and location are both needed for an answer. Until then the view stays as it is;
        // the subscriptions in Initialize call again when either arrives.
        if (!m.Packs->IsReady() || m.Screens->ActiveLocation().Value().first == LocationType::Any) return;
        const bool mayChange = m.Packs->IsFeaturePackEnabled(Pack::ChangeFaction);
        m_view->SetSwitchButtonEnabled(mayChange);
        // Matching hides the switch whatever the location. The layout is then not asked at all, so
        // its remembered answer stays unchanged.
        const bool isShown = !m.Matching->CurrentMatchingParams.Value() && IsAvailableByLayout();
        m_view->SetActive(isShown);
        if (isShown) m_view->SetInteractiveFactionSwitcherButton(mayChange);
    }

    // Not a pure question: it also keeps the answer for a waiting window. If the remembered value
    // is false, the first update under such a window returns false and stores true, so a second
    // one returns true.
    bool IsAvailableByLayout() {
        using enum LocationType;
        static constexpr LocationType kLayoutsWhenAvailable[] = {
            MainScreen, Mission, Army, Lobby, LobbyList, Leagues, Arena, Talents, Competition};
        const LocationType location = m.Screens->ActiveLocation().Value().first;
        // A waiting window leaves it as it was, and brings it back if it stays.
        if (location == WaitingWindow) return std::exchange(m_wasPreviousActiveLocationAvailable, true);
        if (location == Arena) return IsAvailableByFeaturePacks(Pack::ArenaLight, Pack::ArenaDark);
        if (location == Talents) return m.Talents->SelectedTab.Value() == talents::TalentsTabs::TalentsList;
        if (location == Lobby && m.Lobby->LastLobbyType == LobbyTypeEnum::TEAM &&
            !IsAvailableByFeaturePacks(Pack::PvPTeamLight, Pack::PvPTeamDark))
            return false;
        m_wasPreviousActiveLocationAvailable = std::ranges::count(kLayoutsWhenAvailable, location) > 0;
        return m_wasPreviousActiveLocationAvailable;
    }
    /// Whether the player has that mode with the other faction, too.
    bool IsAvailableByFeaturePacks(Pack light, Pack dark) const {
        const FactionEnum faction = m.Factions->SelectedFaction().Value();
        if (faction == FactionEnum::DARK) return m.Packs->IsFeaturePackEnabled(light);
        return faction != FactionEnum::LIGHT ||
               (m.Packs->IsFeaturePackEnabled(Pack::ChangeFaction) && m.Packs->IsFeaturePackEnabled(dark));
    }

    void OnSelectorShown() {
        // The old subscription ends before Initialize sets the display faction, and the new one
        // starts after it, so that this is not taken for a press.
        m_whileShown.BeginAnew();
        m_view->Initialize(m.Factions->SelectedFaction().Value());
        m_whileShown += m_view->DisplayFaction().Changes().Subscribe(
            [this](FactionEnum faction) { OnFactionSwitchButtonPressed(faction); });
    }

    void OnFactionSwitchButtonPressed(FactionEnum faction) {
        using enum AnalyticsEventType;
        // Initialize changes the display faction too, but to the one already selected, so it ends
        // here and sends no request.
        if (faction == m.Factions->SelectedFaction().Value() ||
            m.Blocker->CheckIfActionIsBlockedWithFeedback())
            return;
        m.Analytics->SendCustomEvent(faction == FactionEnum::DARK ? Click_15_Menu_Faction_Choose_Dark
                                                                  : Click_16_Menu_Faction_Choose_Light);
        TaskUtils::HVForgetWithCancelling(SwitchTo(faction, Cts.Token()));
    }
    Task<> SwitchTo(FactionEnum faction, CancellationToken token) const {
        co_await m.Factions->TrySetFactionWithNotify(faction);
        // The request does not take the token, so the controller may have been disposed of
        // meanwhile; the view is then left alone.
        token.ThrowIfCancellationRequested();
        // Initialize puts the icons in their places at once, which would cut a running swap short.
        co_await WaitUntil([this] { return !m_view->IsToggleAnimationPlaying(); }, token);
        // The change may have been refused.
        m_view->Initialize(m.Factions->SelectedFaction().Value());
    }

    /// Whoever has changed it: nothing can be pressed until the icons have changed places.
    Task<> OnSelectedFactionChangedAsync(CancellationToken token) const {
        // Without a running animation the change did not come from a press on the switch, so the
        // view is set directly.
        if (!m_view->IsToggleAnimationPlaying()) {
            m_view->Initialize(m.Factions->SelectedFaction().Value());
            co_return;
        }
        // Held by the coroutine, so the block ends when the wait does, also when it is cancelled.
        const Subscription block = m.BlockUI->BlockUI(
            {.Options = GUIWaitingWindowOptions::Hidden, .Depth = GUIManagedWindowDepth::NetworkOrError});
        co_await WaitUntil([this] { return !m_view->IsToggleAnimationPlaying(); }, token);
    }

    // Must stay declared before m_view, whose initializer already reads the top bar from it.
    const Needs m;
    const std::shared_ptr<MainSelectedFactionView> m_view;
    bool m_wasPreviousActiveLocationAvailable = true;
    Period m_whileShown;
};

}  // namespace

void UseFactionSelector(Container& scene) { scene.BindInterfacesTo<FactionSelectorController>(); }

}  // namespace zarn::faction

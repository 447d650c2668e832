/*
 * Keeps one mode tile in step with the selected faction, the feature packs and the matching.
 * Opening the screen shows the tile, sets its first state and subscribes to the three sources,
 * whose changes end in the same few update methods. Locks are looked up for the faction selected
 * at that moment, so nothing about availability is stored here. The subscriptions are gathered in
 * WhileOpen.
 */
#include "client/meta/main_screen/tiles/ModeController.h"

#include "client/app/config/remote/ClientRemoteParams.h"
#include "client/layout/ManualLayout.h"
#include "client/texts/Localization.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/tasks/TaskUtils.h"
#include "platform/scene/SceneServices.h"

namespace zarn::main_screen {

// The part is looked up by the tile's name, and at(0) throws if the main screen has none, so a
// wrong name shows when the controller is built.
UIMainModeControllerAbstract::UIMainModeControllerAbstract(ModeTile tile, const Component& mainScreen,
                                                           std::shared_ptr<TileServices> services)
    : PlaceController(LocationType::MainScreen),
      m_tile(tile),
      m_view(Shared(*PartsNamed<UIMainModeViewBase>(mainScreen, tile.Name).at(0))),
      m_services(std::move(services)) {}

void UIMainModeControllerAbstract::OnOpen() {
    // Leaving here also skips the subscriptions, so a tile that leads nowhere reacts to nothing.
    if (!LeadsSomewhere()) return;
    m_view->Show();
    RecalculateLayoutsAround(m_view->Object());
    m_view->SetFaction(Faction());
    Localize();

    view::MatchingStateModel& matching = *m_services->Matching;
    // The present faction was applied above; Skip(1) drops it, so that opening the screen does not
    // start a fade.
    WhileOpen +=
        m_services->Factions->SelectedFaction().AsObservable().Skip(1).Subscribe([this](FactionEnum faction) {
            TaskUtils::HVForgetWithCancelling(OnFactionChangedAsync(faction, Cts.Token()));
        });
    WhileOpen += SubscribeToAllDataReady([this] { UpdateAvailability(); }, m_services->Packs);
    WhileOpen += m_view->Button().OnSinglePressEvent.Subscribe([this] { OnPanelButtonClicked(); });
    WhileOpen += matching.CurrentMatchingParams.Subscribe(
        [this](const auto& current) { OnMatchingStateChanged(current); });
    WhileOpen += matching.ReceivedBattleStartTime.Subscribe(
        [this](DateTime) { m_view->SetMatchingPanelVisible(false); });
}

void UIMainModeControllerAbstract::Localize() {
    m_view->SetMatchingTitleText(Localized(LocalizationStringIds::ENEMY_FINDING));
}

// A tile without a lock is open at once. One with a lock counts as closed until the packs are
// ready.
bool UIMainModeControllerAbstract::IsModeFeaturePackEnabled() const {
    const PersistentFeaturePacksRepository& packs = *m_services->Packs;
    return !m_tile.Lock ||
           (packs.IsReady() && packs.IsFeaturePackEnabled(m_tile.Lock->Of(Faction()).FeaturePack));
}

void UIMainModeControllerAbstract::UpdateAvailability() const {
    m_view->SetAvailable(IsModeFeaturePackEnabled());
    UpdateButtonInteractivity();
}

void UIMainModeControllerAbstract::UpdateButtonInteractivity() const {
    // The lock goes before the matching, so a closed mode gives its own hint even during a search.
    // Lock has a value here, since a tile without one is always enabled.
    if (!IsModeFeaturePackEnabled())
        return GUIUtils::SetButtonInteractive(m_view->Button(), false, m_tile.Lock->Of(Faction()).Hint);
    const auto& matching = m_services->Matching->CurrentMatchingParams.Value();
    // A second press on the same mode has what it wants.
    const bool isOwn = matching && matching->MatchingMode == m_tile.OwnMatching;
    // A running matching disables the button on its own tile as well; only the hint differs.
    GUIUtils::SetButtonInteractive(m_view->Button(), !matching,
                                   isOwn ? LocalizationStringIds::ENEMY_FINDING
                                         : LocalizationStringIds::THIS_ACTION_IS_UNAVAILABLE_DURING_MATCHING);
}

void UIMainModeControllerAbstract::OnMatchingStateChanged(
    const std::optional<view::MatchingParams>& matching) const {
    UpdateButtonInteractivity();
    // A tile without OwnMatching, such as "Training", equals no mode and is covered during every
    // matching.
    const bool isOwn = matching && matching->MatchingMode == m_tile.OwnMatching;
    const bool isInBackground =
        m_services->RemoteParams->GetValueBool(ClientRemoteParameters::Matching_UseBackgroundMatching, false);
    const bool isSearching = isOwn && !m_services->Matching->IsWaitWhileBattleStart();
    m_view->SetDisabledOverlayVisible(matching && !isOwn);
    m_view->SetMatchingPanelVisible(m_tile.HasMatchingPanel && isSearching && isInBackground);
}

// The button follows the new faction at once, but the art and the parts that depend on the lock
// change between the two fades, while the tile is invisible.
Task<> UIMainModeControllerAbstract::OnFactionChangedAsync(FactionEnum faction, CancellationToken token) {
    UpdateButtonInteractivity();
    co_await m_view->DoModePanelFadeAsync(0, token);
    m_view->SetFaction(faction);
    UpdateAvailability();
    co_await m_view->DoModePanelFadeAsync(1, token);
}

}  // namespace zarn::main_screen

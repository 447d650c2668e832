#pragma once
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/account/SelectedFactionRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/gui/layers/UILayer.h"
#include "client/meta/main_screen/tiles/ModeViews.h"
#include "client/texts/Localizators.h"

namespace zarn::main_screen {

/// What opens a mode to the player, and what they are told until then.
struct ModeLock {
    FeaturePackEffectEnum FeaturePack;
    LocalizationStringIds Hint;
};

struct ModeTile {
    /// Of its part in the main screen.
    const char* Name;
    std::optional<LightOrDark<ModeLock>> Lock = {};
    /// During any other matching the tile is covered.
    std::optional<view::MatchingMode> OwnMatching = {};
    /// Whether it shows its own matching.
    bool HasMatchingPanel = false;
};

struct TileServices {
    TileServices(std::shared_ptr<PersistentSelectedFactionRepository> factions,
                 std::shared_ptr<PersistentFeaturePacksRepository> packs,
                 std::shared_ptr<view::MatchingStateModel> matching,
                 std::shared_ptr<ClientRemoteParams> remoteParams)
        : Factions(std::move(factions)),
          Packs(std::move(packs)),
          Matching(std::move(matching)),
          RemoteParams(std::move(remoteParams)) {}

    const std::shared_ptr<PersistentSelectedFactionRepository> Factions;
    const std::shared_ptr<PersistentFeaturePacksRepository> Packs;
    const std::shared_ptr<view::MatchingStateModel> Matching;
    const std::shared_ptr<ClientRemoteParams> RemoteParams;
};

/// Keeps a tile in step with the faction, the feature packs and the matching while the main screen is open. A
/// derived class says what a press does.
class UIMainModeControllerAbstract : public PlaceController, public ILocalizable {
 public:
    using Interfaces = Types<IController, ILocalizable>;

    void Localize() final;

 protected:
    UIMainModeControllerAbstract(ModeTile tile, const Component& mainScreen,
                                 std::shared_ptr<TileServices> services);

    /// Only while the mode is open to the player, and no matching runs.
    virtual void OnPanelButtonClicked() = 0;
    /// A tile that leads nowhere is not shown.
    virtual bool LeadsSomewhere() const { return true; }
    FactionEnum Faction() const { return m_services->Factions->SelectedFaction().Value(); }

 private:
    void OnOpen() final;
    bool IsModeFeaturePackEnabled() const;
    void UpdateAvailability() const;
    void UpdateButtonInteractivity() const;
    void OnMatchingStateChanged(const std::optional<view::MatchingParams>& matching) const;
    Task<> OnFactionChangedAsync(FactionEnum faction, CancellationToken token);

    const ModeTile m_tile;
    const std::shared_ptr<UIMainModeViewBase> m_view;
    const std::shared_ptr<TileServices> m_services;
};

}  // namespace zarn::main_screen

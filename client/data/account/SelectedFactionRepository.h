#pragma once
#include "client/app/config/Setting.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

enum class FeaturePackEffectEnum : int;
class PersistentFeaturePacksRepository;

/// The one of the player's two armies that the screens show and that goes into battle. The device remembers
/// it.
class PersistentSelectedFactionRepository final {
 public:
    /// Answers whether the faction may become that one.
    using SelectHandler = std::function<Task<bool>(FactionEnum)>;

    PersistentSelectedFactionRepository(std::shared_ptr<PersistentFeaturePacksRepository> packs,
                                        const std::shared_ptr<ClientPrefs>& prefs)
        : m_featurePacksRepository(std::move(packs)),
          m_selectedFaction(prefs, PrefKeysI::CurrentFaction, FactionEnum::LIGHT, &CanBeShown) {}

    IReadOnlyReactiveProperty<FactionEnum>& SelectedFaction() const { return m_selectedFaction; }
    /// Does not ask the handler. Subscribers hear of it as of any change.
    void ForceSetFactionWithoutNotify(FactionEnum faction);
    Task<> TrySetFactionWithNotify(FactionEnum faction);
    /// Null for none.
    void SetFactionSelectHandler(SelectHandler handler) { m_factionSelectHandler = std::move(handler); }

    /// Begins to switch away from a faction that lacks its pack for a mode, and says whether it has.
    bool IsFactionChangedDueToFeaturePacks(FeaturePackEffectEnum light, FeaturePackEffectEnum dark);

 private:
    static bool CanBeShown(FactionEnum faction) {
        return faction == FactionEnum::LIGHT || faction == FactionEnum::DARK;
    }
    FactionEnum FactionWithPack(FeaturePackEffectEnum light, FeaturePackEffectEnum dark) const;

    const std::shared_ptr<PersistentFeaturePacksRepository> m_featurePacksRepository;
    Setting<FactionEnum> m_selectedFaction;
    SelectHandler m_factionSelectHandler;
};

}  // namespace zarn

#pragma once
#include "platform/injection/Lifecycle.h"
#include "platform/reactive/ReactiveProperty.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

class ClientPrefs;
enum class FeaturePackEffectEnum : int;
class PersistentFeaturePacksRepository;

/// The one of the player's two armies that the screens show and that goes into battle. The device remembers
/// it.
class PersistentSelectedFactionRepository final : public IInitializable {
 public:
    /// Answers whether the faction may become that one.
    using SelectHandler = std::function<Task<bool>(FactionEnum)>;

    PersistentSelectedFactionRepository(std::shared_ptr<PersistentFeaturePacksRepository> packs,
                                        std::shared_ptr<ClientPrefs> prefs)
        : m_featurePacksRepository(std::move(packs)), m_clientPrefsService(std::move(prefs)) {}
    void Initialize() override;

    IReadOnlyReactiveProperty<FactionEnum>& SelectedFaction() const { return m_selectedFaction; }
    /// Does not ask the handler. Subscribers hear of it as of any change.
    void ForceSetFactionWithoutNotify(FactionEnum faction);
    Task<> TrySetFactionWithNotify(FactionEnum faction);
    /// Null for none.
    void SetFactionSelectHandler(SelectHandler handler) { m_factionSelectHandler = std::move(handler); }

    /// Begins to switch away from a faction that lacks its pack for a mode, and says whether it has.
    bool IsFactionChangedDueToFeaturePacks(FeaturePackEffectEnum light, FeaturePackEffectEnum dark);

 private:
    FactionEnum FactionWithPack(FeaturePackEffectEnum light, FeaturePackEffectEnum dark) const;

    const std::shared_ptr<PersistentFeaturePacksRepository> m_featurePacksRepository;
    const std::shared_ptr<ClientPrefs> m_clientPrefsService;
    ReactiveProperty<FactionEnum> m_selectedFaction{FactionEnum::LIGHT};
    SelectHandler m_factionSelectHandler;
};

}  // namespace zarn

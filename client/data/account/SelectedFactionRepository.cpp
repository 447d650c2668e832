/*
 * Holds the selected faction and decides when it may change. A polite change asks the select
 * handler first and ends in the forced setter, which stores the value; the check for feature packs
 * picks a faction and starts such a polite change.
 */
#include "client/data/account/SelectedFactionRepository.h"

#include "client/data/shop/FeaturePacksRepository.h"
#include "core/tasks/TaskUtils.h"

namespace zarn {

using enum FactionEnum;

void PersistentSelectedFactionRepository::ForceSetFactionWithoutNotify(FactionEnum faction) {
    HVLogger::InfoFmt("{0}::{1}::change faction to {2}", "PersistentSelectedFactionRepository",
                      "ForceSetFactionWithoutNotify", faction);
    m_selectedFaction = faction;
}

Task<> PersistentSelectedFactionRepository::TrySetFactionWithNotify(FactionEnum faction) {
    if (faction == m_selectedFaction.Value()) co_return;
    // The copy keeps the handler alive during the await, even if another one is set meanwhile.
    // Without a handler the change goes ahead.
    const SelectHandler agrees = m_factionSelectHandler;
    if (!agrees || co_await agrees(faction)) ForceSetFactionWithoutNotify(faction);
}

bool PersistentSelectedFactionRepository::IsFactionChangedDueToFeaturePacks(FeaturePackEffectEnum light,
                                                                            FeaturePackEffectEnum dark) {
    const FactionEnum wanted = FactionWithPack(light, dark);
    if (wanted == m_selectedFaction.Value()) return false;
    // Not awaited, so true means that the switch has begun; the handler may still refuse it.
    TaskUtils::HVForget(TrySetFactionWithNotify(wanted));
    return true;
}

FactionEnum PersistentSelectedFactionRepository::FactionWithPack(FeaturePackEffectEnum light,
                                                                 FeaturePackEffectEnum dark) const {
    const auto has = [this](FeaturePackEffectEnum pack) {
        return m_featurePacksRepository->IsFeaturePackEnabled(pack);
    };
    // The selected faction stays if its pack is enabled.
    if (m_selectedFaction.Value() == DARK) return has(dark) ? DARK : LIGHT;
    if (has(light)) return LIGHT;
    if (m_selectedFaction.Value() == LIGHT || has(dark)) return DARK;
    throw HVException(
        "PersistentSelectedFactionRepository.IsFactionChangedDueToFeaturePacks:: No any faction feature "
        "packs available");
}

}  // namespace zarn

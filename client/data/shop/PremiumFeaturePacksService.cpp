/*
 * Works out what the premium pack contains from the dictionary of pack types. The premium type's
 * EffectValue holds the ids of the packs that come with it; each id is looked up, and a pack whose
 * feature is switched off is left out. Nothing is cached here, so each call reads the rules and
 * the toggles again.
 */
#include "client/data/shop/PremiumFeaturePacksService.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/ParamNames.h"

namespace zarn {

using Effect = FeaturePackEffectEnum;

std::vector<Ref<FeaturePackType>> PremiumFeaturePacksService::GetPremiumFeaturePacks() const {
    const Ref<FeaturePackType> premium = FindPremium();
    if (!premium) return {};
    std::vector<Ref<FeaturePackType>> packs;
    // With {2, 99, 1} and no type 99, the result is packs 2 and 1 in that order, and 99 is logged.
    for (const int id : premium->EffectValue) {
        const Ref<FeaturePackType> pack = TryGetFeaturePackType(id);
        if (pack && !IsPackUnsupported(*pack)) packs.push_back(pack);
    }
    return packs;
}

std::optional<Array<int>> PremiumFeaturePacksService::TryGetEffectValueInFeaturePackInPremium(
    Effect effect) const {
    // Searches the filtered list, so a pack that is switched off gives nullopt just like one that
    // premium lacks.
    for (const Ref<FeaturePackType>& pack : GetPremiumFeaturePacks()) {
        if (pack->EffectType == effect) return pack->EffectValue;
    }
    return std::nullopt;
}

Ref<FeaturePackType> PremiumFeaturePacksService::FindPremium() const {
    for (const auto& [id, type] : m_types->FeaturePackTypes()) {
        if (type->EffectType == Effect::Premium) return type;
    }
    HVLogger::Error("PremiumFeaturePacksService.GetPremiumFeaturePacks::Not found Premium FeaturePackType!");
    return nullptr;
}

Ref<FeaturePackType> PremiumFeaturePacksService::TryGetFeaturePackType(int id) const {
    if (const Ref<FeaturePackType>* type = m_types->FeaturePackTypes().Find(id)) return *type;
    HVLogger::Error("PremiumFeaturePacksService.TryGetFeaturePackType::Not found FeaturePackType!",
                    {{CEParamNameI::FeaturePackTypeId, id}});
    return nullptr;
}

bool PremiumFeaturePacksService::IsPackUnsupported(const FeaturePackType& pack) const {
    constexpr std::pair<Effect, CommonFeature> kNeeds[] = {
        {Effect::PremiumQuests, CommonFeature::PREMIUM_QUESTS},
        {Effect::ArenaPointsBonus, CommonFeature::PREMIUM_ARENA_BONUS},
        {Effect::BattleChestsMultiplier, CommonFeature::PREMIUM_CHESTS_MULTIPLIER}};
    // An effect without a row in kNeeds depends on no toggle and always passes.
    return std::ranges::any_of(kNeeds, [&](const auto& need) {
        return need.first == pack.EffectType && !m_features->IsFeatureEnabled(need.second);
    });
}

}  // namespace zarn

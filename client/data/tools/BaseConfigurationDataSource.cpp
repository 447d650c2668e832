/*
 * Cuts one whole configuration into the separate dictionaries that the data sources take, and
 * fills each source unfiltered. The helper functions pick the fields of one dictionary each; the
 * upgrade levels alone are rearranged on the way. The constructor must fill the battle source
 * before it builds the meta dictionary, because the owners of the upgrade levels are looked up
 * there. A reset of the whole passes on to the parts.
 */
#include "client/data/tools/BaseConfigurationDataSource.h"

#include <algorithm>

#include "core/collections/DictionaryUtils.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn {
namespace {

Ref<BattleDictionary> BattleOf(const BaseConfiguration& rules) {
    const auto battle = New<BattleDictionary>();
    battle->UnitTypes = rules.UnitTypes;
    battle->BuildingTypes = rules.BuildingTypes;
    battle->Scrolls = rules.Scrolls;
    battle->Peasants = rules.Peasants;
    battle->HeroParam = rules.HeroParam;
    battle->Batteries = rules.Batteries;
    return battle;
}

Ref<Entity> OwnerOf(const UpgradeLevel& level, const BattleDictionaryDataSource& entities) {
    // OwnerId means nothing without Type, which tells in which dictionary to look it up.
    switch (level.Type) {
        case UpgradeTypeEnum::UNIT:
            return GetValueEx(entities.UnitTypesDictionary(), level.OwnerId);
        case UpgradeTypeEnum::BUILDING:
            return GetValueEx(entities.BuildingTypesDictionary(), level.OwnerId);
        case UpgradeTypeEnum::SCROLL:
            return GetValueEx(entities.ScrollTypesDictionary(), level.OwnerId);
    }
    // Reached for an upgrade type that has no case above; the construction of the whole source
    // then fails.
    throw ArgumentOutOfRangeException("upgradeLevel");
}

/// The owners in the order in which they first appear, and the levels of each from the lowest.
List<Ref<UpgradeLevel>> SortedUpgrades(const BaseConfiguration& rules,
                                       const BattleDictionaryDataSource& entities) {
    Map<Ref<Entity>, List<Ref<UpgradeLevel>>> byOwner;
    for (const Ref<UpgradeLevel>& level : rules.Upgrades) {
        DictionaryUtils::AddToInnerList(byOwner, OwnerOf(*level, entities), level);
    }
    List<Ref<UpgradeLevel>> sorted{Present};
    for (auto [owner, levels] : byOwner) {
        // Levels that come as unit 2, building 1, unit 1 leave as unit 1, unit 2, building 1. The
        // stable sort keeps records of the same level in the order of the configuration.
        std::ranges::stable_sort(levels, {}, [](const Ref<UpgradeLevel>& level) { return level->Level; });
        for (const Ref<UpgradeLevel>& level : levels) sorted.Add(level);
    }
    return sorted;
}

Ref<MetaDictionary> MetaOf(const BaseConfiguration& rules, const BattleDictionaryDataSource& entities) {
    const auto meta = New<MetaDictionary>();
    meta->CardTypes = rules.CardTypes;
    meta->ChestTypes = rules.ChestTypes;
    meta->AvatarElements = rules.AvatarElements;
    meta->Leagues = rules.Leagues;
    meta->Divisions = rules.Divisions;
    meta->VPRSteps = rules.VPRSteps;
    meta->UniversalRewards = rules.UniversalRewards;
    meta->UniversalRewardItems = rules.UniversalRewardItems;
    meta->UpgradeLevels = SortedUpgrades(rules, entities);
    meta->Locales = rules.Locales;
    meta->TriggerTypes = rules.TriggerTypes;
    meta->FeaturePackTypes = rules.FeaturePackTypes;
    meta->EntranceRewards = rules.EntranceRewards;
    return meta;
}

Ref<EquipDictionary> EquipmentOf(const BaseConfiguration& rules) {
    const auto equipment = New<EquipDictionary>();
    equipment->EquipmentActions = rules.EquipmentActions;
    equipment->EquipmentLevelSets = rules.EquipmentLevelSets;
    equipment->EquipmentLevelTypes = rules.EquipmentLevelTypes;
    return equipment;
}

Ref<MissionDictionary> MissionsOf(const BaseConfiguration& rules) {
    const auto missions = New<MissionDictionary>();
    missions->Missions = rules.Missions;
    missions->Maps = rules.Maps;
    missions->Chapters = rules.Chapters;
    missions->PointsParams = rules.PointsParams;
    return missions;
}

Ref<ShopDictionary> ShopOf(const BaseConfiguration& rules) {
    const auto shop = New<ShopDictionary>();
    shop->Currencies = rules.Currencies;
    shop->ShopGroups = rules.ShopGroups;
    shop->Goods = rules.Goods;
    return shop;
}

Ref<TalentsDictionary> TalentsOf(const BaseConfiguration& rules) {
    const auto talents = New<TalentsDictionary>();
    talents->TalentTypes = rules.TalentTypes;
    talents->Milestones = rules.Milestones;
    talents->MilestoneElements = rules.MilestoneElements;
    return talents;
}

}  // namespace

// The base class gets a callback to ResetParts. The parts are members and come to life after the
// base, so the callback must not run while the base is still being constructed.
BaseConfigurationDataSource::BaseConfigurationDataSource(Ref<zarn::BaseConfiguration> baseConfiguration)
    : IDeltaFieldsDataSource(std::move(baseConfiguration), {.OnPostReset = [this] { ResetParts(); }}) {
    Entities->SetUnfilteredData(BattleOf(*m_rules));
    Meta->SetUnfilteredData(MetaOf(*m_rules, *Entities));
    Equipment->SetUnfilteredData(EquipmentOf(*m_rules));
    Missions->SetUnfilteredData(MissionsOf(*m_rules));
    Shop->SetUnfilteredData(ShopOf(*m_rules));
    Talents->SetUnfilteredData(TalentsOf(*m_rules));
    // Upgrades was made over Entities and Meta, so it is started when both have their data.
    Upgrades->Initialize();
    // Comes last, so that a reader who waits for readiness finds the parts filled.
    SetDataReady();
}

void BaseConfigurationDataSource::ResetParts() {
    // A controller made for this one call resets the seven parts together. Upgrades is among them
    // because it draws on two of the others.
    AsyncDataSourcesResetController({Entities, Meta, Equipment, Missions, Shop, Talents, Upgrades})
        .ResetAllAsyncDataSources();
}

}  // namespace zarn

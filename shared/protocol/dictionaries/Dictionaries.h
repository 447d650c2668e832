#pragma once
#include "shared/wire/records/Record.h"

// The files of rule data that the server publishes: each is one of these records.

namespace zarn::inline battle {
struct AbilityType;
struct AdventureStageType;
struct AuraType;
struct Battery;
struct BuffType;
struct BuildingLevelType;
struct BuildingType;
struct CorpseType;
struct FlagType;
struct Fraction;
struct HeroParam;
struct MineType;
struct PeasantType;
struct ResourceSet;
struct RushInfo;
struct ScrollType;
struct UnitStateType;
struct UnitType;
struct WeaponType;
}  // namespace zarn::inline battle

namespace zarn::inline script {
struct GAI;
}

namespace zarn {

struct AvatarElement;
struct BattleType;
struct CardType;
struct Chapter;
struct ChestItem;
struct ChestType;
struct Currency;
struct Division;
struct EntranceReward;
struct EquipmentActions;
struct EquipmentLevelSet;
struct EquipmentLevelType;
struct FeaturePackType;
struct Goods;
struct HolmvikLocale;
struct League;
struct MainScreenQuestType;
struct MapDescription;
struct MedalType;
struct Milestone;
struct MilestoneElement;
struct MissionDescription;
struct MissionTriggerType;
struct OfferDailySlot;
struct OfferPrices;
struct PointsParams;
struct PrizeScaleType;
struct PrizeStepType;
struct QuestGroupType;
struct QuestType;
struct RefundPrice;
struct SalePreset;
struct ShopGroup;
struct Stub;
struct TalentType;
struct TriggerType;
struct UniversalReward;
struct UniversalRewardItem;
struct UpgradeLevel;
struct UpgradeQuestTemplate;
struct VPRStep;
struct VisualRatingType;

struct BattleDictionary : IObject {
    RECORD_CLASS(BattleDictionary)
    List<Ref<UnitType>> UnitTypes;
    List<Ref<UnitStateType>> UnitStateTypes;
    List<Ref<BuildingType>> BuildingTypes;
    List<Ref<BuildingLevelType>> BuildingLevelTypes;
    List<Ref<WeaponType>> WeaponTypes;
    List<Ref<MineType>> Mines;
    List<Ref<CorpseType>> Corpses;
    List<Ref<Fraction>> Fractions;
    List<Ref<PeasantType>> Peasants;
    List<Ref<FlagType>> Flags;
    List<Ref<BuffType>> Buffs;
    List<Ref<AuraType>> Auras;
    List<Ref<AbilityType>> AbilityTypes;
    List<Ref<AdventureStageType>> AdventureStages;
    List<Ref<zarn::HeroParam>> HeroParam;
    List<Ref<ScrollType>> Scrolls;
    List<Ref<Battery>> Batteries;
    List<Ref<RushInfo>> Rushes;
    List<Ref<ResourceSet>> ResourceSets;
};

struct MissionDictionary : IObject {
    RECORD_CLASS(MissionDictionary)
    List<Ref<MissionDescription>> Missions;
    List<Ref<MapDescription>> Maps;
    List<Ref<Chapter>> Chapters;
    List<Ref<BattleType>> BattleTypes;
    List<Ref<VisualRatingType>> VisualRatingTypes;
    List<Ref<MissionTriggerType>> MissionTriggerTypes;
    List<Ref<zarn::PointsParams>> PointsParams;
};

/// What the client needs outside battles.
struct MetaDictionary : IObject {
    RECORD_CLASS(MetaDictionary)
    List<Ref<CardType>> CardTypes;
    List<Ref<ChestType>> ChestTypes;
    List<Ref<ChestItem>> ChestItems;
    List<Ref<AvatarElement>> AvatarElements;
    List<Ref<League>> Leagues;
    List<Ref<Division>> Divisions;
    List<Ref<VPRStep>> VPRSteps;
    List<Ref<UniversalReward>> UniversalRewards;
    List<Ref<UniversalRewardItem>> UniversalRewardItems;
    List<Ref<UpgradeLevel>> UpgradeLevels;
    List<Ref<HolmvikLocale>> Locales;
    List<Ref<MedalType>> MedalTypes;
    List<Ref<TriggerType>> TriggerTypes;
    List<Ref<FeaturePackType>> FeaturePackTypes;
    List<Ref<EntranceReward>> EntranceRewards;

    // Kept for their places on the wire: the other dictionaries carry these tables
    List<Ref<Stub>> Currencies;
    List<Ref<Stub>> ShopGroups;
    List<Ref<Stub>> Goods;
    List<Ref<Stub>> OfferDailySlots;
    List<Ref<Stub>> OfferPrices;
    List<Ref<Stub>> BattleTypes;
    List<Ref<Stub>> EquipmentActions;
    List<Ref<Stub>> EquipmentLevelSets;
    List<Ref<Stub>> EquipmentLevelTypes;
    List<Ref<Stub>> PrizeScaleTypes;
    List<Ref<Stub>> PrizeStepTypes;
    List<Ref<Stub>> QuestTypes;
    List<Ref<Stub>> QuestGroupTypes;
};

struct QuestDictionary : IObject {
    RECORD_CLASS(QuestDictionary)
    List<Ref<PrizeScaleType>> PrizeScaleTypes;
    List<Ref<PrizeStepType>> PrizeStepTypes;
    List<Ref<QuestType>> QuestTypes;
    List<Ref<QuestGroupType>> QuestGroupTypes;
    List<Ref<MainScreenQuestType>> MainScreenQuestTypes;
    List<Ref<UpgradeQuestTemplate>> UpgradeQuestTemplates;
};

struct ShopDictionary : IObject {
    RECORD_CLASS(ShopDictionary)
    List<Ref<Currency>> Currencies;
    List<Ref<ShopGroup>> ShopGroups;
    List<Ref<zarn::Goods>> Goods;
    List<Ref<OfferDailySlot>> OfferDailySlots;
    List<Ref<zarn::OfferPrices>> OfferPrices;
    List<Ref<RefundPrice>> RefundPrices;
};

struct SalePresetDictionary : IObject {
    RECORD_CLASS(SalePresetDictionary)
    List<Ref<SalePreset>> SalePresets;
};

struct TalentsDictionary : IObject {
    RECORD_CLASS(TalentsDictionary)
    List<Ref<Milestone>> Milestones;
    List<Ref<MilestoneElement>> MilestoneElements;
    List<Ref<TalentType>> TalentTypes;
};

struct EquipDictionary : IObject {
    RECORD_CLASS(EquipDictionary)
    List<Ref<zarn::EquipmentActions>> EquipmentActions;
    List<Ref<EquipmentLevelSet>> EquipmentLevelSets;
    List<Ref<EquipmentLevelType>> EquipmentLevelTypes;
};

/// Maps and scripts of battles, for the debug tools.
struct MapDictionary : IObject {
    RECORD_CLASS(MapDictionary)
    Array<std::int8_t> BattleMaps;
    Map<int, Ref<GAI>> GaiMapByMissionId;
    Map<Text, Ref<GAI>> GaiMapByName;
    Grid<std::int8_t> MiscData;  // the tables that a battle computes with
    Grid<int> MintData;
};

}  // namespace zarn

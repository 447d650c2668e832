#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::inline battle {
struct AbilityType;
struct AdventureStageType;
struct AuraType;
struct Battery;
struct BoostType;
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
struct TroopType;
struct UnitStateType;
struct UnitType;
struct WeaponType;
}  // namespace zarn::inline battle

namespace zarn {

struct AvatarElement;
struct BattleType;
struct CardType;
struct Chapter;
struct ChestItem;
struct ChestType;
struct Country;
struct Currency;
struct DeltaBuildingFieldValue;
struct DeltaFeatureFieldValue;
struct DeltaFieldGroup;
struct DeltaFieldTemplate;
struct DeltaScrollFieldValue;
struct DeltaUnitFieldValue;
struct Division;
struct EntranceReward;
struct EquipmentActions;
struct EquipmentFieldValue;
struct EquipmentLevelSet;
struct EquipmentLevelType;
struct FeatureHint;
struct FeaturePackType;
struct Goal;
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
struct ProfileRank;
struct QuestGroupType;
struct QuestType;
struct RefundPrice;
struct SalePreset;
struct ShopGroup;
struct TalentType;
struct Template;
struct TemplateByFieldName;
struct TriggerType;
struct UniversalReward;
struct UniversalRewardItem;
struct UpgradeLevel;
struct UpgradeQuestTemplate;
struct VPRStep;
struct VisualRatingType;

/// All rule tables in one record, as editors and tests load them.
struct BaseConfiguration : IObject {
    RECORD_CLASS(BaseConfiguration)

    // Battles
    List<Ref<UnitType>> UnitTypes;
    List<Ref<UnitStateType>> UnitStateTypes;
    List<Ref<BuildingType>> BuildingTypes;
    List<Ref<BuildingLevelType>> BuildingLevelTypes;
    List<Ref<WeaponType>> WeaponTypes;
    List<Ref<MineType>> Mines;
    List<Ref<CorpseType>> Corpses;
    List<Ref<PeasantType>> Peasants;
    List<Ref<Fraction>> Fractions;
    List<Ref<ScrollType>> Scrolls;
    List<Ref<FlagType>> Flags;
    List<Ref<BuffType>> Buffs;
    List<Ref<AuraType>> Auras;
    List<Ref<AbilityType>> AbilityTypes;
    List<Ref<zarn::HeroParam>> HeroParam;
    List<Ref<AdventureStageType>> AdventureStages;
    List<Ref<RushInfo>> Rushes;
    List<Ref<ResourceSet>> ResourceSets;
    List<Ref<BoostType>> Boosts;
    List<Ref<TroopType>> Troops;

    // Missions
    List<Ref<MapDescription>> Maps;
    List<Ref<MissionDescription>> Missions;
    List<Ref<Chapter>> Chapters;
    List<Ref<Goal>> Goals;
    List<Ref<BattleType>> BattleTypes;
    List<Ref<VisualRatingType>> VisualRatingTypes;
    List<Ref<MissionTriggerType>> MissionTriggerTypes;
    List<Ref<zarn::PointsParams>> PointsParams;

    // Upgrades and equipment
    List<Ref<UpgradeLevel>> Upgrades;
    List<Ref<zarn::EquipmentActions>> EquipmentActions;
    List<Ref<EquipmentLevelSet>> EquipmentLevelSets;
    List<Ref<EquipmentLevelType>> EquipmentLevelTypes;
    List<Ref<EquipmentFieldValue>> EquipmentFieldValues;
    List<Ref<Battery>> Batteries;
    List<Ref<TalentType>> TalentTypes;
    List<Ref<Milestone>> Milestones;
    List<Ref<MilestoneElement>> MilestoneElements;

    // How the values of upgrades are shown
    List<Ref<DeltaFieldGroup>> DeltaFieldGroups;
    List<Ref<DeltaFieldTemplate>> DeltaFieldTemplates;
    List<Ref<TemplateByFieldName>> TemplateByFieldNames;
    List<Ref<DeltaUnitFieldValue>> UnitDeltaFieldValues;
    List<Ref<DeltaBuildingFieldValue>> BuildingDeltaFieldValues;
    List<Ref<DeltaScrollFieldValue>> DeltaScrollFieldValues;
    List<Ref<DeltaFeatureFieldValue>> DeltaFeatureFieldValues;
    List<Ref<FeatureHint>> FeatureHints;

    // The shop
    List<Ref<Currency>> Currencies;
    List<Ref<zarn::Goods>> Goods;
    List<Ref<ShopGroup>> ShopGroups;
    List<Ref<SalePreset>> SalePresets;
    List<Ref<OfferDailySlot>> OfferDailySlots;
    List<Ref<zarn::OfferPrices>> OfferPrices;
    List<Ref<RefundPrice>> RefundPrices;
    List<Ref<FeaturePackType>> FeaturePackTypes;
    List<Ref<CardType>> CardTypes;

    // Quests and rewards
    List<Ref<QuestType>> QuestTypes;
    List<Ref<QuestGroupType>> QuestGroupTypes;
    List<Ref<MainScreenQuestType>> MainScreenQuestTypes;
    List<Ref<UpgradeQuestTemplate>> UpgradeQuestTemplates;
    List<Ref<PrizeScaleType>> PrizeScaleTypes;
    List<Ref<PrizeStepType>> PrizeStepTypes;
    List<Ref<UniversalReward>> UniversalRewards;
    List<Ref<UniversalRewardItem>> UniversalRewardItems;
    List<Ref<ChestType>> ChestTypes;
    List<Ref<ChestItem>> ChestItems;
    List<Ref<EntranceReward>> EntranceRewards;
    List<Ref<TriggerType>> TriggerTypes;

    // Players
    List<Ref<League>> Leagues;
    List<Ref<Division>> Divisions;
    List<Ref<VPRStep>> VPRSteps;
    List<Ref<ProfileRank>> ProfileRanks;
    List<Ref<MedalType>> MedalTypes;
    List<Ref<AvatarElement>> AvatarElements;
    List<Ref<Template>> Templates;

    // Languages
    List<Ref<Country>> Countries;
    List<Ref<HolmvikLocale>> Locales;
    LocaleEngineEnum DefaultClientLocale{};
};

}  // namespace zarn

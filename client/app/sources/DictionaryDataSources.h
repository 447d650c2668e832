#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/app/sources/AvailableLocalesDataSource.h"
#include "shared/protocol/dictionaries/Dictionaries.h"

// The rules, as the logon has downloaded them, with tables to look things up in. Nothing here asks whether it
// is ready: until the first logon all is empty, and during a later one it is what it was.

namespace zarn {

enum class AvatarTypeEnum : int;
class PersistentFeatureToggleRepository;

template <class T>
using ById = Map<int, Ref<T>>;

/// Throws ArgumentException for an id that stands there twice.
template <class T>
ById<T> IndexById(const List<Ref<T>>& records) {
    ById<T> table{Present};
    for (const Ref<T>& record : records) table.Add(record->Id, record);
    return table;
}

template <class T>
class AbstractDictionaryDataSource : public IAsyncDataSource {
 public:
    const T& Dictionary() const { return *m_dictionary; }

    /// Rules that contradict themselves throw, and leave the source not ready.
    void SetData(Ref<T> dictionary, const PersistentFeatureToggleRepository& features) {
        Fill(std::move(dictionary), &features);
    }
    /// For tools, which see everything, whether its feature is on or not.
    void SetUnfilteredData(Ref<T> dictionary) { Fill(std::move(dictionary), nullptr); }

 protected:
    virtual void ProcessDictionary(const PersistentFeatureToggleRepository*) {}

 private:
    void Fill(Ref<T> dictionary, const PersistentFeatureToggleRepository* features) {
        m_dictionary = std::move(dictionary);
        ProcessDictionary(features);
        SetDataReady();
    }

    Ref<T> m_dictionary = New<T>();
};

/// Its lists have everything; the tables of units, buildings and scrolls only those whose feature is on.
class BattleDictionaryDataSource : public AbstractDictionaryDataSource<BattleDictionary> {
 public:
    const auto& UnitTypes() const { return Dictionary().UnitTypes; }
    const auto& BuildingTypes() const { return Dictionary().BuildingTypes; }
    const auto& ScrollTypes() const { return Dictionary().Scrolls; }
    const auto& PeasantTypes() const { return Dictionary().Peasants; }
    const auto& HeroParams() const { return Dictionary().HeroParam; }

    const auto& UnitTypesDictionary() const { return m_units; }
    const auto& BuildingTypesDictionary() const { return m_buildings; }
    const auto& BuildingLevelTypesDictionary() const { return m_buildingLevels; }
    const auto& BuildingsByBuildingLevelsDictionary() const { return m_buildingsByLevel; }
    /// The units that need a building of that level besides their barracks.
    const auto& RacialBuildingsUnitTypes() const { return m_unitsByRacialBuilding; }
    const auto& ScrollTypesDictionary() const { return m_scrolls; }
    const auto& PeasantTypesDictionary() const { return m_peasants; }
    const auto& BatteriesDictionary() const { return m_batteries; }

 private:
    void ProcessDictionary(const PersistentFeatureToggleRepository* features) override;

    ById<UnitType> m_units;
    ById<BuildingType> m_buildings;
    ById<BuildingLevelType> m_buildingLevels;
    Map<Ref<BuildingLevelType>, Ref<BuildingType>> m_buildingsByLevel;
    Map<Ref<BuildingLevelType>, List<Ref<UnitType>>> m_unitsByRacialBuilding;
    ById<ScrollType> m_scrolls;
    ById<PeasantType> m_peasants;
    ById<Battery> m_batteries;
};

class MetaDictionaryDataSource : public AbstractDictionaryDataSource<MetaDictionary>,
                                 public IAvailableLocalesDataSource {
 public:
    using Interfaces = Types<IAsyncDataSource, IAvailableLocalesDataSource>;

    const auto& Divisions() const { return Dictionary().Divisions; }
    const auto& Leagues() const { return Dictionary().Leagues; }
    const auto& VprSteps() const { return Dictionary().VPRSteps; }
    const auto& UniversalRewards() const { return Dictionary().UniversalRewards; }
    const auto& UniversalRewardItems() const { return Dictionary().UniversalRewardItems; }
    const auto& TriggerTypes() const { return Dictionary().TriggerTypes; }
    const auto& CardTypes() const { return Dictionary().CardTypes; }
    const auto& UpgradeLevels() const { return Dictionary().UpgradeLevels; }
    const auto& EntranceRewards() const { return Dictionary().EntranceRewards; }
    List<Ref<HolmvikLocale>> Locales() const override { return Dictionary().Locales; }
    const IAsyncDataSource& LocalesSource() const override { return *this; }

    const auto& FeaturePackTypes() const { return m_featurePackTypes; }
    const auto& ChestTypes() const { return m_chestTypes; }
    const auto& DivisionsDictionary() const { return m_divisions; }
    const auto& AvatarElementByType() const { return m_avatarElements; }

 private:
    void ProcessDictionary(const PersistentFeatureToggleRepository*) override;

    ById<FeaturePackType> m_featurePackTypes;
    ById<ChestType> m_chestTypes;
    ById<Division> m_divisions;
    Map<AvatarTypeEnum, List<Ref<AvatarElement>>> m_avatarElements;
};

class EquipDictionaryDataSource : public AbstractDictionaryDataSource<EquipDictionary> {
 public:
    const auto& Equipments() const { return m_equipments; }
    /// The levels of each set, the lowest first, by the id of the set.
    const auto& EquipmentSetsDictionary() const { return m_sets; }
    /// By the id of the type that wears it, then by their own.
    const auto& EquipmentActionsByTypeAndEntity() const { return m_actions; }

 private:
    void ProcessDictionary(const PersistentFeatureToggleRepository*) override;

    ById<EquipmentLevelType> m_equipments;
    Map<int, List<Ref<EquipmentLevelSet>>> m_sets;
    Map<int, ById<EquipmentActions>> m_actions;
};

class MissionDictionaryDataSource : public AbstractDictionaryDataSource<MissionDictionary> {
 public:
    const auto& Maps() const { return Dictionary().Maps; }
    const auto& Chapters() const { return Dictionary().Chapters; }
    const auto& Missions() const { return Dictionary().Missions; }
    const auto& PointsParams() const { return Dictionary().PointsParams; }
};

class ShopDictionaryDataSource : public AbstractDictionaryDataSource<ShopDictionary> {
 public:
    const auto& Goods() const { return Dictionary().Goods; }
    const auto& ShopGroups() const { return Dictionary().ShopGroups; }
    const auto& CurrenciesDictionary() const { return m_currencies; }

 private:
    void ProcessDictionary(const PersistentFeatureToggleRepository*) override;

    ById<Currency> m_currencies;
};

class TalentsDataSource : public AbstractDictionaryDataSource<TalentsDictionary> {
 public:
    const auto& TalentTypes() const { return Dictionary().TalentTypes; }
    const auto& Milestones() const { return Dictionary().Milestones; }
    const auto& MilestoneElements() const { return Dictionary().MilestoneElements; }
};

/// Only for players who may cheat.
class MapDictionaryDataSource : public AbstractDictionaryDataSource<MapDictionary> {
 public:
    const auto& GaiMapByName() const { return Dictionary().GaiMapByName; }
};

// The names under which readers ask for them say what they read.

}  // namespace zarn

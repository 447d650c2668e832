/*
 * Offers the upgrade levels grouped by the type they belong to, computed from the battle and meta
 * dictionaries. The constructor only stores the two sources, and following them begins with
 * Initialize. It ends when the token of the base class is cancelled.
 */
#pragma once
#include "client/app/sources/DictionaryDataSources.h"
#include "core/tasks/Disposable.h"
#include "shared/protocol/economy/Upgrade.h"

namespace zarn {

/// The levels that can be bought for each type that has any, whether its feature is on or not.
class UpgradesDataSource : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    UpgradesDataSource(std::shared_ptr<BattleDictionaryDataSource> entities,
                       std::shared_ptr<MetaDictionaryDataSource> upgradeLevels)
        : m_entities(std::move(entities)), m_upgradeLevels(std::move(upgradeLevels)) {}

    // Fills the maps within this call if both sources are ready. A second call would follow them
    // twice.
    void Initialize() override;

    // After a reset the maps keep their old content until the next rebuild, so ask IsReady first.
    const auto& UpgradeUnits() const { return m_upgradeUnits; }
    const auto& UpgradeBuildings() const { return m_upgradeBuildings; }
    const auto& UpgradeScrolls() const { return m_upgradeScrolls; }

 private:
    void OnDataReady();

    const std::shared_ptr<BattleDictionaryDataSource> m_entities;
    const std::shared_ptr<MetaDictionaryDataSource> m_upgradeLevels;
    Map<Ref<UnitType>, Ref<UpgradeUnit>> m_upgradeUnits;
    Map<Ref<BuildingType>, Ref<UpgradeBuilding>> m_upgradeBuildings;
    Map<Ref<ScrollType>, Ref<UpgradeScroll>> m_upgradeScrolls;
};

}  // namespace zarn

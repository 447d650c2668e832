// Ready, but the game does not use it yet.
#pragma once
#include "client/app/sources/UpgradesDataSource.h"
#include "client/data/tools/DeltaFieldsDataSources.h"

namespace zarn {

/// The rules out of one whole configuration, in place of the dictionaries that a logon downloads, and with no
/// feature switched off. A tool hands its parts to the readers that ask for them.
class BaseConfigurationDataSource : public IDeltaFieldsDataSource {
 public:
    /// Throws for rules that contradict themselves.
    explicit BaseConfigurationDataSource(Ref<zarn::BaseConfiguration> baseConfiguration);
    ~BaseConfigurationDataSource() override { Upgrades->Dispose(); }

    const Ref<zarn::BaseConfiguration>& BaseConfiguration() const { return m_rules; }

    const std::shared_ptr<BattleDictionaryDataSource> Entities =
        std::make_shared<BattleDictionaryDataSource>();
    const std::shared_ptr<MetaDictionaryDataSource> Meta = std::make_shared<MetaDictionaryDataSource>();
    const std::shared_ptr<EquipDictionaryDataSource> Equipment =
        std::make_shared<EquipDictionaryDataSource>();
    const std::shared_ptr<MissionDictionaryDataSource> Missions =
        std::make_shared<MissionDictionaryDataSource>();
    const std::shared_ptr<ShopDictionaryDataSource> Shop = std::make_shared<ShopDictionaryDataSource>();
    const std::shared_ptr<TalentsDataSource> Talents = std::make_shared<TalentsDataSource>();
    /// The levels of each owner stand in rising order.
    const std::shared_ptr<UpgradesDataSource> Upgrades = std::make_shared<UpgradesDataSource>(Entities, Meta);

 private:
    void ResetParts();
};

}  // namespace zarn

// Ready, but the game does not use it yet.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "platform/tasks/Task.h"
#include "platform/values/Named.h"
#include "shared/wire/types/CommonEnums.h"

// Settings assets for battles without servers.

namespace zarn {

class DataFields;

/// Where the battle comes from: an asset of its own, or the one of the resources storage.
struct OfflineBattleConfig {
    bool UseLocalBattleAsset = false;
    bool UnzipBattleAsset = false;
    std::shared_ptr<const std::string> BattleAsset;
    DatasetEnum Dataset = DatasetEnum::DEV;
    void DataParts(DataFields& data);

    /// The serialized battle.
    Task<std::string> GetBattleAssetRawAsync(CancellationToken token) const;
};

ENUM(UpgradeConfigurationEntityType, Unit, Building, Scroll, All)
ENUM(UpgradeConfigurationIdPickerType, All, AllExceptFor, Specific)
ENUM(UpgradeConfigurationFunctionType, SetAmount, SetAvailability, SetLevel)

/// One line of a template: what it sets, and for whom.
struct HVSUpgradeConfiguration {
    UpgradeConfigurationEntityType EntityType{};
    UpgradeConfigurationIdPickerType IDPicker{};
    std::vector<int> Ids;
    UpgradeConfigurationFunctionType FunctionType{};
    int Value = 0;
    void DataParts(DataFields& data);

    bool NotAllEntityTypes() const { return EntityType != UpgradeConfigurationEntityType::All; }
    bool SpecificIds() const {
        return NotAllEntityTypes() && IDPicker != UpgradeConfigurationIdPickerType::All;
    }
};

struct HVSEntitiesUpgradesTemplate {
    std::string Name;
    std::vector<HVSUpgradeConfiguration> UpgradeConfigurations;
    void DataParts(DataFields& data);
};

struct HVSEntitiesUpgradesTemplates : Named {
    std::vector<HVSEntitiesUpgradesTemplate> UpgradeTemplates;
    void DataParts(DataFields& data);
};

struct HVSUpgradeTemplatesBySide {
    std::vector<int> SidesIdsToApplyUpgrades;
    std::string TemplateName;
    void DataParts(DataFields& data);
};

struct HVSSelectedUpgradeTemplatesConfig : Named {
    std::vector<HVSUpgradeTemplatesBySide> UpgradeTemplatesBySideIds;
    void DataParts(DataFields& data);
};

}  // namespace zarn

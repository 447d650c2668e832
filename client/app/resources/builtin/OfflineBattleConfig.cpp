/*
 * Supplies the serialized battle from the config's own asset or from the resources storage, and
 * lists the fields of the settings structs by name for DataFields.
 */
#include "client/app/resources/builtin/OfflineBattleConfig.h"

#include <nlohmann/json.hpp>

#include "client/app/resources/builtin/HVResourcesStorage.h"
#include "platform/scene/DataFields.h"

namespace zarn {

// UseLocalBattleAsset decides which other fields count: Dataset and the token matter only for the
// storage, BattleAsset and UnzipBattleAsset only for the local asset. A missing asset is therefore
// an error only when the local one was asked for.
Task<std::string> OfflineBattleConfig::GetBattleAssetRawAsync(CancellationToken token) const {
    if (!UseLocalBattleAsset)
        co_return co_await HVResourcesStorage::Instance()->GetBattleAsBytesAsync(token, Dataset);
    if (!BattleAsset) throw HVException("Attempted to use local battle asset, but it was null.");
    // Both branches yield a new string, so the shared asset stays unchanged and can be read again.
    co_return UnzipBattleAsset ? HVSUtils::Unzip(*BattleAsset) : *BattleAsset;
}

void OfflineBattleConfig::DataParts(DataFields& data) {
    data("UseLocalBattleAsset", UseLocalBattleAsset);
    data("UnzipBattleAsset", UnzipBattleAsset);
    data("BattleAsset", BattleAsset);
    data("Dataset", Dataset);
}

void HVSUpgradeConfiguration::DataParts(DataFields& data) {
    data("EntityType", EntityType);
    data("IDPicker", IDPicker);
    data("Ids", Ids);
    data("FunctionType", FunctionType);
    data("Value", Value);
}

void HVSEntitiesUpgradesTemplate::DataParts(DataFields& data) {
    data("Name", Name);
    data("UpgradeConfigurations", UpgradeConfigurations);
}

void HVSEntitiesUpgradesTemplates::DataParts(DataFields& data) { data("UpgradeTemplates", UpgradeTemplates); }

void HVSUpgradeTemplatesBySide::DataParts(DataFields& data) {
    data("SidesIdsToApplyUpgrades", SidesIdsToApplyUpgrades);
    data("TemplateName", TemplateName);
}

void HVSSelectedUpgradeTemplatesConfig::DataParts(DataFields& data) {
    data("UpgradeTemplatesBySideIds", UpgradeTemplatesBySideIds);
}

}  // namespace zarn

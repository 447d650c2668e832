/*
 * Reads where each entity stands on the stage, and finds the entry for a given one. The file's
 * groups are flattened on reading: each member starts as a copy of its group and then reads its
 * own keys, so that Find only has to search one plain list per kind. Units, buildings and scrolls
 * have separate lists because their ids may coincide.
 */
#include "client/meta/preview/PreviewTemplateCollection.h"

#include <nlohmann/json.hpp>

#include "platform/scene/DataFields.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::preview {
namespace {

/// Null also for an entity of another kind.
template <class Kind>
const ArmyEntityPreviewConfigBase* FindAmong(const auto& configs, const Prototype* entity) {
    // The cast also gives null for a null entity, so Find may pass one on and ends in its
    // exception.
    if (!dynamic_cast<const Kind*>(entity)) return nullptr;
    const auto found = std::ranges::find(configs, entity->Id, &ArmyEntityPreviewConfigBase::EntityID);
    return found == configs.end() ? nullptr : &*found;
}

/// "UnitType 9 (Pikeman)", as the rules have it.
std::string NameInRules(const Prototype* entity) {
    if (!entity) return "nothing";
    std::string name = fmt::format("{} {}", entity->recordType().Name, entity->Id);
    if (const auto* const unit = dynamic_cast<const UnitType*>(entity))
        name += fmt::format(" ({})", unit->ModelName);
    if (const auto* const building = dynamic_cast<const BuildingType*>(entity))
        name += fmt::format(" ({})", building->ModelName);
    return name;
}

// A group is itself a Config, so it can set any field of its members.
template <class Config>
struct PreviewGroup : Config {
    std::vector<Config> Entities;

    void DataParts(DataFields& data) {
        // Has to come before the entities are read, as they copy the values set here.
        Config::DataParts(data);
        data("Name", Config::Group);
        const DataFields::Json* const entities = data.Take("Entities");
        if (!entities) return;
        // Copies the group's values, then lets the entity's own keys replace them. With an
        // EmptySpotScale of 2 in the group, a member without that key gets 2, and one that says 3
        // gets 3.
        for (const DataFields::Json& entity : *entities)
            DataFields::Convert(entity, Entities.emplace_back(static_cast<const Config&>(*this)));
    }
};

template <class Config>
void ReadGroups(DataFields& data, std::string_view kind, std::vector<Config>& configs) {
    std::vector<PreviewGroup<Config>> groups;
    data(kind, groups);
    // Keeps the order of the file, so where an id occurs twice the earlier entry is the one found.
    for (const PreviewGroup<Config>& group : groups)
        configs.insert(configs.end(), group.Entities.begin(), group.Entities.end());
}

}  // namespace

void ArmyEntityPreviewConfigBase::DataParts(DataFields& data) {
    data("EntityID", EntityID);
    data("EntityName", EntityName);
    data("ModelPosition", ModelPosition);
    data("ModelAngles", ModelAngles);
    data("CameraPosition", CameraPosition);
    data("CameraAngles", CameraAngles);
    data("ModelMinRotationAngle", ModelMinRotationAngle);
    data("ModelMaxRotationAngle", ModelMaxRotationAngle);
    data("ModelRotationSpeed", ModelRotationSpeed);
    data("SwitchWithFading", SwitchWithFading);
    data("EmptySpotScale", EmptySpotScale);
    data("UpgradeEffectScale", UpgradeEffectScale);
}

void ArmyTemplateEntityPreviewConfig::DataParts(DataFields& data) {
    // DataParts is not virtual, so each derived config has to read the base's fields itself.
    ArmyEntityPreviewConfigBase::DataParts(data);
    data("ModelTemplate", ModelTemplate);
}

void ArmyTextureEntityPreviewConfig::DataParts(DataFields& data) {
    ArmyEntityPreviewConfigBase::DataParts(data);
    data("ModelTexture", ModelTexture);
}

void PreviewTemplateCollection::DataParts(DataFields& data) {
    ReadGroups(data, "Units", m_unitConfigs);
    ReadGroups(data, "Buildings", m_buildingConfigs);
    ReadGroups(data, "Scrolls", m_scrollConfigs);
}

// At most one of the three searches can match the entity's class; the others return null at their
// cast.
const ArmyEntityPreviewConfigBase& PreviewTemplateCollection::Find(const Prototype* entity) const {
    if (const auto* config = FindAmong<UnitType>(m_unitConfigs, entity)) return *config;
    if (const auto* config = FindAmong<BuildingType>(m_buildingConfigs, entity)) return *config;
    if (const auto* config = FindAmong<ScrollType>(m_scrollConfigs, entity)) return *config;
    throw NullReferenceException(
        fmt::format("PreviewTemplateCollection.json has no entry for {}", NameInRules(entity)));
}

}  // namespace zarn::preview

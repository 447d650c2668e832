#include "client/battle/effects/effectors/Effectors.h"

#include <nlohmann/json.hpp>

#include "platform/scene/TemplateFile.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::view {

namespace {

/// Pieces of templates, by their names.
struct EffectorsFile {
    DataFields::Json Kinds, Models;

    void DataParts(DataFields& data) {
        if (const auto* const kinds = data.Take("Kinds")) Kinds = *kinds;
        if (const auto* const models = data.Take("Models")) Models = *models;
    }
};

void Apply(SceneObject& object, const std::vector<std::string>& kinds, const std::string& model) {
    const auto file = BuiltInResources::Current().Load<EffectorsFile>("Battle/Effectors");
    const auto follow = [&](const DataFields::Json& pieces, const std::string& name) {
        if (!pieces.contains(name)) return;
        DataFields::Within(name, [&] {
            ApplyTemplate(pieces.at(name), object.Name, *object.GetTransform().Parent(), &object);
        });
    };
    for (const std::string& kind : kinds) follow(file->Kinds, kind);
    follow(file->Models, model);
}

}  // namespace

void AddEffectors(SceneObject& object, const UnitType& type, const std::string& model) {
    if (type.Scroll()) return Apply(object, {}, model);
    const bool wades = type.Category != UnitCategoryEnum::SHIP && type.Category != UnitCategoryEnum::AIRCRAFT;
    Apply(object,
          {"Unit", wades ? "Wader" : "", fmt::format("Nature {}", type.Nature),
           fmt::format("Category {}", type.Category), type.Hero() ? "Hero" : ""},
          model);
}

void AddEffectors(SceneObject& object, const BuildingType& type, const std::string& model) {
    Apply(object, {"Building", fmt::format("Width {}", int{type.W})}, model);
}

}  // namespace zarn::view

#pragma once
#include <string>
#include <vector>

#include "platform/math/Math.h"

namespace zarn {
class DataFields;
struct Prototype;
}  // namespace zarn

namespace zarn::preview {

/// How a unit, a building or a scroll is put on the stage where the player looks at it. Angles are degrees;
/// at 0 a model faces the camera.
struct ArmyEntityPreviewConfigBase {
    virtual ~ArmyEntityPreviewConfigBase() = default;

    int EntityID = 0;
    std::string EntityName;  // for whoever edits the file
    /// Within a group one entity follows the other without the picture fading: they stand alike on the stage.
    std::string Group;
    Vector3 ModelPosition{}, ModelAngles{}, CameraPosition{}, CameraAngles{};
    /// How far the player may turn the model, and by how much for each pixel of a drag.
    float ModelMinRotationAngle = 0, ModelMaxRotationAngle = 0, ModelRotationSpeed = 0;
    /// Whether the whole picture fades at a change to or from it, and not only the model.
    bool SwitchWithFading = false;
    float EmptySpotScale = 1, UpgradeEffectScale = 1;

    void DataParts(DataFields& data);
};

struct ArmyTemplateEntityPreviewConfig : ArmyEntityPreviewConfigBase {
    std::string ModelTemplate;  // the name of a model
    void DataParts(DataFields& data);
};

struct ArmyTextureEntityPreviewConfig : ArmyEntityPreviewConfigBase {
    std::string ModelTexture;  // the name of a scroll's icon
    void DataParts(DataFields& data);
};

/// The file has groups, which say what their members have in common:
///
///     {"Units": [{"Name": "Soldiers", "CameraPosition": [0, 1, -4], "Entities": [
///         {"EntityID": 2, "ModelTemplate": "Footman"}, ...]}]}
class PreviewTemplateCollection {
 public:
    static constexpr const char* NAME = "PreviewTemplateCollection";

    /// The first one with the entity's id. Throws NullReferenceException where there is none, and
    /// std::bad_cast for one of another class.
    template <class T = ArmyEntityPreviewConfigBase>
    const T& GetConfig(const Prototype* entity) const {
        return dynamic_cast<const T&>(Find(entity));
    }

    void DataParts(DataFields& data);

 private:
    const ArmyEntityPreviewConfigBase& Find(const Prototype* entity) const;

    std::vector<ArmyTemplateEntityPreviewConfig> m_unitConfigs, m_buildingConfigs;
    std::vector<ArmyTextureEntityPreviewConfig> m_scrollConfigs;
};

}  // namespace zarn::preview

#pragma once
#include <string>
#include <vector>

#include "platform/math/Math.h"

namespace zarn {
class DataFields;
struct Prototype;
}  // namespace zarn

namespace zarn::preview {

/// How a unit, a building or a scroll is put on the stage where the player looks at it. Angles are degrees.
struct ArmyEntityPreviewConfigBase {
    virtual ~ArmyEntityPreviewConfigBase() = default;

    int EntityID = 0;
    std::string EntityName;  // for whoever edits the file
    Vector3 ModelPosition{}, ModelAngles{}, CameraPosition{}, CameraAngles{};
    /// How far the player may turn the model, and by how much for each pixel of a drag.
    float ModelMinRotationAngle = 0, ModelMaxRotationAngle = 0, ModelRotationSpeed = 0;
    /// Whether the whole picture fades at a change to or from it, and not only the model.
    bool SwitchWithFading = false;
    float EmptySpotScale = 1, UpgradeEffectScale = 1;

    void DataParts(DataFields& data);
};

struct ArmyTemplateEntityPreviewConfig : ArmyEntityPreviewConfigBase {
    std::string ModelTemplate;
    void DataParts(DataFields& data);
};

struct ArmyTextureEntityPreviewConfig : ArmyEntityPreviewConfigBase {
    std::string ModelTexture;
    void DataParts(DataFields& data);
};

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

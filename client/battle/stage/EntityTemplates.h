#pragma once

#include <map>
#include <string>

#include "platform/scene/SceneObject.h"

namespace zarn::inline battle {
struct BuildingType;
struct CorpseType;
struct MineType;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn::view {

/// The templates of a battle's entities. A file among the resources that has the model's name holds; else the
/// template is made here, out of the model in content/models and what the rules say of the type. Each is null
/// where there is neither.
class EntityTemplates {
 public:
    EntityTemplates();
    ~EntityTemplates();

    /// With `isFallback` a plain shape stands for the model.
    const SceneObject* GetUnitTemplate(const UnitType& type, bool isFallback = false);
    const SceneObject* GetBuildingTemplate(const BuildingType& type, bool isFallback = false);
    const SceneObject* GetCorpseTemplate(const CorpseType& type, bool isFallback = false);
    /// One that is not laid yet has a MinePlacingAnimation.
    const SceneObject* GetMineTemplate(const MineType& type, bool isLaid);
    static const SceneObject& GetUnseenBulletTemplate();
    /// The scaffolding for so many cells each way.
    const SceneObject& GetGroundTemplate(int size);

 private:
    /// Where a recruit waits, before the door of a building so many cells deep.
    const SceneObject* GetTrainerTemplate(int depth);
    const SceneObject* Make(const std::string& key, const std::string& model, int layer,
                            const std::function<void(SceneObject&)>& equip);

    Live<SceneObject> m_holder;
    std::map<std::string, const SceneObject*> m_templates;
};

}  // namespace zarn::view

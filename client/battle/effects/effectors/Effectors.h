#pragma once

#include <string>

namespace zarn {
class SceneObject;
}

namespace zarn::inline battle {
struct BuildingType;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn::view {

/// Give the template of an entity the components that make its flashes: those of its kind, and then those of
/// its model. client/resources/Battle/Effectors.json has both.
void AddEffectors(SceneObject& object, const UnitType& type, const std::string& model);
void AddEffectors(SceneObject& object, const BuildingType& type, const std::string& model);

}  // namespace zarn::view

#pragma once

#include "core/geometry/Points.h"
#include "platform/values/Enum.h"

namespace zarn {
class SceneObject;
}

namespace zarn::inline battle {
struct FlagType;
}

namespace zarn::view {

/// How a bonus box or a check point looks.
ENUM(ClientEventObjectModelType, Default, BigBox, SummonStone)

/// These make the objects on the map, without giving them to the battle.
namespace BattleTemplateHelper {

/// A cube, and an error in the log, for a type without a template.
SceneObject& CreateFlag(const FlagType& flagType, Point2I cell);
SceneObject& CreateBonusBox(Point2I cell, ClientEventObjectModelType model);
/// One of the default model cannot be seen.
SceneObject& CreateCheckPoint(Point2I cell, ClientEventObjectModelType model);

/// A copy of the template that stands as the map is turned; a cube where there is none.
SceneObject& CreateOnMap(const SceneObject* original, Vector3 position);

}  // namespace BattleTemplateHelper

}  // namespace zarn::view

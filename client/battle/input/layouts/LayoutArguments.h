#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/geometry/Points.h"
#include "platform/math/Math.h"
#include "platform/values/Enum.h"

namespace zarn::inline battle {
struct AbilityType;
struct BuildingType;
struct ScrollType;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn {
class Sprite;
}

namespace zarn::view {

class ClientUnit;

ENUM(SelectRectangleActivationWay, Other, LongTap, TapDrag, SecondFingerTap, Button)

/// To place a building: `Dispatcher().ActivateLayout(BattleLayout::BuildingSet, GHBuildingSetArgs{&type})`.
struct GHBuildingSetArgs {
    struct BuildingSetData {
        Point2I Cell;
        int Angle = 0;
        Vector2 ScreenPos{0};  // of the finger that drags it out of the menu
    };

    const BuildingType* Prototype = nullptr;
    bool IsRedeploy = false, IsDragAndDrop = false;
    std::optional<BuildingSetData> Data{};
};

ENUM(RallyPointShowCategory, All, Ground, Water)

/// For all buildings of a kind, in place of the selected one.
struct GHRallyPointSetArgs {
    RallyPointShowCategory Category;
};

struct GHUnitSetArgs {
    int DeckPos;
    const UnitType* Prototype;
};

struct HeroAbilityTargetingArgs {
    ClientUnit* Unit;
    const AbilityType* Ability;
};

struct ScrollTargetingArgs {
    const ScrollType* Prototype;
};

/// One choice of the item selector.
struct ElementData {
    std::string Name;
    std::shared_ptr<const zarn::Sprite> Sprite;
    std::function<bool()> IsAvailable;
    std::function<void()> Select;
};

struct ElementSelectorArgs {
    std::vector<ElementData> Elements;
};

}  // namespace zarn::view

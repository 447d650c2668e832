#pragma once

#include <optional>

namespace zarn::inline battle {
struct BuildingLevelType;
struct BuildingType;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn::view {

class ClientBuilding;

/// What the player has too little of.
struct ResourceLack {
    bool Gold = false, Lumber = false, Food = false, Mana = false, PortalEnergy = false;

    /// For something of that price.
    static ResourceLack For(int gold, int lumber, std::optional<int> food = {});
};

/// What a button asks before it gives an order. Each answers true when the order must not be given, and has
/// then told the player why: by a hint, blinking indicators and the announcer.
namespace UIBattleHelper {

bool CheckResourcesWithFeedback(ResourceLack lack, bool isArena = false);
bool CheckBuildingLevelAvailableWithFeedback(const BuildingLevelType* level);
bool CheckUnitAvailableWithFeedback(const UnitType& type);
bool CheckUnitAvailableInBuildingWithFeedback(const ClientBuilding& building, const UnitType& type);
/// These two let pass what is no hero.
bool CheckHeroAvailableWithFeedback(const BuildingType* altarPrototype, const UnitType& heroType);
bool CheckResurrectHeroWithFeedback(const UnitType& heroType);

/// Whether the first of the two would let a hero pass.
bool IsHeroAvailable(const UnitType& heroType);

}  // namespace UIBattleHelper
}  // namespace zarn::view

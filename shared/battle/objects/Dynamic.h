#pragma once
#include "shared/protocol/serialization/Record.h"

namespace zarn {

struct BattleSide;
struct FogInfo;
struct Hash;
struct UnderAura;
struct Unit;
enum class AuraEffectEnum : int;

/// The kinds of object on the map: the values of Dynamic::DynCategory.
struct DynamicCategory {
    CONSTANTS(DYNAMIC_CATEGORY_ALL = -1, DYNAMIC_CATEGORY_BUILDING = 0, DYNAMIC_CATEGORY_UNIT = 1,
              DYNAMIC_CATEGORY_DUMMY = 2, DYNAMIC_CATEGORY_SKIRT = 3, DYNAMIC_CATEGORY_EMPTY_TARGET = 4,
              DYNAMIC_CATEGORY_FLAG = 5, DYNAMIC_CATEGORY_BUILDING_NEUTRAL = 6, DYNAMIC_CATEGORY_WALL = 7,
              DYNAMIC_CATEGORY_BONUS_CHEST = 8, DYNAMIC_CATEGORY_CHECK_POINT = 9, DYNAMIC_CATEGORY_TREE = 10,
              DYNAMIC_CATEGORY_GOLD_MINE = 11, DYNAMIC_CATEGORY_CORPSE = 12,
              DYNAMIC_CATEGORY_BUILDING_PLAN = 13)
};

/// What cannot harm an object: nothing, all but magic, or everything.
ENUM(ImmuneEnum, NO, TO_PHYS, TO_ALL)

/// Anything that stands on the battle map. The battle owns it, in its table of objects by id; cells, lists
/// and other objects only refer to it.
struct Dynamic : Entity {
    std::int8_t DynCategory{};  // of DynamicCategory

    // The owner. All of it is copied from the side; a neutral object has none of it and -1 for the numbers.
    Ref<BattleSide> Side;
    int SideId{};
    std::int8_t Alliance{};
    Ref<FogInfo> FogInfo;
    int FogPos{};  // place of FogInfo in the battle's list
    Ref<Hash> Hash;
    int HashPos{};  // place of Hash in the battle's list
    // Ids of sides; only the keys count.
    Map<int, bool> HashAllies;   // friendly
    Map<int, bool> HashEnemies;  // hostile
    Map<int, bool> FogAllies;    // those that share their sight with the owner

    // What an object has besides depends on its kind; the rest stays as it is here. A tree has no life, and
    // only trees and gold mines have resources.
    int Life{};
    int LifeTotal{};
    int LifeBonus{};  // the part of Life that auras add and that damage takes first
    int Resources{};
    List<Ref<Unit>> Slots;           // workers inside
    List<Ref<Unit>> PeasantsCalled;  // workers on their way to build or repair it
    bool Repair{};                   // repair is wanted or under way
    bool AutoRepair{};               // repair starts by itself
    bool DealMagDmg{};               // one of its weapons deals magic damage
    ImmuneEnum ImmuneToDmg{};

    // Auras
    List<Ref<UnderAura>> UnderAuras;         // those that act on it
    Map<AuraEffectEnum, int> AuraEffectMap;  // their sums
    bool DamagedOverTime{};

 protected:
    explicit Dynamic(int category) : DynCategory(static_cast<std::int8_t>(category)) {}
};

}  // namespace zarn

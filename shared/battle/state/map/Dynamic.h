#pragma once
#include "shared/wire/records/CompactMap.h"
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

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

    // What an object has besides depends on its kind; the rest stays as it is here. A tree has no life, and
    // only trees and gold mines have resources.
    bool DealMagDmg{};  // one of its weapons deals magic damage
    ImmuneEnum ImmuneToDmg{};
    int Life{};
    int LifeTotal{};

    // The owner, and what is copied from it. An object of nobody has -1 for the numbers.
    Ref<BattleSide> Side;
    int SideId{};
    std::int8_t Alliance{};
    int FogPos{};   // place of FogInfo in the battle's list
    int HashPos{};  // place of Hash in the battle's list
    Ref<FogInfo> FogInfo;
    Ref<Hash> Hash;
    // Ids of sides; only the keys count.
    CompactMap<int, bool> HashAllies;   // friendly
    CompactMap<int, bool> HashEnemies;  // hostile
    CompactMap<int, bool> FogAllies;    // those that share their sight with the owner

    // Work on it
    int Resources{};
    bool Repair{};                   // repair is wanted or under way
    bool AutoRepair{};               // repair starts by itself
    List<Ref<Unit>> Slots;           // workers inside
    List<Ref<Unit>> PeasantsCalled;  // workers on their way to build or repair it

    // What acts on it
    int ScrollEffect{};  // lasts until ScrollTick
    int ScrollTick{};
    int LifeBonus{};  // the part of Life that auras add and that damage takes first
    bool DamagedOverTime{};
    List<Ref<UnderAura>> UnderAuras;
    CompactMap<AuraEffectEnum, int> AuraEffectMap;  // the sums of their effects
    Array<std::int16_t> Resist;                     // by WeaponDamageTypeEnum, in percent

    /// Makes the object a side's, or nobody's. Alliance stays as it is.
    void putSideWithInfo(const Ref<BattleSide>& side);
    bool isHashAlly(const Dynamic& other) const { return HashAllies.Contains(other.SideId); }
    bool isHashAlly(const BattleSide& side) const;
    bool isHashEnemy(const Dynamic& other) const { return HashEnemies.Contains(other.SideId); }
    bool isHashEnemy(const BattleSide& side) const;
    bool isFogAlly(const Dynamic& other) const { return FogAllies.Contains(other.SideId); }
    bool isFogAlly(const BattleSide& side) const;

    /// The id of its type; 0 for objects without one.
    virtual int TypeId() const { return 0; }
    /// Whether it closes the crosscells between its cells.
    bool CrossRemovableCategory() const;
    bool CrossRemovableCategoryAndAlive() const {
        return CrossRemovableCategory() && (Life >= 1 || Resources > 0);
    }

    /// A loss takes the bonus first.
    void addLifeBonused(int diff);
    bool immuneToDmgType(bool magic) const;
    /// Takes the resistances from its type and the auras.
    virtual void initResist() {}
    /// The sum of that effect over the auras that it is under.
    int AuraEffect(AuraEffectEnum effect) const { return AuraEffectMap.Get(effect); }
    int calcScrollEffect(int tick) const { return ScrollTick < tick ? 0 : ScrollEffect; }

    virtual bool canBeRepaired() const { return false; }
    /// Whether another worker may take the work over.
    virtual bool canChangeBuilder() const { return false; }

 protected:
    explicit Dynamic(int category) : DynCategory(static_cast<std::int8_t>(category)) {}
    /// Takes the resistances of a unit's state or a building's level.
    template <class Type>
    void PutResist(const Type& type) {
        Resist = {type.ResistCut, type.ResistPierce, type.ResistSmash, type.ResistExplode, type.ResistMagic};
    }
    /// Adds what auras give to every resistance.
    void AddResistBonus();
};

}  // namespace zarn::inline battle

#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct Dynamic;
struct WeaponType;

/// A weapon of a unit or building, or of a hero's ability.
struct Weapon : IObject {
    RECORD_CLASS(Weapon)
    Ref<WeaponType> WeType;
    std::int8_t Index{};  // place in the owner's list, by which views know it
    std::int8_t State{};  // the owner's state or level in which it is used

    // The target
    Ref<Dynamic> Obj;
    Ref<Dynamic> ObjTerritory;  // a point that some weapons aim at instead
    int ObjId{};
    std::int16_t Orient{};  // degrees
    std::int16_t OrientDest{};
    bool ReadyToShoot{};  // it has turned to its target

    // The round
    std::int16_t Tick{};                 // from its start; 0 between rounds
    std::int16_t RoundLenAdd{};          // ticks that auras and abilities add
    std::int16_t AnimationModifyPerc{};  // how much its shots are drawn apart

    /// Ticks of the round, with what is added.
    int RoundLen() const;
};

}  // namespace zarn::inline battle

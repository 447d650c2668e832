#pragma once
#include "shared/wire/records/Record.h"

// What hangs off buildings.

namespace zarn::inline script {
struct GAICommandConstruction;
}

namespace zarn::inline battle {

struct Building;
struct BuildingType;
struct Unit;

/// A building that was destroyed and can be placed again.
struct BuildingDestroyed : IObject {
    RECORD_CLASS(BuildingDestroyed)
    Ref<BuildingType> BuType;
    int Tick{};
};

struct BuildingRepair : IObject {
    RECORD_CLASS(BuildingRepair)
    int Tick{};
    int Hp{};
};

/// What a bot builds at one of its bases, again and again where it is destroyed.
struct ConstructionSchedule : IObject {
    RECORD_CLASS(ConstructionSchedule)
    List<Ref<GAICommandConstruction>> Schedule{Present};
    int Interval{};       // ticks between two looks at it; 0 for never
    int Tick{};           // when to look, modulo Interval
    int Postpone{};       // not before that tick
    int DamageDelay{};    // ticks of rest after a building was destroyed
    bool Finished{};      // all of it stands
    bool Broken{};        // the base is lost
    std::int8_t State{};  // when that is: 0 never, 1 without buildings, 2 without headquarters
};

/// A place of an airport, for one plane.
struct AirportSlot : IObject {
    RECORD_CLASS(AirportSlot)
    Ref<Building> Bu;
    int X{};  // the cell
    int Y{};
    std::int16_t Orient{};
    Ref<Unit> Un;                   // the plane there
    Ref<Building> Barracks;         // trains a plane for the place
    Ref<Building> BarracksMoveOut;  // sends it there

    bool Free() const { return FreePartially() && !Barracks; }
    /// Whether it is empty, though a plane for it may be in training.
    bool FreePartially() const { return !Un && !BarracksMoveOut; }
};

/// An order to blow buildings up.
struct ImplosionSet : IObject {
    RECORD_CLASS(ImplosionSet)
    List<Ref<Building>> Buildings{Present};
    List<Ref<Unit>> Units{Present};
};

/// The warning of an enemy's missile.
struct NuclearLaunchDetection : IObject {
    RECORD_CLASS(NuclearLaunchDetection)
    Ref<Building> Bu;  // the silo
    int Tick{};        // when the warning is given
    bool Ok{};         // false when the launch was stopped
    int X{};           // the target, in logic units
    int Y{};
};

}  // namespace zarn::inline battle

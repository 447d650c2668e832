#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline script {

struct GAIUnitSet;

/// Puts units onto the map at once.
struct GAICommandTroopDrop : GAICommand {
    RECORD_CLASS(GAICommandTroopDrop)
    static constexpr int GUARDING_OBJECT_SEARCH_CELL_RADIUS = 10;

    Array<Ref<GAIUnitSet>> Units;
    int X{};  // the cell
    int Y{};
    std::int16_t Orient{};  // degrees; -1 for any
    std::int8_t Base{};

    // Neutral guards
    std::int16_t ChaseRadius{};  // cells that they follow an enemy; 0: the units are no guards
    bool Engageable{};           // they are awake from the start
    std::int8_t checkBase() const override { return Base; }
};

/// Brings units onto the map one after the other.
struct GAICommandTroopCute : GAICommand {
    RECORD_CLASS(GAICommandTroopCute)
    Array<Ref<GAIUnitSet>> Units;
    int X{};  // where they arrive, in cells
    int Y{};
    int W{};
    int H{};
    int Dx{};  // where they go from there
    int Dy{};
    std::int8_t Base{};
    std::int16_t Orient{};      // degrees
    std::int8_t Caravan{};      // not 0: they take the next caravan route
    std::int16_t Innerdelay{};  // ticks between two of them
    std::int8_t checkBase() const override { return Base; }
};

/// Sends the units of a bot base to a cell.
struct GAICommandTroopMove : GAICommand {
    RECORD_CLASS(GAICommandTroopMove)
    int X{};
    int Y{};
    std::int8_t Forced{};  // 1: they pass by their enemies
    std::int8_t Base{};
};

/// Sends the picked units against a kept selection.
struct GAICommandTroopAttack : GAICommand {
    RECORD_CLASS(GAICommandTroopAttack)
    int PickIdToAttack{};
};

/// Names the area to which the picked units are to be brought.
struct GAICommandTroopEvacuate : GAICommand {
    RECORD_CLASS(GAICommandTroopEvacuate)
    int X{};  // cells
    int Y{};
    int W{};
    int H{};
    std::int8_t Remove{};   // 1: those who arrive leave the map
    std::int8_t OwnData{};  // not 0: the area remembers who arrived, not the units
};

/// Shows an animation of the picked units. The view knows what the numbers mean.
struct GAICommandTroopPlayAnimation : GAICommand {
    RECORD_CLASS(GAICommandTroopPlayAnimation)
    std::int16_t AnimationType{};
    std::int16_t IsMoving{};
    std::int16_t AbilityType{};
    std::int16_t DeathType{};
    std::int16_t WeaponIndex{};
    float Multiplier{};
};

/// Gives what belongs to a bot base, or is picked, to another side or base.
struct PassCommand : GAICommand {
    std::int8_t BaseFrom{};
    int SideTo{};
    std::int8_t BaseTo{};
    std::int8_t Picked{};  // not 0: the picked ones
    void incrementSideMap(Map<int, int>& sidesMap) const override;
};

struct GAICommandPassUnits : PassCommand {
    RECORD_CLASS(GAICommandPassUnits)
};

struct GAICommandPassBuildings : PassCommand {
    RECORD_CLASS(GAICommandPassBuildings)
};

}  // namespace zarn::inline script

#pragma once
#include "shared/script/GAICommand.h"

namespace zarn::inline battle {
struct Unit;
}

namespace zarn::inline script {

struct GAIUnitSet;

/// Puts units onto the map at once.
struct GAICommandTroopDrop : SideCommand {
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
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;

 private:
    void MakeGuard(Battle& battle, Unit& unit) const;
};

/// Brings units onto the map one after the other.
struct GAICommandTroopCute : SideCommand {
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
    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

/// Where the side's squads arrive.
struct GAICommandSquadZone : SideCommand {
    RECORD_CLASS(GAICommandSquadZone)
    int X{};  // cells
    int Y{};
    int W{};
    int H{};
    int Dx{};  // where they go from there
    int Dy{};
    std::int16_t Orient{};  // degrees
    std::int8_t Type{};     // the kind of squad, as SquadZone names them

    void VerifyFor(Battle& battle, BattleSide& side) override;
    void ExecuteFor(Battle& battle, BattleSide& side) override;
};

}  // namespace zarn::inline script

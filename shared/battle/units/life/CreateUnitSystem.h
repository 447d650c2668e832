#pragma once

namespace zarn::inline script {
struct GAICoordinate;
}

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Building;
struct Unit;
struct UnitType;

namespace CreateUnitSystem {

/// Where and how a unit enters the battle. Name what differs: `{.X = 3, .Y = 4, .ExactPosition = true}`.
struct Arrival {
    Building* From = nullptr;  // for the view: what it comes out of
    int X{};                   // the cell that is wanted
    int Y{};
    int Dx{};  // logic units from its middle
    int Dy{};
    bool Init = true;  // false: it was counted when its training began, and its abilities start on cooldown
    int Base{};
    bool ExactPosition{};                       // it takes that cell, whatever is there
    int Orient = -1;                            // below 0: any
    const GAICoordinate* RouteStart = nullptr;  // a plane flies in, towards this cell
    Unit* PreUn = nullptr;                      // one that was made in advance and is now completed
    bool InSpawnZone{};
};

/// Brings a unit into the battle. Gives none when the side is full or no cell is free.
Unit* process(Battle& battle, BattleSide& side, UnitType& unType, const Arrival& arrival);

/// The largest minimum range of its weapons; -1 without any.
int calculateMinWeaponDistance(const Unit& un);

}  // namespace CreateUnitSystem
}  // namespace zarn::inline battle

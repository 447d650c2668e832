#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline script {
struct GAIAttackInfo;
struct GAIUnitSet;
}  // namespace zarn::inline script

namespace zarn::inline battle {

struct QuestDynamics;
struct TroopType;
struct Unit;

/// Where a squad arrives.
struct SquadZone : IObject {
    RECORD_CLASS(SquadZone)

    /// The kinds of squad: places in BattleSide::Zones.
    static constexpr std::int8_t SQUAD_TYPE_LAND = 0;
    static constexpr std::int8_t SQUAD_TYPE_WATER = 1;
    static constexpr std::int8_t SQUAD_TYPE_AIR = 2;
    static constexpr std::int8_t SQUAD_TYPE_COUNT = 3;

    int X{};  // cells
    int Y{};
    int W{};
    int H{};
    int Dx{};
    int Dy{};
    std::int16_t Orient{};  // degrees
};

/// Units that arrive on the map one after the other.
struct TroopCute : IObject {
    RECORD_CLASS(TroopCute)

    List<Ref<GAIUnitSet>> Units{Present};  // still to come
    List<Ref<Unit>> UnitsCreated;
    std::int8_t Base{};  // the script's base that they belong to

    // Where they arrive, in cells
    int X{};
    int Y{};
    int W{};
    int H{};
    std::int16_t Orient{};  // degrees

    // Where they go: a cell, or a route of the script
    int Dx{};  // below 0: they stay
    int Dy{};
    Ref<GAIAttackInfo> Caravan;
    bool Caravaned{};  // the route is still to come

    // When the next one comes
    std::int16_t Innerdelay{};  // ticks between two
    int NextTick{};             // -1 until it is known

    List<Ref<QuestDynamics>> Picks{Present};  // the script's picks that wait for them
};

/// Troops of one kind. Known to peers, used by nothing.
struct Troop : IObject {
    RECORD_CLASS(Troop)
    Ref<TroopType> Type;
    int Count{};
};

}  // namespace zarn::inline battle

#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/records/SharedList.h"

namespace zarn::inline battle {
struct Coordinate;
struct Unit;
}  // namespace zarn::inline battle

namespace zarn::inline script {

struct GAICommandArmySet;
struct GAICommandGatherPoint;
struct GAICommandRoute;

/// Units that attack together along a route.
struct GAIAttackInfo : IObject {
    RECORD_CLASS(GAIAttackInfo)
    Ref<GAICommandRoute> Route;
    int Count{};  // of the units

    // Where they wait for each other
    int Arrived{};        // units that are there
    int ArrivedPos = -1;  // place in the route of the last such point that they have left
    int Tick{};           // until when they wait; 0: they walk

    // Of a caravan
    List<Ref<Unit>> Units;
    SharedList<Ref<Unit>> UnitsToFollow;  // whom the escorts follow
};

/// A base of a bot.
struct GAIInfoBase : IObject {
    RECORD_CLASS(GAIInfoBase)
    /// The kinds of attack: places in Attack and TickAttack.
    CONSTANTS(ATTACK_INTERVAL_LAND, ATTACK_INTERVAL_WATER, ATTACK_INTERVAL_FIGHTER, ATTACK_INTERVAL_BOMBER,
              ATTACK_INTERVAL_NUCLEAR, ATTACK_INTERVAL_COUNT)

    int BaseId{};
    bool Alive{};      // some of its buildings stand
    bool Intrusion{};  // enemies are inside
    Array<bool> Built;
    int Postpone{};

    // Units that it trains
    Ref<GAICommandArmySet> Army;
    int TickArmy{};  // when the next ones are due
    Ref<GAICommandGatherPoint> GatherLand;
    Ref<GAICommandGatherPoint> GatherWater;

    // Attacks
    Array<int> Attack = Array<int>(ATTACK_INTERVAL_COUNT, -1);  // ticks from one to the next; -1 for none
    Array<int> TickAttack = Array<int>(ATTACK_INTERVAL_COUNT);  // when the next one is due
    List<Ref<GAICommandRoute>> RoutesLand{Present};
    List<Ref<GAICommandRoute>> RoutesWater{Present};
    List<Ref<GAICommandRoute>> RoutesMixed{Present};
    List<Ref<GAICommandRoute>> RoutesFighter{Present};
};

/// The bot bases of a side.
struct GAISideInfo : IObject {
    RECORD_CLASS(GAISideInfo)
    Map<int, Ref<GAIInfoBase>> Bases;     // by number
    List<Ref<GAIInfoBase>> BasesOrdered;  // the same, in the order in which they came up
};

/// Where the script goes on after a markup block that it was called into.
struct GAIMarkupInfo : IObject {
    RECORD_CLASS(GAIMarkupInfo)
    int Back{};
    int Delay{};            // ticks that were left to wait
    bool Frozen{};          // it had stood still
    Ref<Coordinate> Coord;  // the place that the call is about
};

/// How far a battle's mission script is, and what its bots are at.
struct GAIInfo : IObject {
    RECORD_CLASS(GAIInfo)
    static constexpr int BASES_ALIVE_COUNT = 10;
    static constexpr int CONSTRUCTION_INTERVAL = 100;
    static constexpr int RECONSTRUCTION_INTERVAL = 400;

    // The next command
    int Pos{};
    int Tick{};     // when it is due
    bool Frozen{};  // nothing is due until a markup is called

    // The loop that runs
    int LoopPos{};
    int LoopCount{};

    // Markups
    Map<int, int> MarkupPos;               // where each one stands in the script, by id
    List<Ref<GAIMarkupInfo>> MarkupJumps;  // the calls that have not returned, the last one at the end

    // Bots
    Map<int, Ref<GAISideInfo>> InfoBySides;
    int Side{};
    List<Ref<GAIInfoBase>> Bases;
    Array<bool> BasesAlive;

    void init();
};

}  // namespace zarn::inline script

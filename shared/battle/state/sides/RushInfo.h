#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

/// How much weaker units are that attack an enemy's base early and in large groups. Distances are cells,
/// groups are measured by their food, everything else is per cent.
struct RushInfo : Entity {
    RECORD_CLASS(RushInfo)
    int MinuteMin{};  // until when it counts in full
    int MinuteMax{};  // until when it counts at all
    int DistMin{};    // the same for the distance to the base
    int DistMax{};

    int AttackDecr{};
    int DefenceDecr{};
    int DecrPercForMinGroup{};  // how much of it for the smallest group

    int GroupRadius{};
    int GroupFoodMin{};
    int GroupFoodMax{};  // from which it counts in full
};

/// As RushInfo, for one battle.
struct BattleRushInfo : IObject {
    RECORD_CLASS(BattleRushInfo)
    int TickMin{};
    int TickMax{};
    int DistMin{};
    int DistMax{};

    int AttackDecr{};
    int DefenceDecr{};
    int DecrPercForMinGroup{};

    int GroupRadius{};
    int GroupFoodMin{};
    int GroupFoodMax{};

    int TickRecalcOut{};  // ticks from a unit's start to its first check
    int TickRecalcIn{};
    int TickRecalcClose{};
};

}  // namespace zarn::inline battle

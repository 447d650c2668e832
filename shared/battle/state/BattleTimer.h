#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

/// A timer that players see.
struct BattleTimer : IObject {
    RECORD_CLASS(BattleTimer)
    int Tick{};
    bool Winning{};
    bool Hidden{};
};

/// How long a battle lasts at most, and when players are warned of its end: minutes.
struct BattleDuration : IObject {
    RECORD_CLASS(BattleDuration)
    int DurationMax{};
    List<int> DurationWarn;  // left until the end

    BattleDuration() = default;
    BattleDuration(int durationMax, List<int> durationWarn)
        : DurationMax(durationMax), DurationWarn(std::move(durationWarn)) {}
};

}  // namespace zarn::inline battle

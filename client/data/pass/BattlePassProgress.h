#pragma once
#include "platform/reactive/ReactiveProperty.h"

namespace zarn {

/// How far the player is in the current level of the battle pass.
struct BPLevelProgress {
    int PointsCount = 0, PointsMax = 0, Level = 0;
    int LastLevel = 0;  // of the whole pass
    friend bool operator==(const BPLevelProgress&, const BPLevelProgress&) = default;
};

class IBPProgressRepository {
 public:
    virtual ~IBPProgressRepository() = default;
    virtual IReadOnlyReactiveProperty<BPLevelProgress>& BattlePassProgress() const = 0;
};

}  // namespace zarn

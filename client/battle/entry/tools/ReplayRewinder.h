#pragma once
#include "platform/values/Ref.h"

namespace zarn::inline battle {
struct Battle;
}

namespace zarn::view {

class AbstractAICommandLogReader;

namespace BattleInitializeUtil {

/// Begins the battle for nobody to watch.
void InitializeBattle(Battle& battle, int sideId);

}  // namespace BattleInitializeUtil

/// Brings a replay's battle to a tick by playing it there from its start, on the calling thread and unseen.
class ReplayRewinder {
 public:
    ReplayRewinder(Battle& battle, int sideId, AbstractAICommandLogReader& logReader);

    /// Throws NotSupportedException for a tick that is past.
    void Rewind(int tick);

 private:
    Battle& m_battle;
    AbstractAICommandLogReader& m_logReader;
};

}  // namespace zarn::view

#pragma once

#include "platform/scene/Component.h"
#include "platform/tasks/Clock.h"

namespace zarn::view {

/// Asks whether the player wants to leave, and then surrenders, claims the victory or quits the replay. It
/// gets the back key when nobody else wants it.
class BattleFinishDialogueUIService final : public Component {
 public:
    void OnEscPressed();
    /// A "yes" that comes sooner only puts the question away.
    void ShowBattleFinishDialog(Seconds untilItCounts = {});
    void OnDialogWindowSurrenderPressed();

 private:
    void OnCreated() override;
};

}  // namespace zarn::view

#pragma once

#include "platform/scene/Component.h"

namespace zarn::view {

/// Asks whether the player wants to leave, and then surrenders, claims the victory or quits the replay. It
/// gets the back key when nobody else wants it.
class BattleFinishDialogueUIService final : public Component {
 public:
    void OnEscPressed();
    void ShowBattleFinishDialog();
    void OnDialogWindowSurrenderPressed();

 private:
    void OnCreated() override;
};

}  // namespace zarn::view

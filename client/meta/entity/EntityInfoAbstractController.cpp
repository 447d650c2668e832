/*
 * Turns each change of the on-screen flag into an end of the old period, then a fresh one with
 * Subscribe, or Unsubscribe alone.
 */
#include "client/meta/entity/EntityInfoAbstractController.h"

#include "core/tasks/SafeInvoke.h"

namespace zarn::entity {

void EntityInfoAbstractController::Initialize() {
    Subscriptions += Model->IsOnScreenNow().Changes().Subscribe([this](bool isOnScreen) {
        HVSafeInvoke([&] { WhileOnScreen.End(); });
        if (isOnScreen) WhileOnScreen.BeginAnew();
        HVSafeInvoke([&] { isOnScreen ? Subscribe() : Unsubscribe(); });
    });
}

}  // namespace zarn::entity

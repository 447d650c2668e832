#include "client/meta/entity/EntityInfoAbstractController.h"

#include "core/tasks/SafeInvoke.h"

namespace zarn::entity {

void EntityInfoAbstractController::Initialize() {
    Subscriptions += Model->IsOnScreenNow().Changes().Subscribe([this](bool isOnScreen) {
        if (!isOnScreen) {
            WhileOnScreen.Clear();
            HVSafeInvoke([&] { CtsUtils::CancelDisposeAndSetAsNull(Changing); });
        }
        HVSafeInvoke([&] { isOnScreen ? Subscribe() : Unsubscribe(); });
    });
}

}  // namespace zarn::entity

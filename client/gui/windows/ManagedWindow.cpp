#include "client/gui/windows/ManagedWindow.h"

#include "client/gui/elements/InputKeyManager.h"
#include "core/scene/ComponentLookup.h"
#include "platform/ui/Canvas.h"

namespace zarn {

Canvas& IGUIManagedWindow::Canvas() const {
    return *EngineUtils::CheckedGetComponentOnce<zarn::Canvas>(Object(),
                                                               GetterComponentOption::StrictlyRequired);
}

void UIManagedWindowBehaviour::OnWindowActivate(const WindowHandlePtr& handle) {
    m_windowHandle = handle;
    if (InputKeyManager* keys = InputKeyManager::Instance()) {
        keys->AddCallback({this, &UIManagedWindowBehaviour::InternalWindowCancel});
    }
}

void UIManagedWindowBehaviour::StopBeingActive() {
    if (InputKeyManager* keys = InputKeyManager::Instance()) {
        keys->RemoveCallback({this, &UIManagedWindowBehaviour::InternalWindowCancel});
    }
    m_windowHandle = nullptr;
}

void UIManagedWindowBehaviour::InternalWindowCancel() {
    if (const WindowHandlePtr handle = m_windowHandle; handle && Traits().CanBeCancelled)
        OnWindowCancel(handle);
}

Subscription WindowOperations::Begin() {
    if (std::exchange(m_wasActiveWindowOperation, true)) return {};
    m_windowOperationCount = 0;
    return Subscription([this] { m_wasActiveWindowOperation = false; });
}

bool WindowOperations::TakeStep(const std::function<void()>& report) {
    if (++m_windowOperationCount == WINDOW_OPERATION_COUNT_MAX) report();
    return m_windowOperationCount < WINDOW_OPERATION_COUNT_MAX;
}

}  // namespace zarn

/*
 * Ties one window object to its current handle: ShowWindow obtains it from the manager, Close
 * hands it back, and the manager's hooks switch the scene object on and off and raise the events.
 * Whether the window is open is decided by the manager's list, not by the handle alone.
 */
#include "client/gui/windows/UniversalWindow.h"

#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"

namespace zarn {
namespace {

void Raise(const Event<>& event) {
    HVSafeInvoke([&event] { event.Raise(); });
}

}  // namespace

WindowTraits UIMainAbstractUniversalWindow::Traits() const {
    // Traits is const but Close is not, hence the const_cast.
    return {.OnClickOnBlur = [window = Live(const_cast<UIMainAbstractUniversalWindow*>(this))] {
        window->Close();
    }};
}

void UIMainAbstractUniversalWindow::ShowWindow() {
    if (IsOpen() && !Traits().CanBeMultiUsed) {
        return HVLogger::InfoFmt(
            "UIMainAbstractUniversalWindow.ShowWindow::Can not show 2 universal windows at the same time. "
            "Concrete window: {}",
            ShortTypeName());
    }
    // A window that may be used several times gives up its old handle first, so the object is not
    // listed twice.
    if (IsOpen()) Close();
    m_currentWindowHandle = WindowManager->WindowShow(*this, Traits().Depth);
    HVLogger::Info("ShowWindow", {{CEParamNameS::SceneObjectName, Object().Name}});
}

bool UIMainAbstractUniversalWindow::IsOpen() const {
    // A handle can outlive its place in the list, as when a window is closed before it was ever
    // shown, so having one proves nothing.
    return m_currentWindowHandle && std::ranges::count(WindowManager->Windows(), m_currentWindowHandle) > 0;
}

void UIMainAbstractUniversalWindow::Close() {
    ThrowIfClosed();
    WindowManager->WindowClose(m_currentWindowHandle);
    HVLogger::Info("CloseWindow", {{CEParamNameS::SceneObjectName, Object().Name}});
}

void UIMainAbstractUniversalWindow::OnWindowShow(const WindowHandlePtr& handle) {
    UIManagedWindowBehaviour::OnWindowShow(handle);
    Raise(OnWindowShown);
}

void UIMainAbstractUniversalWindow::OnWindowActivate(const WindowHandlePtr& handle) {
    // Set here too because this hook runs inside WindowShow, before ShowWindow has its result. A
    // subscriber of OnWindowActivated can thus already call Close.
    m_currentWindowHandle = handle;
    UIManagedWindowBehaviour::OnWindowActivate(handle);
    Object().SetActive(true);
    Raise(OnWindowActivated);
}

void UIMainAbstractUniversalWindow::OnWindowDeactivate(const WindowHandlePtr& handle) {
    UIManagedWindowBehaviour::OnWindowDeactivate(handle);
    // Switched off before the event, so subscribers find the object in its final state.
    Object().SetActive(false);
    Raise(OnWindowDeactivated);
}

void UIMainAbstractUniversalWindow::OnWindowClose(const WindowHandlePtr& handle) {
    UIManagedWindowBehaviour::OnWindowClose(handle);
    // The manager has already dropped the handle here, so IsOpen is false in an ordinary close
    // too. The throw is therefore kept for a close that finds no handle.
    if (!m_currentWindowHandle) ThrowIfClosed();
    m_currentWindowHandle = nullptr;
    Raise(OnWindowClosed);
}

void UIMainAbstractUniversalWindow::ThrowIfClosed() const {
    if (!IsOpen()) throw InvalidOperationException("Window is already closed");
}

}  // namespace zarn

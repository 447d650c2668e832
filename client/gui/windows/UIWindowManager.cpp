/*
 * Shown windows are kept in one list sorted by depth, and each handle moves from None through
 * Showed, Activated and Deactivated to Closed while its window's hooks are told. WindowShow
 * inserts a handle, deactivates the former top if the new window's traits ask for it, and
 * activates the new one if it came out on top. WindowClose takes a handle out and activates the
 * window that is then last in the list. The state changes before the hook runs, and hooks may call
 * back in, so list and state are read again after them. m_operations can refuse a step, which
 * stops windows that keep showing one another.
 */
#include "client/gui/windows/UIWindowManager.h"

#include "client/gui/ParamNames.h"
#include "client/gui/elements/UI.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/scene/TemplateFile.h"
#include "platform/ui/Canvas.h"

namespace zarn {
namespace {

using State = GUIManagedWindowState;

const TemplateClass<UIWindowManager> kUIWindowManager;

void Tell(const WindowHandlePtr& handle, void (IGUIManagedWindow::*hook)(const WindowHandlePtr&)) {
    HVSafeInvoke([&] { (*handle->Window.*hook)(handle); });
}

// Both ways out of Activated end here, being covered by another window and being closed, so the
// root canvas is enabled again in either case, after the hook has returned.
void TellDeactivated(const WindowHandlePtr& handle) {
    HVSafeInvoke([&] {
        handle->Window->OnWindowDeactivate(handle);
        UI::SetRootCanvasEnabled(true);
    });
}

}  // namespace

class UIWindowManager::GUIManagedWindowHandle final : public IGUIManagedWindowHandle {
 public:
    using IGUIManagedWindowHandle::IGUIManagedWindowHandle;

    /// Gives the state before.
    GUIManagedWindowState Enter(GUIManagedWindowState state) {
        // The new state is stored before OnChangeState is raised, so a listener that reads the
        // handle sees the new value. Entering the same state again raises nothing.
        const GUIManagedWindowState before = std::exchange(m_state, state);
        if (before != state) OnChangeState.Raise(state);
        if (state == GUIManagedWindowState::Activated) ++m_activationCount;
        return before;
    }
};

WindowHandlePtr UIWindowManager::ActiveWindow() const {
    return m_windows.empty() ? nullptr : m_windows.back();
}

std::vector<WindowHandlePtr> UIWindowManager::Windows() const { return {m_windows.begin(), m_windows.end()}; }

WindowHandlePtr UIWindowManager::WindowShow(IGUIManagedWindow& window, GUIManagedWindowDepth depth,
                                            std::any data) {
    if (!m_isActive) throw InvalidOperationException("UIWindowManager is inactive now");
    const auto handle = std::make_shared<GUIManagedWindowHandle>(window, depth, std::move(data));
    Subscription operation = m_operations.Begin();

    // Read before the insertion, since afterwards the last element may be the new handle itself.
    const Handle previousTop = m_windows.empty() ? nullptr : m_windows.back();
    // upper_bound puts the handle behind those of equal depth, so the latest of equals lies on
    // top. With depths 5100 and 5700 in the list, a new 5100 lands between them and is not active
    // yet.
    m_windows.insert(std::ranges::upper_bound(m_windows, depth, {}, &GUIManagedWindowHandle::Depth), handle);
    // A window that lands lower keeps the state None and hears nothing until those above it are
    // gone.
    if (handle == ActiveWindow()) {
        if (previousTop && window.Traits().DeactivateOtherWindows) TryWindowDeactivate(previousTop);
        // Asked again because the deactivation hook of the former top may have shown or closed
        // windows.
        if (handle == ActiveWindow()) TryWindowActivate(handle);
    }
    DiscardWindows();

    // This call's operation ends before OnChanged is raised, so what a listener then shows or
    // closes does not belong to it.
    operation.Dispose();
    RaiseChanged();
    return handle;
}

// The handle is taken by value: callers pass m_windows.back(), and a hook that changes the list
// would leave a reference dangling.
void UIWindowManager::TryWindowActivate(Handle handle) {
    if (m_wasWindowShowedOperation) {
        return HVLogger::Error(
            "GUIWindowManager.TryWindowActivate::In the method IGUIManagedWindow.OnWindowShow it is "
            "forbidden to "
            "call GUIWindowManager.WindowShow",
            Describe(handle));
    }
    if (!TakeStep("TryWindowActivate", handle)) return;
    if (handle->Window) {
        // The count of windows separates equal depths: the first window at 5100 gets 5101, and a
        // second one shown above it gets 5102.
        handle->Window->Canvas().SortOrder =
            static_cast<int>(handle->Depth) + static_cast<int>(m_windows.size());
    }

    if (handle->State() == State::Showed) {
        return HVLogger::Error("GUIWindowManager.TryWindowActivate::Invalid activation window",
                               Describe(handle));
    }
    // OnWindowShow comes once in a handle's life, as no path leads back to None. The hook may
    // close the window, and the check after it then ends the activation. A window that was never
    // deactivated stops there too and is not told twice.
    if (handle->State() == State::None) DoWindowShow(handle);
    if (handle->State() != State::Showed && handle->State() != State::Deactivated) return;
    handle->Enter(State::Activated);
    Tell(handle, &IGUIManagedWindow::OnWindowActivate);
}

void UIWindowManager::DoWindowShow(const Handle& handle) {
    handle->Enter(State::Showed);
    // While this is set, TryWindowActivate refuses every handle, so a window shown from within
    // OnWindowShow is listed but not activated by that call.
    m_wasWindowShowedOperation = true;
    Tell(handle, &IGUIManagedWindow::OnWindowShow);
    m_wasWindowShowedOperation = false;
}

void UIWindowManager::TryWindowDeactivate(Handle handle) {
    // The state is tested first, so a window that is not active uses up no step.
    if (handle->State() != State::Activated || !TakeStep("TryWindowDeactivate", handle)) return;
    handle->Enter(State::Deactivated);
    TellDeactivated(handle);
}

// The handle is taken by value because OnWindowClose may clear the very variable the caller
// passed, as UIMainAbstractUniversalWindow does with its own.
void UIWindowManager::WindowClose(WindowHandlePtr windowHandle) {
    if (!m_isActive) return;
    if (!windowHandle) return HVLogger::Error("GUIWindowManager.WindowClose::windowHandle is null");
    const Handle handle = std::dynamic_pointer_cast<GUIManagedWindowHandle>(windowHandle);
    if (!handle) {
        return HVLogger::Error("GUIWindowManager.WindowClose::windowHandle is not GUIManagedWindowHandle",
                               {{CEParamNameS::WindowName, windowHandle->Name},
                                {CEParamNameS::WindowState, windowHandle->State()}});
    }

    Subscription operation = m_operations.Begin();
    const WindowCloseResult result = TryWindowClose(handle);
    // Closing a covered window gets here as well. The top is then normally still Activated, and
    // TryWindowActivate sends it no second hook.
    if (operation && result == WindowCloseResult::Success && !m_windows.empty())
        TryWindowActivate(m_windows.back());
    operation.Dispose();
    if (result != WindowCloseResult::UnknownWindow) RaiseChanged();
}

UIWindowManager::WindowCloseResult UIWindowManager::TryWindowClose(const Handle& handle) {
    // Must be known before the erasure, after which the handle is never the active one.
    const bool wasTop = handle == ActiveWindow();
    if (std::erase(m_windows, handle) == 0) {
        HVLogger::Warning("Tried to close a window that was not opened",
                          {{CEParamNameS::WindowName, handle->Name}});
        return WindowCloseResult::UnknownWindow;
    }
    // The handle has left the list and is Closed before any hook runs, so hooks no longer find it
    // in Windows(), and closing it again from there ends as UnknownWindow.
    const State before = handle->Enter(State::Closed);
    if (before == State::Activated) TellDeactivated(handle);
    const WindowCloseResult result = wasTop ? CloseTop(handle, before) : CloseCovered(handle, before);
    // A window that waited below and was never shown comes back as ClosedButError, so it gets no
    // close hook for a show it never had.
    if (result == WindowCloseResult::Success) Tell(handle, &IGUIManagedWindow::OnWindowClose);
    return result;
}

// A former state other than Showed or Activated is logged, yet Deactivated still counts as Success
// and the close hook follows.
UIWindowManager::WindowCloseResult UIWindowManager::CloseTop(const Handle& handle, State before) {
    if (before != State::Showed && before != State::Activated) {
        HVLogger::Error("GUIWindowManager.TryWindowClose::Invalid deactivation window", Describe(handle));
    }
    if (handle->State() != State::Closed) {
        HVLogger::Error("GUIWindowManager.TryWindowClose::Invalid state after deactivation window",
                        Describe(handle));
        return WindowCloseResult::ClosedButError;
    }
    return before == State::None || before == State::Closed ? WindowCloseResult::ClosedButError
                                                            : WindowCloseResult::Success;
}

UIWindowManager::WindowCloseResult UIWindowManager::CloseCovered(const Handle& handle, State before) {
    if (before == State::Activated || before == State::Deactivated) return WindowCloseResult::Success;
    if (before != State::None)
        HVLogger::Error("GUIWindowManager.TryWindowClose::Invalid close window", Describe(handle));
    return WindowCloseResult::ClosedButError;
}

void UIWindowManager::DiscardWindows() {
    // A copy, because each WindowClose below changes m_windows.
    std::vector<WindowHandlePtr> discardable = Windows();
    std::erase_if(discardable,
                  [](const WindowHandlePtr& handle) { return !handle->Traits().CanBeDiscarded; });
    for (const WindowHandlePtr& handle : SurplusOf(discardable)) WindowClose(handle);
}

void UIWindowManager::CloseAll() {
    if (m_windows.empty()) return;
    // The list is emptied first, so during the hooks there is no active window and Windows() is
    // empty. The handles are then closed from the top down, and those still in None are closed
    // without a hook.
    const std::vector<Handle> windows = std::exchange(m_windows, {});
    // Meanwhile the hooks can neither show nor close anything.
    Subscription pause([this, wasActive = std::exchange(m_isActive, false)] { m_isActive = wasActive; });
    for (auto handle = windows.rbegin(); handle != windows.rend(); ++handle) {
        const State before = (*handle)->Enter(State::Closed);
        if (before == State::Activated && handle == windows.rbegin()) TellDeactivated(*handle);
        if (before != State::None && before != State::Closed)
            Tell(*handle, &IGUIManagedWindow::OnWindowClose);
    }
    // Puts back the former value, not simply true, so a disabled manager stays disabled. It
    // happens before OnChanged, whose listeners can thus show windows again.
    pause.Dispose();
    RaiseChanged();
}

bool UIWindowManager::TakeStep(const char* methodName, const Handle& handle) {
    return m_operations.TakeStep([&] {
        ParamsPairList parameters = Describe(handle);
        parameters.insert(parameters.begin(), ParamsPair(CEParamNameS::MethodName, methodName));
        HVLogger::Critical("GUIWindowManager.OnEndlessCycle", parameters);
        HVSafeInvoke([this] { OnEndlessCycle.Raise(); });
    });
}

void UIWindowManager::RaiseChanged() const {
    HVSafeInvoke([this] { OnChanged.Raise(); });
}

std::string UIWindowManager::GetStackWindows() const {
    // The top comes first: a list of a and then b gives "b, a".
    std::string names;
    for (auto handle = m_windows.rbegin(); handle != m_windows.rend(); ++handle) {
        names += (names.empty() ? "" : ", ") + (*handle)->Name;
    }
    return names;
}

ParamsPairList UIWindowManager::Describe(const Handle& handle) const {
    return {{CEParamNameS::WindowName, handle->Name},
            {CEParamNameS::WindowState, handle->State()},
            {CEParamNameS::StackWindows, GetStackWindows()}};
}

}  // namespace zarn

/*
 * Holds the handles of all open windows, those waiting below included, and passes activity to the
 * top one as windows come and go. Showing throws while the manager is not active, whereas closing
 * is then silently ignored. Handles have to come from this class, as WindowClose logs and refuses
 * other kinds.
 */
#pragma once
#include "client/gui/windows/ManagedWindow.h"
#include "core/scene/Singletons.h"

namespace zarn {

/// The window manager of a scene without layers. Windows may call it from their hooks; what a hook throws is
/// logged.
class UIWindowManager final : public SceneComponentSceneSingleton<UIWindowManager>, public IUIWindowManager {
 public:
    WindowHandlePtr ActiveWindow() const override;
    bool IsHasActiveWindow() const { return !m_windows.empty(); }
    std::vector<WindowHandlePtr> Windows() const override;
    WindowHandlePtr WindowShow(IGUIManagedWindow& window, GUIManagedWindowDepth depth,
                               std::any data = {}) override;
    void WindowClose(WindowHandlePtr windowHandle) override;
    void CloseAll() override;
    std::string GetStackWindows() const override;

 protected:
    void OnSingletonAwake() override { m_isActive = true; }
    void OnDisabled() override { m_isActive = false; }

 private:
    class GUIManagedWindowHandle;
    using Handle = std::shared_ptr<GUIManagedWindowHandle>;
    // UnknownWindow leaves everything as it was and raises no OnChanged. ClosedButError has
    // removed the window but skips its close hook.
    enum class WindowCloseResult { UnknownWindow, ClosedButError, Success };

    void TryWindowActivate(Handle handle);
    void TryWindowDeactivate(Handle handle);
    WindowCloseResult TryWindowClose(const Handle& handle);
    WindowCloseResult CloseTop(const Handle& handle, GUIManagedWindowState before);
    WindowCloseResult CloseCovered(const Handle& handle, GUIManagedWindowState before);
    void DoWindowShow(const Handle& handle);
    void DiscardWindows();
    // False means the caller must give up, before it has changed the handle's state.
    bool TakeStep(const char* methodName, const Handle& handle);
    void RaiseChanged() const;
    ParamsPairList Describe(const Handle& handle) const;

    // Ascending by depth, and by order of showing within one depth.
    std::vector<Handle> m_windows;  // the top one last
    WindowOperations m_operations;
    bool m_isActive = false;
    // True just while an OnWindowShow hook runs.
    bool m_wasWindowShowedOperation = false;
};

}  // namespace zarn

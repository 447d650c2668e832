#pragma once
#include <any>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/app/shell/LocationType.h"
#include "client/gui/elements/UIElement.h"
#include "client/gui/windows/WindowDepth.h"

namespace zarn {

class Canvas;

ENUM(GUIManagedWindowState, None, Showed, Activated, Deactivated, Closed)

/// How a window behaves among others.
struct WindowTraits {
    LocationType Location = LocationType::Any;
    GUIManagedWindowDepth Depth = GUIManagedWindowDepth::CommonWindow;
    /// Whether it may be closed when too many such windows pile up.
    bool CanBeDiscarded = false;
    /// Whether the window below it is deactivated when it arrives.
    bool DeactivateOtherWindows = false;
    /// Whether it may be shown again while it is open; that is for its own family to heed.
    bool CanBeMultiUsed = false;
    bool BlurBackground = false, IsInstantBlur = false;
    /// Whether the back key reaches it.
    bool CanBeCancelled = true;
    std::function<void()> OnClickOnBlur;
};

class IGUIManagedWindowHandle;
using WindowHandlePtr = std::shared_ptr<IGUIManagedWindowHandle>;

/// A window that shows itself through a window manager, which tells it what becomes of it.
class IGUIManagedWindow : public UIElement {
 public:
    virtual WindowTraits Traits() const = 0;
    /// The one on its own object.
    zarn::Canvas& Canvas() const;

    virtual void OnWindowShow(const WindowHandlePtr&) {}
    virtual void OnWindowActivate(const WindowHandlePtr&) {}
    virtual void OnWindowDeactivate(const WindowHandlePtr&) {}
    virtual void OnWindowClose(const WindowHandlePtr&) {}
};

/// One showing of a window. Each kind of manager has its own class of these.
class IGUIManagedWindowHandle {
 public:
    IGUIManagedWindowHandle(IGUIManagedWindow& window, GUIManagedWindowDepth depth, std::any data)
        : Window(&window), Name(window.ShortTypeName()), Depth(depth), Data(std::move(data)) {}
    virtual ~IGUIManagedWindowHandle() = default;

    const Live<IGUIManagedWindow> Window;
    const std::string Name;
    const GUIManagedWindowDepth Depth;
    std::any Data;
    /// Before the window itself is told.
    Event<GUIManagedWindowState> OnChangeState;

    GUIManagedWindowState State() const { return m_state; }
    int ActivationCount() const { return m_activationCount; }
    /// Those of no window at all, once it is destroyed.
    WindowTraits Traits() const { return Window ? Window->Traits() : WindowTraits(); }

 protected:
    GUIManagedWindowState m_state = GUIManagedWindowState::None;
    int m_activationCount = 0;
};

/// The stack of a scene's managed windows.
class IUIWindowManager {
 public:
    virtual ~IUIWindowManager() = default;

    Event<> OnChanged;
    /// Windows kept showing and closing one another, and were stopped.
    Event<> OnEndlessCycle;

    /// The top one; null for none.
    virtual WindowHandlePtr ActiveWindow() const = 0;
    /// The lowest first.
    virtual std::vector<WindowHandlePtr> Windows() const = 0;
    /// A window that lands below another waits there, unseen, until it is the top one.
    virtual WindowHandlePtr WindowShow(IGUIManagedWindow& window, GUIManagedWindowDepth depth,
                                       std::any data = {}) = 0;
    virtual void WindowClose(WindowHandlePtr windowHandle) = 0;
    virtual void CloseAll() = 0;
    /// For the log, from the top down.
    virtual std::string GetStackWindows() const = 0;
};

/// The usual base of managed windows: while it is active it knows its handle and takes the back key.
/// Overrides of the hooks call these.
class UIManagedWindowBehaviour : public IGUIManagedWindow {
 public:
    void Construct(std::shared_ptr<IUIWindowManager> windowManager) {
        WindowManager = std::move(windowManager);
    }

    const WindowHandlePtr& WindowHandle() const { return m_windowHandle; }

    void OnWindowActivate(const WindowHandlePtr& handle) override;
    void OnWindowDeactivate(const WindowHandlePtr&) override { StopBeingActive(); }
    void OnWindowClose(const WindowHandlePtr&) override { StopBeingActive(); }

 protected:
    /// The back key was pressed.
    virtual void OnWindowCancel(const WindowHandlePtr&) {}

    std::shared_ptr<IUIWindowManager> WindowManager;

 private:
    void InternalWindowCancel();
    void StopBeingActive();

    WindowHandlePtr m_windowHandle;
};

/// Of four or more discardable windows, listed from the bottom up, all go but the lowest and the two highest.
template <class T>
std::vector<T> SurplusOf(const std::vector<T>& discardable) {
    constexpr std::size_t kWindowsStackSize = 3;
    if (discardable.size() <= kWindowsStackSize) return {};
    return {discardable.begin() + 1, discardable.end() - (kWindowsStackSize - 1)};
}

/// Counts what one outermost showing or closing sets off, so that windows which keep calling one another are
/// stopped.
class WindowOperations {
 public:
    static constexpr int WINDOW_OPERATION_COUNT_MAX = 100;

    /// Lasts as long as the result does. For an operation within another the result is empty.
    Subscription Begin();
    /// Counts an activation or a deactivation; false once there have been too many. The first one that is
    /// refused is reported.
    bool TakeStep(const std::function<void()>& report);

 private:
    bool m_wasActiveWindowOperation = false;
    int m_windowOperationCount = 0;
};

}  // namespace zarn

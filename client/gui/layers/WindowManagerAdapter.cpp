#include "client/gui/layers/WindowManagerAdapter.h"

#include "client/gui/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/ui/Canvas.h"

namespace zarn {
namespace {

class AdaptedWindowHandle final : public IGUIManagedWindowHandle {
 public:
    using IGUIManagedWindowHandle::IGUIManagedWindowHandle;
};

/// Passes on to a managed window what the stack does with it.
class WindowAdapter final : public WindowUILayer {
 public:
    WindowAdapter(const std::shared_ptr<ScreenDispatcher>& screens, WindowHandlePtr handle,
                  const std::shared_ptr<UILayerStorage>& storage)
        : WindowUILayer(storage, screens, {.Location = LocationType::Adapter}),
          WindowHandle(std::move(handle)) {}

    /// Until it is closed.
    WindowHandlePtr WindowHandle;

    LocationType Location() const override { return Traits().Location; }
    WindowTraits Traits() const override {
        if (!WindowHandle) return m_traits;
        WindowTraits traits = WindowHandle->Traits();
        traits.Depth = WindowHandle->Depth;
        return traits;
    }

 private:
    void Tell(void (IGUIManagedWindow::*hook)(const WindowHandlePtr&)) const {
        const WindowHandlePtr handle = WindowHandle;
        if (handle && handle->Window) (*handle->Window.*hook)(handle);
    }
    void SetSortingOrder(int order) override {
        if (WindowHandle && WindowHandle->Window) WindowHandle->Window->Canvas().SortOrder = order;
    }
    void OpenInternal() override { Tell(&IGUIManagedWindow::OnWindowShow); }
    void ActivateWindowInternal() override { Tell(&IGUIManagedWindow::OnWindowActivate); }
    void DeactivateWindowInternal() override { Tell(&IGUIManagedWindow::OnWindowDeactivate); }
    void CloseUnseen() override { CloseInternal(); }
    void CloseInternal() override {
        Tell(&IGUIManagedWindow::OnWindowClose);
        WindowHandle = nullptr;
    }
};

WindowHandlePtr HandleOf(const WindowPtr& window) {
    const auto* adapter = dynamic_cast<const WindowAdapter*>(window.get());
    return adapter ? adapter->WindowHandle : nullptr;
}

}  // namespace

void WindowManagerAdapter::Initialize() {
    m_subscriptions += m_stack->OnChanged.Subscribe(
        [this](WindowUILayer*, bool) { HVSafeInvoke([this] { OnChanged.Raise(); }); });
    m_subscriptions +=
        m_hierarchy->OnEndlessCycle.Subscribe([this] { HVSafeInvoke([this] { OnEndlessCycle.Raise(); }); });
}

WindowHandlePtr WindowManagerAdapter::ActiveWindow() const {
    return HandleOf(m_stack->GetTopWindowInStack());
}

std::vector<WindowHandlePtr> WindowManagerAdapter::Windows() const {
    std::vector<WindowHandlePtr> handles;
    for (const WindowPtr& window : m_stack->OpenedWindowsInHierarchy) {
        if (WindowHandlePtr handle = HandleOf(window)) handles.push_back(std::move(handle));
    }
    return handles;
}

WindowHandlePtr WindowManagerAdapter::WindowShow(IGUIManagedWindow& window, GUIManagedWindowDepth depth,
                                                 std::any data) {
    const auto handle = std::make_shared<AdaptedWindowHandle>(window, depth, std::move(data));
    m_screens->OpenAdapter(std::make_shared<WindowAdapter>(m_screens, handle, m_storage));
    return handle;
}

void WindowManagerAdapter::WindowClose(WindowHandlePtr windowHandle) {
    const std::vector<WindowPtr>& windows = m_stack->OpenedWindowsInHierarchy;
    const auto found = windowHandle ? std::ranges::find(windows, windowHandle, HandleOf) : windows.end();
    if (found != windows.end()) return m_screens->CloseAdapter(WindowPtr(*found));
    HVLogger::Warning("Tried to close a window that was not opened",
                      {{CEParamNameS::WindowName, windowHandle ? windowHandle->Name : "null"}});
}

}  // namespace zarn

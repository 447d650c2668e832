#pragma once
#include "client/gui/layers/ScreenDispatcher.h"

namespace zarn {

/// The window manager of a scene with layers: it puts each managed window into the same stack, inside a layer
/// of its own. The handles that it gives out keep their first state.
class WindowManagerAdapter final : public IUIWindowManager, public IInitializable, public IDisposable {
 public:
    using Interfaces = Types<IUIWindowManager>;

    WindowManagerAdapter(std::shared_ptr<ScreenDispatcher> screens, std::shared_ptr<UILayerStorage> storage,
                         std::shared_ptr<WindowsHierarchyDispatcher> hierarchy,
                         std::shared_ptr<WindowsStackModel> stack)
        : m_screens(std::move(screens)),
          m_storage(std::move(storage)),
          m_hierarchy(std::move(hierarchy)),
          m_stack(std::move(stack)) {}
    void Initialize() override;
    void Dispose() override { m_subscriptions.Dispose(); }

    /// Null also while a layer's window is on top.
    WindowHandlePtr ActiveWindow() const override;
    std::vector<WindowHandlePtr> Windows() const override;
    WindowHandlePtr WindowShow(IGUIManagedWindow& window, GUIManagedWindowDepth depth,
                               std::any data = {}) override;
    void WindowClose(WindowHandlePtr windowHandle) override;
    /// The windows of layers too.
    void CloseAll() override { m_hierarchy->CloseAll(); }
    std::string GetStackWindows() const override { return m_stack->GetStackWindows(); }

 private:
    const std::shared_ptr<ScreenDispatcher> m_screens;
    const std::shared_ptr<UILayerStorage> m_storage;
    const std::shared_ptr<WindowsHierarchyDispatcher> m_hierarchy;
    const std::shared_ptr<WindowsStackModel> m_stack;
    CompositeDisposable m_subscriptions;
};

}  // namespace zarn

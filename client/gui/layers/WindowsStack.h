#pragma once
#include "client/gui/layers/LayerPipelines.h"

namespace zarn {

using WindowPtr = std::shared_ptr<WindowUILayer>;

/// The windows of a scene, from their showing to their closing.
class WindowsStackModel {
 public:
    /// By depth, the top one last. One that arrived below another is not opened until it is the top one.
    std::vector<WindowPtr> OpenedWindowsInHierarchy;
    /// A window was shown (true) or closed; it is null when all were closed.
    Event<WindowUILayer*, bool> OnChanged;

    /// Above the others of its depth, also where it was in the stack already.
    void AddWindowUILayer(const WindowPtr& window);
    // Null for none.
    WindowPtr GetTopWindowInStack() const;
    WindowPtr GetLastWindowWithBlur() const;

    bool Contains(const WindowPtr& window) const {
        return std::ranges::count(OpenedWindowsInHierarchy, window) > 0;
    }
    template <class T>
    bool IsInHierarchy() const {
        return std::ranges::any_of(OpenedWindowsInHierarchy, [](const WindowPtr& window) {
            return dynamic_cast<T*>(window.get()) != nullptr;
        });
    }
    /// For the log, from the top down.
    std::string GetStackWindows() const;
    void RaiseOnChanged(WindowUILayer* window, bool isOpened) const;
};

/// Changes the stack, and sees to it that the top window is open and active. Windows may call it meanwhile.
class WindowsHierarchyDispatcher {
 public:
    WindowsHierarchyDispatcher(std::shared_ptr<LayerPipelines> pipelines,
                               std::shared_ptr<WindowsStackModel> stack,
                               std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_pipelines(std::move(pipelines)), m_stack(std::move(stack)), m_logger(std::move(logger)) {}

    Event<> OnEndlessCycle;

    void WindowShow(WindowPtr window);
    /// Logs a failure, and answers false.
    bool TryWindowShow(const WindowPtr& window);
    void WindowClose(WindowPtr window);
    void CloseAll();

 private:
    void ActivateTop();
    void TryWindowActivate(WindowPtr window);
    void TryWindowDeactivate(WindowUILayer& window);
    void TakeDown(WindowUILayer& window) const;
    void AssignSortingOrders(int depth) const;
    void DiscardWindows();
    bool TakeStep(const char* methodName, const WindowUILayer& window);

    const std::shared_ptr<LayerPipelines> m_pipelines;
    const std::shared_ptr<WindowsStackModel> m_stack;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    WindowOperations m_operations;
};

/// Keeps the one active section: the one that was last asked to open, whether it could or not.
class SectionSwitcher : public IDisposable {
 public:
    SectionSwitcher(std::shared_ptr<LayerPipelines> pipelines,
                    std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_pipelines(std::move(pipelines)), m_logger(std::move(logger)) {}
    void Dispose() override { m_activeSection = nullptr; }

    const std::shared_ptr<SectionUILayer>& ActiveSection() const { return m_activeSection; }
    /// Logs a failure to open, and answers false.
    bool Switch(const std::shared_ptr<SectionUILayer>& newSection);
    void CloseActiveSection();
    /// Throws InvalidOperationException where there is no section.
    void Back() const;

 private:
    const std::shared_ptr<LayerPipelines> m_pipelines;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
    std::shared_ptr<SectionUILayer> m_activeSection;
};

}  // namespace zarn

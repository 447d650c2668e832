#include "client/gui/layers/WindowsStack.h"

#include "client/data/ParamNames.h"
#include "client/gui/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"

namespace zarn {
namespace {

/// Leaves room for the blur between two windows.
constexpr int WINDOW_SAME_DEPTH_RANGE = 2;

}  // namespace

void WindowsStackModel::AddWindowUILayer(const WindowPtr& window) {
    std::vector<WindowPtr>& windows = OpenedWindowsInHierarchy;
    std::erase(windows, window);
    const auto isNotDeeper = [&window](const WindowPtr& other) { return other->Depth() <= window->Depth(); };
    windows.insert(std::find_if(windows.rbegin(), windows.rend(), isNotDeeper).base(), window);
}

WindowPtr WindowsStackModel::GetTopWindowInStack() const {
    return OpenedWindowsInHierarchy.empty() ? nullptr : OpenedWindowsInHierarchy.back();
}

WindowPtr WindowsStackModel::GetLastWindowWithBlur() const {
    WindowPtr last;
    for (const WindowPtr& window : OpenedWindowsInHierarchy) {
        if (window->IsShown() && window->Traits().BlurBackground) last = window;
    }
    return last;
}

std::string WindowsStackModel::GetStackWindows() const {
    std::vector<std::string_view> names;
    for (const WindowPtr& window : OpenedWindowsInHierarchy) names.push_back(window->ShortTypeName());
    return fmt::format("{}", fmt::join(names.rbegin(), names.rend(), ", "));
}

void WindowsStackModel::RaiseOnChanged(WindowUILayer* window, bool isOpened) const {
    OnChanged.RaiseGuarded("A handler of the window stack failed", window, isOpened);
}

void WindowsHierarchyDispatcher::WindowShow(WindowPtr window) {
    if (!window) throw ArgumentNullException("window");
    Subscription operation = m_operations.Begin();
    if (window->IsActivated()) TryWindowDeactivate(*window);  // it is reached again, and comes up anew
    m_stack->AddWindowUILayer(window);
    const std::vector<WindowPtr> windows = m_stack->OpenedWindowsInHierarchy;
    if (window == windows.back()) {
        if (windows.size() > 1 && window->Traits().DeactivateOtherWindows)
            TryWindowDeactivate(*windows.end()[-2]);
        if (window == m_stack->GetTopWindowInStack()) TryWindowActivate(window);
    }
    DiscardWindows();
    // It may have closed itself, over one that it had deactivated.
    if (operation && !m_stack->Contains(window)) ActivateTop();
    operation.Dispose();
    m_stack->RaiseOnChanged(window.get(), true);
}

bool WindowsHierarchyDispatcher::TryWindowShow(const WindowPtr& window) {
    try {
        WindowShow(window);
        return true;
    } catch (...) {
        m_logger->Exception(std::current_exception(), {{CEParamNameS::LocationType, window->Location()}});
        return false;
    }
}

void WindowsHierarchyDispatcher::WindowClose(WindowPtr window) {
    Subscription operation = m_operations.Begin();
    if (std::erase(m_stack->OpenedWindowsInHierarchy, window) > 0) {
        TakeDown(*window);
        if (operation) ActivateTop();
    }
    operation.Dispose();
    m_stack->RaiseOnChanged(window.get(), false);
}

void WindowsHierarchyDispatcher::CloseAll() {
    const std::vector<WindowPtr> windows = std::exchange(m_stack->OpenedWindowsInHierarchy, {});
    if (windows.empty()) return;
    for (auto window = windows.rbegin(); window != windows.rend(); ++window) TakeDown(**window);
    m_stack->RaiseOnChanged(nullptr, false);
}

void WindowsHierarchyDispatcher::ActivateTop() {
    if (const WindowPtr top = m_stack->GetTopWindowInStack()) TryWindowActivate(top);
}

void WindowsHierarchyDispatcher::TryWindowActivate(WindowPtr window) {
    if (!TakeStep("TryWindowActivate", *window)) return;
    AssignSortingOrders(window->Depth());
    if (!window->IsShown()) m_pipelines->Open(*window);
    if (window->IsShown() && !window->IsActivated()) window->ActivateWindow();
}

void WindowsHierarchyDispatcher::AssignSortingOrders(int depth) const {
    int order = depth;
    for (const WindowPtr& window : std::vector(m_stack->OpenedWindowsInHierarchy)) {
        if (window->Depth() == depth)
            window->ChangeSortingOrder(std::exchange(order, order + WINDOW_SAME_DEPTH_RANGE));
    }
}

void WindowsHierarchyDispatcher::TryWindowDeactivate(WindowUILayer& window) {
    if (!TakeStep("TryWindowDeactivate", window) || !window.IsActivated()) return;
    HVSafeInvoke([&] { window.DeactivateWindow(); });
}

void WindowsHierarchyDispatcher::TakeDown(WindowUILayer& window) const {
    if (window.IsActivated()) HVSafeInvoke([&] { window.DeactivateWindow(); });
    HVSafeInvoke([&] { window.IsShown() ? m_pipelines->Close(window) : window.CloseUnseen(); });
}

void WindowsHierarchyDispatcher::DiscardWindows() {
    std::vector<WindowPtr> discardable = m_stack->OpenedWindowsInHierarchy;
    std::erase_if(discardable, [](const WindowPtr& window) { return !window->Traits().CanBeDiscarded; });
    for (const WindowPtr& window : SurplusOf(discardable)) WindowClose(window);
}

bool WindowsHierarchyDispatcher::TakeStep(const char* methodName, const WindowUILayer& window) {
    return m_operations.TakeStep([&] {
        HVLogger::Critical("WindowsHierarchyDispatcher: Too many recursive calls occured",
                           {{CEParamNameS::MethodName, methodName},
                            {CEParamNameS::WindowName, window.ShortTypeName()},
                            {CEParamNameS::StackWindows, m_stack->GetStackWindows()}});
        HVSafeInvoke([this] { OnEndlessCycle.Raise(); });
    });
}

bool SectionSwitcher::Switch(const std::shared_ptr<SectionUILayer>& newSection) {
    if (m_activeSection && m_activeSection->Location() == newSection->Location()) return true;
    CloseActiveSection();
    m_activeSection = newSection;
    try {
        m_pipelines->Open(*newSection);
        return true;
    } catch (...) {
        m_logger->Exception(std::current_exception(), {{CEParamNameS::LocationType, newSection->Location()}});
        return false;
    }
}

void SectionSwitcher::CloseActiveSection() {
    const std::shared_ptr<SectionUILayer> section = m_activeSection;
    if (!section || !section->IsShown()) return;
    try {
        m_pipelines->Close(*section);
    } catch (...) {
        m_logger->Exception(std::current_exception(), {{CEParamNameS::LocationType, section->Location()}});
    }
    if (m_activeSection == section) m_activeSection = nullptr;
}

void SectionSwitcher::Back() const {
    if (!m_activeSection) throw InvalidOperationException("No active section!");
    std::shared_ptr(m_activeSection)->Back();
}

}  // namespace zarn

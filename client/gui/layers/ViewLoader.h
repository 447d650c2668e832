#pragma once
#include <memory>
#include <string>

#include "client/gui/elements/UIElement.h"
#include "core/memory/LowMemory.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/scene/SceneServices.h"

namespace zarn {

template <class T>
class IViewLoader {
 public:
    virtual ~IViewLoader() = default;

    virtual T& GetOrLoadWindow() = 0;
    /// Destroys the view; says whether there was one.
    virtual bool Release() = 0;
    Task<T*> GetAsync(CancellationToken = {}) { co_return &GetOrLoadWindow(); }
};

/// The template of that name; throws HVException where there is none.
const SceneObject& ViewTemplate(const std::string& templatePath);

/// Makes a view from its template and keeps it: ahead of time unless the device is short of memory, and until
/// memory runs low while it is hidden. A new view is hidden. Bind it with BindViewLoader.
template <std::derived_from<UIElement> T>
class ViewLoader final : public IViewLoader<T>,
                         public IMemoryCleanable,
                         public IInitializable,
                         public DisposableWithCts {
 public:
    using Interfaces = Types<IViewLoader<T>, IMemoryCleanable>;

    ViewLoader(Container* instantiator, std::string templatePath, Live<SceneObject> parent,
               const std::shared_ptr<MemoryAnalyzeRepository>& memory)
        : m_instantiator(*instantiator),
          m_templatePath(std::move(templatePath)),
          m_parent(std::move(parent)),
          m_isLowMemory(memory->IsLowMemory) {}

    Event<T&> WindowCreatedEvent, PreWindowDestroyedEvent;

    /// Null while there is none.
    T* WindowView() const { return m_view.Get(); }
    bool IsWindowCreated() const { return WindowView() != nullptr; }

    T& GetOrLoadWindow() override {
        if (m_view) return *m_view;
        m_view =
            &CopyWithServices<T>(m_instantiator, ViewTemplate(m_templatePath), &m_parent->GetTransform());
        HVSafeInvoke([this] { WindowCreatedEvent.Raise(*m_view); });
        m_view->Hide();
        return *m_view;
    }
    bool Release() override {
        if (!m_view) return false;
        HVSafeInvoke([this] { PreWindowDestroyedEvent.Raise(*m_view); });
        if (T* view = std::exchange(m_view, nullptr).Get()) view->Object().Destroy();
        return true;
    }
    void Initialize() override {
        if (!m_isLowMemory) HVSafeInvoke([this] { GetOrLoadWindow(); });
    }
    void FreeMemory() override {
        if (m_view && !m_view->IsActive()) Release();
    }

 private:
    void DisposeInternal() override { Release(); }

    Container& m_instantiator;
    const std::string m_templatePath;
    const Live<SceneObject> m_parent;
    const bool m_isLowMemory;
    Live<T> m_view;
};

template <class T>
void BindViewLoader(Container& container, std::string templatePath, Transform& parent) {
    container.BindInterfacesAndSelfTo<ViewLoader<T>>().WithArguments(&container, std::move(templatePath),
                                                                     Live(&parent.Object()));
}

/// For a view that is there already.
template <std::derived_from<UIElement> T>
class LegacyViewLoader final : public IViewLoader<T> {
 public:
    explicit LegacyViewLoader(std::shared_ptr<T> view) : m_view(std::move(view)) {}

    T& GetOrLoadWindow() override { return *m_view; }
    bool Release() override {
        if (!m_view->IsDestroyed()) m_view->Object().Destroy();
        return true;
    }

 private:
    const std::shared_ptr<T> m_view;
};

/// A controller that joins itself to a loader's view whenever that is made, and lets go before it is
/// destroyed.
template <class T>
class LoadableWindowController : public IDisposable {
 public:
    void Dispose() override { m_subscriptions.Dispose(); }

 protected:
    explicit LoadableWindowController(std::shared_ptr<ViewLoader<T>> loader) : m_loader(std::move(loader)) {
        m_subscriptions +=
            m_loader->WindowCreatedEvent.Subscribe(this, &LoadableWindowController::WindowCreated);
        m_subscriptions +=
            m_loader->PreWindowDestroyedEvent.Subscribe(this, &LoadableWindowController::PreWindowDestroyed);
    }

    virtual void WindowCreated(T& view) = 0;
    virtual void PreWindowDestroyed(T& view) = 0;

    T* WindowView() const { return m_loader->WindowView(); }
    T& TryLoadWindow() const { return m_loader->GetOrLoadWindow(); }
    bool DestroyWindow() const { return m_loader->Release(); }

 private:
    const std::shared_ptr<ViewLoader<T>> m_loader;
    CompositeDisposable m_subscriptions;
};

}  // namespace zarn

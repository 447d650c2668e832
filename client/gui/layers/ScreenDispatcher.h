#pragma once
#include <set>

#include "client/gui/layers/WindowsStack.h"
#include "core/tasks/Disposable.h"

namespace zarn {

class IBlockUIService;
class IProfileShowDataService;

/// The way to any place of a scene: `m_screens->GoTo({LocationType::Shop})`. Input is blocked while a place
/// is prepared and while it moves in or out.
class ScreenDispatcher : public IInitializable,
                         public DisposableWithCts,
                         public std::enable_shared_from_this<ScreenDispatcher> {
 public:
    using Action = std::function<void()>;
    struct Handlers {
        /// Once, when the place is next closed.
        Action OnClose;
        /// The place could not be opened: a window was closed again, a section gave way to the main screen.
        Action OnFailed;
    };

    struct Needs {
        std::shared_ptr<WindowsHierarchyDispatcher> Hierarchy;
        std::shared_ptr<WindowsStackModel> Stack;
        std::shared_ptr<SectionSwitcher> Sections;
        std::shared_ptr<UILayerStorage> Storage;
        std::shared_ptr<LayerPipelines> Pipelines;
        std::shared_ptr<LayerPipelineAnimate> Animations;
        std::shared_ptr<IBlockUIService> BlockUI;
        std::shared_ptr<HVPackagesLoggerAdapter> Logger;
    };

    explicit ScreenDispatcher(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    /// Null for none.
    const std::shared_ptr<UILayer>& ActiveUILayer() const { return m_activeUILayer; }
    IReadOnlyReactiveProperty<std::pair<LocationType, SubLocations>>& ActiveLocation() const {
        return m_activeLocation;
    }
    /// Whether one can go there at all: the scene has the place, or it is an address of the web.
    bool HasLocation(LocationType locationType) const {
        return locationType == LocationType::Url || m.Storage->HasUILayer(locationType);
    }
    /// Whether it is the section, or anywhere in the stack of windows.
    bool IsLocationActive(LocationType locationType) const;

    /// For who need not know when the place is there. A failure is logged.
    void GoTo(ScreenLocationData data);
    /// Ends when the place has moved in. Fails where there is no such place, or it cannot be prepared, and is
    /// cancelled where the player is asked and stays.
    Task<> GoToAsync(ScreenLocationData data, Handlers handlers = {});
    Task<> GoToWithCloseHandlerAsync(ScreenLocationData data, Action onCloseHandler) {
        return GoToAsync(std::move(data), {.OnClose = std::move(onCloseHandler)});
    }
    /// The token ends only the wait.
    Task<> GoToAndWaitForCloseAsync(ScreenLocationData data, CancellationToken token,
                                    Action onFailedHandler = nullptr);

    /// The active one moves out first. Throws LayerDispatcherException for a section.
    void CloseWindow(LocationType locationType);
    /// Closes a window at once, where it is open: one that is gone to again goes on as it is.
    void CloseToFillAnew(LocationType locationType);
    void CloseActiveSection() const { m.Sections->CloseActiveSection(); }

    // For managed windows: at once, and without any of the above.
    void OpenAdapter(const WindowPtr& windowAdapter);
    void CloseAdapter(const WindowPtr& windowAdapter);

 private:
    void DisposeInternal() override;

    bool TryGoToLayer(const std::shared_ptr<UILayer>& layer, const Handlers& handlers);
    bool TryOpenSection(const std::shared_ptr<SectionUILayer>& section);
    bool TryOpenWindow(const WindowPtr& window);
    Task<> CloseWindowWithAnimationAsync(WindowPtr window);
    void CloseWindowInternal(const WindowPtr& window);
    void OnActiveScenePreUnloaded();

    WindowPtr WindowAt(LocationType locationType) const;
    Subscription Block() const;
    void SetActiveLayer(std::shared_ptr<UILayer> layer);
    void ActivateWhatIsOnTop();

    const Needs m;

    std::shared_ptr<UILayer> m_activeUILayer;
    std::set<WindowPtr> m_movingOut;
    ReactiveProperty<std::pair<LocationType, SubLocations>> m_activeLocation;
    Subscription m_subLocations, m_unloading;
};

/// For places that come from outside, such as the button of a letter.
class GoToByScreenLocationDataService {
 public:
    GoToByScreenLocationDataService(std::shared_ptr<ScreenDispatcher> screens,
                                    std::shared_ptr<IProfileShowDataService> profiles)
        : m_screens(std::move(screens)), m_profiles(std::move(profiles)) {}

    /// A failure is only logged.
    void GoToLocationAsync(ScreenLocationData screenLocationData) const;

 private:
    const std::shared_ptr<ScreenDispatcher> m_screens;
    const std::shared_ptr<IProfileShowDataService> m_profiles;
};

}  // namespace zarn

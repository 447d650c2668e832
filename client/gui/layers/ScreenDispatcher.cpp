/*
 * Takes the player to a location and keeps track of which layer is active. A visit finds the
 * layer, prepares it with input blocked, opens it as a section or a window, and then awaits its
 * animation. Opening a section closes all windows, while a window joins the stack. After each
 * change the window on top, or else the section, becomes the active layer, and its location is
 * published together with its sub-locations.
 */
#include "client/gui/layers/ScreenDispatcher.h"

#include "client/app/shell/SceneUtils.h"
#include "client/data/ParamNames.h"
#include "client/gui/elements/UI.h"
#include "client/gui/players/ProfileShowDataService.h"
#include "client/gui/windows/BlockUIService.h"
#include "core/tasks/SafeInvoke.h"
#include "core/tasks/TaskUtils.h"
#include "platform/device/Application.h"

namespace zarn {
namespace {

void OpenAddress(const ScreenLocationData& data) {
    const auto* address = dynamic_cast<const UrlDataToGo*>(data.DataToGo.get());
    if (!address) throw ArgumentException("There is no address to go to");
    Application::Current().OpenUrl(address->Url);
}

}  // namespace

void ScreenDispatcher::Initialize() {
    m_unloading = SceneUtils::OnScenePreUnloaded.Subscribe([this](Scene&) { OnActiveScenePreUnloaded(); });
}

void ScreenDispatcher::DisposeInternal() {
    // The handler holds a plain pointer to this object, so it has to go before the object does.
    m_unloading.Dispose();
    m_subLocations.Dispose();
    // Layers hold services that hold this one.
    for (const auto& window : std::exchange(m.Stack->OpenedWindowsInHierarchy, {})) window->Abandon();
    if (const auto section = m.Sections->ActiveSection()) section->Abandon();
    m_activeUILayer = nullptr;
}

void ScreenDispatcher::OnActiveScenePreUnloaded() {
    m.Logger->Info(
        "ScreenDispatcher.OnActiveScenePreUnloaded::Close all windows and active section on scene pre "
        "unload");
    // The dispatcher closes its layers for the first scene that is unloaded and does not listen
    // for another.
    m_unloading.Dispose();
    m.Hierarchy->CloseAll();
    m.Sections->CloseActiveSection();
}

// Looks at all open windows and not just the top one, so a window covered by a dialog counts as
// active too.
bool ScreenDispatcher::IsLocationActive(LocationType locationType) const {
    const auto isThere = [locationType](const auto& layer) {
        return layer && layer->Location() == locationType;
    };
    return std::ranges::any_of(m.Stack->OpenedWindowsInHierarchy, isThere) ||
           isThere(m.Sections->ActiveSection());
}

Subscription ScreenDispatcher::Block() const {
    return m.BlockUI->BlockUI({.Options = GUIWaitingWindowOptions::Hidden});
}

// Does not wait for the visit. shared_from_this() needs this object to be owned by a shared_ptr,
// and throws otherwise.
void ScreenDispatcher::GoTo(ScreenLocationData data) {
    TaskUtils::HVForgetWithCancelling(GoToAsync(std::move(data)), shared_from_this());
}

Task<> ScreenDispatcher::GoToAsync(ScreenLocationData data, Handlers handlers) {
    // An address is handed to the platform and touches no layer, so no handler is called for it.
    if (data.LocationType == LocationType::Url) co_return OpenAddress(data);
    const CancellationToken token = Cts.Token();
    const std::shared_ptr<UILayer> layer = m.Storage->GetUILayer(data.LocationType);
    layer->SetDataToGo(data.DataToGo);

    Subscription block = Block();
    co_await m.Pipelines->PrepareLayerAsync(layer, token);
    block.Dispose();
    // Preparing can take long. A visit cancelled meanwhile stops here, before anything on the
    // screen has changed.
    token.ThrowIfCancellationRequested();

    // The starting values are set before the window is shown, or it would appear in its final
    // place for a moment.
    LayerPipelineAnimate::PrepareLayerOpenAnimation(*layer);
    // A blurred window that is already open may have turned it off.
    UI::SetRootCanvasEnabled(true);
    // The failure has been logged by now and is not thrown, so the caller learns of it only
    // through OnFailed.
    if (!TryGoToLayer(layer, handlers)) co_return HVSafeInvoke(handlers.OnFailed);

    // Lasts until the coroutine ends, so input stays blocked for the whole animation.
    block = Block();
    co_await m.Animations->AnimationOpenAsync(*layer, token);
}

bool ScreenDispatcher::TryGoToLayer(const std::shared_ptr<UILayer>& layer, const Handlers& handlers) {
    if (handlers.OnClose) {  // who has come here before, and waits, is told as well
        layer->OnClosed = [earlier = layer->OnClosed, onClose = handlers.OnClose] {
            HVSafeInvoke(earlier);
            HVSafeInvoke(onClose);
        };
    }
    try {
        if (const auto section = std::dynamic_pointer_cast<SectionUILayer>(layer))
            return TryOpenSection(section);
        if (const auto window = std::dynamic_pointer_cast<WindowUILayer>(layer)) return TryOpenWindow(window);
        throw ArgumentOutOfRangeException("uiLayer");
    } catch (...) {
        m.Logger->Exception("ScreenDispatcher.TryGoToLayer:: Exception while going to layer",
                            std::current_exception());
        return false;
    }
}

bool ScreenDispatcher::TryOpenSection(const std::shared_ptr<SectionUILayer>& section) {
    // Windows close before the section beneath them is switched.
    m.Hierarchy->CloseAll();
    if (m.Sections->Switch(section)) {
        SetActiveLayer(section);
        return true;
    }
    // The old section may be gone already, so the player is sent to the main screen. The result is
    // still false, so that OnFailed is called for the location that was asked for.
    GoTo({LocationType::MainScreen});
    return false;
}

bool ScreenDispatcher::TryOpenWindow(const WindowPtr& window) {
    if (m.Hierarchy->TryWindowShow(window)) {
        // A window can close itself while it opens. It is then no longer in the stack, and what
        // lies on top becomes active, but the visit still counts as a success.
        m.Stack->Contains(window) ? SetActiveLayer(window) : ActivateWhatIsOnTop();
        return true;
    }
    // A window that failed to open may be half set up, so it is closed like an open one. An error
    // in doing so is logged and the result stays false.
    try {
        CloseAdapter(window);
    } catch (...) {
        m.Logger->Exception(std::current_exception(), {{CEParamNameS::LocationType, window->Location()}});
    }
    return false;
}

// Ends when the window closes, or is cancelled by the caller's token or with the dispatcher. The
// caller's token ends only the waiting: the window itself stays open.
Task<> ScreenDispatcher::GoToAndWaitForCloseAsync(ScreenLocationData data, CancellationToken token,
                                                  Action onFailedHandler) {
    const auto closed = std::make_shared<TaskCompletionSource<>>();
    const auto cancel = [closed] { closed->TrySetCanceled(); };
    const Subscription cancelling = token.Register(cancel), ending = Cts.Token().Register(cancel);
    const LocationType location = data.LocationType;
    try {
        co_await GoToAsync(std::move(data),
                           {[closed] { closed->TrySetResult(); }, std::move(onFailedHandler)});
    } catch (const OperationCanceledException&) {
        // A window that is closed while it moves in is still there for a moment.
        if (!IsLocationActive(location) && !closed->IsDone()) throw;
    }
    // An address has no layer that could tell of its closing, so waiting for one would never end.
    if (location != LocationType::Url) co_await closed->Task();
}

WindowPtr ScreenDispatcher::WindowAt(LocationType locationType) const {
    if (auto window = std::dynamic_pointer_cast<WindowUILayer>(m.Storage->GetUILayer(locationType)))
        return window;
    throw LayerDispatcherException("You can close only windows. Given UILayer is not a window",
                                   {{CEParamNameS::LocationType, locationType}});
}

void ScreenDispatcher::CloseWindow(LocationType locationType) {
    const WindowPtr window = WindowAt(locationType);
    // Only the active window moves out. One that is covered closes at once.
    if (locationType != m_activeLocation.Value().first) return CloseWindowInternal(window);
    Forget(CloseWindowWithAnimationAsync(window));
}

// Closes without an animation, and does nothing if the location is not open.
void ScreenDispatcher::CloseToFillAnew(LocationType locationType) {
    if (IsLocationActive(locationType)) CloseWindowInternal(WindowAt(locationType));
}

Task<> ScreenDispatcher::CloseWindowWithAnimationAsync(WindowPtr window) {
    if (!m_movingOut.insert(window).second) co_return;  // the back key was pressed again
    // Takes the window off the set however the coroutine ends, so that a closing that failed can
    // be tried again.
    const Subscription end([this, window] { m_movingOut.erase(window); });
    try {
        const Subscription block = Block();
        LayerPipelineAnimate::PrepareLayerCloseAnimation(*window);
        co_await m.Animations->AnimationCloseAsync(*window, Cts.Token());
        // Reached only if the animation ended without throwing, and input is still blocked while
        // the window leaves the stack.
        CloseWindowInternal(window);
    } catch (const std::exception&) {
        m.Logger->Exception(std::current_exception());
    }
}

void ScreenDispatcher::CloseWindowInternal(const WindowPtr& window) {
    UI::SetRootCanvasEnabled(true);
    CloseAdapter(window);
}

void ScreenDispatcher::OpenAdapter(const WindowPtr& windowAdapter) {
    m.Hierarchy->TryWindowShow(windowAdapter);
    m.Stack->Contains(windowAdapter) ? SetActiveLayer(windowAdapter) : ActivateWhatIsOnTop();
}

void ScreenDispatcher::CloseAdapter(const WindowPtr& windowAdapter) {
    m.Hierarchy->WindowClose(windowAdapter);
    ActivateWhatIsOnTop();
}

void ScreenDispatcher::ActivateWhatIsOnTop() {
    if (const WindowPtr top = m.Stack->GetTopWindowInStack()) return SetActiveLayer(top);
    SetActiveLayer(m.Sections->ActiveSection());
}

// Follows the sub-locations of the new layer and publishes them with its location.
void ScreenDispatcher::SetActiveLayer(std::shared_ptr<UILayer> layer) {
    // The same layer again changes nothing. With null the field is emptied, and the method returns
    // before it touches the subscription.
    if (std::exchange(m_activeUILayer, layer) == layer || !layer) return;
    m_subLocations.Dispose();
    Subscription following =
        layer->SubLocationDatas.Subscribe([this, location = layer->Location()](const SubLocations& within) {
            m_activeLocation = {location, within};
        });
    // Subscribing can publish a location at once, and an observer may then go elsewhere and call
    // this method again. The subscription made by that inner call has to stay, so the outer one is
    // dropped.
    if (m_activeUILayer == layer)
        m_subLocations = std::move(following);  // unless an observer has gone elsewhere
}

void GoToByScreenLocationDataService::GoToLocationAsync(ScreenLocationData screenLocationData) const {
    // Our own profile is shown by its service and not as a location of the dispatcher.
    if (screenLocationData.LocationType == LocationType::Profile) {
        return HVSafeInvoke([this] { m_profiles->ShowOurProfile(); });
    }
    m_screens->GoTo(std::move(screenLocationData));
}

}  // namespace zarn

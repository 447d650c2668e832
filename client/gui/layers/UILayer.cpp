#include "client/gui/layers/UILayer.h"

#include "client/data/ParamNames.h"
#include "client/gui/elements/InputKeyManager.h"
#include "client/gui/layers/ScreenDispatcher.h"

namespace zarn {
namespace {

void GiveBackKeyTo(Handler<> callback) {
    if (InputKeyManager* keys = InputKeyManager::Instance()) keys->AddCallback(std::move(callback));
}

}  // namespace

void UILayerStorage::Dispose() {
    m_uiLayersByType.clear();
    m_controllersByType.clear();
}

void UILayerStorage::AddUILayer(UILayer& layer) {
    m_uiLayersByType[layer.Location()] = {&layer, layer.ListenerLife()};
}

bool UILayerStorage::HasUILayer(LocationType locationType) const {
    const auto found = m_uiLayersByType.find(locationType);
    return found != m_uiLayersByType.end() && !found->second.Life.expired();
}

std::shared_ptr<UILayer> UILayerStorage::GetUILayer(LocationType locationType) const {
    if (HasUILayer(locationType)) return m_uiLayersByType.at(locationType).Layer->shared_from_this();
    throw HVException("UILayerStorage.GetUILayer:: No UILayer type for this location type",
                      {{CEParamNameS::LocationType, locationType}});
}

UILayerStorage::Controllers UILayerStorage::GetControllers(LocationType locationType) {
    if (!m_controllersByType.contains(locationType)) {
        const Controllers all = m_container.ResolveAll<IController>();
        m_controllersByType.clear();
        for (const auto& controller : all) m_controllersByType[controller->Location()].push_back(controller);
    }
    const auto found = m_controllersByType.find(locationType);
    return found == m_controllersByType.end() ? Controllers() : found->second;
}

UILayer::UILayer(const std::shared_ptr<UILayerStorage>& storage, LocationType location)
    : m_location(location) {
    if (storage) {
        storage->AddUILayer(*this);
    } else {
        HVLogger::Warning(EnumText(location) + ":: UILayerStorage is null!");
    }
}

void UILayer::ThrowInvalid(std::string_view what) const {
    throw InvalidOperationException(fmt::format("{}: {}", ShortTypeName(), what));
}

void UILayer::Open() {
    if (std::exchange(m_isShown, true)) ThrowInvalid("Item already opened!");
    WhileOpen.BeginAnew();
    PrepareLayerToOpenInternal();
    OpenInternal();
}

void UILayer::Close() {
    if (!m_isShown) ThrowInvalid("Item already closed!!");
    std::exception_ptr failure;
    try {
        PrepareLayerToCloseInternal();
        WhileOpen.End();
        CloseInternal();
    } catch (...) {
        failure = std::current_exception();  // it is closed all the same, and can be opened again
    }
    m_isShown = false;
    SubLocationDatas = nullptr;
    RaiseClosed();
    if (failure) std::rethrow_exception(failure);
}

void UILayer::RaiseClosed() {
    if (const auto onClosed = std::exchange(OnClosed, nullptr)) onClosed();
}

WindowUILayer::WindowUILayer(const std::shared_ptr<UILayerStorage>& storage,
                             const std::shared_ptr<ScreenDispatcher>& screenDispatcher, WindowTraits traits)
    : UILayer(storage, traits.Location), m_traits(std::move(traits)), m_screenDispatcher(screenDispatcher) {}

void WindowUILayer::ChangeSortingOrder(int order) {
    SetSortingOrder(order);
    m_sortingOrder = order;
}

void WindowUILayer::ActivateWindow() {
    if (m_isActivated) ThrowInvalid("Item already activated!");
    GiveBackKeyTo({this, &WindowUILayer::OnEscOrBackPressed});  // it may have been open below others
    ActivateWindowInternal();
    m_isActivated = IsShown();  // it may have closed itself meanwhile
}

void WindowUILayer::DeactivateWindow() {
    if (!m_isActivated) ThrowInvalid("Item is not activated!");
    DeactivateWindowInternal();
    m_isActivated = false;
}

void WindowUILayer::CloseWindow() { Dispatcher()->CloseWindow(Location()); }

void WindowUILayer::PrepareLayerToOpenInternal() {
    GiveBackKeyTo({this, &WindowUILayer::OnEscOrBackPressed});
}

void WindowUILayer::PrepareLayerToCloseInternal() {
    if (InputKeyManager* keys = InputKeyManager::Instance())
        keys->RemoveCallback({this, &WindowUILayer::OnEscOrBackPressed});
}

}  // namespace zarn

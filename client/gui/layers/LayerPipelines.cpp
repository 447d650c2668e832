/*
 * Takes a layer, and the controllers stored for its location, through preparing, opening and
 * closing, and moves a window's view in and out. In these three steps the layer goes first and its
 * controllers follow one by one. A failure to prepare or open is thrown to the caller with the
 * class that failed, while a failure to close is logged so that the rest still closes. The
 * animating half asks the window stack whether the blur moves along with the view, and turns the
 * root canvas off while the blurred picture covers it.
 */
#include "client/gui/layers/LayerPipelines.h"

#include "client/data/ParamNames.h"
#include "client/gui/elements/UI.h"
#include "client/gui/layers/Blur.h"
#include "client/gui/layers/OrderedWindowAbstract.h"
#include "client/gui/layers/WindowsStack.h"
#include "core/parameters/ParamNames.h"

namespace zarn {
namespace {

constexpr const char* kPrepareFailed = "LayerPipelinePrepare::Exception when trying to PREPARE UILayer";
constexpr const char* kOpenFailed = "LayerPipelineOpen::Exception when trying to OPEN UILayer";
constexpr const char* kCloseFailed = "LayerPipelineClose::Exception when trying to CLOSE UILayer";

/// Around the failure that is being handled.
LayerDispatcherException FailureOf(const auto& part, const char* message, const char* methodName) {
    // Call it only inside a catch block: anywhere else std::current_exception() is null and the
    // cause would be lost.
    return {message,
            {{CEParamNameS::Class, part.TypeName()},
             {CEParamNameS::LocationType, part.Location()},
             {CEParamNameS::MethodName, methodName}},
            std::current_exception()};
}

void OpenPart(auto& part, const char* methodName) {
    try {
        part.Open();
    } catch (...) {
        throw FailureOf(part, kOpenFailed, methodName);
    }
}

void ClosePart(auto& part, const char* methodName, const HVPackagesLoggerAdapter& logger) {
    try {
        part.Close();
    } catch (...) {
        // Nothing is thrown on, so a part that fails to close does not keep the controllers after
        // it open.
        logger.Exception(FailureOf(part, kCloseFailed, methodName));
    }
}

// Gives null for a layer that is not an IAnimatableWindow, and the callers then skip the
// animation.
OrderedWindowAbstract* ViewOf(UILayer& layer) {
    auto* animatable = dynamic_cast<IAnimatableWindow*>(&layer);
    return animatable ? &animatable->WindowView() : nullptr;
}

}  // namespace

Task<> LayerPipelines::PrepareLayerAsync(std::shared_ptr<UILayer> uiLayer, CancellationToken token) const {
    Log("LayerPipelinePrepare: Begin", uiLayer->Location());
    const UILayerStorage::Controllers controllers = m_storage->GetControllers(uiLayer->Location());
    co_await PrepareAsync(uiLayer, token);
    for (const auto& controller : controllers) co_await PrepareAsync(controller, token);
    Log("LayerPipelinePrepare: End", uiLayer->Location());
}

Task<> LayerPipelines::PrepareAsync(std::shared_ptr<Named> part, CancellationToken token) const {
    auto* preparable = dynamic_cast<IAsyncPreparable*>(part.get());
    if (!preparable) co_return;
    if (preparable->IsPrepared) {
        co_return m_logger->Info("LayerPipelinePrepare: layer already prepared",
                                 {{CEParamNameS::Class, part->TypeName()}});
    }
    try {
        co_await preparable->PrepareAsync(std::move(token));
        // Set only once the await has ended well, so a part that failed is tried again on the next
        // visit.
        preparable->IsPrepared = true;
    } catch (const std::exception&) {
        throw LayerDispatcherException(
            kPrepareFailed,
            {{CEParamNameS::Class, part->TypeName()}, {CEParamNameS::MethodName, "PrepareAsync"}},
            std::current_exception());
    }
}

void LayerPipelines::Open(UILayer& uiLayer) const {
    const LocationType location = uiLayer.Location();
    Log("LayerPipelineOpen: Begin", location);
    OpenPart(uiLayer, "Open");
    // When a controller throws, those after it stay unopened, but the layer and the earlier
    // controllers are not closed again here. That is left to the caller.
    for (const auto& controller : m_storage->GetControllers(location))
        OpenPart(*controller, "OpenControllers");
    Log("LayerPipelineOpen: End", location);
}

void LayerPipelines::Close(UILayer& uiLayer) const {
    const LocationType location = uiLayer.Location();  // an adapter forgets it when it closes
    Log("LayerPipelineClose: Begin", location);
    ClosePart(uiLayer, "Close", *m_logger);
    for (const auto& controller : m_storage->GetControllers(location))
        ClosePart(*controller, "CloseControllers", *m_logger);
    Log("LayerPipelineClose: End", location);
}

void LayerPipelineAnimate::PrepareLayerOpenAnimation(UILayer& layer) {
    if (OrderedWindowAbstract* view = ViewOf(layer)) view->PrepareOpenAnimation();
}

void LayerPipelineAnimate::PrepareLayerCloseAnimation(UILayer& layer) {
    if (OrderedWindowAbstract* view = ViewOf(layer)) view->PrepareCloseAnimation();
}

// True only for the one blurred window among those open. With two of them open it is false for
// both, so the blur stays as it is while either one comes or goes.
bool LayerPipelineAnimate::IsPossibleToAnimateBlur(const UILayer& layer) const {
    const auto isBlurredOther = [&layer](const WindowPtr& other) {
        return other.get() != &layer && other->Traits().BlurBackground;
    };
    return m_stack->GetLastWindowWithBlur().get() == &layer &&
           std::ranges::none_of(m_stack->OpenedWindowsInHierarchy, isBlurredOther);
}

Task<> LayerPipelineAnimate::AnimationOpenAsync(UILayer& layer, CancellationToken token) const {
    OrderedWindowAbstract* view = ViewOf(layer);
    if (!view) co_return;
    if (!IsPossibleToAnimateBlur(layer)) co_return co_await view->OpenAnimationAsync(token);
    co_await WhenAll({view->OpenAnimationAsync(token), m_blur->FadeOutBlurAsync(token)});
    // The window may have been closed during the wait, which turns the root canvas on again.
    // Without the check it would be turned off under a player who is already back on the screen
    // behind.
    if (layer.IsShown()) UI::SetRootCanvasEnabled(false);  // all of it is behind the blurred picture now
}

Task<> LayerPipelineAnimate::AnimationCloseAsync(UILayer& layer, CancellationToken token) const {
    // Comes first, because the screen behind has to be drawn again while the blur in front of it
    // goes away, and also for layers that have no view to animate.
    UI::SetRootCanvasEnabled(true);
    OrderedWindowAbstract* view = ViewOf(layer);
    if (!view) co_return;
    if (!IsPossibleToAnimateBlur(layer)) co_return co_await view->CloseAnimationAsync(token);
    co_await WhenAll({view->CloseAnimationAsync(token), m_blur->FadeInBlurAsync(token)});
}

}  // namespace zarn

#pragma once
#include "client/gui/layers/UILayer.h"
#include "core/logging/PackagesLogger.h"

// The steps that a layer goes through, and its controllers after it.
namespace zarn {

class BlurUIService;
class WindowsStackModel;

class LayerPipelines {
 public:
    LayerPipelines(std::shared_ptr<UILayerStorage> storage, std::shared_ptr<HVPackagesLoggerAdapter> logger)
        : m_storage(std::move(storage)), m_logger(std::move(logger)) {}

    // These two end at the first failure, with a LayerDispatcherException.
    Task<> PrepareLayerAsync(std::shared_ptr<UILayer> uiLayer, CancellationToken token) const;
    void Open(UILayer& uiLayer) const;
    /// Logs what fails, and closes the rest.
    void Close(UILayer& uiLayer) const;

 private:
    Task<> PrepareAsync(std::shared_ptr<Named> part, CancellationToken token) const;
    void Log(const char* message, LocationType location) const {
        m_logger->Info(message, {{"LocationType", location}});
    }

    const std::shared_ptr<UILayerStorage> m_storage;
    const std::shared_ptr<HVPackagesLoggerAdapter> m_logger;
};

/// Moves a window's view in and out, and with the first blurred window the blur behind it.
class LayerPipelineAnimate {
 public:
    LayerPipelineAnimate(std::shared_ptr<BlurUIService> blur, std::shared_ptr<WindowsStackModel> stack)
        : m_blur(std::move(blur)), m_stack(std::move(stack)) {}

    static void PrepareLayerOpenAnimation(UILayer& layer);
    static void PrepareLayerCloseAnimation(UILayer& layer);
    Task<> AnimationOpenAsync(UILayer& layer, CancellationToken token) const;
    Task<> AnimationCloseAsync(UILayer& layer, CancellationToken token) const;

 private:
    bool IsPossibleToAnimateBlur(const UILayer& layer) const;

    const std::shared_ptr<BlurUIService> m_blur;
    const std::shared_ptr<WindowsStackModel> m_stack;
};

}  // namespace zarn

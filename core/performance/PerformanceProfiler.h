#pragma once
#include <optional>
#include <string>

#include "core/performance/PerformanceModules.h"
#include "core/performance/PerformanceRecorders.h"
#include "core/scene/Singletons.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn {

/// Put on an object of a scene, it records the frame rate and the memory for as long as the scene exists.
class PerformanceProfiler : public SceneComponentSceneSingleton<PerformanceProfiler> {
 public:
    static constexpr float FPS_ACCUMULATE_INTERVAL = 5;
    static constexpr float RAM_ACCUMULATE_INTERVAL = 30;

    const zarn::AccumulatedData& AccumulatedData() const { return *m_accumulatedData; }
    const IPerformanceCollectable& Performance() const { return *m_performance; }

 protected:
    void OnSingletonAwake() override;
    void OnUpdate() override;

 private:
    std::unique_ptr<IPerformanceCollectable> m_performance;
    std::optional<zarn::AccumulatedData> m_accumulatedData;
};

/// Shows what the profiler records over everything else; the key F8 shows and hides it.
class UIPerformanceDisplay : public Component {
 public:
    const std::string& DisplayString() const { return m_displayString; }
    bool IsShown() const { return m_isShown; }

 protected:
    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

 private:
    bool m_isShown = false;
    std::string m_displayString = "Waiting for PerformanceProfiler...";
    Live<SceneObject> m_window;
    Live<TextLabel> m_label;
};

}  // namespace zarn

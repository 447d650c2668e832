#pragma once
#include <vector>

#include "platform/scene/Component.h"

namespace zarn::view {

/// Measures the frame rate while a battle with a server runs and its views are not paused.
class PerformanceProfiler final : public Component {
 public:
    TYPE_NAME("BattlePerformanceProfiler")
    /// The seconds of a window.
    static constexpr float UPDATE_INTERVAL = 5;

    void AddFrame(float seconds);

    // Of each window, as "60,8!,59": the rate, and that of its worst second.
    std::string GetFpsStatistics() const;
    std::string GetMinFpsStatistics() const;
    /// Of the worst second; -1 until one has passed.
    int GetMinFps() const { return m_fpsMin; }
    int GetAverageFps() const { return CalcFps(m_all.Time, m_all.Count); }
    static int CalcFps(float time, int count);

 private:
    struct Frames {
        float Time = 0;
        int Count = 0;

        int TakeRate();
    };

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

    Frames m_all, m_second, m_window;
    int m_fpsMin = -1, m_fpsMinOfWindow = -1;
    std::vector<int> m_fpsList, m_fpsMinList;
};

}  // namespace zarn::view

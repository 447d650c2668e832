#include "client/battle/logic/reports/FrameRateProfiler.h"

#include <cmath>

#include "client/battle/logic/BattleStartMode.h"
#include "core/performance/PerformanceRecorders.h"

namespace zarn::view {
namespace {

using Context = ClientBattleContext;

std::string TextOf(const std::vector<int>& rates) {
    return rates.empty() ? "0" : ContinuousProfilerRecorder::ListToString(rates);
}

}  // namespace

void PerformanceProfiler::OnCreated() {
    if (!BattleStartModeHelper::IsWithServer()) return SetEnabled(false);
    HVLogger::AssertIsNull(Context::PerformanceProfiler);
    Context::PerformanceProfiler = this;
}

void PerformanceProfiler::OnDestroyed() {
    if (Context::PerformanceProfiler == this) Context::PerformanceProfiler = nullptr;
}

void PerformanceProfiler::OnUpdate() {
    if (Context::BattleState() != BattleState::Run || Context::Run.IsGraphicPaused) return;
    AddFrame(static_cast<float>(FrameLoop::Current().Delta(FrameClock::Unscaled).count()));
}

void PerformanceProfiler::AddFrame(float seconds) {
    for (Frames* frames : {&m_all, &m_second, &m_window}) {
        frames->Time += seconds;
        ++frames->Count;
    }
    if (m_second.Time >= 1) {
        const int rate = m_second.TakeRate();
        for (int* lowest : {&m_fpsMin, &m_fpsMinOfWindow})
            *lowest = *lowest == -1 ? rate : std::min(*lowest, rate);
    }
    if (m_window.Time >= UPDATE_INTERVAL) {
        m_fpsList.push_back(m_window.TakeRate());
        m_fpsMinList.push_back(std::exchange(m_fpsMinOfWindow, -1));
    }
}

int PerformanceProfiler::Frames::TakeRate() {
    return CalcFps(std::exchange(Time, 0), std::exchange(Count, 0));
}

int PerformanceProfiler::CalcFps(float time, int count) {
    return count == 0 || std::abs(time) < 1e-6 ? 0 : static_cast<int>(std::nearbyint(count / double(time)));
}

std::string PerformanceProfiler::GetFpsStatistics() const { return TextOf(m_fpsList); }

std::string PerformanceProfiler::GetMinFpsStatistics() const { return TextOf(m_fpsMinList); }

}  // namespace zarn::view

/*
 * Measures drawing time, memory, frame rate and processor use. Each module owns a
 * PerformanceInterval, calls its Update once a frame and returns early until that reports a full
 * second; then it computes new figures from the interval's frame count and time. Between these
 * moments the getters give the previous figures. CommonPerformance drives three of the modules and
 * takes its frame rate directly from the last frame.
 */
#include "core/performance/PerformanceModules.h"

#include <algorithm>
#include <cmath>
#include <ctime>

#include "core/memory/ProcessMemory.h"
#include "platform/device/Application.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

float FrameTime() { return static_cast<float>(FrameLoop::Current().Delta(FrameClock::Unscaled).count()); }

// A shift by 20 divides by 1048576 and rounds down, so 1572864 bytes give 1.
int ToMegabytes(std::int64_t bytes) { return static_cast<int>(bytes >> 20); }

}  // namespace

bool PerformanceInterval::Update() {
    // The reset waits for the next call, because the modules read the count and the time after
    // this has returned true.
    if (m_isOver) *this = {};
    m_accumTime += FrameTime();
    ++m_frameCount;
    m_isOver = m_accumTime >= UPDATE_INTERVAL;
    return m_isOver;
}

RendererPerformanceModule::RendererPerformanceModule() {
    FrameLoop& loop = FrameLoop::Current();
    // One callback notes when drawing starts, the other adds the time up to the end of the frame.
    // Both hold this, so the module must not move while they are subscribed.
    m_start = loop.Add(FramePoint::Draw, FrameOrder::Input,
                       [this] { m_drawStart = std::chrono::steady_clock::now(); });
    m_end = loop.Add(FramePoint::EndOfFrame, FrameOrder::Input,
                     [this] { m_accumulated += std::chrono::steady_clock::now() - m_drawStart; });
}

void RendererPerformanceModule::Update() {
    if (!m_interval.Update()) return;
    // Average per frame: 300 ms over 60 frames give 5.
    m_drawTime = m_accumulated.count() / static_cast<float>(m_interval.FrameCount());
    m_accumulated = {};
}

void RamPerformanceModule::Update() {
    if (!m_interval.Update()) return;
    const ProcessMemory memory = ProcessMemory::Now();
    m_allocatedRam = ToMegabytes(memory.Allocated);
    m_reservedRam = ToMegabytes(memory.Reserved);
    m_managedRam = ToMegabytes(memory.Heap);
}

void FpsPerformanceModule::Update() {
    if (!m_interval.Update()) return;
    m_currentFps =
        static_cast<int>(std::nearbyint(static_cast<float>(m_interval.FrameCount()) / m_interval.Time()));
    m_minimalFps = std::min(m_minimalFps, m_currentFps);
    // Running mean without a stored sum: after 60, a second measurement of 50 adds (50 - 60) / 2 =
    // -5 and gives 55.
    m_averageFps += (m_currentFps - m_averageFps) / ++m_quality;
}

CpuPerformanceModule::Time CpuPerformanceModule::UsedTime() {
    return Time(static_cast<double>(std::clock()) / CLOCKS_PER_SEC);
}

void CpuPerformanceModule::Update() {
    if (!m_interval.Update()) return;
    const Time time = UsedTime();
    // Processor seconds per elapsed second: 0.25 s used in 1 s gives 0.25.
    m_cpuStats = static_cast<float>((time - m_lastTime).count()) / m_interval.Time();
    m_lastTime = time;
}

void CommonPerformance::Update() {
    m_rendererPerformanceModule.Update();
    m_ramPerformanceModule.Update();
    m_cpuPerformanceModule.Update();
}

int CommonPerformance::GetFps() const {
    const float fps = std::nearbyint(1 / FrameTime());
    // The limit applies before the cast, so a frame time of 0, whose rate is infinite, ends at the
    // target instead of overflowing the int.
    return static_cast<int>(std::min(static_cast<float>(Application::Current().TargetFrameRate), fps));
}

}  // namespace zarn

#pragma once
#include <chrono>
#include <limits>
#include <memory>

#include "core/screen/ScreenshotUtils.h"
#include "platform/reactive/Subscription.h"

// What the performance profiler measures. Each module is updated in every frame and has new figures once a
// second of unscaled time.

namespace zarn {

/// Counts the frames of a second.
class PerformanceInterval {
 public:
    static constexpr float UPDATE_INTERVAL = 1;

    /// True when the second is over; the counts then stay until the next call.
    bool Update();
    int FrameCount() const { return m_frameCount; }
    float Time() const { return m_accumTime; }

 private:
    bool m_isOver = false;
    int m_frameCount = 0;
    float m_accumTime = 0;
};

/// How long a frame takes to draw, in milliseconds.
class RendererPerformanceModule {
 public:
    RendererPerformanceModule();
    void Update();
    float DrawTime() const { return m_drawTime; }

 private:
    PerformanceInterval m_interval;
    std::chrono::steady_clock::time_point m_drawStart;
    std::chrono::duration<float, std::milli> m_accumulated{0};
    float m_drawTime = 0;
    Subscription m_start, m_end;
};

/// The memory of this process in megabytes.
class RamPerformanceModule {
 public:
    void Update();
    int AllocatedRam() const { return m_allocatedRam; }
    int ReservedRam() const { return m_reservedRam; }
    int ManagedRam() const { return m_managedRam; }  // taken by its objects

 private:
    PerformanceInterval m_interval;
    int m_allocatedRam = 0, m_reservedRam = 0, m_managedRam = 0;
};

/// Frames a second, in whole measurements.
class FpsPerformanceModule {
 public:
    void Update();
    int CurrentFps() const { return m_currentFps; }
    int MinimalFps() const { return m_minimalFps; }
    int AverageFps() const { return m_averageFps; }

 private:
    PerformanceInterval m_interval;
    int m_currentFps = 0, m_minimalFps = std::numeric_limits<int>::max(), m_averageFps = 0;
    int m_quality = 0;  // the number of measurements
};

/// How much of one processor core this process uses: 1 is all of it.
class CpuPerformanceModule {
    using Time = std::chrono::duration<double>;

 public:
    void Update();
    float CpuStats() const { return m_cpuStats; }

 private:
    /// By this process since its start.
    static Time UsedTime();

    PerformanceInterval m_interval;
    Time m_lastTime = UsedTime();
    float m_cpuStats = 0;
};

/// What the profiler asks.
class IPerformanceCollectable {
 public:
    virtual ~IPerformanceCollectable() = default;
    virtual void Update() = 0;
    virtual int GetFps() const = 0;
    virtual float GetDrawTime() const = 0;
    virtual int GetAllocatedRam() const = 0;
    virtual int GetManagedRam() const = 0;
    virtual int GetReservedRam() const = 0;
    virtual float GetCpuUsage() const = 0;
    /// What is on the screen.
    virtual std::shared_ptr<Picture> GetRenderTexture() const = 0;
};

class CommonPerformance : public IPerformanceCollectable {
 public:
    void Update() override;
    /// Of the last frame, and never more than the frame loop aims at.
    int GetFps() const override;
    float GetDrawTime() const override { return m_rendererPerformanceModule.DrawTime(); }
    int GetAllocatedRam() const override { return m_ramPerformanceModule.AllocatedRam(); }
    int GetManagedRam() const override { return m_ramPerformanceModule.ManagedRam(); }
    int GetReservedRam() const override { return m_ramPerformanceModule.ReservedRam(); }
    float GetCpuUsage() const override { return m_cpuPerformanceModule.CpuStats(); }
    std::shared_ptr<Picture> GetRenderTexture() const override {
        return ScreenshotUtils::MakeRenderTextureScreenshot();
    }

 private:
    RendererPerformanceModule m_rendererPerformanceModule;
    RamPerformanceModule m_ramPerformanceModule;
    CpuPerformanceModule m_cpuPerformanceModule;
};

}  // namespace zarn

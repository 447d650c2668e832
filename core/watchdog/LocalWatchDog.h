#pragma once
#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <thread>

#include "core/watchdog/ANRWatchDog.h"
#include "platform/reactive/Event.h"
#include "platform/reactive/Subscription.h"

namespace zarn {

/// Watches the frame loop from a thread of this program. It is made on the main thread.
class LocalWatchDog : public IANRWatchDog, public EventListener {
 public:
    LocalWatchDog();
    ~LocalWatchDog() override;

    void RegisterCallback(std::function<void(const ANRReport&)> onAppNotResponding) override;
    void SetReportSettings(const ANRReportSettings& settings) override;
    void StartWatchDogThread(const ANRThreadSettings& settings) override;
    void StopWatchDogThread() override { m_thread = {}; }
    void TestANR(int delayTime, int sleepTime) override;

 private:
    void OnPauseChanged(bool isPaused);
    void Watch(const std::stop_token& stop, const ANRThreadSettings& settings);
    ANRReport MakeReport(const ANRThreadSettings& settings) const;

    const int m_mainThread;
    /// When the last frame began; 0 while the application is in the background, where no frames come.
    std::atomic<std::int64_t> m_lastFrame;
    Subscription m_frames;

    mutable std::mutex m_lock;
    std::condition_variable_any m_stopped;
    std::function<void(const ANRReport&)> m_onAppNotResponding;
    ANRReportSettings m_reportSettings;
    std::jthread m_thread;
};

}  // namespace zarn

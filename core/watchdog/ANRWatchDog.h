#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

namespace zarn {

/// How the main thread is watched.
struct ANRThreadSettings {
    int TimeoutInterval = 30'000;  // milliseconds; a main thread that is silent for longer does not respond
    bool IsReportMainThreadOnly = false;
    bool IsLogThreadsWithoutStackTrace = false;

    bool operator==(const ANRThreadSettings&) const = default;
};

/// What a report tells, and when slow answers to touches are worth one.
struct ANRReportSettings {
    bool IsIncludeMemoryInfo = true;
    bool IsIncludeUptime = true;
    bool IsIncludeApplicationNativeLogs = false;
    int ApplicationNativeLogsMaxCount = 200;
    bool IsIncludeLastAnrTraces = false;
    bool DispatchTouchEventTimeoutAnrEnabled = true;
    int DispatchTouchEventTimeout = 1000;  // milliseconds
    int DispatchTouchEventTimeoutMaxCount = 3;
    bool DumpStackOnDispatchTouchEventTimeout = false;

    bool operator==(const ANRReportSettings&) const = default;
};

struct ANRWatchDogSettings : ANRThreadSettings, ANRReportSettings {
    bool operator==(const ANRWatchDogSettings&) const = default;
    std::string ToString() const;
};

/// The texts may be empty, but for the reason.
struct ANRReport {
    std::string Reason, Report, Error, AppNativeLogs, VmTraces;
};

/// What watches the main thread: this program itself, or the system of a phone.
class IANRWatchDog {
 public:
    virtual ~IANRWatchDog() = default;
    /// The callback runs on a thread of the watchdog: the main thread is the one that hangs.
    virtual void RegisterCallback(std::function<void(const ANRReport&)> onAppNotResponding) = 0;
    virtual void SetReportSettings(const ANRReportSettings& settings) = 0;
    /// Begins to watch, or goes on with new settings.
    virtual void StartWatchDogThread(const ANRThreadSettings& settings) = 0;
    virtual void StopWatchDogThread() = 0;
    /// Lets the main thread hang on purpose.
    virtual void TestANR(int delayTime, int sleepTime) = 0;
};

/// Starts the watchdog and writes its reports to the log, where they become error reports.
class ANRWatchDogController {
 public:
    explicit ANRWatchDogController(std::shared_ptr<IANRWatchDog> watchDog)
        : m_watchDog(std::move(watchDog)) {}
    ~ANRWatchDogController() { OnSettingsChanged(std::nullopt); }

    void Init();
    static ANRWatchDogSettings GetSettings();
    /// Without settings the watchdog stops.
    void OnSettingsChanged(const std::optional<ANRWatchDogSettings>& newSettings);
    void TestAnr(int delayTime, int sleepTime);

 private:
    void OnAppNotResponding(const ANRReport& report) const;

    const std::shared_ptr<IANRWatchDog> m_watchDog;
    bool m_isRegistered = false;
    mutable std::mutex m_lock;
    std::optional<ANRWatchDogSettings> m_settings;
};

}  // namespace zarn

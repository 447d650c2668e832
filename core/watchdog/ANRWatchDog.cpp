/*
 * Connects the watchdog of the main thread with the log. Init registers the report callback and
 * applies the settings; OnSettingsChanged then passes on only the half that changed. Reports
 * arrive on a thread of the watchdog, so `m_settings`, which both sides use, is guarded by
 * `m_lock`.
 */
#include "core/watchdog/ANRWatchDog.h"

#include <sstream>

#include "core/logging/HVLogger.h"
#include "core/tasks/SafeInvoke.h"

namespace zarn {
namespace {

/// One entry for each cause.
void PrintStackTraces(const std::string& error) {
    if (error.empty()) return;
    std::string block = "======== Error and stack traces ========\n";
    std::istringstream lines(error);
    for (std::string line; std::getline(lines, line);) {
        // Each cause closes the block before it, so an error with two causes becomes three
        // entries, the first of them under the heading.
        if (line.starts_with("Caused by:")) {
            HVLogger::Info(block);
            block.clear();
        }
        block += line + "\n";
    }
    HVLogger::Info(block);
}

}  // namespace

std::string ANRWatchDogSettings::ToString() const {
    const ParamsPairList fields{
        {"TimeoutInterval", TimeoutInterval},
        {"IsReportMainThreadOnly", IsReportMainThreadOnly},
        {"IsLogThreadsWithoutStackTrace", IsLogThreadsWithoutStackTrace},
        {"IsIncludeMemoryInfo", IsIncludeMemoryInfo},
        {"IsIncludeUptime", IsIncludeUptime},
        {"IsIncludeApplicationNativeLogs", IsIncludeApplicationNativeLogs},
        {"ApplicationNativeLogsMaxCount", ApplicationNativeLogsMaxCount},
        {"IsIncludeLastAnrTraces", IsIncludeLastAnrTraces},
        {"DispatchTouchEventTimeoutAnrEnabled", DispatchTouchEventTimeoutAnrEnabled},
        {"DispatchTouchEventTimeout", DispatchTouchEventTimeout},
        {"DispatchTouchEventTimeoutMaxCount", DispatchTouchEventTimeoutMaxCount},
        {"DumpStackOnDispatchTouchEventTimeout", DumpStackOnDispatchTouchEventTimeout}};
    std::string text;
    // The text is empty only for the first field, which therefore opens the bracket:
    // "(TimeoutInterval = 5000, ...".
    for (const ParamsPair& field : fields) {
        text += fmt::format("{}{} = {}", text.empty() ? "(" : ", ", field.Key, field.Value);
    }
    return text + ")";
}

void ANRWatchDogController::Init() {
    // Registers once, however often Init is called, and before the watchdog starts, so that the
    // first report already finds its callback.
    if (!std::exchange(m_isRegistered, true)) {
        HVSafeInvoke([this] {
            m_watchDog->RegisterCallback(
                [this](const ANRReport& report) { HVSafeInvoke([&] { OnAppNotResponding(report); }); });
        });
    }
    OnSettingsChanged(GetSettings());
}

ANRWatchDogSettings ANRWatchDogController::GetSettings() {
    ANRWatchDogSettings settings;
    // Shorter than the default of 30'000 ms; fields not set here keep the defaults of their
    // structs.
    settings.TimeoutInterval = 5000;
    settings.IsIncludeLastAnrTraces = true;
    return settings;
}

void ANRWatchDogController::OnSettingsChanged(const std::optional<ANRWatchDogSettings>& newSettings) {
    std::optional<ANRWatchDogSettings> previous = newSettings;
    {
        // The lock covers the swap alone, after which `previous` holds the old settings. The
        // watchdog is called without the lock, because OnAppNotResponding takes it on the
        // watchdog's thread.
        const std::lock_guard lock(m_lock);
        std::swap(m_settings, previous);
    }
    // Also covers a stop when nothing was started, as in the destructor of a controller that was
    // never initialised.
    if (previous == newSettings) return;
    if (!newSettings) {
        HVLogger::Info("ANRWatchDogController::OnSettingsChanged() Stop watch dog thread.");
        return HVSafeInvoke([this] { m_watchDog->StopWatchDogThread(); });
    }
    // The casts compare one base struct at a time. Changing only TimeoutInterval from 5000 to 6000
    // sets `isThreadNew` and leaves `isReportNew` false; without previous settings both are true.
    const bool isThreadNew = !previous || static_cast<const ANRThreadSettings&>(*previous) != *newSettings;
    const bool isReportNew = !previous || static_cast<const ANRReportSettings&>(*previous) != *newSettings;
    HVLogger::Info(isThreadNew ? "ANRWatchDogController::OnSettingsChanged() Start watch dog thread."
                               : "ANRWatchDogController::OnSettingsChanged() Update watch dog parameters.");
    HVSafeInvoke([&] {
        // The report settings go first, so that a newly started watch already has them.
        if (isReportNew) m_watchDog->SetReportSettings(*newSettings);
        if (isThreadNew) m_watchDog->StartWatchDogThread(*newSettings);
    });
}

void ANRWatchDogController::OnAppNotResponding(const ANRReport& report) const {
    HVLogger::Info("============== ANR Report ==============\n" + report.Report);
    PrintStackTraces(report.Error);
    if (!report.AppNativeLogs.empty()) {
        HVLogger::Info("======== Native logs ========\n" + report.AppNativeLogs);
    }
    if (!report.VmTraces.empty()) HVLogger::Info("======== VM Traces ========\n" + report.VmTraces);

    const std::lock_guard lock(m_lock);
    // With this setting on, the report is meant to carry the native logs itself, so the logger is
    // not asked to add them. With it off, or once the settings are gone, the logger is asked.
    const bool hasNativeLogs = m_settings && m_settings->IsIncludeApplicationNativeLogs;
    HVLogger::Error("ANR Detected: " + report.Reason, "ANR Detected",
                    hasNativeLogs ? DebugOptions::None : DebugOptions::IncludeNativeLogs);
}

void ANRWatchDogController::TestAnr(int delayTime, int sleepTime) {
    HVLogger::InfoFmt("ANRWatchDogController::TestAnr() Start ANR test. DelayTime: {} SleepTime: {}",
                      delayTime, sleepTime);
    HVSafeInvoke([&] { m_watchDog->TestANR(delayTime, sleepTime); });
}

}  // namespace zarn

/*
 * Reports a main thread that has stopped running frames. Each frame stores its time in
 * m_lastFrame, and a second thread compares that time with the clock at intervals; 0 marks a pause
 * and turns the check off. When the silence exceeds the timeout, the watching thread collects
 * stack traces and settings into a report and calls the callback itself, so the callback does not
 * run on the main thread. m_lock guards the callback and the report settings, while the frame time
 * is atomic.
 */
#include "core/watchdog/LocalWatchDog.h"

#include <unistd.h>

#include <filesystem>

#include "core/memory/MemoryInfo.h"
#include "core/time/TimeUtils.h"
#include "platform/device/Application.h"
#include "platform/device/Files.h"
#include "platform/diagnostics/StackTrace.h"
#include "platform/tasks/FrameLoop.h"
#include "platform/tasks/Timers.h"
#include "platform/threads/CurrentThread.h"

namespace zarn {
namespace {

std::string DescribeThread(int thread, bool isEmptyOneShown) {
    const std::vector<std::string> calls = StackTrace::OfThread(thread).Calls();
    if (calls.empty() && !isEmptyOneShown) return "";
    // The kernel ends the name with a line break, which separates it from the calls; the fallback
    // "\n" keeps that layout when the file cannot be read.
    const std::string name = ReadFile(fmt::format("/proc/self/task/{}/comm", thread)).value_or("\n");
    return fmt::format("Thread {:X} {}{}\n", thread, name, fmt::join(calls, "\n"));
}

/// The main thread stands first.
std::string DescribeThreads(int mainThread, const ANRThreadSettings& settings) {
    // The main thread gets its heading even when no calls could be collected for it.
    std::string text = DescribeThread(mainThread, true);
    if (settings.IsReportMainThreadOnly) return text;
    std::error_code error;
    std::filesystem::directory_iterator entry("/proc/self/task", error);
    // An increment that fails turns the iterator into the end iterator, so the loop ends with the
    // threads found so far.
    for (; entry != std::filesystem::directory_iterator(); entry.increment(error)) {
        const int thread = std::stoi(entry->path().filename());
        // The main thread is already in the text, and gettid() is the thread that writes the
        // report.
        if (thread == mainThread || thread == gettid()) continue;
        text += DescribeThread(thread, settings.IsLogThreadsWithoutStackTrace);
    }
    return text;
}

}  // namespace

LocalWatchDog::LocalWatchDog() : m_mainThread(gettid()), m_lastFrame(TimeUtils::GetMilliTicks()) {
    m_frames = FrameLoop::Current().Add(FramePoint::Update, FrameOrder::Input, [this] {
        // Leaves the 0 of a pause alone, so a frame that still runs in the background does not
        // switch the check on again.
        if (m_lastFrame != 0) m_lastFrame = TimeUtils::GetMilliTicks();
    });
    Application::Current().PauseChanged.Add(this, &LocalWatchDog::OnPauseChanged);
}

// m_thread is the last member and so the first to be destroyed: its thread is joined while the
// lock and callback still exist.
LocalWatchDog::~LocalWatchDog() {
    Application::Current().PauseChanged.Remove({this, &LocalWatchDog::OnPauseChanged});
}

// Resuming counts from now, so the time spent in the background is no silence.
void LocalWatchDog::OnPauseChanged(bool isPaused) { m_lastFrame = isPaused ? 0 : TimeUtils::GetMilliTicks(); }

void LocalWatchDog::RegisterCallback(std::function<void(const ANRReport&)> onAppNotResponding) {
    const std::lock_guard lock(m_lock);
    m_onAppNotResponding = std::move(onAppNotResponding);
}

void LocalWatchDog::SetReportSettings(const ANRReportSettings& settings) {
    const std::lock_guard lock(m_lock);
    m_reportSettings = settings;
}

void LocalWatchDog::StartWatchDogThread(const ANRThreadSettings& settings) {
    // Stops and joins the old thread first. Assigning the new one directly would start it while
    // the old one still ran.
    m_thread = {};
    m_thread = std::jthread([this, settings](const std::stop_token& stop) { Watch(stop, settings); });
}

void LocalWatchDog::Watch(const std::stop_token& stop, const ANRThreadSettings& settings) {
    CurrentThread::SetName("WatchDog");
    std::int64_t reportedFrame = 0;
    std::unique_lock lock(m_lock);
    while (!stop.stop_requested()) {
        // The predicate is never true, so the wait ends by time or at once by a stop request. A
        // timeout of 200 gives steps of 21 ms; the 1 keeps the step above zero for timeouts under
        // 10.
        m_stopped.wait_for(lock, stop, std::chrono::milliseconds(settings.TimeoutInterval / 10 + 1),
                           [] { return false; });
        const std::int64_t frame = m_lastFrame;
        const bool isSilent = frame != 0 && TimeUtils::GetMilliTicks() - frame > settings.TimeoutInterval;
        // One hang gives one report: the same frame time is not reported again until a frame or a
        // resume changes it.
        if (!isSilent || frame == reportedFrame || stop.stop_requested()) continue;
        reportedFrame = frame;
        const auto onAppNotResponding = m_onAppNotResponding;
        // MakeReport takes the same lock, which is not recursive. The copy made above stays valid
        // if another callback is registered meanwhile.
        lock.unlock();
        if (onAppNotResponding) onAppNotResponding(MakeReport(settings));
        lock.lock();
    }
}

ANRReport LocalWatchDog::MakeReport(const ANRThreadSettings& settings) const {
    ANRReport report;
    report.Error = DescribeThreads(m_mainThread, settings);  // first, before the main thread goes on
    report.Reason = fmt::format("The main thread has not responded for {} ms", settings.TimeoutInterval);
    report.Report = report.Reason + "\n";
    const std::lock_guard lock(m_lock);
    if (m_reportSettings.IsIncludeUptime) {
        report.Report += "Uptime: " + TimeUtils::FormattedTime(TimeUtils::GetMilliTicks()) + "\n";
    }
    if (m_reportSettings.IsIncludeMemoryInfo) {
        const MemoryInfo memory = MemoryInfo::GetMemoryInfo();
        report.Report += fmt::format("Memory: {} Mb available of {} Mb, threshold {} Mb\n",
                                     memory.AvailableInMb(), memory.TotalInMb(), memory.ThresholdInMb());
    }
    return report;
}

void LocalWatchDog::TestANR(int delayTime, int sleepTime) {
    // Blocks the thread that runs the timer; for a report, that must be the main thread and
    // sleepTime must exceed the timeout.
    RunAfter(std::chrono::milliseconds(delayTime),
             [sleepTime] { std::this_thread::sleep_for(std::chrono::milliseconds(sleepTime)); });
}

}  // namespace zarn

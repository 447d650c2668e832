/*
 * Downloads one file and logs how it goes: OnCreated starts a coroutine that waits for the end and
 * logs the outcome, while OnUpdate logs the progress of the same transfer about once a second.
 */
#include "core/reports/DownloadingTests.h"

#include "core/app/ApplicationUtils.h"
#include "core/logging/HVLogger.h"
#include "core/time/HVStopwatch.h"
#include "platform/tasks/Waits.h"

namespace zarn {

void DownloadingTests::OnCreated() { Forget(Download(), shared_from_this()); }

Task<> DownloadingTests::Download() {
    if (Url.empty()) Url = "file://" + ApplicationUtils::ProjectPath() + "/Resources/Readme.txt";
    HVStopwatch stopwatch;
    stopwatch.Start();
    m_httpClient = Http::Current().Send({.Url = Url});
    co_await WaitUntil([this] { return m_httpClient->IsDone(); }, DestroyToken());
    const HttpResponse& response = m_httpClient->Response();
    const std::string size = response.Body.empty() ? "" : std::to_string(response.Body.size());
    HVLogger::DebugFmt("<b>DOWNLOADED</b> {} {} {}ms", size, response.FailureText,
                       stopwatch.ElapsedMillisec());
}

void DownloadingTests::OnUpdate() {
    if (m_t >= Seconds(1)) {
        // Returning before m_t changes keeps this branch taken in later frames, so no progress
        // line follows the end.
        if (m_httpClient->IsDone()) return;
        // Subtracting keeps the surplus: at 1.02 s, 0.02 s counts towards the next line.
        m_t -= Seconds(1);
        HVLogger::DebugFmt("DOWNLOADING PROGRESS Progress: {} Bytes: {}", m_httpClient->DownloadProgress(),
                           m_httpClient->DownloadedBytes());
    }
    m_t += FrameLoop::Current().Delta();
}

}  // namespace zarn

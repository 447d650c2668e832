/*
 * Starts and stops a recording of the profiler and takes snapshots, each into a file of the
 * profiler folder. The calls without a name make one from the current time and pass it on. Two
 * static flags keep a second recording or snapshot from starting while one is under way. A
 * recording ends with StopRecord, a snapshot when its callback runs.
 */
#include "core/performance/HVRuntimeProfiler.h"

#include "core/logging/HVLogger.h"
#include "core/time/DateText.h"
#include "core/time/TimeUtils.h"
#include "platform/device/Application.h"

namespace zarn {
namespace {

/// "Profiler_2024-03-03_14-05-09"
std::string NameOfNow(std::string_view kind) {
    // The time is written with hyphens, since a colon is not allowed in file names on Windows.
    return fmt::format("{}_{}", kind, FormatDate(TimeUtils::GetDateTime(), "yyyy-MM-dd_HH-mm-ss"));
}

/// The file of that name in the folder, which is made where it is missing.
std::filesystem::path FileFor(const std::string& name, const char* extension) {
    if (name.empty() || name.find_first_of("/\\") != name.npos) {
        throw ArgumentException("This is no name of a file: '" + name + "'");
    }
    const std::filesystem::path folder = HVRuntimeProfiler::ProfilerDataPath();
    // Does nothing when the folder exists. It is needed before each file, because
    // ClearProfilerData may have removed the folder.
    std::filesystem::create_directories(folder);
    return folder / (name + extension);
}

}  // namespace

std::filesystem::path HVRuntimeProfiler::ProfilerDataPath() {
    return Application::Current().DataFolder / PROFILER_FOLDER_NAME;
}

Profiler& HVRuntimeProfiler::Engine() {
    // Made at the first call and shared by all later ones.
    static Profiler profiler;
    return profiler;
}

void HVRuntimeProfiler::StartRecord() { StartRecord(NameOfNow("Profiler")); }

void HVRuntimeProfiler::StartRecord(const std::string& filename) {
    if (s_isProfilerEnabled) return;
    Engine().StartLog(FileFor(filename, ".raw"));
    // Set after the log has started, so a refused name that throws leaves recording off and
    // another call can try again.
    s_isProfilerEnabled = true;
    HVLogger::Debug("HVRuntimeProfiler.InternalStartRecord:: Started.");
}

void HVRuntimeProfiler::StopRecord() {
    // Reads and clears the flag in one step; stopping without a recording does nothing.
    if (!std::exchange(s_isProfilerEnabled, false)) return;
    Engine().StopLog();
    HVLogger::Debug("HVRuntimeProfiler.StopRecord:: Stopped.");
}

void HVRuntimeProfiler::TakeSnapshot() { TakeSnapshot(NameOfNow("Snapshot")); }

void HVRuntimeProfiler::TakeSnapshot(const std::string& filename) {
    if (s_isSnapshotInProcess) return;
    // Must come before the flag is set: if a bad name threw afterwards, no callback would clear
    // the flag and later snapshots would be ignored.
    const std::filesystem::path file = FileFor(filename, ".snap");
    s_isSnapshotInProcess = true;
    HVLogger::Debug("HVRuntimeProfiler.InternalTakeSnapshot:: Started.");
    Profiler::TakeSnapshot(file, [](bool isWritten) {
        // Cleared on success and on failure, so that a failed snapshot does not block the next
        // one.
        s_isSnapshotInProcess = false;
        if (isWritten) {
            HVLogger::Debug("HVRuntimeProfiler.InternalTakeSnapshot:: Finished.");
        } else {
            HVLogger::Warning("HVRuntimeProfiler.InternalTakeSnapshot:: The snapshot could not be written.");
        }
    });
}

void HVRuntimeProfiler::ClearProfilerData(const std::filesystem::path& path) {
    HVLogger::Debug("HVRuntimeProfiler.ClearProfilerData:: Clearing.");
    // A missing path is no error here; it just removes nothing.
    std::filesystem::remove_all(path);
}

}  // namespace zarn

#pragma once
#include <filesystem>
#include <string>

#include "platform/diagnostics/Profiler.h"
#include "platform/scene/Component.h"

namespace zarn {

/// Records frames and the memory into files of one folder. Names come without an ending; one that would leave
/// the folder throws ArgumentException. What is asked for while the same is under way is ignored.
class HVRuntimeProfiler {
 public:
    static constexpr const char* PROFILER_FOLDER_NAME = "ProfilerData";
    static std::filesystem::path ProfilerDataPath();

    /// Without a name the file is called after the local time.
    static void StartRecord();
    static void StartRecord(const std::string& filename);
    static void StopRecord();
    static void TakeSnapshot();
    static void TakeSnapshot(const std::string& filename);
    /// Deletes the folder with everything in it.
    static void ClearProfilerData(const std::filesystem::path& path = ProfilerDataPath());

    static bool IsProfilerEnabled() { return s_isProfilerEnabled; }
    static bool IsSnapshotInProcess() { return s_isSnapshotInProcess; }

 private:
    static Profiler& Engine();

    static inline bool s_isProfilerEnabled = false, s_isSnapshotInProcess = false;
};

/// For the controls of a scene.
class HVRuntimeProfilerWrapper : public Component {
 public:
    void StartRecord() { HVRuntimeProfiler::StartRecord(); }
    void StopRecord() { HVRuntimeProfiler::StopRecord(); }
    void Clear() { HVRuntimeProfiler::ClearProfilerData(); }
    void MakeSnapshot() { HVRuntimeProfiler::TakeSnapshot(); }
};

}  // namespace zarn

#pragma once
#include <filesystem>
#include <fstream>
#include <functional>

#include "platform/reactive/Subscription.h"

namespace zarn {

/// Records what the program does, for those who look for its slow moments. Main thread only.
class Profiler {
 public:
    /// Writes a line for every frame from now on: its number, how long it lasted and how long the program was
    /// busy with it, in microseconds. Throws std::ios_base::failure.
    void StartLog(const std::filesystem::path& file);
    void StopLog();

    /// Writes the memory map of the process and the state of its heap. `finished` is called in a later frame,
    /// and told whether it worked.
    static void TakeSnapshot(const std::filesystem::path& file, std::function<void(bool isWritten)> finished);

 private:
    std::ofstream m_log;
    CompositeDisposable m_frames;
};

}  // namespace zarn

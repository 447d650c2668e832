/*
 * Writes a CSV line per frame while a log is open, and memory snapshots on request. StartLog adds
 * two callbacks to the frame loop: one at Update notes the time, the other at the end of the frame
 * writes the line. StopLog drops both before it closes the stream, so that neither meets a closed
 * log.
 */
#include "platform/diagnostics/Profiler.h"

#include <malloc.h>

#include <chrono>
#include <cstdio>
#include <memory>

#include "platform/device/Files.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn {
namespace {

using std::chrono::steady_clock;

std::int64_t Microseconds(auto duration) {
    return std::chrono::duration_cast<std::chrono::microseconds>(duration).count();
}

bool WriteSnapshot(const std::filesystem::path& path) {
    const std::unique_ptr<std::FILE, decltype(&std::fclose)> file(std::fopen(path.c_str(), "w"),
                                                                  &std::fclose);
    if (!file) return false;
    const std::string map = ReadFile("/proc/self/smaps").value_or("");
    // Flushing here lets a full disk show in the result, since the smart pointer ignores what
    // fclose returns.
    return std::fwrite(map.data(), 1, map.size(), file.get()) == map.size() &&
           malloc_info(0, file.get()) == 0 && std::fflush(file.get()) == 0;
}

}  // namespace

void Profiler::StartLog(const std::filesystem::path& file) {
    StopLog();
    m_log.exceptions(std::ios::failbit | std::ios::badbit);
    m_log.open(file);
    m_log.exceptions(std::ios::goodbit);  // a full disk later on ends no frame
    m_log << "frame,duration,busy\n";

    FrameLoop& loop = FrameLoop::Current();
    // Shared by both callbacks, as it has to outlive this call. It starts with the present time,
    // so an end of frame that comes before the first Update still has something to measure from.
    const auto start = std::make_shared<steady_clock::time_point>(steady_clock::now());
    m_frames += loop.Add(FramePoint::Update, FrameOrder::Input, [start] { *start = steady_clock::now(); });
    m_frames += loop.Add(FramePoint::EndOfFrame, FrameOrder::Last, [this, &loop, start] {
        m_log << loop.FrameCount() << ',' << Microseconds(loop.Delta(FrameClock::Unscaled)) << ','
              << Microseconds(steady_clock::now() - *start) << '\n';
    });
}

void Profiler::StopLog() {
    m_frames.Clear();
    if (m_log.is_open()) m_log.close();
}

void Profiler::TakeSnapshot(const std::filesystem::path& file, std::function<void(bool)> finished) {
    FrameLoop::Current().Post([file, finished = std::move(finished)] { finished(WriteSnapshot(file)); });
}

}  // namespace zarn

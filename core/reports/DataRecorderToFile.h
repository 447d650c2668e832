#pragma once
#include <chrono>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <functional>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "core/reports/ErrorData.h"

namespace zarn {

/// Keeps every error report in a file of its own until the event service has it, so that reports outlive a
/// crash. All work with files is done on a thread of the recorder; any thread may call.
class DataRecorderToFile {
 public:
    explicit DataRecorderToFile(std::filesystem::path folder) : m_folder(std::move(folder)) {}
    ~DataRecorderToFile() { Close(); }

    /// Begins, with the reports of earlier runs: each is passed on, on the recorder's thread.
    void Initiate(std::function<void(const ErrorDataRef&)> onLoad);
    /// Stores the report; before Initiate it waits for it.
    void EventAdd(const ErrorDataRef& error);
    /// Deletes the report's file, or sees to it that it is never written.
    void EventRemove(const ErrorDataRef& error);
    /// Removes every report.
    void Clear();
    /// Finishes what is waiting and ends for good. The files stay for the next run.
    void Close();

    /// Returns when nothing waits to be stored, or after the limit: for a process that is about to die.
    void WaitUntilStored(std::chrono::milliseconds limit);

 private:
    enum class Storage { Waiting, Storing, Stored };

    void Run(const std::function<void(const ErrorDataRef&)>& onLoad);
    void Load(const std::function<void(const ErrorDataRef&)>& onLoad);
    /// The next thing to do with a file; none when the recorder is closed.
    std::function<void()> WaitForWork();
    void Store(const ErrorDataRef& error);

    const std::filesystem::path m_folder;

    std::mutex m_lock;
    std::condition_variable m_changed;
    std::unordered_map<ErrorDataRef, Storage> m_errors;
    std::deque<ErrorDataRef> m_toStoreFirst, m_toStore, m_toRemove;
    bool m_closed = false;
    std::thread m_thread;
};

}  // namespace zarn

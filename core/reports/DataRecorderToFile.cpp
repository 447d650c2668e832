/*
 * Writes error reports to files and deletes them again on a thread of its own. Callers only change
 * the map of states and the queues under m_lock and signal m_changed; the thread takes one piece
 * of work at a time from WaitForWork and runs it with the lock released. A new report goes from
 * Waiting through Storing to Stored, while one loaded from an earlier run starts as Stored.
 * Initiate starts the thread, and Close lets it empty the queues before joining it.
 */
#include "core/reports/DataRecorderToFile.h"

#include "core/parameters/ParamNames.h"
#include "core/reports/ErrorRecordFile.h"
#include "core/reports/StoredErrors.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/device/Files.h"
#include "platform/threads/CurrentThread.h"

namespace zarn {
namespace {

/// A failure in here is reported, but its report is not stored: that would lead straight back.
template <class Action>
void GuardedUnstored(const char* message, const Action& action) {
    try {
        action();
    } catch (...) {
        HVLogger::Critical(message, {}, std::current_exception(), DebugOptions::DoNotStore);
    }
}

}  // namespace

void DataRecorderToFile::Initiate(std::function<void(const ErrorDataRef&)> onLoad) {
    GuardedUnstored("DataRecorderToFile::Failed to initialize", [&] {
        const std::lock_guard lock(m_lock);
        // A second call, or one after Close, does nothing, so the recorder has at most one thread.
        if (m_closed || m_thread.joinable()) return;
        m_thread = std::thread([this, onLoad = std::move(onLoad)] {
            // An exception that leaves a thread's function ends the process, hence the guard
            // around the whole of Run.
            GuardedUnstored("DataRecorderToFile::Unhandled exception", [&] { Run(onLoad); });
        });
    });
}

void DataRecorderToFile::EventAdd(const ErrorDataRef& error) {
    {
        const std::lock_guard lock(m_lock);
        // A report that is already known is not queued again. Levels above Error go to the queue
        // that is emptied first.
        if (m_closed || !m_errors.emplace(error, Storage::Waiting).second) return;
        (error->Level > DebugLevel::Error ? m_toStoreFirst : m_toStore).push_back(error);
    }
    m_changed.notify_all();
}

void DataRecorderToFile::EventRemove(const ErrorDataRef& error) {
    {
        const std::lock_guard lock(m_lock);
        const auto found = m_errors.find(error);
        // A report in Storing is being written at this moment; its deletion is queued, and the
        // same thread gets to it only after the write.
        if (m_closed || found == m_errors.end()) return;
        // The storing thread skips a report that is no longer known.
        if (found->second != Storage::Waiting) m_toRemove.push_back(error);
        m_errors.erase(found);
    }
    m_changed.notify_all();
}

void DataRecorderToFile::Clear() {
    // EventRemove locks m_lock itself and erases from the map, so the keys are copied first and
    // the lock is released before the calls.
    std::vector<ErrorDataRef> errors;
    {
        const std::lock_guard lock(m_lock);
        for (const auto& [error, storage] : m_errors) errors.push_back(error);
    }
    for (const ErrorDataRef& error : errors) EventRemove(error);
}

void DataRecorderToFile::Close() {
    {
        const std::lock_guard lock(m_lock);
        m_closed = true;
    }
    m_changed.notify_all();
    // m_lock must be free here, because the thread needs it to finish its queues. After an earlier
    // Close the thread is no longer joinable, so the destructor can call this again.
    if (m_thread.joinable()) m_thread.join();
}

void DataRecorderToFile::WaitUntilStored(std::chrono::milliseconds limit) {
    std::unique_lock lock(m_lock);
    m_changed.wait_for(lock, limit, [this] {
        return std::ranges::all_of(m_errors,
                                   [](const auto& entry) { return entry.second == Storage::Stored; });
    });
}

void DataRecorderToFile::Run(const std::function<void(const ErrorDataRef&)>& onLoad) {
    CurrentThread::SetName("DataRecorderToFile");
    try {
        Load(onLoad);
    } catch (...) {
        StoredErrors::ReportFailure("DataRecorderToFile::Failed to get directory", m_folder,
                                    std::current_exception(), CEParamNameS::Pathname);
    }
    GuardedUnstored("DataRecorderToFile::Cycle exception", [this] {
        while (const auto work = WaitForWork()) work();
    });
}

void DataRecorderToFile::Load(const std::function<void(const ErrorDataRef&)>& onLoad) {
    for (const ErrorDataRef& error : StoredErrors::Load(m_folder)) {
        {
            // The report is registered before it is passed on, so that an EventRemove that follows
            // from onLoad finds it and queues its file for deletion.
            const std::lock_guard lock(m_lock);
            m_errors.emplace(error, Storage::Stored);
        }
        HVSafeInvoke(onLoad, error);
    }
}

std::function<void()> DataRecorderToFile::WaitForWork() {
    std::unique_lock lock(m_lock);
    for (;;) {
        for (auto* queue : {&m_toStoreFirst, &m_toStore}) {
            while (!queue->empty()) {
                const ErrorDataRef error = std::move(queue->front());
                queue->pop_front();
                const auto found = m_errors.find(error);
                if (found == m_errors.end()) continue;  // removed before it was written
                found->second = Storage::Storing;
                // m_lock is still held here, so the work is returned instead of run; callers are
                // not held up by the disk.
                return [this, error] {
                    GuardedUnstored("DataRecorderToFile::Iteration store exception", [&] { Store(error); });
                };
            }
        }
        if (!m_toRemove.empty()) {
            // The path is worked out before the pop, which may drop the last reference to the
            // report.
            const std::filesystem::path file = StoredErrors::FileOf(m_folder, *m_toRemove.front());
            m_toRemove.pop_front();
            return [file] {
                GuardedUnstored("DataRecorderToFile::Iteration remove exception", [&] {
                    StoredErrors::Delete(file, "DataRecorderToFile.ErrorRemove::Unable to delete file");
                });
            };
        }
        // Tested only when all three queues are empty, so closing still completes what was queued.
        // The empty function ends the loop in Run.
        if (m_closed) return nullptr;
        m_changed.wait(lock);
    }
}

void DataRecorderToFile::Store(const ErrorDataRef& error) {
    const std::filesystem::path file = StoredErrors::FileOf(m_folder, *error);
    try {
        WriteFile(file, ErrorRecordFile::Write(*error));
    } catch (...) {
        // The report is still sent from memory.
        StoredErrors::ReportFailure("DataRecorderToFile.ErrorStore::Could not store error to file", file,
                                    std::current_exception());
    }
    {
        // This is reached after a failed write too, so WaitUntilStored does not spend its limit on
        // a file that will not come.
        const std::lock_guard lock(m_lock);
        if (const auto found = m_errors.find(error); found != m_errors.end()) found->second = Storage::Stored;
    }
    m_changed.notify_all();
}

}  // namespace zarn

#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <mutex>
#include <thread>

#include "platform/tasks/Waits.h"

namespace zarn {

/// A thread that does jobs one after the other, so that no frame waits for them. All of them are done before
/// it ends.
///
///     const std::string digest = co_await Finished(m_worker.Post([bytes] { return Md5(*bytes); }), token);
class Worker {
 public:
    Worker() = default;
    ~Worker();
    Worker(const Worker&) = delete;

    /// The job runs whether anybody waits for it or not, so it should own what it uses.
    template <class Job>
    std::future<std::invoke_result_t<Job>> Post(Job job) {
        // The future keeps the task's function; this way what the job holds ends on the worker's thread.
        std::packaged_task<std::invoke_result_t<Job>()> task(
            [job = std::move(job)]() mutable { return Job(std::move(job))(); });
        auto result = task.get_future();
        Enqueue(std::move(task));
        return result;
    }

 private:
    using AnyJob = std::move_only_function<void()>;

    void Enqueue(AnyJob job);
    void Run();

    std::mutex m_lock;
    std::condition_variable m_changed;
    std::deque<AnyJob> m_jobs;
    bool m_isEnding = false;
    std::thread m_thread;  // begins with the first job
};

/// What the job gave or threw, in the first frame after its end. Cancelling ends only the wait.
template <class T>
Task<T> Finished(std::future<T> job, CancellationToken token = {}) {
    co_await WaitUntil([&job] { return job.wait_for(Seconds(0)) == std::future_status::ready; }, token);
    co_return job.get();
}

}  // namespace zarn

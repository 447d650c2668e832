/*
 * Runs queued jobs in order on one thread, which the first Enqueue starts; the destructor waits
 * until the queue is empty.
 */
#include "platform/threads/Worker.h"

namespace zarn {

Worker::~Worker() {
    std::unique_lock lock(m_lock);
    m_isEnding = true;
    lock.unlock();
    m_changed.notify_one();
    if (m_thread.joinable()) m_thread.join();
}

void Worker::Enqueue(AnyJob job) {
    const std::lock_guard lock(m_lock);
    m_jobs.push_back(std::move(job));
    if (!m_thread.joinable()) m_thread = std::thread(&Worker::Run, this);
    m_changed.notify_one();
}

void Worker::Run() {
    for (;;) {
        std::unique_lock lock(m_lock);
        m_changed.wait(lock, [this] { return m_isEnding || !m_jobs.empty(); });
        // Asks for jobs, not for m_isEnding, so those still queued at the end are done first.
        if (m_jobs.empty()) return;
        AnyJob job = std::move(m_jobs.front());
        m_jobs.pop_front();
        // The job runs unlocked, so others can enqueue meanwhile.
        lock.unlock();
        job();
    }
}

}  // namespace zarn

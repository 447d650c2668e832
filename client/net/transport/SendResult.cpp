/*
 * Keeps the state of one message under a mutex: every change goes through Change, which wakes the
 * waiting threads and then runs the callback on the calling thread.
 */
#include "client/net/transport/SendResult.h"

#include "client/net/ParamNames.h"
#include "core/logging/HVLogger.h"
#include "platform/values/Failures.h"

namespace zarn::net {

bool SendMessageAsyncResult::IsCompleted() const {
    const std::lock_guard lock(m_lock);
    return m_isCompleted;
}

SendMessageAsyncResultStatus SendMessageAsyncResult::ResultStatus() const {
    const std::lock_guard lock(m_lock);
    return m_status;
}

bool SendMessageAsyncResult::WaitForCompletion(std::chrono::milliseconds timeout) const {
    std::unique_lock lock(m_lock);
    return m_changed.wait_for(lock, timeout, [this] { return m_isCompleted; });
}

bool SendMessageAsyncResult::WaitForNews(std::chrono::milliseconds timeout) const {
    std::unique_lock lock(m_lock);
    return m_changed.wait_for(lock, timeout, [this] { return m_status != Status::None; });
}

void SendMessageAsyncResult::Change(Status status, bool isCompleted) {
    if (status == Status::None) {
        HVLogger::Error("Invalid resultStatus", {{CEParamNameS::Result, status}});
        return;
    }
    {
        const std::lock_guard lock(m_lock);
        // The first completion is final, and the same news twice is dropped; but Complete(Sent)
        // after Notify(Sent) still counts, as it ends the wait for completion.
        if (m_isCompleted || (!isCompleted && status == m_status)) return;
        m_status = status;
        m_isCompleted = isCompleted;
    }
    // Outside the lock, because the callback may ask for the status, which takes the same mutex.
    m_changed.notify_all();
    if (m_callback) Guarded("A message's callback failed", [this] { m_callback(*this); });
}

}  // namespace zarn::net

#pragma once
#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>

#include "platform/values/Enum.h"

namespace zarn::net {

/// How far a message has come. A numbered one is Sent when it is written and Delivered when the server
/// confirms it; between the two it may be lost with the connection and sent again.
ENUM(SendMessageAsyncResultStatus, None = -1, Delivered = 0, Sent = 1, ConnectionError = 2,
     SerializationError = 3, Failed = 4)

/// What a blocking send returns: the same, or that the time was up.
ENUM(SendMessageResultStatus, None = -1, Delivered = 0, Sent = 1, ConnectionError = 2, SerializationError = 3,
     Failed = 4, Timeouted = 100)

/// Follows one message on its way. It is completed once; any thread may do it and any may ask.
class SendMessageAsyncResult {
 public:
    using Status = SendMessageAsyncResultStatus;
    /// Called on every change, on the thread that changes it.
    using Callback = std::function<void(const SendMessageAsyncResult&)>;

    explicit SendMessageAsyncResult(Callback callback = nullptr) : m_callback(std::move(callback)) {}

    bool IsCompleted() const;
    Status ResultStatus() const;

    /// The message has come somewhere, but not to its end.
    void Notify(Status status) { Change(status, false); }
    void Complete(Status status) { Change(status, true); }

    /// Waits for the end, or for any news; false when the time is up.
    bool WaitForCompletion(std::chrono::milliseconds timeout) const;
    bool WaitForNews(std::chrono::milliseconds timeout) const;

 private:
    void Change(Status status, bool isCompleted);

    Callback m_callback;
    mutable std::mutex m_lock;
    mutable std::condition_variable m_changed;
    Status m_status = Status::None;
    bool m_isCompleted = false;
};

}  // namespace zarn::net

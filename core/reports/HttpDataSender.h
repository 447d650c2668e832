#pragma once
#include <deque>
#include <string>

#include "core/reports/DataSender.h"
#include "core/reports/DataUpload.h"
#include "core/tasks/SafeInvoke.h"
#include "core/tasks/TaskUtils.h"

namespace zarn {

/// Uploads items one at a time and in their order, each until the server accepts it. Those that wait are kept
/// in memory only: what must outlive the run is stored by its owner until `OnEventSent`.
template <class T>
class HttpDataSender : public IDataSender<T>, public std::enable_shared_from_this<HttpDataSender<T>> {
    using Item = std::shared_ptr<const T>;

 public:
    /// More items than these do not wait; new ones are dropped.
    static constexpr std::size_t CACHE_SIZE = 100;

    using Serializer = std::function<std::string(const T&)>;
    /// Gets the number of the attempt, from 1 for each item. It may set another address for the next one.
    using FailureCallback = std::function<void(WWWResourceDownloadingResult, int attempt)>;

    explicit HttpDataSender(Serializer serializer) : m_serializer(std::move(serializer)) {}

    WWWResourceLoaderConfig Config;
    FailureCallback OnSendDataFailed;

    void SetUrl(std::string url) override { m_url = std::move(url); }
    const std::string& Url() const { return m_url; }

    void SendData(Item item) override {
        if (!FrameLoop::Exists()) return;  // the program ends
        FrameLoop::Current().Post([weak = this->weak_from_this(), item = std::move(item)] {
            if (const auto self = weak.lock()) self->EnqueueData(item);
        });
    }
    /// The item that is on its way is not counted.
    bool IsCacheEmpty() const { return m_eventQueue.empty(); }

 private:
    void EnqueueData(const Item& item) {
        if (m_eventQueue.size() >= CACHE_SIZE) return;
        m_eventQueue.push_back(item);
        if (!m_sending) TaskUtils::HVForget(SendQueueAsync(), this->shared_from_this());
    }

    Task<> SendQueueAsync() {
        m_sending = true;
        const Subscription end([this] { m_sending = false; });
        while (m_url.empty()) co_await Delay(Seconds(1));
        while (!m_eventQueue.empty()) {
            const Item item = std::move(m_eventQueue.front());
            m_eventQueue.pop_front();
            const std::string body = HVSafeInvoke([&] { return m_serializer(*item); }, "");
            if (body.empty()) continue;  // it could not be written, which is in the log
            co_await SendDataUntilItSucceeds(body);
            HVSafeInvoke(this->OnEventSent, item);
        }
    }

    Task<> SendDataUntilItSucceeds(const std::string& body) {
        for (int attempt = 1;; ++attempt) {
            const WWWResourceDownloadingResult result = co_await UploadData(m_url, body, Config);
            if (result == WWWResourceDownloadingResult::Success) co_return;
            HVSafeInvoke(OnSendDataFailed, result, attempt);
            co_await Delay(Seconds(attempt <= 4 ? 10 : attempt <= 10 ? 60 : 600));
        }
    }

    const Serializer m_serializer;
    std::string m_url;
    std::deque<Item> m_eventQueue;
    bool m_sending = false;
};

}  // namespace zarn

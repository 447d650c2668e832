#pragma once
#include <boost/intrusive/list.hpp>
#include <chrono>
#include <memory>
#include <string>

#include "platform/http/HttpMessages.h"
#include "platform/tasks/Task.h"
#include "platform/values/Ambient.h"

namespace zarn {

/// One exchange with a server, running or over. Its state changes between frames only, on the main thread.
/// It is aborted when nobody holds it any more.
class HttpTransfer
    : public boost::intrusive::list_base_hook<boost::intrusive::link_mode<boost::intrusive::auto_unlink>> {
 public:
    ~HttpTransfer();
    HttpTransfer(const HttpTransfer&) = delete;

    bool IsDone() const { return m_done; }
    /// Complete once the transfer is done.
    const HttpResponse& Response() const { return m_response; }
    /// Without a copy of the body; nothing is left behind.
    HttpResponse TakeResponse() { return std::move(m_response); }

    std::int64_t DownloadedBytes() const { return m_downloaded; }
    /// From 0 to 1; 0 as long as the length is unknown.
    double DownloadProgress() const { return m_downloadProgress; }
    double UploadProgress() const { return m_uploadProgress; }

    /// Ends a running transfer, inside the call.
    void Abort();
    /// Ends with the transfer; cancelling ends only the wait.
    Task<> Wait(CancellationToken token = {});

 private:
    friend class Http;
    struct Callbacks;
    explicit HttpTransfer(HttpRequest request) : m_request(std::move(request)) {}
    std::string Prepare();
    void SetConnection();
    void SetCallbacks();
    void SetMethodAndBody();
    void SetHeaders();
    void Finish(HttpFailure failure, std::string text);
    void Detach();

    HttpRequest m_request;
    HttpResponse m_response;
    void* m_multi = nullptr;  // while it runs
    void* m_easy = nullptr;
    void* m_headerLines = nullptr;
    std::size_t m_uploadPosition = 0;
    std::int64_t m_downloaded = 0;
    double m_downloadProgress = 0, m_uploadProgress = 0;
    bool m_done = false;
    bool m_waitsForFrame = false;
    std::chrono::steady_clock::time_point m_frameShareEnd;
    TaskCompletionSource<> m_end;
};

/// Talks to web servers while the frames go on: no call here waits for the network.
///
///     HttpResponse answer = co_await Http::Current().Fetch({.Url = address}, token);
class Http : public Ambient<Http> {
 public:
    static constexpr const char* AmbientName = "HTTP client";

    Http();
    ~Http();

    std::shared_ptr<HttpTransfer> Send(HttpRequest request);
    /// Cancelling aborts the exchange.
    Task<HttpResponse> Fetch(HttpRequest request, CancellationToken token = {});

 private:
    void Run();

    void* m_multi;
    boost::intrusive::list<HttpTransfer, boost::intrusive::constant_time_size<false>> m_running;
    Subscription m_frames;
};

}  // namespace zarn

#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "platform/http/HttpMessages.h"
#include "platform/values/Named.h"

namespace zarn {

class HttpTransfer;

ENUM(HVHttpClientStatus, None, Success, InProgress, HttpError, NameResolutionFailure, TrustFailure,
     SecureChannelFailure, UnknownConnectionError, DataProcessingError)

/// One download or upload: sent once, and then asked every frame until it is done. Dropping it aborts it. It
/// has no time limit of its own. Main thread only.
class IHVHttpClient : public Named {
 public:
    /// Whatever a server says or sends, no answer is larger.
    static constexpr std::int64_t kLargestAnswer = 256 << 20;

    /// Returns at once and does not throw.
    virtual void Send() = 0;

    virtual std::int64_t DownloadedBytes() const = 0;
    /// From 0 to 1; 0 as long as the length is unknown.
    virtual float DownloadProgress() const = 0;
    virtual float UploadProgress() const = 0;

    bool IsDone() const { return m_isDone; }
    bool IsError() const { return m_isDone && m_status != HVHttpClientStatus::Success; }
    /// None also for a request that could not be made.
    HVHttpClientStatus Status() const { return m_status; }
    const std::string& ErrorMessage() const { return m_errorMessage; }
    /// 200 for every success of a single request; 0 where there is no answer.
    int HttpCode() const { return m_httpCode; }

    /// The body, also that of an error answer.
    const std::string& Data() const { return m_data; }
    std::string TakeData() { return std::move(m_data); }
    const HttpHeaders& GetResponseHeaders() const { return m_responseHeaders; }
    /// In any case of its letters; empty where there is none.
    std::string GetHeaderValueByKey(std::string_view key) const { return m_responseHeaders.Get(key); }

 protected:
    void End(HVHttpClientStatus status, std::string errorMessage = "", int httpCode = 0);

    HVHttpClientStatus m_status = HVHttpClientStatus::None;
    std::string m_data;
    HttpHeaders m_responseHeaders;

 private:
    bool m_isDone = false;
    std::string m_errorMessage;
    int m_httpCode = 0;
};

/// A single request to a web address; any other address, such as that of a local file, is refused.
class HVHttpClient : public IHVHttpClient {
 public:
    using Body = std::optional<std::string>;

    HVHttpClient(std::string url, std::string method, Body body = {}, HttpHeaders headers = {});
    ~HVHttpClient() override;

    static std::unique_ptr<HVHttpClient> Get(std::string url, HttpHeaders headers = {});
    static std::unique_ptr<HVHttpClient> Head(std::string url, HttpHeaders headers = {});
    static std::unique_ptr<HVHttpClient> Put(std::string url, Body body, HttpHeaders headers = {});
    static std::unique_ptr<HVHttpClient> Post(std::string url, Body body, HttpHeaders headers = {});
    /// Adds the content type of a form; headers that have one throw ArgumentException.
    static std::unique_ptr<HVHttpClient> UrlEncoded(std::string url, std::string method, Body body,
                                                    HttpHeaders headers = {});

    /// Both ends count. An answer of another length is a DataProcessingError.
    void SetRange(std::int64_t from, std::int64_t to);

    void Send() override;
    std::int64_t DownloadedBytes() const override;
    float DownloadProgress() const override;
    float UploadProgress() const override;

 private:
    void Finish();
    HVHttpClientStatus StatusOf(HttpFailure failure) const;

    HttpRequest m_request;
    std::optional<std::size_t> m_rangeLength;
    std::shared_ptr<HttpTransfer> m_transfer;
};

/// What a request carries besides its address.
struct HttpPostData {
    using Fields = std::vector<std::pair<std::string, std::string>>;

    std::optional<Fields> Form = {};
    std::optional<std::string> PostData = {};
    /// Without a body they make a GET; a PUT goes without them.
    std::optional<HttpHeaders> Headers = {};
    bool IsPutRequest = false;
};

namespace HttpClientExtensions {

/// The client that suits; one that takes too long to make is logged. A body that is neither put nor has
/// headers throws ArgumentException.
std::unique_ptr<IHVHttpClient> Create(const std::string& url, const std::optional<HttpPostData>& postData,
                                      bool startOnAwake, bool multipartDownload);
/// Drops the client, and logs where that takes too long.
void DisposeWithTimeCheck(std::unique_ptr<IHVHttpClient>& client);

}  // namespace HttpClientExtensions

namespace HVHttpUtils {

bool IsHttpOrHttps(std::string_view url);
/// "A: 1, B: 2"
std::string ResponseHeadersToString(const HttpHeaders& responseHeaders);

}  // namespace HVHttpUtils
}  // namespace zarn

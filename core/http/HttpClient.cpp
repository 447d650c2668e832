#include "core/http/HttpClient.h"

#include "core/http/MultipartDownload.h"
#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "core/time/TimeUtils.h"
#include "platform/http/Http.h"
#include "platform/values/Letters.h"

namespace zarn {
namespace {

constexpr int kOk = 200, kFirstUnsuccessfulCode = 300;
constexpr std::int64_t MAX_EXECUTION_TIME_LONG = 10'000;

bool HasIPv6Host(std::string_view url) { return url.substr(url.find("://")).starts_with("://["); }

std::unique_ptr<IHVHttpClient> CreateHttpClientForDownload(const std::string& url, bool multipartDownload) {
    if (multipartDownload) return std::make_unique<HVHttpClientWithMultipartDownload>(url);
    return HVHttpClient::Get(url);
}

std::unique_ptr<IHVHttpClient> CreateHVHttpClientForPost(const std::string& url, const HttpPostData& post) {
    if (post.IsPutRequest) return HVHttpClient::Put(url, post.PostData);
    if (post.Form) return HVHttpClient::UrlEncoded(url, "POST", EncodeForm(*post.Form));
    if (!post.Headers) throw ArgumentException("Unsupported combination of property values of WWWPostData");
    return HVHttpClient::UrlEncoded(url, post.PostData ? "POST" : "GET", post.PostData, *post.Headers);
}

void TimeCheck(std::int64_t start, std::string_view className, std::string_view methodName,
               const std::string& errorMessage) {
    const std::int64_t elapsed = TimeUtils::GetMilliTicks() - start;
    if (elapsed <= MAX_EXECUTION_TIME_LONG) return;
    HVLogger::Error(fmt::format("{}.{} method executed too long. Internet connection is probably too slow!",
                                className, methodName),
                    {{CEParamNameS::Class, className},
                     {CEParamNameS::MethodName, methodName},
                     {CEParamNameI::ExecutionTime, elapsed},
                     {CEParamNameS::ErrorMessage, errorMessage}});
}

}  // namespace

void IHVHttpClient::End(HVHttpClientStatus status, std::string errorMessage, int httpCode) {
    m_status = status;
    m_errorMessage = std::move(errorMessage);
    m_httpCode = httpCode;
    m_isDone = true;
}

HVHttpClient::HVHttpClient(std::string url, std::string method, Body body, HttpHeaders headers)
    : m_request{.Url = std::move(url),
                .Method = std::move(method),
                .Headers = std::move(headers),
                .Body = std::move(body),
                .LargestAnswer = kLargestAnswer} {}

HVHttpClient::~HVHttpClient() {
    if (m_transfer) m_transfer->Abort();  // the wait for it ends while this object is still there
}

std::unique_ptr<HVHttpClient> HVHttpClient::Get(std::string url, HttpHeaders headers) {
    return std::make_unique<HVHttpClient>(std::move(url), "GET", Body(), std::move(headers));
}

std::unique_ptr<HVHttpClient> HVHttpClient::Head(std::string url, HttpHeaders headers) {
    return std::make_unique<HVHttpClient>(std::move(url), "HEAD", Body(), std::move(headers));
}

std::unique_ptr<HVHttpClient> HVHttpClient::Put(std::string url, Body body, HttpHeaders headers) {
    return std::make_unique<HVHttpClient>(std::move(url), "PUT", std::move(body), std::move(headers));
}

std::unique_ptr<HVHttpClient> HVHttpClient::Post(std::string url, Body body, HttpHeaders headers) {
    return std::make_unique<HVHttpClient>(std::move(url), "POST", std::move(body), std::move(headers));
}

std::unique_ptr<HVHttpClient> HVHttpClient::UrlEncoded(std::string url, std::string method, Body body,
                                                       HttpHeaders headers) {
    if (headers.Contains("Content-Type")) throw ArgumentException("The request has a content type already");
    headers.Add("Content-Type", "application/x-www-form-urlencoded");
    return std::make_unique<HVHttpClient>(std::move(url), std::move(method), std::move(body),
                                          std::move(headers));
}

void HVHttpClient::SetRange(std::int64_t from, std::int64_t to) {
    m_request.Range = {from, to};
    m_rangeLength = to - from + 1;
    // Room for the page that explains an error, but not for a whole file that comes in place of its part.
    m_request.LargestAnswer = std::max<std::int64_t>(*m_rangeLength, 64 << 10);
}

void HVHttpClient::Send() {
    if (!HVHttpUtils::IsHttpOrHttps(m_request.Url))
        return End(HVHttpClientStatus::None, "This is no web address");
    if (HasIPv6Host(m_request.Url)) {
        static constexpr const char* kRefusal = "Downloading of the resource was failed. IPv6 not supported";
        HVLogger::Warning(kRefusal);
        return End(HVHttpClientStatus::UnknownConnectionError, kRefusal);
    }
    m_transfer = Http::Current().Send(std::move(m_request));
    Forget([](HVHttpClient& client) -> Task<> {
        co_await client.m_transfer->Wait();
        client.Finish();
    }(*this));
}

void HVHttpClient::Finish() {
    HttpResponse response = m_transfer->TakeResponse();
    if (response.Failure != HttpFailure::None) {
        return End(StatusOf(response.Failure), fmt::format("{}: {}", response.Failure, response.FailureText));
    }
    m_data = std::move(response.Body);
    m_responseHeaders = std::move(response.Headers);
    if (response.Status >= kFirstUnsuccessfulCode) {
        End(HVHttpClientStatus::HttpError,
            response.Reason.empty() ? ToText(response.Status).Str() : response.Reason, response.Status);
    } else if (m_rangeLength && m_data.size() != m_rangeLength) {
        End(HVHttpClientStatus::DataProcessingError, "The answer is not the range that was asked for");
    } else {
        End(HVHttpClientStatus::Success, "", kOk);
    }
}

HVHttpClientStatus HVHttpClient::StatusOf(HttpFailure failure) const {
    switch (failure) {
        case HttpFailure::NameResolutionFailure:
            return HVHttpClientStatus::NameResolutionFailure;
        case HttpFailure::TrustFailure:
            return HVHttpClientStatus::TrustFailure;
        case HttpFailure::SecureChannelFailure:
            return HVHttpClientStatus::SecureChannelFailure;
        case HttpFailure::InvalidRequest:
            return HVHttpClientStatus::None;
        case HttpFailure::TooLarge:
            return m_rangeLength ? HVHttpClientStatus::DataProcessingError : HVHttpClientStatus::None;
        default:
            return HVHttpClientStatus::UnknownConnectionError;
    }
}

std::int64_t HVHttpClient::DownloadedBytes() const { return m_transfer ? m_transfer->DownloadedBytes() : 0; }
float HVHttpClient::DownloadProgress() const { return m_transfer ? m_transfer->DownloadProgress() : 0; }
float HVHttpClient::UploadProgress() const { return m_transfer ? m_transfer->UploadProgress() : 0; }

std::unique_ptr<IHVHttpClient> HttpClientExtensions::Create(const std::string& url,
                                                            const std::optional<HttpPostData>& postData,
                                                            bool startOnAwake, bool multipartDownload) {
    const std::int64_t start = TimeUtils::GetMilliTicks();
    std::unique_ptr<IHVHttpClient> client = postData ? CreateHVHttpClientForPost(url, *postData)
                                                     : CreateHttpClientForDownload(url, multipartDownload);
    if (startOnAwake) client->Send();
    TimeCheck(start, client->TypeName(), "Constructor(url)", client->ErrorMessage());
    return client;
}

void HttpClientExtensions::DisposeWithTimeCheck(std::unique_ptr<IHVHttpClient>& client) {
    if (!client) return;
    const std::int64_t start = TimeUtils::GetMilliTicks();
    const std::string_view className = client->TypeName();
    const std::string errorMessage = client->ErrorMessage();
    client = nullptr;
    TimeCheck(start, className, "Dispose", errorMessage);
}

bool HVHttpUtils::IsHttpOrHttps(std::string_view url) {
    for (const std::string_view scheme : {"http://", "https://"}) {
        if (url.size() > scheme.size() && EqualsIgnoringCase(url.substr(0, scheme.size()), scheme))
            return true;
    }
    return false;
}

std::string HVHttpUtils::ResponseHeadersToString(const HttpHeaders& responseHeaders) {
    std::string text;
    for (const auto& [name, value] : responseHeaders) {
        text += fmt::format("{}{}: {}", text.empty() ? "" : ", ", name, value);
    }
    return text;
}

}  // namespace zarn

#pragma once
#include <functional>
#include <set>
#include <string>

#include "core/http/HttpClient.h"
#include "core/parameters/ParamsPairList.h"
#include "platform/tasks/Task.h"

namespace zarn {

class Picture;

/// How an exchange with a web server ended. Below 0 the connection failed, and trying again may help.
ENUM(WWWResourceDownloadingResult, UnknownConnectionError = -1, ServerUnavailable = -2,
     DownloadingTimeout = -3, DownloadIdle = -4, DownloadInterrupted = -5, UploadingTimeout = -6,
     UploadIdle = -7, UploadInterrupted = -8, ChunksNotSupported = -10, Success = 0, ProtocolNotSupported = 1,
     ResourceNotFound = 3, DnsError = 4, ServerError = 5, Unauthorized = 6, InvalidResourceType = 8,
     InternetProviderReplaceResource = 9, TrustFailure = 10, SecureChannelFailure = 11,
     NameResolutionFailure = 12, Failed = 20, NotDetermined = 21)

constexpr bool IsTransportFailure(WWWResourceDownloadingResult result) {
    return static_cast<int>(result) < 0;
}

/// What the answer must be. Binaries and textures may come in pieces.
ENUM(WWWResourceType, Unknown, Binary, NoHtmlText, HtmlText, Texture)

/// HtmlForbidden: networks that ask for a login answer with a web page in place of the server.
FLAGS(WWWResourceLoaderOptions, None = 0, PrintHeader = 1, HtmlForbidden = 2, Multipart = 4, Default = 5)

constexpr WWWResourceLoaderOptions Without(WWWResourceLoaderOptions options, WWWResourceLoaderOptions flag) {
    return WWWResourceLoaderOptions(static_cast<int>(options) & ~static_cast<int>(flag));
}

/// Failures that are expected, and only warnings in the log; with Warning they are not even that.
FLAGS(WWWResourceLoaderIgnoreErrors, Disable = 0, ResourceNotFound = 1, DnsError = 2, Warning = 4,
      TrustFailure = 8, SecureChannelFailure = 16, NameResolutionFailure = 32, All = -1)

namespace WWWResourceLoaderIgnoreErrorsUtils {

/// Disable where the result has no flag.
WWWResourceLoaderIgnoreErrors Convert(WWWResourceDownloadingResult result);

}  // namespace WWWResourceLoaderIgnoreErrorsUtils

/// Fetches one address within limits of time, tries again where the connection failed, and looks whether what
/// came is usable. Every failure is logged and ends in a result. Main thread only.
///
///     WWWResourceLoader loader(url, WWWResourceType::NoHtmlText);
///     loader.AttemptCount = 2;
///     co_await loader.LoadAsync(token);
///     if (loader.Result() == WWWResourceDownloadingResult::Success) Read(loader.ResultText());
class WWWResourceLoader {
 public:
    using Outcome = WWWResourceDownloadingResult;

    WWWResourceLoader(std::string url, WWWResourceType expectedResourceType,
                      std::optional<HttpPostData> postData = {});
    virtual ~WWWResourceLoader() { Cleanup(); }

    const std::string Url;
    const WWWResourceType ExpectedResourceType;

    // To be set before it begins. Times are milliseconds, and count anew for every attempt.

    /// For the log. Both are replaced where the address holds what must not get there.
    std::string LoggedUrl = Url, ShortUrl = Url;
    int AttemptCount = 1;
    int RedownloadingInterval = 0;
    int UploadingTimeout = 60'000, UploadingDurationInactivity = 20'000;
    int DownloadingTimeout = 60'000, DownloadingDurationInactivity = 20'000;
    WWWResourceLoaderOptions Options;
    WWWResourceLoaderIgnoreErrors IgnoreErrors = WWWResourceLoaderIgnoreErrors::Disable;
    std::set<int> NotErrorHttpCodes;

    /// One step; to be called once a frame. The first one sends the request.
    void Update();
    /// Updates until the loader is done or disposed of. The loader must outlive the task.
    Task<> LoadAsync(CancellationToken token = {},
                     std::function<void(WWWResourceLoader&)> onCompleted = nullptr);

    bool IsDone() const { return m_state == State::Done || m_state == State::Failed; }
    bool IsDisposed() const { return m_state == State::None; }
    Outcome Result() const { return m_result; }
    const std::string& Error() const { return m_error; }
    float Progress() const { return m_httpClient ? m_httpClient->DownloadProgress() : 0; }
    /// 0 unless it has succeeded.
    std::int64_t Size() const { return m_state == State::Done ? m_size : 0; }
    float DownloadTime() const { return static_cast<float>(m_downloadTime); }

    /// The body of the answer, also of one that reports an error; empty until there is one.
    std::string_view ResultBytes() const;
    std::string ResultText() const { return std::string(ResultBytes()); }
    std::string TakeResultBytes();
    /// Null where the body is no image.
    std::shared_ptr<Picture> ResultTexture();

    void ToComplete();
    void ToFailed(Outcome result, std::string error);
    /// Lets go of the request and its answer.
    void Cleanup();
    /// Stops it for good.
    void Dispose();

    bool IsMultipartPossible() const;
    bool IsUnimportantError(Outcome reason) const;
    static Outcome GetFailedReason(int httpCode, HVHttpClientStatus status);
    std::string ToString() const;

    /// The clock of the limits.
    static std::int64_t Now();

 protected:
    struct Failure {
        Outcome Reason;
        std::string Error;
        std::int64_t Size = 0;
        int HttpCode = 0;
        ParamsPairList Details = {};
    };

    /// `activity` is "upload" or "download".
    virtual void PrintTimeout(Outcome reason, std::string_view activity, float progress) const;
    virtual void PrintDownloadingFailed(const Failure& failure) const;
    virtual void PrintDownloadingSuccess(std::int64_t resourceSize, std::int64_t duration) const;
    ParamsPairList ParametersOf(const Failure& failure, const Text& resource = {}) const;

    std::int64_t m_startWaitingTime = Now();

 private:
    enum class State { None, WaitStart, Start, Uploading, Downloading, Done, Failed };

    void Step();
    void StartAttempt();
    void WatchUpload();
    void WatchDownload();
    void NoteProgress(float progress, std::int64_t bytes = 0);
    void TimeOut(Outcome reason, std::string_view activity, float progress);
    void JudgeAnswer();
    Failure FailureOfRequest() const;
    bool IsOfExpectedType();
    void Fail(const Failure& failure);
    void Restart(Outcome result, std::string error);

    const std::optional<HttpPostData> m_postData;
    State m_state = State::Start;
    std::unique_ptr<IHVHttpClient> m_httpClient;
    std::shared_ptr<Picture> m_resultTexture;
    int m_iterationCount = 0;
    float m_lastProgress = 0;
    std::int64_t m_size = 0, m_lastActivityTime = 0, m_downloadTime = 0;
    Outcome m_result = Outcome::NotDetermined;
    std::string m_error = "Unknown error";
};

}  // namespace zarn

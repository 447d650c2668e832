/*
 * Drives one web request through a state machine that moves at most one state per Update: start,
 * upload if there is post data, download, then done or failed. Each step polls the client and
 * checks the time limits; a finished answer is judged by its status, then by its content. Failures
 * with a negative result go through Restart, which waits and tries again while attempts are left,
 * and the others are final. The client is kept after the end so that the body stays readable until
 * Cleanup or Dispose.
 */
#include "core/http/WWWResourceLoader.h"

#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "core/text/ConvertUtils.h"
#include "core/text/StringUtils.h"
#include "platform/draw/Picture.h"
#include "platform/tasks/FrameTime.h"

namespace zarn {
namespace {

using Outcome = WWWResourceDownloadingResult;
using Ignore = WWWResourceLoaderIgnoreErrors;

// The choice also decides about retries: 500 to 504 and 408 map to negative results and may be
// tried again, while 404 or 403 end the loader at once. Codes not listed, 0 among them, become
// Failed, which is final.
Outcome ReasonOfHttpCode(int httpCode) {
    if (httpCode >= 500 && httpCode <= 504) return Outcome::ServerUnavailable;
    switch (httpCode) {
        case 400:
        case 404:
        case 410:
            return Outcome::ResourceNotFound;
        case 401:
            return Outcome::Unauthorized;
        case 403:
        case 405:
            return Outcome::ServerError;
        case 408:
            return Outcome::UploadingTimeout;
        default:
            return Outcome::Failed;
    }
}

void PrintHeaders(const HttpHeaders& headers) {
    std::string text;
    for (const auto& [name, value] : headers)
        text += fmt::format("{}{}={}", text.empty() ? "" : ", ", name, value);
    if (!text.empty()) HVLogger::Debug("www.responseHeaders=[" + text + "]");
}

bool IsProviderHtml(std::string_view body) {
    Text start;
    return StringUtils::IsProviderHtml(ConvertUtils::BytesOf(body), start);
}

}  // namespace

// Transport failures need no case here, since IsUnimportantError accepts them before it asks for a
// flag.
Ignore WWWResourceLoaderIgnoreErrorsUtils::Convert(Outcome result) {
    switch (result) {
        case Outcome::ResourceNotFound:
            return Ignore::ResourceNotFound;
        case Outcome::DnsError:
            return Ignore::DnsError;
        case Outcome::TrustFailure:
            return Ignore::TrustFailure;
        case Outcome::SecureChannelFailure:
            return Ignore::SecureChannelFailure;
        case Outcome::NameResolutionFailure:
            return Ignore::NameResolutionFailure;
        default:
            return Ignore::Disable;
    }
}

WWWResourceLoader::WWWResourceLoader(std::string url, WWWResourceType expectedResourceType,
                                     std::optional<HttpPostData> postData)
    : Url(std::move(url)),
      ExpectedResourceType(expectedResourceType),
      Options(WWWResourceLoaderOptions::Default),
      m_postData(std::move(postData)) {
    // Default is 5 (PrintHeader and Multipart), so every type but HtmlText starts with 5 | 2 = 7.
    if (expectedResourceType != WWWResourceType::HtmlText)
        Options = Options | WWWResourceLoaderOptions::HtmlForbidden;
}

std::int64_t WWWResourceLoader::Now() {
    return std::chrono::round<std::chrono::milliseconds>(RealTime()).count();
}

// A cancelled token throws out of the loop, so onCompleted is not called then. Disposal ends the
// loop normally and onCompleted still runs, so it has to look at the state or result itself. The
// check for the end comes before the wait, which saves a frame once the loader is done.
Task<> WWWResourceLoader::LoadAsync(CancellationToken token,
                                    std::function<void(WWWResourceLoader&)> onCompleted) {
    while (!IsDisposed()) {
        token.ThrowIfCancellationRequested();
        Update();
        if (IsDone()) break;
        co_await NextFrame(token);
    }
    HVSafeInvoke(onCompleted, *this);
}

// An exception from a step, such as the ArgumentException of Create, ends the loader as Failed
// without another attempt, whatever AttemptCount says.
void WWWResourceLoader::Update() {
    try {
        Step();
    } catch (...) {
        HVLogger::Exception(std::current_exception());
        ToFailed(Outcome::Failed, DescribeException(std::current_exception()));
    }
}

void WWWResourceLoader::Step() {
    switch (m_state) {
        case State::WaitStart:
            // Restart set m_lastActivityTime, so with an interval of 500 and a restart at 1,000
            // the state changes at the first update from 1,500 on. The request itself goes out one
            // update later.
            if (Now() - m_lastActivityTime >= RedownloadingInterval) m_state = State::Start;
            return;
        case State::Start:
            return StartAttempt();
        case State::Uploading:
            return WatchUpload();
        case State::Downloading:
            return WatchDownload();
        default:
            // Done, Failed and None do nothing, so further updates are harmless.
            return;
    }
}

void WWWResourceLoader::StartAttempt() {
    ++m_iterationCount;
    m_httpClient = HttpClientExtensions::Create(Url, m_postData, true, IsMultipartPossible());
    // Without this reset, progress of the new attempt would not count as activity until it passed
    // the best of the last one.
    m_lastProgress = 0;
    m_size = m_downloadTime = 0;
    m_lastActivityTime = Now();
    m_state = m_postData ? State::Uploading : State::Downloading;
}

void WWWResourceLoader::WatchUpload() {
    const float progress = m_httpClient->UploadProgress();
    // A request that ends early, even with an error, also leaves the upload state; WatchDownload
    // judges it on the next update.
    if (m_httpClient->IsDone() || progress >= 1) {
        HVLogger::Debug(fmt::format("Uploading of the web resource was completed (duration={})",
                                    Now() - m_startWaitingTime));
        m_state = State::Downloading;
        // The download gets its full time, however long the upload took.
        m_startWaitingTime = m_lastActivityTime = Now();
        m_lastProgress = 0;
        return;
    }
    if (Now() - m_startWaitingTime > UploadingTimeout)
        return TimeOut(Outcome::UploadingTimeout, "upload", progress);
    // Noted before the idle check, so that progress made in this frame still counts.
    NoteProgress(progress);
    if (Now() - m_lastActivityTime > UploadingDurationInactivity)
        TimeOut(Outcome::UploadIdle, "upload", progress);
}

void WWWResourceLoader::WatchDownload() {
    m_downloadTime = Now() - m_startWaitingTime;
    // Comes before the answer is judged, because JudgeAnswer reports m_size and m_downloadTime as
    // they stand here.
    NoteProgress(Progress(), m_httpClient->DownloadedBytes());
    // Being done is checked before the limits, so a complete answer is judged even if it came
    // late.
    if (m_httpClient->IsDone()) {
        JudgeAnswer();
    } else if (m_downloadTime > DownloadingTimeout) {
        TimeOut(Outcome::DownloadingTimeout, "download", Progress());
    } else if (Now() - m_lastActivityTime > DownloadingDurationInactivity) {
        TimeOut(Outcome::DownloadIdle, "download", Progress());
    }
}

/// The bytes count, too: an answer without a length has no progress.
void WWWResourceLoader::NoteProgress(float progress, std::int64_t bytes) {
    if (progress > m_lastProgress || bytes > m_size) m_lastActivityTime = Now();
    // Keeps the highest value, since a multipart download can fall back when a piece is asked for
    // again. A move from 0.5 to 0.4 and up to 0.45 is no new activity unless the bytes grow.
    m_lastProgress = std::max(m_lastProgress, progress);
    m_size = bytes;
}

// Goes straight to Restart and not through Fail, so a timeout is logged as a warning only, even on
// the last attempt. Restart may drop the client, so callers must not touch m_httpClient
// afterwards.
void WWWResourceLoader::TimeOut(Outcome reason, std::string_view activity, float progress) {
    PrintTimeout(reason, activity, progress);
    Restart(reason,
            fmt::format("The time allowed for {0}ing of the web resource has expired ({0}Progress={1:.2f})",
                        activity, progress));
}

void WWWResourceLoader::JudgeAnswer() {
    if (HasFlag(Options, WWWResourceLoaderOptions::PrintHeader))
        PrintHeaders(m_httpClient->GetResponseHeaders());
    // Errors are handled first, so an HTML error page keeps its HTTP reason and is not taken for a
    // provider's page.
    if (m_httpClient->IsError()) return Fail(FailureOfRequest());
    if (HasFlag(Options, WWWResourceLoaderOptions::HtmlForbidden) && IsProviderHtml(ResultBytes())) {
        return Fail({Outcome::InternetProviderReplaceResource,
                     "The resource has been successfully loaded, but it is recognized as html document",
                     m_size});
    }
    if (!IsOfExpectedType()) {
        return Fail({.Reason = Outcome::InvalidResourceType,
                     .Error = "Resource has an invalid type",
                     .Size = m_size,
                     .Details = {{CEParamNameS::ExpectedType, ExpectedResourceType}}});
    }
    PrintDownloadingSuccess(m_size, m_downloadTime);
    ToComplete();
}

// Copies what it needs out of the client, because the Restart that may follow frees it. The
// response headers are added only for a DataProcessingError.
auto WWWResourceLoader::FailureOfRequest() const -> Failure {
    const IHVHttpClient& client = *m_httpClient;
    ParamsPairList details{{CEParamNameS::Progress, fmt::format("{:.2f}", Progress())},
                           {CEParamNameI::ErrorCode, client.HttpCode()},
                           {CEParamNameS::Status, client.Status()}};
    if (client.Status() == HVHttpClientStatus::DataProcessingError) {
        details.Add(CEParamNameS::ResponseHeaders,
                    HVHttpUtils::ResponseHeadersToString(client.GetResponseHeaders()));
    }
    return {GetFailedReason(client.HttpCode(), client.Status()), client.ErrorMessage(), m_size,
            client.HttpCode(), std::move(details)};
}

// For a texture the check is the decoding itself; ResultTexture keeps the picture, so a later call
// does not decode it again. Unknown and Binary accept whatever came.
bool WWWResourceLoader::IsOfExpectedType() {
    switch (ExpectedResourceType) {
        case WWWResourceType::NoHtmlText:
            return !StringUtils::IsHtml(ResultBytes());
        case WWWResourceType::HtmlText:
            return StringUtils::IsHtml(ResultBytes());
        case WWWResourceType::Texture:
            return ResultTexture() != nullptr;
        default:
            return true;
    }
}

// Logs each failed attempt, also those that are then repeated.
void WWWResourceLoader::Fail(const Failure& failure) {
    PrintDownloadingFailed(failure);
    if (IsTransportFailure(failure.Reason)) return Restart(failure.Reason, failure.Error);
    ToFailed(failure.Reason, failure.Error);
}

void WWWResourceLoader::Restart(Outcome result, std::string error) {
    // The count includes the attempt that has just failed: with AttemptCount 2 the first failure
    // compares 1 >= 2 and goes on, the second 2 >= 2 and ends. The client is kept on this path, so
    // the body of an error answer can still be read.
    if (m_iterationCount >= AttemptCount) return ToFailed(result, std::move(error));
    // The next attempt then asks for the file in one piece. This uses up an attempt, so with
    // AttemptCount 1 there is no such fallback.
    if (result == Outcome::ChunksNotSupported)
        Options = Without(Options, WWWResourceLoaderOptions::Multipart);
    // Must be set before Cleanup, which would otherwise find a running state and end the loader as
    // DownloadInterrupted.
    m_state = State::WaitStart;
    // Both clocks start here, so the pause before the next attempt counts towards its overall
    // limit.
    m_startWaitingTime = m_lastActivityTime = Now();
    Cleanup();
}

void WWWResourceLoader::ToComplete() {
    if (IsDisposed()) return;
    m_state = State::Done;
    m_result = Outcome::Success;
    m_error.clear();
}

// Has no effect after Dispose, so a late failure cannot bring the loader back from None.
void WWWResourceLoader::ToFailed(Outcome result, std::string error) {
    if (IsDisposed()) return;
    m_state = State::Failed;
    m_result = result;
    m_error = std::move(error);
}

void WWWResourceLoader::Cleanup() {
    m_resultTexture = nullptr;
    HttpClientExtensions::DisposeWithTimeCheck(m_httpClient);
    const bool isRunning = m_state == State::Uploading || m_state == State::Downloading;
    // Without a client a running state could not go on, as its next step would dereference null.
    // Other states stay as they are: a finished loader keeps its result but loses its body.
    if (isRunning) ToFailed(Outcome::DownloadInterrupted, "The request was let go of");
}

void WWWResourceLoader::Dispose() {
    // Set first, so that Cleanup sees no running state and leaves the result as it was.
    m_state = State::None;
    Cleanup();
}

// The view points into the client's body, so it must not be used after TakeResultBytes, Cleanup or
// a restart.
std::string_view WWWResourceLoader::ResultBytes() const {
    return m_httpClient ? std::string_view(m_httpClient->Data()) : "";
}

// Moves the body out of the client, so ask for ResultTexture before this if the picture is needed
// and not yet decoded.
std::string WWWResourceLoader::TakeResultBytes() { return m_httpClient ? m_httpClient->TakeData() : ""; }

std::shared_ptr<Picture> WWWResourceLoader::ResultTexture() {
    // Only a picture is kept: where decoding gives null, the next call tries again.
    if (!m_resultTexture) m_resultTexture = Picture::Decode(ResultBytes());
    return m_resultTexture;
}

bool WWWResourceLoader::IsMultipartPossible() const {
    return HasFlag(Options, WWWResourceLoaderOptions::Multipart) &&
           (ExpectedResourceType == WWWResourceType::Binary ||
            ExpectedResourceType == WWWResourceType::Texture);
}

// Decides only how loudly a failure is logged, not whether it is retried. Transport failures count
// as unimportant even when no attempts are left.
bool WWWResourceLoader::IsUnimportantError(Outcome reason) const {
    return IsTransportFailure(reason) || IgnoreErrors == Ignore::All ||
           HasFlag(IgnoreErrors, WWWResourceLoaderIgnoreErrorsUtils::Convert(reason));
}

// The status goes before the code, which matters only where the status names no cause, as with
// HttpError: 503 then gives ServerUnavailable. DataProcessingError becomes ChunksNotSupported,
// which makes Restart give up Multipart.
Outcome WWWResourceLoader::GetFailedReason(int httpCode, HVHttpClientStatus status) {
    switch (status) {
        case HVHttpClientStatus::NameResolutionFailure:
            return Outcome::NameResolutionFailure;
        case HVHttpClientStatus::TrustFailure:
            return Outcome::TrustFailure;
        case HVHttpClientStatus::SecureChannelFailure:
            return Outcome::SecureChannelFailure;
        case HVHttpClientStatus::UnknownConnectionError:
            return Outcome::UnknownConnectionError;
        case HVHttpClientStatus::DataProcessingError:
            return Outcome::ChunksNotSupported;
        default:
            return ReasonOfHttpCode(httpCode);
    }
}

std::string WWWResourceLoader::ToString() const {
    return fmt::format("Result: {}, Url: {}, Error: {}", m_result, LoggedUrl, m_error);
}

void WWWResourceLoader::PrintTimeout(Outcome reason, std::string_view activity, float progress) const {
    HVLogger::Warning(
        fmt::format("The time allowed for {0}ing of the web resource has expired (reason={1}, url='{2}', "
                    "{0}Progress={3:.2f})",
                    activity, reason, LoggedUrl, progress));
}

// Gives LoggedUrl and not Url, as the real address may hold what must not reach the log. The
// failure's own details come last.
ParamsPairList WWWResourceLoader::ParametersOf(const Failure& failure, const Text& resource) const {
    ParamsPairList parameters{{CEParamNameS::Reason, failure.Reason},
                              {CEParamNameS::Url, LoggedUrl},
                              {CEParamNameS::UrlShort, ShortUrl}};
    parameters.AddOnlyNotNull(CEParamNameS::Resource, resource);
    parameters.Add(CEParamNameI::Size, failure.Size);
    parameters.Add(CEParamNameS::Error, failure.Error);
    parameters.insert(parameters.end(), failure.Details.begin(), failure.Details.end());
    return parameters;
}

void WWWResourceLoader::PrintDownloadingFailed(const Failure& failure) const {
    static constexpr const char* kMessage = "Downloading of the web resource was failed";
    // A 404 under Disable is an error, with ResourceNotFound a warning, and with ResourceNotFound
    // and Warning (1 | 4 = 5) only information. A code in NotErrorHttpCodes also avoids the error
    // level; failures found in the content carry code 0.
    if (!IsUnimportantError(failure.Reason) && !NotErrorHttpCodes.contains(failure.HttpCode)) {
        HVLogger::Error(kMessage, ParametersOf(failure), DebugOptions::IsExpected);
    } else if (HasFlag(IgnoreErrors, Ignore::Warning)) {
        HVLogger::Info(kMessage, ParametersOf(failure));
    } else {
        HVLogger::Warning(kMessage, ParametersOf(failure));
    }
}

void WWWResourceLoader::PrintDownloadingSuccess(std::int64_t resourceSize, std::int64_t duration) const {
    HVLogger::Info(fmt::format("The resource downloaded from web (url='{0}', resourceSize={1}, duration={2})",
                               LoggedUrl, resourceSize, duration));
}

}  // namespace zarn

#include "core/reports/DataUpload.h"

#include "core/logging/HVLogger.h"
#include "core/text/StringUtils.h"
#include "core/time/TimeUtils.h"
#include "platform/http/Http.h"
#include "platform/tasks/Waits.h"

namespace zarn {
namespace {

using Result = WWWResourceDownloadingResult;

/// Notices when an exchange takes too long or no longer goes on. The answer has limits of its own.
class ProgressWatch {
 public:
    explicit ProgressWatch(const WWWResourceLoaderConfig& config) : m_config(config) {}

    Result Check(const HttpTransfer& transfer) {
        const std::int64_t now = TimeUtils::GetMilliTicks();
        const bool isSent = transfer.UploadProgress() >= 1;
        if (isSent != m_isSent) *this = ProgressWatch(m_config, isSent);
        const double progress = isSent ? transfer.DownloadedBytes() : transfer.UploadProgress();
        if (progress > m_progress) {
            m_progress = progress;
            m_lastActivity = now;
        }
        if (now - m_start > (isSent ? m_config.ResponseLoadTimeout : m_config.RequestUploadTimeout)) {
            return isSent ? Result::DownloadingTimeout : Result::UploadingTimeout;
        }
        if (now - m_lastActivity >
            (isSent ? m_config.ResponseLoadDurationInactivity : m_config.RequestUploadDurationInactivity)) {
            return isSent ? Result::DownloadIdle : Result::UploadIdle;
        }
        return Result::NotDetermined;
    }

 private:
    ProgressWatch(const WWWResourceLoaderConfig& config, bool isSent) : m_config(config), m_isSent(isSent) {}

    WWWResourceLoaderConfig m_config;
    bool m_isSent = false;
    double m_progress = 0;
    std::int64_t m_start = TimeUtils::GetMilliTicks(), m_lastActivity = m_start;
};

Result ResultOfStatus(int status) {
    if (status < 400) return Result::Success;
    if (status >= 500 && status <= 504) return Result::ServerUnavailable;
    switch (status) {
        case 400:
        case 404:
        case 410:
            return Result::ResourceNotFound;
        case 401:
            return Result::Unauthorized;
        case 403:
        case 405:
            return Result::ServerError;
        case 408:
            return Result::UploadingTimeout;
        default:
            return Result::Failed;
    }
}

/// Failures of the network are nothing to report; others are known to happen.
void LogFailure(Result result, const std::string& url, const HttpResponse& response) {
    static constexpr const char* kMessage = "Downloading of the web resource was failed";
    const ParamsPairList parameters{{CEParamNameS::Reason, result},
                                    {CEParamNameS::Url, url},
                                    {CEParamNameS::Error, response.FailureText},
                                    {CEParamNameI::HttpCode, response.Status}};
    if (static_cast<int>(result) < 0 || result == Result::ResourceNotFound || result == Result::DnsError) {
        HVLogger::Info(kMessage, parameters);
    } else {
        HVLogger::Error(kMessage, parameters, DebugOptions::IsExpected);
    }
}

Task<Result> UploadOnce(const std::string& url, const std::string& body,
                        const WWWResourceLoaderConfig& config) {
    const auto transfer = Http::Current().Send({.Url = url, .Method = "PUT", .Body = body});
    ProgressWatch watch(config);
    Result result = Result::NotDetermined;
    while (!transfer->IsDone() && result == Result::NotDetermined) {
        co_await NextFrame();
        result = watch.Check(*transfer);
    }
    if (transfer->IsDone()) result = ResultOf(transfer->Response());
    transfer->Abort();
    if (result != Result::Success) LogFailure(result, url, transfer->Response());
    co_return result;
}

}  // namespace

Result ResultOf(const HttpResponse& response) {
    switch (response.Failure) {
        case HttpFailure::None:
            break;
        case HttpFailure::NameResolutionFailure:
            return Result::NameResolutionFailure;
        case HttpFailure::TrustFailure:
            return Result::TrustFailure;
        case HttpFailure::SecureChannelFailure:
            return Result::SecureChannelFailure;
        case HttpFailure::InvalidRequest:
        case HttpFailure::Aborted:
            return Result::Failed;
        default:
            return Result::UnknownConnectionError;
    }
    const Result result = ResultOfStatus(response.Status);
    const bool isWebPage = result == Result::Success && StringUtils::IsHtml(response.Body);
    return isWebPage ? Result::InternetProviderReplaceResource : result;
}

Task<Result> UploadData(std::string url, std::string body, WWWResourceLoaderConfig config) {
    for (int attempt = 1;; ++attempt) {
        const Result result = co_await UploadOnce(url, body, config);
        if (static_cast<int>(result) >= 0 || attempt >= config.AttemptsCount) co_return result;
        co_await Delay(std::chrono::milliseconds(config.RequestRetryInterval), {}, FrameClock::Real);
    }
}

}  // namespace zarn

/*
 * Sends a body to an address with HTTP PUT under the limits of the config, and reports a standard
 * exception as the result Failed after logging it.
 */
#include "core/reports/DataUpload.h"

#include "core/logging/HVLogger.h"

namespace zarn {

// The parameters are taken by value because the coroutine keeps them in its frame; references
// could dangle while it is suspended at co_await.
Task<WWWResourceDownloadingResult> UploadData(std::string url, std::string body,
                                              WWWResourceLoaderConfig config) {
    using enum WWWResourceLoaderIgnoreErrors;
    WWWResourceLoader loader(std::move(url), WWWResourceType::NoHtmlText,
                             HttpPostData{.PostData = std::move(body), .IsPutRequest = true});
    loader.AttemptCount = config.AttemptsCount;
    loader.RedownloadingInterval = config.RequestRetryInterval;
    loader.UploadingTimeout = config.RequestUploadTimeout;
    loader.UploadingDurationInactivity = config.RequestUploadDurationInactivity;
    loader.DownloadingTimeout = config.ResponseLoadTimeout;
    loader.DownloadingDurationInactivity = config.ResponseLoadDurationInactivity;
    loader.IgnoreErrors = ResourceNotFound | DnsError | Warning;
    try {
        co_await loader.LoadAsync();
    } catch (const std::exception&) {
        HVLogger::Exception(std::current_exception());
        co_return WWWResourceDownloadingResult::Failed;
    }
    co_return loader.Result();
}

}  // namespace zarn

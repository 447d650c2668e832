#pragma once
#include <string>

#include "core/http/WWWResourceLoader.h"

namespace zarn {

/// How patient an upload is. Times are in milliseconds.
struct WWWResourceLoaderConfig {
    int AttemptsCount = 2;
    int RequestRetryInterval = 2000;
    int RequestUploadTimeout = 60'000;
    int RequestUploadDurationInactivity = 20'000;  // without any progress
    int ResponseLoadTimeout = 20'000;
    int ResponseLoadDurationInactivity = 20'000;
};

/// Puts the bytes to a web address.
Task<WWWResourceDownloadingResult> UploadData(std::string url, std::string body,
                                              WWWResourceLoaderConfig config);

}  // namespace zarn

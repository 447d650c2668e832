#pragma once
#include <string>

#include "platform/http/HttpMessages.h"
#include "platform/tasks/Task.h"
#include "platform/values/Enum.h"

namespace zarn {

/// How an exchange with a web server ended. Below 0 the connection failed, and trying again may help.
ENUM(WWWResourceDownloadingResult, UnknownConnectionError = -1, ServerUnavailable = -2,
     DownloadingTimeout = -3, DownloadIdle = -4, DownloadInterrupted = -5, UploadingTimeout = -6,
     UploadIdle = -7, UploadInterrupted = -8, ChunksNotSupported = -10, Success = 0, ProtocolNotSupported = 1,
     ResourceNotFound = 3, DnsError = 4, ServerError = 5, Unauthorized = 6, InvalidResourceType = 8,
     InternetProviderReplaceResource = 9, TrustFailure = 10, SecureChannelFailure = 11,
     NameResolutionFailure = 12, Failed = 20, NotDetermined = 21)

/// An answer that is a web page is no success: networks that ask for a login answer so in place of the
/// server.
WWWResourceDownloadingResult ResultOf(const HttpResponse& response);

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

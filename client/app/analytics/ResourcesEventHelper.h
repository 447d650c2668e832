#pragma once
#include <string>

#include "core/analytics/ClientEvents.h"
#include "core/reports/DataUpload.h"

namespace zarn {

/// How a file came from the web.
struct ResourceDownload {
    std::string Url, UrlShort, Repository, Category;
    std::int64_t Size = 0;
    WWWResourceDownloadingResult Result = WWWResourceDownloadingResult::NotDetermined;
    double DownloadTime = 0;  // milliseconds
    std::string Error;

    // Only where it succeeded.
    Text Crc;
    bool IsZipped = false;
};

namespace ResourcesEventHelper {

void SendEventResourceDownloading(IClientEventsService& events, const ResourceDownload& download);

}  // namespace ResourcesEventHelper
}  // namespace zarn

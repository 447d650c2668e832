#pragma once
#include "client/app/assetcatalog/RemoteCatalogs.h"
#include "client/app/assetcatalog/ResourcesSettings.h"
#include "core/analytics/ClientEvents.h"

namespace zarn {

/// How the download of a category's content went.
struct ContentDownload {
    bool Success = false;
    std::string CdnLink;
    std::int64_t EstimatedSize = 0;
    std::optional<double> DownloadTime = {};  // seconds; none where it did not end
    std::string ErrorMessage = "";
};

/// Tells the log and the event service about catalogs and their content.
class ResourceLoadingLogger {
 public:
    explicit ResourceLoadingLogger(std::shared_ptr<IClientEventsService> eventsService)
        : m_eventsService(std::move(eventsService)) {}

    static void LogException(const std::exception_ptr& exception, std::string_view message,
                             std::string_view assetKey);

    /// No link had the catalog.
    void SendEventResourceDownloadFailed(const std::vector<std::string>& cdnUrls) const;
    void SendResourceDownloadEventForCatalog(const std::vector<RemoteCatalogLoadingInfo>& attempts) const;
    void SendEventResourceDownloading(const ResourceCategorySettings& category,
                                      const ContentDownload& download) const;

 private:
    const std::shared_ptr<IClientEventsService> m_eventsService;
};

}  // namespace zarn

#include "client/app/assetcatalog/ResourceLoadingLogger.h"

#include <fmt/ranges.h>

#include "client/app/ParamNames.h"
#include "client/app/config/ClientConfiguration.h"
#include "client/net/ParamNames.h"
#include "core/logging/PackagesLogger.h"
#include "core/parameters/ParamNames.h"

namespace zarn {
namespace {

constexpr const char *BUNDLE_FILE_TYPE = "bundle", *CATALOG_FILE_TYPE = "catalog";

struct DownloadEvent {
    std::string FileType, Version;
    bool Success = false;
    std::string Category, AssetKey;
    std::optional<double> DownloadTime;
    std::string CdnLink, DownloadLink, Stage, ErrorMessage;
    std::optional<std::int64_t> Size;
};

void Send(IClientEventsService& events, const DownloadEvent& event) {
    ParamsPairList parameters{{CEParamNameS::FileType, event.FileType},
                              {CEParamNameS::AssetCatalogVersion, event.Version},
                              {CEParamNameS::Result, event.Success ? "Succeeded" : "Failed"}};
    const auto addUnlessEmpty = [&parameters](CEParamNameS::Name name, const std::string& value) {
        if (!value.empty()) parameters.Add(name, value);
    };
    addUnlessEmpty(CEParamNameS::ResourceCategory, event.Category);
    addUnlessEmpty(CEParamNameS::AssetKey, event.AssetKey);
    parameters.AddOnlyNotNull(CEParamNameF::DownloadTime, event.DownloadTime);
    addUnlessEmpty(CEParamNameS::CdnLink, event.CdnLink);
    addUnlessEmpty(CEParamNameS::DownloadLink, event.DownloadLink);
    addUnlessEmpty(CEParamNameS::AssetCatalogStage, event.Stage);
    addUnlessEmpty(CEParamNameS::ErrorMessage, event.ErrorMessage);
    parameters.AddOnlyNotNull(CEParamNameI::Size, event.Size);
    events.SendDisputableEvent(ClientEventName::AssetCatalogDownload, std::move(parameters));
}

}  // namespace

void ResourceLoadingLogger::LogException(const std::exception_ptr& exception, std::string_view message,
                                         std::string_view assetKey) {
    HVPackagesLoggerAdapter().Exception(
        exception, {{CEParamNameS::ErrorMessage, message}, {CEParamNameS::AssetKey, assetKey}});
}

void ResourceLoadingLogger::SendEventResourceDownloadFailed(const std::vector<std::string>& cdnUrls) const {
    Send(*m_eventsService,
         {.FileType = CATALOG_FILE_TYPE,
          .Version = ClientConfiguration::Instance().AssetCatalogVersion.Str(),
          .CdnLink = cdnUrls.empty() ? "[]" : fmt::format("['{}']", fmt::join(cdnUrls, "', '"))});
}

void ResourceLoadingLogger::SendResourceDownloadEventForCatalog(
    const std::vector<RemoteCatalogLoadingInfo>& attempts) const {
    for (const RemoteCatalogLoadingInfo& attempt : attempts) {
        Send(*m_eventsService, {.FileType = CATALOG_FILE_TYPE,
                                .Version = attempt.Version,
                                .Success = attempt.Success,
                                .AssetKey = attempt.AssetKey,
                                .DownloadTime = attempt.DownloadTime,
                                .CdnLink = attempt.CdnLink,
                                .DownloadLink = attempt.CatalogPath,
                                .Stage = attempt.Stage,
                                .ErrorMessage = attempt.ErrorMessage});
    }
}

void ResourceLoadingLogger::SendEventResourceDownloading(const ResourceCategorySettings& category,
                                                         const ContentDownload& download) const {
    Send(*m_eventsService, {.FileType = BUNDLE_FILE_TYPE,
                            .Version = category.Version,
                            .Success = download.Success,
                            .Category = category.CategoryId,
                            .AssetKey = category.CategoryId,
                            .DownloadTime = download.DownloadTime,
                            .CdnLink = download.CdnLink,
                            .DownloadLink = download.CdnLink + category.CategoryId,
                            .Stage = EnumText(category.Stage),
                            .ErrorMessage = download.ErrorMessage,
                            .Size = download.EstimatedSize});
}

}  // namespace zarn

#include "client/app/analytics/ResourcesEventHelper.h"

#include "client/app/HVSystemInfo.h"
#include "client/app/ParamNames.h"
#include "client/net/ParamNames.h"
#include "core/parameters/ParamNames.h"

namespace zarn {

void ResourcesEventHelper::SendEventResourceDownloading(IClientEventsService& events,
                                                        const ResourceDownload& download) {
    ParamsPairList parameters{{CEParamNameS::Url, download.Url},
                              {CEParamNameS::UrlShort, download.UrlShort},
                              {CEParamNameS::Repository, download.Repository},
                              {CEParamNameS::ResourceCategory, download.Category},
                              {CEParamNameI::Size, download.Size},
                              {CEParamNameS::Result, download.Result},
                              {CEParamNameS::GameSessionId, HVSystemInfo::Current().GameSessionId},
                              {CEParamNameF::DownloadTime, download.DownloadTime}};
    if (download.Result == WWWResourceDownloadingResult::Success) {
        parameters.AddOnlyNotNull(CEParamNameS::Crc, download.Crc);
        parameters.Add(CEParamNameB::IsZipped, download.IsZipped);
    } else if (!download.Error.empty()) {
        parameters.Add(CEParamNameS::Error, download.Error);
    }
    events.SendCommonEvent(ClientEventName::ResourceDownloading, std::move(parameters));
}

void ResourcesEventHelper::SendEventResourceDownloading(IClientEventsService& events,
                                                        const WWWResourceLoader& loader,
                                                        std::string_view repository,
                                                        ResourceCategory category, const Text& crc,
                                                        bool isZipped) {
    SendEventResourceDownloading(events, {.Url = loader.Url,
                                          .UrlShort = loader.ShortUrl,
                                          .Repository = std::string(repository),
                                          .Category = EnumText(category),
                                          .Size = loader.Size(),
                                          .Result = loader.Result(),
                                          .DownloadTime = loader.DownloadTime(),
                                          .Error = loader.Error(),
                                          .Crc = crc,
                                          .IsZipped = isZipped});
}

}  // namespace zarn

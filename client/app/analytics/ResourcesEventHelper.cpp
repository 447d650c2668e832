#include "client/app/analytics/ResourcesEventHelper.h"

#include "client/app/HVSystemInfo.h"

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

}  // namespace zarn

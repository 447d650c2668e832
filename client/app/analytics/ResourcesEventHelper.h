#pragma once
#include <string>

#include "core/analytics/ClientEvents.h"
#include "core/http/WWWResourceLoader.h"

namespace zarn {

ENUM(ResourceCategory, GsXml, LocalizationDictionary, ResourceManifest, AssetBundle, Replay, Texture, Promo,
     AvatarTexture, RewardTexture, Battle, MissionDictionary, MetaDictionary, ShopDictionary, EquipDictionary,
     BattleDictionary, MapDictionary, TalentsDictionary)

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
/// For a loader that is done.
void SendEventResourceDownloading(IClientEventsService& events, const WWWResourceLoader& loader,
                                  std::string_view repository, ResourceCategory category,
                                  const Text& crc = {}, bool isZipped = false);

}  // namespace ResourcesEventHelper
}  // namespace zarn

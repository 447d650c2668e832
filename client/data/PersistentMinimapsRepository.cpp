/*
 * Loads the minimap sprite of each map once the mission data is ready, and hands the sprites out
 * by map id. A finished load replaces the whole table and then marks the repository ready. A
 * picture that the catalog cannot load is kept as null, so it does not hold the others back.
 */
#include "client/data/PersistentMinimapsRepository.h"

#include "client/app/assetcatalog/ResourcesLoader.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/app/utils/MissionUtils.h"
#include "client/data/ParamNames.h"
#include "core/tasks/TaskUtils.h"
#include "platform/ui/graphics/Sprite.h"
#include "shared/protocol/missions/MapDescription.h"

namespace zarn {

void PersistentMinimapsRepository::Initialize() {
    const auto reload = [this] {
        TaskUtils::HVForgetWithCancelling(LoadAll(m_download.BeginAnew({Cts.Token()})));
    };
    SubscribeToAllDataReady(reload, Cts.Token(), m_maps);
}

/// The old pictures serve until the new ones are all there.
Task<> PersistentMinimapsRepository::LoadAll(CancellationToken token) {
    std::map<int, Task<std::shared_ptr<Sprite>>> loads;
    // Nothing is awaited inside this loop, so the list of maps cannot change under it while a load
    // is pending.
    for (const Ref<MapDescription>& map : m_maps->Maps()) loads[map->Id] = LoadMinimapAsync(map, token);
    std::map<int, std::shared_ptr<Sprite>> minimaps;
    for (const auto& [mapId, load] : loads) minimaps[mapId] = co_await load;
    m_minimapsById = std::move(minimaps);
    SetDataReady();
}

// The map is taken by value because the coroutine still needs its id after the wait, when it logs
// a failure.
Task<std::shared_ptr<Sprite>> PersistentMinimapsRepository::LoadMinimapAsync(Ref<MapDescription> map,
                                                                             CancellationToken token) {
    const std::string key = MissionUtils::GetMinimapAssetKey(map->File);
    try {
        // Awaited inside the try, since a failed load throws at this point. Other exceptions pass
        // on to LoadAll, which then keeps the old table.
        co_return co_await m_resourcesLoader->LoadResourceAsync<Sprite>(key, token);
    } catch (const AssetCatalogAssetLoadException&) {
        HVLogger::Error("PersistentMinimapsRepository.LoadMinimapAsync:: Can't load minimap sprite.",
                        {{CEParamNameI::MapId, map->Id}, {CEParamNameS::MinimapTextureFilename, key}});
        co_return nullptr;
    }
}

std::shared_ptr<Sprite> PersistentMinimapsRepository::GetMinimapAsSprite(int mapId) const {
    ThrowIfDataNotReady();
    // A null found here is a failed load that was logged at the time, so only unknown ids are
    // logged below.
    if (const auto found = m_minimapsById.find(mapId); found != m_minimapsById.end()) return found->second;
    HVLogger::Error("PersistentMinimapsRepository.GetMinimapAsTexture:: Can't find minimap sprite",
                    {{CEParamNameI::MapId, mapId}});
    return nullptr;
}

std::shared_ptr<const Picture> PersistentMinimapsRepository::GetMinimapAsTexture(int mapId) const {
    const std::shared_ptr<Sprite> sprite = GetMinimapAsSprite(mapId);
    // The pointer aims at the pixels but shares ownership of the sprite, which therefore lives as
    // long as the texture is held.
    return sprite ? std::shared_ptr<const Picture>(sprite, &sprite->Pixels()) : nullptr;
}

}  // namespace zarn

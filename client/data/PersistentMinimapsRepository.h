#pragma once
#include <map>

#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "core/tasks/Period.h"
#include "platform/tasks/Task.h"

namespace zarn {

struct MapDescription;
class MissionDictionaryDataSource;
class Picture;
class ResourcesLoader;
class Sprite;

/// The small pictures of all maps, for the whole run. It is ready when each has come or failed.
class PersistentMinimapsRepository : public IAsyncDataSource,
                                     public IInitializable,
                                     public DisposableWithCts {
 public:
    PersistentMinimapsRepository(std::shared_ptr<MissionDictionaryDataSource> maps,
                                 std::shared_ptr<ResourcesLoader> resourcesLoader)
        : IAsyncDataSource({.Resettable = false}),
          m_maps(std::move(maps)),
          m_resourcesLoader(std::move(resourcesLoader)) {}

    void Initialize() override;

    // Null for one that failed, and for an unknown map, which is logged. They throw until it is ready.

    std::shared_ptr<Sprite> GetMinimapAsSprite(int mapId) const;
    std::shared_ptr<const Picture> GetMinimapAsTexture(int mapId) const;

 private:
    Task<> LoadAll(CancellationToken token);
    Task<std::shared_ptr<Sprite>> LoadMinimapAsync(Ref<MapDescription> map, CancellationToken token);

    const std::shared_ptr<MissionDictionaryDataSource> m_maps;
    const std::shared_ptr<ResourcesLoader> m_resourcesLoader;
    std::map<int, std::shared_ptr<Sprite>> m_minimapsById;
    Period m_download;
};

}  // namespace zarn

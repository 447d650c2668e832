#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "client/data/ModeInfo.h"
#include "client/meta/lobby/choice/SelectionWindow.h"

namespace zarn {
class MissionDictionaryDataSource;
class PersistentFeatureToggleRepository;
class PersistentMinimapsRepository;
struct MapDescription;
struct MissionDescription;
}  // namespace zarn

namespace zarn::lobby {

/// Which maps are played in which mode.
class MapSelectionRepository final : public IAsyncDataSource,
                                     public IInitializable,
                                     public DisposableWithCts {
 public:
    static constexpr int ID_ALL_MAPS = -1, ID_RANDOM_MAP = -2;
    struct Needs {
        std::shared_ptr<MissionDictionaryDataSource> Missions;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<PersistentMinimapsRepository> Minimaps;
    };

    explicit MapSelectionRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    /// A map can be there more than once.
    std::vector<int> GetMapsByModeInfo(const std::vector<ModeInfo>& modes) const;
    /// Each map once, the smallest first.
    std::vector<int> GetAvailableMaps(const std::vector<ModeInfo>& modes) const;
    std::shared_ptr<const Sprite> GetMinimapById(int mapId) const;
    /// Throws HVException for a map that does not exist.
    std::string GetMapNameByMapId(int mapId) const;
    int GetMapSizeByMapId(int mapId) const;
    /// Null for a random map, and where none is played.
    Ref<MissionDescription> GetMissionDescriptionByMapAndMode(int mapId, ModeInfo mode) const;
    /// Null where there is none.
    Ref<MapDescription> FindMap(int mapId) const;

 private:
    const Needs m;
    std::map<ModeInfo, std::vector<int>> m_mapsByModes;
};

/// Lets the player choose a map of those modes.
class MapSelectionUIService final {
 public:
    MapSelectionUIService(std::shared_ptr<MapSelectionRepository> maps,
                          std::shared_ptr<MapSelectionWindow> window)
        : m_maps(std::move(maps)), m_window(std::move(window)) {}

    /// `defaultMapId` stands first; none where the player has closed the window.
    Task<std::optional<int>> SelectMapAsync(std::vector<ModeInfo> modes, std::optional<int> selectedMapId,
                                            int defaultMapId, CancellationToken token) const;

 private:
    const std::shared_ptr<MapSelectionRepository> m_maps;
    const std::shared_ptr<MapSelectionWindow> m_window;
};

}  // namespace zarn::lobby

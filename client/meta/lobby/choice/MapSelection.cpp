/*
 * Keeps a table of the maps played in each mode and lets the player choose among them. Initialize
 * builds the table once missions, feature switches and minimaps are all ready, and the getters
 * read from it or from the missions themselves. The negative ids for all maps and a random map are
 * no real maps, so names and pictures treat them first. SelectMapAsync turns map ids into options
 * for the window and the number chosen there back into an id. The last function binds this
 * selection and that of modes into a scene.
 */
#include "client/meta/lobby/choice/MapSelection.h"

#include "client/app/ParamNames.h"
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/PersistentMinimapsRepository.h"
#include "client/meta/lobby/Installer.h"
#include "client/meta/lobby/choice/ModeSelection.h"
#include "client/texts/Localization.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/protocol/missions/MapDescription.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::lobby {
namespace {

using Ids = LocalizationStringIds;

// The key of the table; the mode that a caller looks up has to match in both parts.
ModeInfo ModeOf(const MissionDescription& mission) {
    return {mission.BattleType->MultiplayerMissionType, mission.BattleType->PlayersConfig};
}

// DEFAULT marks a mission that everybody has; other values name the switch that brings it.
CommonFeature ToggleOf(const MissionDescription& mission) {
    return static_cast<CommonFeature>(mission.FeatureToggle);
}

/// All maps, or any.
bool IsChoice(int mapId) {
    return mapId == MapSelectionRepository::ID_ALL_MAPS || mapId == MapSelectionRepository::ID_RANDOM_MAP;
}

}  // namespace

void MapSelectionRepository::Initialize() {
    SubscribeToAllDataReady(
        [this] {
            // Emptied first, so that a further run does not add the same maps again.
            m_mapsByModes.clear();
            for (const Ref<MissionDescription>& mission : m.Missions->Missions()) {
                // A map is added once for each mission that passes. If map 7 has both a usual and
                // a switched mission in one mode, the list holds 7 twice.
                if (mission->BattleType->MissionType == MissionTypeEnum::MULTI_PLAYER &&
                    m.Features->IsFeatureEnabled(ToggleOf(*mission)))
                    m_mapsByModes[ModeOf(*mission)].push_back(mission->Map->Id);
            }
            // Comes last, so whoever waits for this source finds the table filled.
            SetDataReady();
        },
        Cts.Token(), m.Missions, m.Features, m.Minimaps);
}

// Joins the lists in the order of `modes`; a mode without maps adds nothing.
std::vector<int> MapSelectionRepository::GetMapsByModeInfo(const std::vector<ModeInfo>& modes) const {
    std::vector<int> maps;
    for (const ModeInfo& mode : modes) {
        if (const auto found = m_mapsByModes.find(mode); found != m_mapsByModes.end())
            maps.insert(maps.end(), found->second.begin(), found->second.end());
    }
    return maps;
}

std::vector<int> MapSelectionRepository::GetAvailableMaps(const std::vector<ModeInfo>& modes) const {
    std::vector<int> maps;
    for (const int id : GetMapsByModeInfo(modes)) {
        // Keeps the first of equal ids: {7, 3} and {3, 9} become {7, 3, 9}.
        if (std::ranges::count(maps, id) == 0) maps.push_back(id);
    }
    // Sorts by area, then by the first byte of the name in the current language. Bay and Ash at
    // 4096 and Cove at 1024 come out as Cove, Ash, Bay. Ash and Arch count as equal and keep the
    // order they had, as the sort is stable.
    std::ranges::stable_sort(maps, {}, [this](int id) {
        return std::pair(GetMapSizeByMapId(id), GetMapNameByMapId(id).substr(0, 1));
    });
    return maps;
}

// Throws while the missions are not ready, so null does mean that there is no such map.
Ref<MapDescription> MapSelectionRepository::FindMap(int mapId) const {
    m.Missions->ThrowIfDataNotReady();
    for (const Ref<MapDescription>& map : m.Missions->Maps()) {
        if (map->Id == mapId) return map;
    }
    return nullptr;
}

std::shared_ptr<const Sprite> MapSelectionRepository::GetMinimapById(int mapId) const {
    if (IsChoice(mapId)) return Sprite::Named("icon:help");
    return m.Minimaps->GetMinimapAsSprite(mapId);
}

std::string MapSelectionRepository::GetMapNameByMapId(int mapId) const {
    // Has to come before the search, which would find no map for these ids and end in the
    // exception.
    if (IsChoice(mapId)) return Localized(mapId == ID_ALL_MAPS ? Ids::ALL_MAPS : Ids::RANDOM_MAP);
    const Ref<MapDescription> map = FindMap(mapId);
    if (!map) {
        throw HVException("MapSelectionRepository.GetMapNameByMapId::Could not get map name by Id",
                          {{CEParamNameI::MissionId, mapId}});
    }
    return Localization::Instance().ParseLocalizationString(map->Name.Str());
}

// The area, so 40 by 50 gives 2000; 0 for an id without a map.
int MapSelectionRepository::GetMapSizeByMapId(int mapId) const {
    const Ref<MapDescription> map = FindMap(mapId);
    return map ? map->Height * map->Width : 0;
}

Ref<MissionDescription> MapSelectionRepository::GetMissionDescriptionByMapAndMode(int mapId,
                                                                                  ModeInfo mode) const {
    m.Minimaps->ThrowIfDataNotReady();
    Ref<MissionDescription> usual;
    for (const Ref<MissionDescription>& mission : m.Missions->Missions()) {
        // Mission, mode and switch must all fit, so a mission whose switch is off cannot hide the
        // usual one.
        if (mission->Map->Id != mapId || ModeOf(*mission) != mode ||
            !m.Features->IsFeatureEnabled(ToggleOf(*mission)))
            continue;
        // One that a switch has brought goes before the one that everybody has.
        if (ToggleOf(*mission) != CommonFeature::DEFAULT) return mission;
        // The first usual mission is kept while the search goes on for a switched one. With usual
        // A before switched B the result is B, or A while B's switch is off.
        if (!usual) usual = mission;
    }
    return usual;
}

Task<std::optional<int>> MapSelectionUIService::SelectMapAsync(std::vector<ModeInfo> modes,
                                                               std::optional<int> selectedMapId,
                                                               int defaultMapId,
                                                               CancellationToken token) const {
    std::vector<int> maps = m_maps->GetAvailableMaps(modes);
    maps.insert(maps.begin(), defaultMapId);
    Selection selection{.Title = Ids::MAP_SELECTION};
    // What is selected stands right behind the default.
    const auto found = std::ranges::find(maps, selectedMapId.value_or(defaultMapId));
    // The selected map changes places with the one behind the default. With default -1, maps 5, 8,
    // 9 and 9 selected, the list becomes -1, 9, 8, 5 and `Selected` is 1. If the default itself is
    // selected, or the map is not in the list, nothing moves and `Selected` stays 0. A find beyond
    // the first place also proves that there is a second one.
    if (found != maps.end() && found != maps.begin()) {
        std::iter_swap(found, maps.begin() + 1);
        selection.Selected = 1;
    }
    // Runs after the swap, so options and `maps` have the same order and the number chosen below
    // can index `maps`. The name is a function with its own share of the repository, so it can be
    // asked for again later.
    for (const int id : maps)
        selection.Options.push_back(
            {[maps = m_maps, id] { return maps->GetMapNameByMapId(id); }, m_maps->GetMinimapById(id)});
    const auto chosen = co_await m_window->SelectAsync(std::move(selection), std::move(token));
    co_return chosen ? std::optional(maps[*chosen]) : std::nullopt;
}

// Both windows show the same view class, so its loader is bound once. NonLazy has the windows made
// without waiting until somebody asks for them.
void UseModeAndMapSelection(Container& scene) {
    BindViewLoader<SelectionWindowView>(scene, "Lobby/Selection", UI::Root());
    scene.BindInterfacesAndSelfTo<ModeSelectionRepository>();
    scene.BindInterfacesAndSelfTo<ModeSelectionWindow>().NonLazy();
    scene.Bind<ModeSelectionWindowUIService>();
    scene.BindInterfacesAndSelfTo<MapSelectionRepository>();
    scene.BindInterfacesAndSelfTo<MapSelectionWindow>().NonLazy();
    scene.Bind<MapSelectionUIService>();
}

}  // namespace zarn::lobby

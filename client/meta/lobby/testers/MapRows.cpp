/*
 * Groups missions into rows, one for each pair of map and mission type, and gives each row the
 * scripts whose names fit it. Missions are filtered and sorted first, then each joins its row or
 * opens a new one, and scripts are matched once, when a row is opened.
 */
#include "client/meta/lobby/testers/MapRows.h"

#include <algorithm>

#include "client/texts/Localization.h"
#include "shared/protocol/missions/MapDescription.h"

namespace zarn::lobby {
namespace {

// The marks in the title decide. For the map file "ford", "ford-siege_light" fits single player
// only, "ford-bot_pvp" multiplayer only, and "ford-bot" both. A name without a hyphen has an empty
// title and fits nowhere.
bool IsFor(MissionTypeEnum type, const MapDescription& map, const std::string& script) {
    const std::string name = TitleOfScript(script);
    const auto has = [&name](std::string_view kind) { return name.contains(kind); };
    if (name.empty() || script.substr(0, script.find('-')) != map.File.Str()) return false;
    return type == MissionTypeEnum::MULTI_PLAYER ? !has("_light") && !has("_dark") && !has("_pve")
                                                 : !has("_pvp");
}

}  // namespace

std::string TitleOfScript(const std::string& script) {
    const std::size_t begin = script.find('-');
    if (begin == script.npos) return "";
    // Takes what lies between the first and second hyphen: "ford-bot-2" has them at 4 and 8, so 3
    // characters from 5 give "bot". Without a second one the length is huge, and substr stops at
    // the end.
    return script.substr(begin + 1, script.find('-', begin + 1) - begin - 1);
}

std::vector<MapRow> MakeMapRows(const std::vector<std::string>& scripts,
                                std::vector<Ref<MissionDescription>> missions) {
    std::erase_if(missions, [](const Ref<MissionDescription>& mission) {
        return mission->BattleType->MissionType != MissionTypeEnum::SINGLE_PLAYER &&
               mission->BattleType->MissionType != MissionTypeEnum::MULTI_PLAYER;
    });
    // Stable, so missions of one map keep their given order. That order also decides which of the
    // map's two possible rows comes first.
    std::ranges::stable_sort(missions, {}, [](const auto& mission) { return mission->Map->Id; });
    std::vector<MapRow> rows;
    for (const Ref<MissionDescription>& mission : missions) {
        const MapDescription& map = *mission->Map;
        const MissionTypeEnum type = mission->BattleType->MissionType;
        const auto known = std::ranges::find_if(rows, [&](const MapRow& row) {
            return row.Missions[0]->Map->Id == map.Id && row.MissionType == type;
        });
        if (known != rows.end()) {
            known->Missions.push_back(mission);
            continue;
        }
        MapRow& row = rows.emplace_back(
            type,
            fmt::format("{} {} {}", map.Id, Localization::Instance().ParseLocalizationString(map.Name.Str()),
                        type == MissionTypeEnum::MULTI_PLAYER ? MapRow::PVP_SUFFIX : MapRow::PVE_SUFFIX),
            std::vector{mission});
        std::ranges::copy_if(scripts, std::back_inserter(row.GAIList),
                             [&](const std::string& script) { return IsFor(type, map, script); });
    }
    return rows;
}

}  // namespace zarn::lobby

#pragma once
#include <string>
#include <vector>

#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::lobby {

/// A map as testers choose it, with the missions and scripts that can be played there alone, or against
/// somebody.
struct MapRow {
    static constexpr const char *PVP_SUFFIX = "PVP", *PVE_SUFFIX = "PVE";

    zarn::MissionTypeEnum MissionType{};
    std::string MapName;
    std::vector<Ref<MissionDescription>> Missions;  // never empty
    std::vector<std::string> GAIList;
};

/// By the ids of the maps. A script belongs to the map before the first hyphen of its name; what comes behind
/// that says whether it is for one player: "ford-bot_pvp", "ford-siege_light".
std::vector<MapRow> MakeMapRows(const std::vector<std::string>& scripts,
                                std::vector<Ref<MissionDescription>> missions);
/// What testers see of a script's name.
std::string TitleOfScript(const std::string& script);

}  // namespace zarn::lobby

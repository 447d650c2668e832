#include "client/app/utils/MissionUtils.h"

#include "core/files/FileUtils.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {

std::string MissionUtils::GetMapTemplateFilename(std::string_view path) {
    return FileUtils::CombinePaths(path, fmt::format("{}.json", MAP_FILENAME));
}

std::string MissionUtils::GetMinimapFilename(std::string_view path) {
    return FileUtils::CombinePaths(path, "minimap");
}

std::string MissionUtils::GetWalkableMapFilename(std::string_view path) {
    return FileUtils::CombinePaths(path, "walkablemap.bytes");
}

std::string MissionUtils::GetGaiFilename(std::string_view path, std::string_view gaiFile) {
    return FileUtils::CombinePaths(path, fmt::format("{}.xml", gaiFile));
}

std::string MissionUtils::GetMinimapAssetKey(std::string_view mapName) {
    return fmt::format(MINIMAP_ASSET_KEY_TEMPLATE, mapName);
}

std::string MissionUtils::CorrectMapFilename(std::string_view mapFilename, std::string_view removingPart) {
    if (mapFilename.starts_with(removingPart)) mapFilename.remove_prefix(removingPart.size());
    return std::string(mapFilename);
}

bool MissionUtils::IsMissionPvE(const MissionDescription& description) {
    const MissionTypeEnum type = description.BattleType->MissionType;
    return type == MissionTypeEnum::SINGLE_PLAYER || type == MissionTypeEnum::TEST_FPS;
}

}  // namespace zarn

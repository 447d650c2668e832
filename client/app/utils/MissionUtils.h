#pragma once
#include <string>
#include <string_view>

namespace zarn {

struct MissionDescription;

/// The names of the files that belong to a map; `path` is its folder.
namespace MissionUtils {

inline constexpr int TEST_FPS_CONFEDERATION_MISSION_ID = 1, TEST_FPS_RESISTANCE_MISSION_ID = 201;
inline constexpr std::string_view MINIMAP_ASSET_KEY_TEMPLATE = "maps/{0}/minimap";
inline constexpr std::string_view RELATIVE_DATA_PATH = "data/";
inline constexpr std::string_view RELATIVE_DATA_MAP_PATH = "data/maps/";
inline constexpr std::string_view RELATIVE_EDITOR_DATA_MAP_PATH = "Resources/data/maps/";
inline constexpr std::string_view RELATIVE_ASSET_BUNDLE_FILENAME = "maps/";
inline constexpr std::string_view MAP_FILENAME = "map";

std::string GetMapTemplateFilename(std::string_view path);
std::string GetMinimapFilename(std::string_view path);
std::string GetWalkableMapFilename(std::string_view path);
std::string GetGaiFilename(std::string_view path, std::string_view gaiFile);
std::string GetMinimapAssetKey(std::string_view mapName);
/// Without that beginning, where it has it.
std::string CorrectMapFilename(std::string_view mapFilename, std::string_view removingPart);

bool IsMissionPvE(const MissionDescription& description);

}  // namespace MissionUtils
}  // namespace zarn

// Ready, but the game does not use it yet.
#pragma once

#include <filesystem>
#include <optional>

#include "client/battle/map/BattleMap3DUtils.h"
#include "platform/scene/Component.h"

// The file "walkablemap.bytes", in which a map's author keeps what each cell is. A battle does not read it.

namespace zarn::view {

ENUM(LandType, Ground, Shore, Water, Barrier)

struct Land {
    LandType Type{};
    int Level = 0;
    bool CanBuild = true, ContainsTree = false;

    friend bool operator==(Land, Land) = default;
};

struct WalkableMapInfo {
    int Width = 0, Height = 0;
    std::vector<std::uint8_t> LandTypes;  // packed, row by row
};

namespace WalkableMapUtils {

inline constexpr int LAND_TYPE_TOOL_MASK = 7, DOES_NOT_BUILD_LAND_MASK = 8, CONTAINS_TREE = 16,
                     LAND_LEVEL_SHIFT = 5;
inline constexpr int LEVEL_LAND_MIN = 0, LEVEL_LAND_MAX = 3;

/// Throws for a level that a byte cannot hold.
std::uint8_t PackLandType(Land land);
Land UnpackLandType(std::uint8_t packed);
Land GetLandType(const WalkableMapInfo& info, int x, int y);
void SetLandType(WalkableMapInfo& info, int x, int y, Land land);

struct LoadedMap {
    WalkableMapInfo Info;
    std::vector<std::int16_t> LogicHeights;
};
/// None without a size. Of a file that ends early it gives what is there, and logs an error.
std::optional<LoadedMap> LoadMap(std::string_view bytes);
/// The heights are those of the ground that stands in the scene. A file that cannot be written is logged.
void SaveMap(const std::filesystem::path& filename, const WalkableMapInfo& info);
/// New cells are barriers.
void ResizeWalkableMap(WalkableMapInfo& info, int newWidth, int newHeight);

}  // namespace WalkableMapUtils

class WalkableMap final : public Component {
 public:
    std::optional<std::string> Asset;
    bool IsGridEnabled = true;

    const WalkableMapInfo& Info() const { return m_info; }
    bool IsLoaded() const { return !m_info.LandTypes.empty(); }
    MapCoordinateCorrector CoordinateCorrector() const { return {m_info.Width, m_info.Height}; }

    void LoadMap();
    void LoadIfNeeded();
    void SetSizeWalkableMap(int newWidth, int newHeight);

 private:
    WalkableMapInfo m_info;
};

}  // namespace zarn::view

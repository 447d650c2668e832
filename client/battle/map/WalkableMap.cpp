#include "client/battle/map/WalkableMap.h"

#include <boost/endian/conversion.hpp>

#include "platform/device/Files.h"

namespace zarn::view {

namespace {

constexpr std::size_t kHeaderSize = 4, kCellSize = 3;
/// No file justifies the memory for more cells than these, unless it has them.
constexpr std::size_t kMostMissingCells = 1 << 20;

std::int16_t ShortAt(std::string_view bytes, std::size_t place) {
    return boost::endian::load_little_s16(reinterpret_cast<const unsigned char*>(&bytes[place]));
}

void AppendShort(std::string& bytes, int value) {
    bytes += {static_cast<char>(value), static_cast<char>(value >> 8)};
}

}  // namespace

std::uint8_t WalkableMapUtils::PackLandType(Land land) {
    if (land.Level >= 1 << (8 - LAND_LEVEL_SHIFT)) throw OverflowException("The level of a cell is too high");
    return (static_cast<int>(land.Type) & LAND_TYPE_TOOL_MASK) |
           (land.CanBuild ? 0 : DOES_NOT_BUILD_LAND_MASK) | (land.ContainsTree ? CONTAINS_TREE : 0) |
           land.Level << LAND_LEVEL_SHIFT;
}

Land WalkableMapUtils::UnpackLandType(std::uint8_t packed) {
    return {LandType(packed & LAND_TYPE_TOOL_MASK), packed >> LAND_LEVEL_SHIFT,
            !(packed & DOES_NOT_BUILD_LAND_MASK), (packed & CONTAINS_TREE) != 0};
}

Land WalkableMapUtils::GetLandType(const WalkableMapInfo& info, int x, int y) {
    return UnpackLandType(info.LandTypes.at(y * info.Width + x));
}

void WalkableMapUtils::SetLandType(WalkableMapInfo& info, int x, int y, Land land) {
    info.LandTypes.at(y * info.Width + x) = PackLandType(land);
}

std::optional<WalkableMapUtils::LoadedMap> WalkableMapUtils::LoadMap(std::string_view bytes) {
    if (bytes.size() < kHeaderSize) return std::nullopt;
    const int width = ShortAt(bytes, 0), height = ShortAt(bytes, 2);
    const std::size_t cells = width * height, cellsThere = (bytes.size() - kHeaderSize) / kCellSize;
    if (width < 1 || height < 1 || cells > cellsThere + kMostMissingCells) {
        HVLogger::Error(fmt::format("Could not load walkable map::width = {}, height = {}", width, height));
        return std::nullopt;
    }
    LoadedMap map{{width, height, std::vector<std::uint8_t>(cells)}, std::vector<std::int16_t>(cells)};
    for (std::size_t cell = 0; cell < std::min(cells, cellsThere); ++cell) {
        const std::size_t place = kHeaderSize + cell * kCellSize;
        Land land = UnpackLandType(bytes[place]);
        land.Type = std::min(land.Type, LandType::Barrier);
        map.Info.LandTypes[cell] = PackLandType(land);
        map.LogicHeights[cell] = ShortAt(bytes, place + 1);
    }
    if (cellsThere < cells)
        HVLogger::Error("Could not load walkable map::The file ends before its last cell");
    return map;
}

void WalkableMapUtils::SaveMap(const std::filesystem::path& filename, const WalkableMapInfo& info) {
    std::string bytes;
    AppendShort(bytes, info.Width);
    AppendShort(bytes, info.Height);
    for (int y = 0; y < info.Height; ++y) {
        for (int x = 0; x < info.Width; ++x) {
            const int height = BattleMap3DUtils::WorldSizeToLogicSize(
                BattleMap3DUtils::GetHeightOnSurface(x + 0.5f, y + 0.5f));
            if (height > std::numeric_limits<std::int16_t>::max())
                throw OverflowException("The ground is too high");
            bytes += static_cast<char>(info.LandTypes.at(y * info.Width + x));
            AppendShort(bytes, height);
        }
    }
    try {
        WriteFile(filename, bytes);
    } catch (const IOException& failure) {
        HVLogger::Error(fmt::format("Could not save walkable map::{}", failure.what()));
    }
}

void WalkableMapUtils::ResizeWalkableMap(WalkableMapInfo& info, int newWidth, int newHeight) {
    WalkableMapInfo resized{newWidth, newHeight,
                            std::vector(newWidth * newHeight, PackLandType({LandType::Barrier}))};
    for (int y = 0; y < std::min(info.Height, newHeight); ++y) {
        for (int x = 0; x < std::min(info.Width, newWidth); ++x)
            SetLandType(resized, x, y, GetLandType(info, x, y));
    }
    info = std::move(resized);
}

void WalkableMap::LoadMap() {
    const auto loaded = Asset.and_then(WalkableMapUtils::LoadMap);
    m_info = loaded ? loaded->Info : WalkableMapInfo();
}

void WalkableMap::LoadIfNeeded() {
    if (!IsLoaded()) LoadMap();
}

void WalkableMap::SetSizeWalkableMap(int newWidth, int newHeight) {
    if (newWidth != m_info.Width || newHeight != m_info.Height)
        WalkableMapUtils::ResizeWalkableMap(m_info, newWidth, newHeight);
}

}  // namespace zarn::view

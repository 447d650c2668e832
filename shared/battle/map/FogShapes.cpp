#include "shared/battle/map/BattleMap.h"
#include "shared/battle/map/Fog.h"
#include "shared/battle/map/Geometry.h"
#include "shared/battle/tick/Battle.h"

namespace zarn::inline battle {

namespace {

constexpr int kCellsPerWord = 32;

/// The bits from `first` to `last`, as far as they lie in a word.
int BitsBetween(std::int64_t first, std::int64_t last) {
    const std::uint32_t fromFirst = ~0u << std::max<std::int64_t>(first, 0);
    const std::uint32_t upToLast = ~0u >> std::max<std::int64_t>(kCellsPerWord - 1 - last, 0);
    return static_cast<int>(fromFirst & upToLast);
}

/// The cells of a word that can be seen from that height, or from under water.
int VisibleFrom(const BattleMap& map, int height, bool subwater, int word, int y) {
    if (!subwater) return height < map.HeightMax ? map.HillMask[height][word][y] : -1;
    const bool hasWater = map.HillMask.Count() > map.HeightMax;
    return hasWater ? map.HillMask[map.HeightMax][word][y] : 0;
}

}  // namespace

void FogAct::initFogLines(Battle& battle) {
    constexpr int kWidest = Battle::FOG_LINES_MAX;
    battle.FogLines.Make(kWidest + 1);
    for (int radius = 0; radius <= kWidest; ++radius) battle.FogLines[radius].Make(radius + 1);

    for (int row = 0; row <= kWidest; ++row) {
        int done = kWidest + 1;  // this row has its width for the radii from here on
        for (int halfWidth = kWidest; halfWidth >= 0; --halfWidth) {
            const int distance = (CheckAndCalc::calcDistance(battle, 10 * row, 10 * halfWidth) + 5) / 10;
            if (distance > kWidest) continue;
            for (int radius = done - 1; radius >= distance; --radius) {
                battle.FogLines[radius][row] = static_cast<std::int8_t>(2 * halfWidth + 1);
            }
            done = distance;
        }
    }
}

void FogAct::clearFogArea(const Battle& battle, Grid<int>& fog, int height, int initX, int initY, int radius,
                          bool subwater, bool isClearing) {
    if (radius < 0) return;

    const BattleMap& map = *battle.Map;
    const int reach = std::min(radius, Battle::FOG_LINES_MAX);
    const Array<std::int8_t>& widths = battle.FogLines[reach];
    for (int offset = -reach; offset <= reach; ++offset) {
        const int y = initY + offset;
        if (y < 0 || y >= map.MapH) continue;
        const int length = widths[std::abs(offset)];
        clearFogLine(map, fog, height, initX - (length >> 1), y, length, subwater, isClearing);
    }
}

void FogAct::clearFogRect(const Battle& battle, Grid<int>& fog, int height, int x, int y, int w, int h,
                          bool isClearing) {
    const BattleMap& map = *battle.Map;
    for (int row = std::max(y, 0); row < map.MapH && row < std::int64_t{y} + h; ++row) {
        clearFogLine(map, fog, height, x, row, w, false, isClearing);
    }
}

void FogAct::clearFogLine(const BattleMap& map, Grid<int>& fog, int height, int initX, int initY, int length,
                          bool subwater, bool isClearing) {
    const int first = std::max(initX, 0);
    const std::int64_t last = std::int64_t{initX} + length - 1;
    if (last < first) return;

    for (int word = first / kCellsPerWord; word <= last / kCellsPerWord && word < fog.Length(); ++word) {
        const int line = BitsBetween(first - word * kCellsPerWord, last - word * kCellsPerWord);
        if (isClearing) {
            fog[word][initY] |= line & VisibleFrom(map, height, subwater, word, initY);
        } else {
            fog[word][initY] &= ~line;
        }
    }
}

}  // namespace zarn::inline battle

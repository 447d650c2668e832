#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "platform/math/Math.h"
#include "platform/values/Enum.h"

namespace zarn::inline battle {
struct BattleMap;
}

namespace zarn::art {

/// What a cell looks like, by its name in the palette. Where two meet in a step, the later one fills the
/// corner. A ford is shore that leads through the water.
ENUM(Ground, grass, meadow, undergrowth, road, sand, ford, seabed, rock)

/// What the look of a map is derived from: the kind of each cell and the place of each corner. Whatever can
/// be walked on stays level with its cell; cliffs and banks lie in the cells that cannot.
class Landscape {
 public:
    static constexpr float kWaterLevel = -0.14f;

    explicit Landscape(const BattleMap& map, std::string biome = {});

    const int Width, Height;
    const std::string Biome;  // its name in content/models/Biomes.json; any other looks like summer

    /// Cells beyond the edge are like the nearest one.
    Ground GroundAt(int x, int y) const { return CellAt(x, y).Kind; }
    float HeightAt(int x, int y) const { return CellAt(x, y).Height; }
    bool HasTree(int x, int y) const { return CellAt(x, y).HasTree; }
    bool Has(Ground ground) const { return std::ranges::count(m_cells, ground, &Cell::Kind) > 0; }
    /// The corner with the lowest x and y of that cell, a little out of line so that no grid is seen.
    Vector3 Corner(int x, int y) const;

 private:
    struct Cell {
        Ground Kind;
        float Height;
        bool HasTree;
    };

    const Cell& CellAt(int x, int y) const;
    bool LeadsToWater(glm::ivec2 from, glm::ivec2 step) const;
    void FloodFords();
    float CornerHeight(int x, int y) const;

    std::vector<Cell> m_cells;
};

/// From 0 to 1, and always the same for the same numbers.
float Chance(int x, int y, int purpose);
/// As Chance, for patches that are some cells wide.
float Patches(Vector2 place, int purpose);

}  // namespace zarn::art

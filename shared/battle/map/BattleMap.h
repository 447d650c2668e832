#pragma once
#include <vector>

#include "shared/battle/map/BattleCell.h"

namespace zarn::inline battle {

struct Battle;

/// The ground on which a battle is fought.
struct BattleMap : Entity {
    RECORD_CLASS(BattleMap)

    Text WalkableMapPath;  // the resource that it was made from
    std::int16_t MapW{};
    std::int16_t MapH{};
    Grid<Ref<BattleCell>> Cells;  // by row and column
    Grid<Ref<BattleCrosscell>> Crosscells;

    // The spatial hash: squares of 16 x 16 cells
    std::int16_t HashW{};
    std::int16_t HashH{};

    // The line of sight
    std::int8_t HeightMax{};  // the highest level of a cell
    /// By height, the cells that are not higher, and in one more entry the water with its shore: words of 32
    /// cells by column of words and row.
    List<Grid<int>> HillMask;

    int TickAttackMin{};
    int TickAttackMax{};

    bool isCellWithinMap(int x, int y) const { return x >= 0 && y >= 0 && x < MapW && y < MapH; }
    BattleCell& cellAt(int x, int y) const { return *Cells[y][x]; }
    /// The cell, or its crosscell.
    BattleCellBasic& placeAt(int x, int y, bool cross) const {
        BattleCell& cell = cellAt(x, y);
        return cross ? *cell.Crosscell : cell;
    }

    // Most cells are empty. Those that are not are marked, for all who look for what is on the map.

    /// Numbers the cells and marks them all; who looks first finds out which are empty.
    void initMarks();
    /// Puts an object into a place. Emptying it needs no more than a null in Dynamic.
    void put(BattleCellBasic& place, Ref<Dynamic> object) {
        place.Dynamic = std::move(object);
        noteUse(place);
    }
    /// Has to be called when a place that may have been empty gets a reservation or a skirt.
    void noteUse(const BattleCellBasic& place) {
        if (place.CellNumber >= 0) m_mayBeInUse[place.CellNumber] = true;
    }
    /// Visits the cells in which, or in whose crosscell, there is something or will be, row by row.
    template <class Visit>
    void forEachCellInUse(Visit visit) {
        for (std::size_t number = 0; number < m_mayBeInUse.size(); ++number) {
            if (!m_mayBeInUse[number]) continue;
            const int x = static_cast<int>(number) % MapW;
            const int y = static_cast<int>(number) / MapW;
            BattleCell& cell = cellAt(x, y);
            m_mayBeInUse[number] = cell.IsInUse() || cell.Crosscell->IsInUse();
            if (m_mayBeInUse[number]) visit(cell, x, y);
        }
    }

    /// Makes the trees objects of a fresh battle.
    void initTrees(Battle& battle) const;
    /// Tells the view of those that stand, when the battle goes on from a snapshot.
    void initClientTrees(Battle& battle) const;

 private:
    std::vector<char> m_mayBeInUse;  // by number of the cell
};

}  // namespace zarn::inline battle

#pragma once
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

    /// Makes the trees objects of a fresh battle.
    void initTrees(Battle& battle) const;
    /// Tells the view of those that stand, when the battle goes on from a snapshot.
    void initClientTrees(Battle& battle) const;
};

}  // namespace zarn::inline battle

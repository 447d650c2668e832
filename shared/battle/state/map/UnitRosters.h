#pragma once
#include <span>
#include <vector>

#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct Unit;

/// The chains of a hash's grid once more as arrays, for the searches that go through hundreds of units.
/// Along a chain the processor waits for each unit in turn; from an array it fetches many at once. They are
/// no part of the state: a square is listed when it is first asked for, and then follows its chain.
class UnitRosters {
 public:
    /// In the order of the chain. `hashPos` is the place of the grid's hash in the battle's list.
    std::span<Unit* const> Of(const Grid<Ref<Unit>>& grid, int hashPos, int row, int column);

    /// Visits the squares' units row by row. A visit must leave the hash as it is.
    void ForEach(const Grid<Ref<Unit>>& grid, int hashPos, const auto& squares, auto visit) {
        for (int row = squares.Y1; row <= squares.Y2; ++row) {
            for (int column = squares.X1; column <= squares.X2; ++column) {
                for (Unit* un : Of(grid, hashPos, row, column)) visit(*un);
            }
        }
    }

    /// Its chain has got a new first unit, or has lost one.
    void Add(int row, int column, Unit& un);
    void Remove(int row, int column, const Unit& un);
    void ForgetAll() { m_rows.clear(); }

 private:
    /// An empty one is yet to be listed, or has nobody to list.
    using Roster = std::vector<Unit*>;

    std::vector<std::vector<Roster>> m_rows;
};

}  // namespace zarn::inline battle

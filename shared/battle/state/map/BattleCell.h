#pragma once
#include "shared/wire/records/InlineArray.h"
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct Dynamic;
struct Mine;
struct Tree;

/// Who enters a place when: a ring of reservations in three arrays, from SchedFrom up to SchedTo. One place
/// of the ring always stays free.
struct BattleCrosscell : IObject {
    RECORD_CLASS(BattleCrosscell)

    /// Few rings ever grow.
    static constexpr int kFirstLength = 9;

    int SchedCount{};  // length of the arrays
    int SchedFrom{};
    int SchedTo{};
    InlineArray<int, kFirstLength> SchedTickFrom;
    InlineArray<int, kFirstLength> SchedTickTo;  // the last tick, or -1 for a stay without end
    InlineArray<Ref<Dynamic>, kFirstLength> SchedUnit;

    /// Makes the arrays.
    void init();
    /// Forgets the reservations and keeps the arrays.
    void reset();
};

/// What a cell and a crosscell have in common.
struct BattleCellBasic : IObject {
    RECORD_CLASS(BattleCellBasic)

    // The ground
    std::int8_t Pass{};   // of the PASS constants in BattleCell
    std::int8_t Level{};  // for the line of sight
    std::int16_t Height{};

    // What is there
    Ref<zarn::Dynamic> Dynamic;       // what takes the place, on the ground; see BattleMap::put
    List<Ref<zarn::Dynamic>> Skirts;  // large units that reach into it
    Ref<BattleCrosscell> CellSched;   // present while it holds reservations

    int CellNumber = -1;  // row by row, once the battle is complete; no part of the state
    std::int8_t Back{};   // mark of the path search

    /// The list of skirts, made when it is first needed.
    List<Ref<zarn::Dynamic>>& SkirtsLazy();
    bool SkirtsEmpty() const { return Skirts.IsEmpty(); }
    /// Whether something is there, or will be.
    bool IsInUse() const { return Dynamic || CellSched || !Skirts.IsEmpty(); }
    /// Whether the large unit with that id may not reach into the place.
    bool cantPutSkirt(int unId, int version) const;
};

/// A square of the map.
struct BattleCell : BattleCellBasic {
    RECORD_CLASS(BattleCell)

    /// Logic units from side to side.
    static constexpr int WH = 100;

    static constexpr std::int8_t PASS_UNKNOWN = -1;
    static constexpr std::int8_t PASS_GROUND = 0;
    static constexpr std::int8_t PASS_SHORE = 1;
    static constexpr std::int8_t PASS_WATER = 2;
    static constexpr std::int8_t PASS_CLOSED = 3;
    static constexpr std::int8_t PASS_FOREST = 4;

    bool Build{};                    // buildings can stand here
    Ref<BattleCellBasic> Crosscell;  // the corner that it shares with the cells to the right and below
    Ref<BattleCrosscell> CrossSched;
    Ref<zarn::Dynamic> Air;  // the helicopter above it
    Ref<zarn::Dynamic> Underground;
    Ref<zarn::Mine> Mine;
    Ref<zarn::Tree> Tree;

    /// False where a building of another group of sides stands.
    bool isAlliedCell(int hashPos) const;
};

}  // namespace zarn::inline battle

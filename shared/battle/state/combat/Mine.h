#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct BattleSide;
struct MineType;
struct Unit;
enum class UnitCategoryEnum : int;

/// A land or water mine.
struct Mine : Entity {
    RECORD_CLASS(Mine)
    Ref<MineType> Type;
    Ref<BattleSide> Side;
    int HashPos{};  // place of the side's hash in the battle's list, and of its alliance
    int X{};        // the cell
    int Y{};
    int Life{};
    Ref<Mine> Next;  // in the same square of the battle's grid of mines
    bool Hashed{};
    Ref<Unit> Detecting;  // who removes it

    // For the player of this device
    bool Visible{};   // laid by a friend
    bool Detected{};  // found by a friend
    bool Shown{};     // the view knows of it
};

/// A mine to be laid.
struct MineLaying : IObject {
    RECORD_CLASS(MineLaying)
    Ref<MineType> Type;
    int X{};  // the cell
    int Y{};
    Ref<zarn::Mine> Mine;  // not yet on the map
    Ref<Unit> Un;          // who lays it
};

/// An order to lay mines.
struct MineLayingSet : IObject {
    RECORD_CLASS(MineLayingSet)
    UnitCategoryEnum Category{1};  // of the units: ships lay water mines
    List<Ref<MineLaying>> Mines{Present};
    List<Ref<Unit>> Units{Present};
};

/// Where a player wants a mine.
struct MineSetItem : IObject {
    RECORD_CLASS(MineSetItem)
    std::int16_t CellX{};
    std::int16_t CellY{};
    int MineId{};  // of the type
};

}  // namespace zarn::inline battle

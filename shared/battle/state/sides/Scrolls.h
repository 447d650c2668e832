#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct BattleSide;
struct Building;
struct ScrollType;
struct Unit;

/// Scrolls of one kind that a side holds.
struct Scroll : IObject {
    RECORD_CLASS(Scroll)
    Ref<ScrollType> Type;
    int Count{};

    Scroll() = default;
    Scroll(Ref<ScrollType> type, int count) : Type(std::move(type)), Count(count) {}
};

/// A scroll that was played and still acts.
struct ScrollActive : IObject {
    RECORD_CLASS(ScrollActive)
    Ref<BattleSide> Side;
    Ref<zarn::ScrollType> ScrollType;
    int TickActive{};  // at which it ends
    int X{};           // logic units; of a trap the cell of its corner
    int Y{};
    int ObjId{};       // its target, or 0
    Ref<Unit> Un;      // the unit that it makes
    Ref<Building> Bu;  // the turret that it makes
};

}  // namespace zarn::inline battle

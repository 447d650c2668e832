#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

/// A place on the map: a cell or its crosscell. Some hold logic units instead.
struct Coordinate : IObject {
    RECORD_CLASS(Coordinate)
    int X{};
    int Y{};
    bool Crosscell{};

    Coordinate() = default;
    Coordinate(int x, int y, bool crosscell = false) : X(x), Y(y), Crosscell(crosscell) {}
    Ref<Coordinate> cloneMe() const { return new Coordinate(*this); }
};

struct Rectangle : IObject {
    RECORD_CLASS(Rectangle)
    int xFrom{};
    int xTo{};
    int yFrom{};
    int yTo{};
};

}  // namespace zarn::inline battle

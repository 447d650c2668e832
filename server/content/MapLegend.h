#pragma once
#include <map>
#include <string>
#include <vector>

#include "shared/wire/records/Record.h"

namespace zarn::inline battle {
struct BattleCell;
struct BattleMap;
}  // namespace zarn::inline battle

namespace zarn::server {

class RecordReader;
class Source;

/// What the characters in the rows of a map stand for.
class MapLegend {
 public:
    MapLegend() = default;
    MapLegend(const Source& legend, RecordReader& reader);

    /// A row for each y, in it a character for each x.
    Ref<BattleMap> MakeMap(const Source& rows) const;

 private:
    struct Terrain {
        Ref<BattleCell> Cell;
        int Lumber = 0;  // above 0: a tree stands there
    };

    Array<Ref<BattleCell>> MakeRow(const Source& row, int y, int& treeCount) const;

    std::map<char, Terrain> m_terrains;
};

}  // namespace zarn::server

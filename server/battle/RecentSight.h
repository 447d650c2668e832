#pragma once
#include <map>
#include <vector>

namespace zarn::inline battle {
struct AIComm;
struct Battle;
struct BattleSide;
struct CellArea;
struct Dynamic;
}  // namespace zarn::inline battle

namespace zarn::server {

/// What the players have seen in the last seconds. The game lets nobody play a scroll where he sees nothing;
/// but each client has the whole battle, and one that was changed could aim at whatever is hidden.
class RecentSight {
 public:
    /// To be told of the battle at least once a second.
    void Remember(const Battle& battle);
    /// False for a scroll that is aimed at something out of sight.
    bool Allows(const Battle& battle, const AIComm& order) const;

 private:
    bool HasSeen(const BattleSide& side, const CellArea& area, const Battle& battle) const;
    bool HasSeen(const BattleSide& side, const Dynamic* target, const Battle& battle) const;

    // The ticks, by group of sides, and by cell or unit
    std::vector<std::vector<int>> m_lastSeen;
    std::vector<std::map<int, int>> m_unitsLastSeen;
};

}  // namespace zarn::server

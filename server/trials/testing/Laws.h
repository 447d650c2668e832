#pragma once
#include <map>
#include <string>
#include <vector>

namespace zarn::inline battle {
struct Battle;
struct BattleAlliance;
}  // namespace zarn::inline battle

namespace zarn::server {

/// What must hold after every tick, whatever players do.
class Laws {
 public:
    /// A line for each that is broken. To be asked after every tick, as some speak of what has changed.
    std::vector<std::string> Broken(const Battle& battle);

 private:
    void WatchFallen(const Battle& battle, const BattleAlliance& alliance, std::vector<std::string>& broken);

    std::map<int, int> m_pointsOfFallen;  // by alliance
};

}  // namespace zarn::server

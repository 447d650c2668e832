#pragma once

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Weapon;

namespace SideAct {

/// Launches from the silo that has been ready longest. The point is in logic units.
void nuclearLaunchStart(Battle& battle, BattleSide& side, int x, int y);
/// Ticks from launch to impact.
int calcNuclearLaunchDuration(const Weapon& rocket, int nuclearFlightTime);
/// As calcNuclearLaunchDuration, for the own side's next missile; 0 without one.
int calcNuclearLaunchDuration(const Battle& battle);
/// No point is protected from missiles.
inline bool validateNuclearTargeting(const Battle&, const BattleSide&, int /*x*/, int /*y*/) { return true; }

}  // namespace SideAct
}  // namespace zarn::inline battle

#pragma once

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Dynamic;

/// How much each side has fought compared with its enemies, from 0 to 100. A battle between players that runs
/// out of time goes to the more active alliance; other battles do not measure it.
namespace ActivityAct {

/// The side has destroyed a unit or a building of an enemy.
void addActivityOnKill(Battle& battle, const BattleSide& side, const Dynamic& obj);
void addActivityOnHeroActivated(Battle& battle, const BattleSide& side, int activated);
/// The side has held a flag for a tick.
void addActivityOnFlagCapture(Battle& battle, const BattleSide& side);

/// Lets the categories count in which enough has happened.
void updateActivityActivated(Battle& battle);
int calcSideActivity(const Battle& battle, const BattleSide& side);
/// -1 for an alliance whose activity is not measured.
int calcAllianceActivity(const Battle& battle, int alliance);
/// Settles the activity of all. Then warns that the time runs out or, with no minute left, ends the battle.
void calcBattleActivity(Battle& battle, int minutesLeft);

}  // namespace ActivityAct

}  // namespace zarn::inline battle

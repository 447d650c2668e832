#pragma once

namespace zarn {
struct Entity;
}

namespace zarn::inline battle {

enum class ShellCategoryEnum : int;
struct Battle;
struct BattleSide;
struct Bullet;
struct Dynamic;
struct Unit;

namespace UnitAct {

/// `shellType` is the cause. `shooter` is the unit, building or mine that the view is told of.
void startUnitDying(Battle& battle, Unit& un, ShellCategoryEnum shellType, Bullet* b, Entity* shooter);
/// For a unit whose life has just run out. An altar of the elves gives it one point back, as a shade.
void checkAltarsAtUnitDying(Battle& battle, Unit& un, bool shadeAvailable);

/// The dying shots of two kinds of unit; nothing for the others.
void tryDoLastSuiciderShoot(Battle& battle, Unit& un);
void tryDoCopterCrash(Battle& battle, Unit& un);

/// `side` dealt the blow, with `subj`.
void addUnitKillStatistics(Battle& battle, Unit& un, BattleSide& side, Dynamic* subj);

}  // namespace UnitAct
}  // namespace zarn::inline battle

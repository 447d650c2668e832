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

/// A bullet hits the unit with `perc` percent of its strength.
void generateShotDamage(Battle& battle, Unit& un, Bullet& b, int perc, bool preciseHit);
/// Takes the life, and lets the unit die or answer. `subj` of `side` dealt the blow; `shooter` is what the
/// view is told of; `aimed` says that it was meant for this unit.
void generateBasicDamage(Battle& battle, Unit& un, int damage, ShellCategoryEnum shellType, Dynamic* subj,
                         Entity* shooter, bool aimed, BattleSide& side, Bullet* b);
/// True when a hero's shield has taken the damage, which it does even beyond its strength.
bool AbsorbWithShield(Battle& battle, Unit& un, int damage);

}  // namespace UnitAct
}  // namespace zarn::inline battle

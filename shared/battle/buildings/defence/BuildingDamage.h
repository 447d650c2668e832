#pragma once

namespace zarn::inline battle {

enum class ShellTypeEnum : int;
struct Battle;
struct BattleSide;
struct Building;
struct Bullet;
struct Dynamic;
struct Mine;
struct Wall;

namespace BuildingAct {

void generateShotDamage(Battle& battle, Building& bu, Bullet& bullet, int perc, bool preciseHit);
void generateMineDamage(Battle& battle, Building& bu, Mine& mine, int perc);
/// The damage comes from a bullet or from a mine.
void generateBasicDamage(Battle& battle, Building& bu, int damage, ShellTypeEnum shellType, Bullet* bullet,
                         Mine* mine);
/// Takes it from what auras lend first. A site or an upgrade keeps the rest as damage.
void LoseLife(Battle& battle, Building& bu, int damage);
/// The enemy's mines under the building go off, others are removed.
void explodeMines(Battle& battle, Building& bu);

void resetRegenerationCooldown(Battle& battle, Building& bu);
void regenerate(Battle& battle, Building& bu);
void regenerate(Battle& battle, Wall& bu);

/// `tick` is the last one of the stun.
void stunBuilding(Battle& battle, Building& bu, int tick);

// What buildings and walls have in common

void ScoreDestruction(BattleSide& owner, BattleSide& attacker, int score);
/// Removes the mine and shows whether it went off. The caller keeps it alive.
void RemoveMineUnder(Battle& battle, const Dynamic& obj, Mine& mine);

}  // namespace BuildingAct
}  // namespace zarn::inline battle

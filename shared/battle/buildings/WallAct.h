#pragma once

namespace zarn::inline battle {

enum class BuildingStateEnum : int;
enum class ShellTypeEnum : int;
struct Battle;
struct BattleAchievements;
struct BattleSide;
struct BuildingType;
struct Bullet;
struct Dynamic;
struct Mine;
struct Wall;

namespace WallAct {

/// The caller has made sure that the cell is free.
Wall* createWall(Battle& battle, BattleSide& side, BuildingType& buType, int x, int y,
                 BuildingStateEnum state, int base, bool deploy, int preId);
void processConstruction(Battle& battle, Wall& wall);
void setWallNeighbor(Battle& battle, Wall& wall);

/// An enemy's mine under the wall goes off, any other is removed.
void explodeMines(Battle& battle, Wall& wall);
void generateShotDamage(Battle& battle, Wall& wall, Bullet& bullet, int perc, bool preciseHit);
void generateMineDamage(Battle& battle, Wall& wall, Mine& mine, int perc);
/// `side` is the attacker's.
void generateBasicDamage(Battle& battle, Wall& wall, int damage, ShellTypeEnum shellType, Bullet* bullet,
                         Dynamic* subj, BattleSide& side);

/// The caller has set its Life to -1.
void destroyWall(Battle& battle, Wall& wall, bool manualRemove);
void processDying(Battle& battle, Wall& wall);

/// Counts that `subj` has destroyed `obj`.
void addDestroyAchievement(BattleAchievements& achievements, const Dynamic& subj, const Dynamic& obj);

}  // namespace WallAct
}  // namespace zarn::inline battle

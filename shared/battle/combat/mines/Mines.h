#pragma once
#include "platform/values/Ref.h"

// Mines that lie on the map.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct Bullet;
struct Mine;
struct MineType;
struct Unit;

namespace UnitAct {

bool IsWaterMine(const MineType& type);
/// Not yet on the map. It counts as shown if the player is a friend of the side; the caller tells the view.
Ref<Mine> CreateMine(Battle& battle, BattleSide& side, MineType& type, int x, int y);
/// Puts it into its cell, its alliance's list and the hash.
void PutMine(Battle& battle, Mine& m);
void addMineToHash(Battle& battle, Mine& m);
void eraseMineFromHash(Battle& battle, Mine& m);
/// Takes it out of its cell, its alliance's list and the hash.
void removeMine(Battle& battle, Mine& m);

/// The mine goes off, if the unit is one that triggers it; without a unit in any case.
void explode(Battle& battle, Unit* un, Mine& m);
void generateMineDamage(Battle& battle, Unit& un, Mine& m, int perc);
/// An explosion reaches the mine.
void damageMine(Battle& battle, Mine& m, const Bullet& b, int perc);

}  // namespace UnitAct
}  // namespace zarn::inline battle

#pragma once
#include <cstdint>
#include <span>

namespace zarn::inline battle {

enum class ImmuneEnum : int;
enum class TargetTypeEnum : int;
struct Battle;
struct BattleSide;
struct Building;
struct Bullet;
struct Dynamic;
struct Mine;
struct Unit;
struct Wall;
struct WeaponType;

namespace CheckAndCalc {

/// The life that a bullet or, without one, a mine takes from the unit, building or wall that is given, at
/// `perc` percent of its strength.
int calcBasicDamage(Battle& battle, Bullet* b, Mine* m, Unit* un, Building* bu, Wall* w, int perc);

/// As calcBasicDamage, for a bullet, with its weapon's bonus if the hit is precise.
int CalcShotDamage(Battle& battle, Bullet& b, Dynamic& target, int perc, bool preciseHit);

/// What a blow brings along.
struct Blow {
    BattleSide* Side = nullptr;   // whose quests count the damage
    std::span<const int> Damage;  // by WeaponDamageTypeEnum
    int DmgBonus = 1000;          // a factor, in thousandths
    int DmgAddBonus{};            // added to each type of damage that it has
    int MagicComplexBonusPerc{};  // of all its damage, dealt once more as magic
    int MagicBonusPerc{};
    int Perc = 100;
};

/// What stands against it.
struct Protection {
    int Armor{};
    int ArmorCoeff{};                      // the armour that halves the damage
    std::span<const std::int16_t> Resist;  // this and the next in percent, by WeaponDamageTypeEnum
    std::span<const int> DamageReduce;
    ImmuneEnum Immunity{};
};

/// That of a unit, building or wall which has that much armour.
Protection ProtectionOf(const Dynamic& obj, int armor);
int calcDamageThroughArmorAndPercentage(Battle& battle, const Blow& blow, const Protection& protection);

/// `bonusDmg` when the unit or building is what the weapon's rule asks for, else 0.
int checkDmgBonus(const Bullet& b, TargetTypeEnum targetType, int target, int bonusDmg, const Unit* un,
                  const Building* bu);
int calcSummonedElementalDamageBonus(const Battle& battle, const Unit& un);
/// The strength of an explosion: 100 in its middle, falling to `decr` at its edge.
int calcPercentage(int dist, int radius, int decr);

}  // namespace CheckAndCalc
}  // namespace zarn::inline battle

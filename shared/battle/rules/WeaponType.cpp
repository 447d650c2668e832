#include "shared/battle/rules/WeaponType.h"

#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/RuleEnums.h"

namespace zarn::inline battle {

RECORD(WeaponType, Battle, "com.holmvik.zarn.entities.battle", 12,
       {
           FIELD(1, Accelerating),
           FIELD(2, AccuracyDynamic),
           FIELD(3, AccuracyStatic),
           FIELD(4, AccuracyWalk),
           FIELD(5, Aiming),
           FIELD(6, AirAiming),
           FIELD(7, AnimationLen),
           FIELD(8, BonusDmg1),
           FIELD(9, BonusDmg2),
           FIELD(10, BoomType),
           FIELD(11, BulType),
           FIELD(12, Category),
           FIELD(13, ChainJumpCount),
           FIELD(14, ChainJumpDecr),
           FIELD(15, ChainJumpDist),
           FIELD(16, CritChance),
           FIELD(17, CritDmg),
           FIELD(18, Damage),
           FIELD(19, DamageHeavy),
           FIELD(20, DamageHeavyInit),
           FIELD(21, DamageLight),
           FIELD(22, DamageLightInit),
           FIELD(23, DamageMedium),
           FIELD(24, DamageMediumInit),
           FIELD(25, DamagePriority),
           FIELD(26, Distance),
           FIELD(27, DistanceMin),
           FIELD(28, DistanceOriginal),
           FIELD(29, DistanceOriginalInit),
           FIELD(30, DmgBldModificator),
           FIELD(31, DmgType1),
           FIELD(32, DmgType2),
           FIELD(33, DmgUnModificator),
           FIELD(34, DmgVal1),
           FIELD(35, DmgVal2),
           FIELD(36, EffectDuration),
           FIELD(37, EffectTarget),
           FIELD(38, EffectType),
           FIELD(39, EffectValue),
           FIELD(40, ExplosionDecr),
           FIELD(41, ExplosionRadius),
           FIELD(42, Gravity),
           FIELD(43, Guided),
           FIELD(44, GuidedRocketLife),
           FIELD(45, GuidedRotateSpeed),
           FIELD(46, HitBonus),
           FIELD(47, Icon),
           FIELD(49, Name),
           FIELD(50, NameAdd),
           FIELD(51, OffTargetDamage),
           FIELD(52, OffTargetImpacts),
           FIELD(53, OffTargetImpactsPrecise),
           FIELD(54, Priority),
           FIELD(55, PvpBldPoints),
           FIELD(56, RotateDiap),
           FIELD(57, RotateSpeed),
           FIELD(58, RoundLen),
           FIELD(59, RoundsMade),
           FIELD(60, ShellType),
           FIELD(61, ShotCount),
           FIELD(62, ShotInt),
           FIELD(63, ShotLength),
           FIELD(64, ShotStart),
           FIELD(65, ShotTick),
           FIELD(66, ShotsMade),
           FIELD(67, Target1),
           FIELD(68, Target2),
           FIELD(69, TargetDamage),
           FIELD(70, TargetImpacts),
           FIELD(71, TargetImpactsPrecise),
           FIELD(72, TargetType1),
           FIELD(73, TargetType2),
           FIELD(74, Type),
           FIELD(75, Velocity),
           FIELD(76, Visual),
           FIELD(77, WalkingShot),
           FIELD(78, Aura),
           FIELD(79, ExplosionLine),
           FIELD(80, Inited),
           FIELD(81, AffectedByAuras),
           TEXT("WeaponType{} <Prototype>"),
       })

RECORD(FireType, Battle, "com.holmvik.zarn.entities.battle", 65,
       {
           FIELD(1, BulletType),
           FIELD(2, FireStyle),
           FIELD(4, TemplateBoomAir),
           FIELD(5, TemplateBoomBuilding),
           FIELD(6, TemplateBoomGround),
           FIELD(7, TemplateBoomLive),
           FIELD(8, TemplateBoomShip),
           FIELD(9, TemplateBoomUndead),
           FIELD(10, TemplateBoomVehicle),
           FIELD(11, TemplateBoomWater),
           FIELD(12, TemplateBullet),
           FIELD(13, TemplateFire),
           FIELD(14, TemplateFunnel),
           TEXT("FireType{bullet_type=<BulletType>, template_fire='<TemplateFire>', "
                "template_bullet='<TemplateBullet>', template_boom_ground='<TemplateBoomGround>', "
                "template_boom_live='<TemplateBoomLive>', template_boom_undead='<TemplateBoomUndead>', "
                "template_boom_vehicle='<TemplateBoomVehicle>', template_boom_ship='<TemplateBoomShip>', "
                "template_boom_building='<TemplateBoomBuilding>', template_boom_water='<TemplateBoomWater>', "
                "template_boom_air='<TemplateBoomAir>', template_funnel='<TemplateFunnel>'} <Entity>"),
       })

std::int8_t WeaponType::BulletTrajectoryType() const {
    if (Guided != 0) return 3;
    if (Category == ShellCategoryEnum::BULLET || Category == ShellCategoryEnum::LIGHTNING) return 0;
    return static_cast<int>(Type) % 10 & 2 ? 2 : 1;
}

}  // namespace zarn::inline battle

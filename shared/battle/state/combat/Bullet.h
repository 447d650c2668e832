#pragma once
#include "shared/wire/records/Record.h"

namespace zarn::inline battle {

struct BattleSide;
struct Dynamic;
struct WeaponType;
enum class ShellCategoryEnum : int;
enum class ShellTypeEnum : int;
enum class UnitOccupationEnum : int;

/// What a shell struck, for its explosion in the view.
struct BulletTargetType {
    CONSTANTS(INFANTRY = 0, VEHICLE = 1, AIRCRAFT = 2, SHIP = 3, BUILDING = 4, TERRITORY = 5, AIR = 6)
};

/// How the view moves a shell.
struct BulletEngineType {
    CONSTANTS(Linear = 0, Ballistic = 1, Ballistic_High = 2, SelfDirected = 3)
};

/// A shot on its way. Places and heights are in logic units, angles in degrees, times in ticks.
struct Bullet : Entity {
    RECORD_CLASS(Bullet)
    ShellTypeEnum Type{};
    ShellCategoryEnum Category{};
    Ref<WeaponType> WeType;

    // Who fired
    Ref<BattleSide> Side;
    int HashPos{};      // place of the side's hash in the battle's list
    Ref<Dynamic> Subj;  // the unit or building; absent for explosions

    // Where it is
    std::int16_t X{};  // the cell
    std::int16_t Y{};
    int Dx{};
    int Dy{};
    int VelX{};
    int VelY{};
    std::int16_t Orient{};

    // This leg of its flight. A guided shell has several.
    int InitX{};
    int InitY{};
    int InitH{};
    int TargetX{};  // of bullets and lightning: how far the target will have moved
    int TargetY{};
    int TargetH{};
    std::int16_t Duration{};
    std::int16_t Pos{};     // ticks of this leg
    std::int16_t Prepos{};  // ticks of those before
    std::int8_t Tick{};     // low byte of the tick in which it arrives; of flames, the ticks that they burn
    // What the view is told
    int TargetXNext{};
    int TargetYNext{};
    std::int16_t DurationNext{};
    std::int16_t DurationLong{};
    bool NeedingGuidance{};

    // What it hits
    Ref<Dynamic> Obj;
    int ObjId{};
    Ref<Dynamic> ObjStat;  // at what it was aimed first, for the statistics
    int HitId{};           // the object that it hit, or 0
    UnitOccupationEnum Occupation{};
    bool OnTarget{};
    bool Missed{};
    bool TargetPreciseHit{};  // it hits the wall or building at whose outline it ends

    // How hard
    std::int16_t FlagAttackBonus{};  // percent
    int AuraBonus{};                 // thousandths
    std::int8_t SkillBonus{};        // percent
    std::int8_t Lowing{};            // percent less
    bool Crit{};
    int ExplosionRadius{};  // where it differs from the weapon's; of chained lightning, the jumps so far
    int AngleFrom{};        // the sector of the explosion, or -1 for all round
    int AngleTo{};
    Map<int, int> Damaged;  // percent of the damage that an object has had from it, by id
    std::int16_t Killed{};

    int XLogic() const { return X * 100 + Dx; }
    int YLogic() const { return Y * 100 + Dy; }
    /// Who is credited with what it does: nobody for a nuclear missile or a scroll.
    Dynamic* calcSubj() const;
    /// The unit or building that fired it.
    Dynamic* calcShooter() const;
    /// Makes it blank for the next shot; only its id stays.
    void reset();
};

/// An explosion to come.
struct Explosion : IObject {
    RECORD_CLASS(Explosion)
    Ref<BattleSide> Side;
    Ref<WeaponType> WeType;
    UnitOccupationEnum Occupation{};
    int X{};  // logic units
    int Y{};
    int Tick{};
};

}  // namespace zarn::inline battle

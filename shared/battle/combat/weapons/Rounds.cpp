#include "shared/battle/combat/weapons/Rounds.h"

#include "platform/values/Integers.h"
#include "shared/battle/combat/Surroundings.h"
#include "shared/battle/combat/Weapon.h"
#include "shared/battle/combat/auras/Auras.h"
#include "shared/battle/combat/shots/Shots.h"
#include "shared/battle/combat/targets/TargetSearch.h"
#include "shared/battle/combat/weapons/Aiming.h"
#include "shared/battle/combat/weapons/Firing.h"
#include "shared/battle/combat/weapons/PointTargets.h"
#include "shared/battle/combat/weapons/WeaponStatistics.h"
#include "shared/battle/goals/Counting.h"
#include "shared/battle/heroes/Abilities.h"
#include "shared/battle/heroes/ActiveWeapon.h"
#include "shared/battle/heroes/Hero.h"
#include "shared/battle/map/Bearings.h"
#include "shared/battle/map/Dummy.h"
#include "shared/battle/map/ObjectKinds.h"
#include "shared/battle/orders/Destinations.h"
#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/HeroTypes.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"
#include "shared/battle/sides/BattleSide.h"
#include "shared/battle/tick/CommandAdd.h"
#include "shared/battle/tick/Versions.h"
#include "shared/battle/units/Corpse.h"
#include "shared/battle/units/Unit.h"
#include "shared/battle/units/UnitKinds.h"
#include "shared/battle/units/UnitRoles.h"
#include "shared/battle/units/life/Corpses.h"
#include "shared/battle/units/life/Dying.h"
#include "shared/battle/units/thinking/Tasks.h"

namespace zarn::inline battle {

using namespace CheckAndCalc;
using namespace UnitAct;

namespace {

/// A weapon of this priority lets others fire as soon as its own shots have left.
constexpr int kPriorityOfShotsOnly = 1;

/// How long the other weapon keeps one of another priority from beginning a round: 0 or negative.
int WaitFor(const Weapon& other, const WeaponType& waiting) {
    if (other.WeType->Priority == waiting.Priority || other.Tick < 0) return 0;
    int tickFree = other.RoundLen();
    if (waiting.Priority < 1)
        tickFree =
            other.WeType->Priority == kPriorityOfShotsOnly ? other.WeType->ShotLength : other.RoundLen() + 1;
    return std::min(other.Tick - tickFree, 0);
}

void MoveBombersAim(Battle& battle, Unit& un) {
    un.ObjXPix += un.BombDx;
    un.ObjYPix += un.BombDy;
    const int x = LogicPoint::CellOf(un.ObjXPix), y = LogicPoint::CellOf(un.ObjYPix);
    if (EmptyTarget* point = ObjectAs<EmptyTarget>(un.Obj))
        point->putCell(x, y, un.ObjXPix - x * 100, un.ObjYPix - y * 100);
    setUnObjXY(battle, un, x, y);
}

class FiringTick {
 public:
    FiringTick(Battle& battle, Unit& un, int index, bool sweeps)
        : m_battle(battle),
          m_un(un),
          m_index(index),
          m_sweeps(sweeps),
          m_own(*un.Weapons[index]),
          m_weapon(&m_own),
          m_ability(sweeps ? ActiveAbilityOf(un) : PassiveAbilityOf(un)) {}

    void run() {
        goOnWithAbilityWeapon();
        if (m_weapon->Tick == 0) tryToBeginRound();
        if (isReplaced() && m_weapon->Tick + 1 == type().RoundLen) gainAuraOfPassive();
        if (const int shot = shotOfThisTick(); shot >= 0) fire(shot);
    }

 private:
    const WeaponType& type() const { return *m_weapon->WeType; }
    bool isReplaced() const { return m_weapon != &m_own; }
    DriadInfo* wisps() const { return m_un.Hero && !isReplaced() ? m_un.Hero->DriadInfo.get() : nullptr; }

    void goOnWithAbilityWeapon() {
        Weapon* const standIn = WeaponOf(m_ability);
        if (!standIn || (!m_sweeps && standIn->Tick < 0)) return;
        if (!m_sweeps && standIn->Tick == 0) setReplaceWeaponParams(m_own, *standIn);
        if (m_sweeps && !Versions::sweepLeavesMainWeaponAlone(m_battle))
            m_own.Tick = -standIn->WeType->RoundLen;
        m_weapon = standIn;
    }

    // The round. A wait is a negative Tick, of which only a byte is kept; peers rely on that.

    void tryToBeginRound() {
        if (const int wait = waitForOtherWeapons(); wait < 0) {
            m_weapon->Tick = static_cast<std::int8_t>(wait);
            return;
        }
        if (isPassiveDue()) {
            beginPassiveRound();
        } else {
            calcWeaponRoundLen(m_battle, m_un, *m_weapon);
        }
        holdUnitStill();
        takeAim();
        announceRound();
        if (const DriadInfo* driad = wisps(); driad && driad->WispAmount < 1) {
            m_weapon->Tick = static_cast<std::int8_t>(m_battle.GlobalTick - driad->WispRegenTick);
        }
    }

    int waitForOtherWeapons() const {
        const Weapon* const active = findActiveAbilityWeapon(m_un);
        int wait = active ? std::min(active->Tick - active->WeType->RoundLen, 0) : 0;
        if (m_un.UnType->WeaponPriority < 1) return wait;
        for (int other = 0; other < m_un.Weapons.Count(); ++other) {
            if (other != m_index && isWeaponShooting(m_un, other))
                wait = std::min(wait, WaitFor(*m_un.Weapons[other], type()));
        }
        return wait;
    }

    bool isPassiveDue() const {
        const Weapon* const standIn = WeaponOf(m_ability);
        if (!standIn || isReplaced() || standIn->Tick != -1 || m_battle.GlobalTick < m_ability->TickAvailable)
            return false;
        return tryToReplaceWeaponWithAbilityPassive(m_battle, m_un, m_own);
    }

    void beginPassiveRound() {
        const int now = m_battle.GlobalTick;
        m_weapon = m_ability->Weapon.get();
        m_weapon->Tick = 0;
        setReplaceWeaponParams(m_own, *m_weapon);
        calcWeaponRoundLen(m_battle, m_un, *m_weapon);

        m_ability->TickAvailable = now + m_ability->AbType->Cooldown;
        if (m_ability->AbType->Duration > 0) m_ability->TickActive = now + m_ability->AbType->Duration;
        if (IsA(m_un, UnitTypeEnum::DWARF_BOMBARDIER, UnitTypeEnum::STONEHORN))
            m_un.Hero->PassiveTriggeredUntil = now - 1;
        addCommandHeroAbilityPassiveActivate(m_battle, m_un, *m_ability);
        if (const Unit* victim = ObjectAs<Unit>(m_weapon->Obj);
            victim && IsA(m_un, UnitTypeEnum::UNDEAD_REAPER)) {
            m_battle.CommandAdd->addCommandHeroReaperSwallowsByPassiveAbility(m_un, *victim);
        }
    }

    /// For a weapon that cannot follow its target all round.
    void holdUnitStill() {
        if (m_battle.HarshFireStopOnRotate || m_un.Moving || type().TurnsAllRound()) return;
        m_un.ThinkAdd = putInConstraints(m_un.StateType().Speed, type().ShotLength, m_weapon->RoundLen());
        if (!m_un.HasPathLeft()) m_un.WalkDelay = std::max<int>(m_un.WalkDelay, type().ShotLength);
    }

    /// A shell that is lobbed at a unit falls where that stood when the round began.
    EmptyTarget* lobbedAt() const {
        const bool lobs =
            type().Type == ShellTypeEnum::BALL_BOMBARD_PARABOLIC && ObjectIs<Unit>(m_weapon->Obj);
        return lobs ? ObjectAs<EmptyTarget>(m_weapon->ObjTerritory) : nullptr;
    }

    void takeAim() {
        if (EmptyTarget* const point = lobbedAt()) {
            const Unit& enemy = *Ref<Unit>(ObjectAs<Unit>(m_weapon->Obj));
            point->putCell(enemy.X, enemy.Y, enemy.Dx, enemy.Dy);
        }
        if (m_un.Ballista) {
            const int length = getRandomInt(m_battle);
            const int orient = getRandomInt(m_battle);
            const int spread = type().AccuracyStatic == 0 ? 0 : Rem(length, type().AccuracyStatic);
            const Coordinate offset = calcVector(m_battle.MiscData, spread, orient % 360);
            m_un.Ballista->ShotDx = offset.X;
            m_un.Ballista->ShotDy = offset.Y;
        }
    }

    void announceRound() {
        if (m_un.Neutral && m_un.StepCur == 0)
            m_un.Neutral->TickAwake = m_battle.GlobalTick + type().RoundLen + m_un.Side->NeutralAsleepDelay;
        if (!m_un.Moving) processUnIdle(m_battle, m_un, false);
        if (!(isReplaced() && IsA(m_un, UnitTypeEnum::DWARF_BOMBARDIER))) {
            m_battle.CommandAdd->addCommandUnitShoot(m_un, *m_weapon, m_weapon->AnimationModifyPerc);
            if (type().Category == ShellCategoryEnum::FIRE)
                m_battle.CommandAdd->addCommandUnitFlare(m_un, *m_weapon);
        }
        WeaponStatistics::countRound(*m_weapon->WeType, m_weapon->Obj.get());
    }

    void gainAuraOfPassive() {
        AuraType* const aura = m_ability->AbType->Aura.get();
        if (!aura || !IsA(m_un, UnitTypeEnum::ORC_CHIEF, UnitTypeEnum::DWARF_BOMBARDIER)) return;
        AddAuraSystem::addAura(m_battle, m_un, *aura, true, m_battle.GlobalTick + aura->Duration);
    }

    // The shot

    /// Its number in the round, or -1.
    int shotOfThisTick() const {
        for (int shot = 0; shot < type().ShotCount; ++shot) {
            const int tick = calcWeaponShotTick(*m_weapon, type().ShotTick[shot]);
            if (tick >= m_weapon->Tick) return tick == m_weapon->Tick ? shot : -1;
        }
        return -1;
    }

    bool isTooNear(const Dynamic& target) const {
        const int minRange = getMinWeaponDistanceByObjectivePix(m_battle, m_un, target);
        const int distance = calcObjDistancePix(m_battle, m_un, target);
        return distance * distance < minRange * minRange;
    }

    Ref<Dynamic> targetOf(int shot) const {
        constexpr int kFightersDirectShot = 1;
        Ref<Dynamic> target = lobbedAt() ? m_weapon->ObjTerritory : m_weapon->Obj;
        if (!target) return nullptr;
        if (m_un.UnType->Fighter() && type().Category != ShellCategoryEnum::BULLET) {
            return shot == kFightersDirectShot ? target
                                               : fighterEmptyTargetCreate(m_battle, m_un, *target, shot);
        }
        if (isTooNear(*target))
            target =
                emptyTargetCreateByDistAndOrient(m_battle, m_un, m_un.MinWeaponDistance, m_weapon->Orient);
        return m_un.Ballista ? ballistaEmptyTargetCreate(m_battle, m_un, *target, m_index, shot) : target;
    }

    void fire(int shot) {
        const Ref<Dynamic> target = targetOf(shot);
        if (shot == 0 && type().Visual && type().Visual->FireStyle == FireType::FLASH_PER_ROUND)
            m_battle.CommandAdd->addCommandUnitFlare(m_un, *m_weapon);

        if (IsA(m_un, UnitTypeEnum::SUICIDER)) {
            blowUp(target.get());
        } else if (IsA(m_un, UnitTypeEnum::NECROMANCER) && m_index == 0) {
            if (Corpse* corpse = ObjectAs<Corpse>(target)) corpseRitualToRaising(m_battle, *corpse);
        } else if (m_sweeps) {
            if (EmptyTarget* point = ObjectAs<EmptyTarget>(target)) sweep(*point);
        } else if (isReplaced() && IsA(m_un, UnitTypeEnum::STONEHORN, UnitTypeEnum::ORC_CHIEF)) {
            shootAt(createEmptyTarget(m_battle, m_un).get());
        } else {
            shootAt(target.get());
        }
        if (m_un.UnType->Bomber) MoveBombersAim(m_battle, m_un);
        if (DriadInfo* driad = wisps()) spendWisp(*driad);
    }

    void shootAt(Dynamic* target) {
        const bool isAccurate = m_un.Ballista != nullptr;  // it has its own scatter
        if (target)
            ShotAct::generateShot(m_battle, &m_un, nullptr, m_weapon, *target, nullptr, nullptr, isAccurate);
    }

    void blowUp(Dynamic* target) {
        shootAt(target);
        m_un.Life = 0;
        startUnitDying(m_battle, m_un, ShellCategoryEnum::ROCKET, nullptr, nullptr);
        EntityCurrentLifeToCounterSystem::process(m_battle, m_un);
        checkAltarsAtUnitDying(m_battle, m_un, false);
    }

    void sweep(EmptyTarget& centre) {
        const HeroParam& param = *m_un.Side->HeroParam;
        centre.putCell(m_un.X, m_un.Y, m_un.TotalDx(), m_un.TotalDy());
        ShotAct::generateShot(m_battle, &m_un, nullptr, m_weapon, centre, nullptr, nullptr, false,
                              m_un.Orient + param.UndeadReaperActiveAngleFrom,
                              m_un.Orient + param.UndeadReaperActiveAngleTo);
    }

    void spendWisp(DriadInfo& driad) {
        --driad.WispAmount;
        if (m_battle.GlobalTick >= driad.WispRegenTick)
            driad.WispRegenTick = m_battle.GlobalTick + m_un.Side->HeroParam->DriadWispRegenDuration;
        m_battle.CommandAdd->addCommandHeroDriadWispAmount(m_un, driad.WispAmount);
    }

    Battle& m_battle;
    Unit& m_un;
    const int m_index;
    const bool m_sweeps;
    Weapon& m_own;
    Weapon* m_weapon;          // the one that fires: the unit's own, or the ability's
    Ability* const m_ability;  // whose weapon can stand in
};

}  // namespace

void UnitAct::fireWeapon(Battle& battle, Unit& un, int index, bool sweeps) {
    FiringTick(battle, un, index, sweeps).run();
}

}  // namespace zarn::inline battle

#include "server/trials/testing/IdleWatch.h"

#include <fmt/format.h>

#include <algorithm>

#include "shared/battle/combat/targets/TargetChoice.h"
#include "shared/battle/combat/targets/TargetSearch.h"
#include "shared/battle/combat/weapons/Aiming.h"
#include "shared/battle/map/Bearings.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/state/Battle.h"
#include "shared/battle/state/buildings/Building.h"
#include "shared/battle/state/combat/Weapon.h"
#include "shared/battle/state/map/BattleMap.h"
#include "shared/battle/state/map/ObjectKinds.h"
#include "shared/battle/state/sides/BattleSide.h"
#include "shared/battle/state/units/Corpse.h"
#include "shared/battle/state/units/Unit.h"
#include "shared/battle/state/units/UnitKinds.h"

namespace zarn::server {

using namespace CheckAndCalc;
using namespace UnitAct;

namespace {

constexpr int kPatience = 50;
/// One stray shot is no reason to do anything.
constexpr int kHitsThatAlarm = 3;
/// So near to the edge of the map nobody runs any farther.
constexpr int kEdge = 3;

std::string KindOf(const Dynamic& object) {
    if (const Unit* const un = ObjectAs<Unit>(&object)) return un->UnType->ModelName.Str();
    if (const Building* const bu = ObjectAs<Building>(&object)) return bu->BuType->ModelName.Str();
    return "something";
}

bool CanHurt(const Battle& battle, const Unit& un, const Dynamic& enemy) {
    if (enemy.Life < 1 || enemy.immuneToDmgType(un.DealMagDmg)) return false;
    if (TraitsOf(un).ShootsWisps && wispedByDriadAlready(battle, un, enemy)) return false;
    const Unit* const other = ObjectAs<Unit>(&enemy);
    return !other || !(other->PeasantInSlot() || other->InterceptorOnCarrier() ||
                       (un.UnType->Flags2 & UnitType::FLAGS2_DONT_ATTACK_UNITS));
}

bool CanSee(const Unit& un, const Unit& enemy) { return !enemy.PreUnit() && enemy.Visible[un.FogPos]; }
bool CanSee(const Unit& un, const Building& enemy) {
    return enemy.Visible[un.FogPos] != BuildingVisibleEnum::FALSE;
}

/// In the state in which it is armed.
bool IsInRange(const Battle& battle, const Unit& un, const Dynamic& enemy) {
    const int state = un.StateType().Armed || un.UnType->States.Count() == 1 ? un.State : un.State ^ 1;
    const UnitOccupationEnum layer = getObjOccupation(battle, enemy);
    const int distance = calcFireDistanceMisc(battle, un, enemy);
    const int least = getMinWeaponDistanceByOccupationPix(un, layer);
    return HasLayer(un.UnType->States[state]->Aiming, layer) && distance >= least * least &&
           distance <= un.calcUndergo(battle, state, layer);
}

const Dynamic* FindVictim(const Battle& battle, const Unit& un, const BattleSide& enemies) {
    const auto findIn = [&](const auto& all) -> const Dynamic* {
        const auto found = std::ranges::find_if(all, [&](const auto& enemy) {
            return enemy && CanSee(un, *enemy) && CanHurt(battle, un, *enemy) &&
                   IsInRange(battle, un, *enemy);
        });
        return found == all.end() ? nullptr : found->get();
    };
    if (IsA(un, UnitTypeEnum::HEALER)) return nullptr;
    const Dynamic* const victim = findIn(enemies.Units);
    return victim ? victim : findIn(enemies.Buildings);
}

/// A plane is gone again before most can strike it. Who could shoot at it awaits its return.
bool IsPassingBy(const Unit& un, const Dynamic& enemy) {
    const Unit* const plane = ObjectAs<Unit>(&enemy);
    return plane && plane->AirbornePlane() && HasLayer(un.StateType().Aiming, plane->Occupation);
}

/// What a wisp or fire does to him later on gives him nobody to run from. Whoever has her own wisp on the
/// attacker strikes back by that.
bool IsUnderAttack(const Battle& battle, const Unit& un, const BattleSide& enemies) {
    const auto attacks = [&](const auto& enemy) {
        return enemy && enemy->Life > 0 && isAttacking(*enemy, un) && !IsPassingBy(un, *enemy) &&
               !(TraitsOf(un).ShootsWisps && wispedByDriadAlready(battle, un, *enemy));
    };
    return std::ranges::any_of(enemies.Units, attacks) || std::ranges::any_of(enemies.Buildings, attacks);
}

bool IsCornered(const BattleMap& map, const Unit& un) {
    return std::min({+un.X, +un.Y, map.MapW - 1 - un.X, map.MapH - 1 - un.Y}) < kEdge;
}

}  // namespace

IdleWatch::IdleWatch(Unit& un) : m_un(&un), m_life(un.Life) {}

std::string IdleWatch::Look(const Battle& battle, const BattleSide& enemies) {
    const Unit& un = *m_un;
    const int now = battle.GlobalTick;
    const bool isHit = un.Life < std::exchange(m_life, un.Life);
    const bool isActing = IsActing(battle);
    if (un.Life < 1 || isActing || IsExcused(battle)) {
        m_hits = 0;
        m_idleSince = m_aloneSince = now;
        return "";
    }
    const Dynamic* const victim = FindVictim(battle, un, enemies);
    if (!victim) m_aloneSince = now;
    if (now - m_aloneSince >= kPatience) return Describe(battle, "could strike " + KindOf(*victim));

    const bool couldRun = un.TaskVisual != UnitTaskType::HOLD_POSITION && !IsCornered(*battle.Map, un);
    if (isHit && couldRun && IsUnderAttack(battle, un, enemies)) ++m_hits;
    if (m_hits == 0) m_idleSince = now;
    return m_hits >= kHitsThatAlarm && now - m_idleSince >= kPatience ? Describe(battle, "is being hit") : "";
}

/// Whether he moves, changes his state, or strikes somebody who feels it, to the end of the round.
bool IdleWatch::IsActing(const Battle& battle) {
    const Unit& un = *m_un;
    const std::pair place(un.XLogicWithoutSlip(), un.YLogicWithoutSlip());
    if (std::exchange(m_place, place) != place || un.HasFlag(UnitFlags::FLAG_SIEGE_MODE)) return true;
    const bool isRaising = ObjectIs<Corpse>(un.Obj) && un.Weapons[0]->Tick > 0;  // takes him five seconds
    if (isRaising) return true;
    for (int index = 0; index < un.Weapons.Count(); ++index) {
        const Dynamic* const target = un.Weapons[index]->Obj.get();
        if (!isWeaponShooting(un, index) || !target) continue;
        if (!HasLife(target) || !un.isHashEnemy(*target) || CanHurt(battle, un, *target))
            return m_hasStruck = true;
    }
    const bool isMidRound =
        std::ranges::any_of(un.Weapons, [](const auto& weapon) { return weapon->Tick > 0; });
    return m_hasStruck = m_hasStruck && isMidRound;
}

bool IdleWatch::IsExcused(const Battle& battle) const {
    return m_un->isParalyzed(battle.GlobalTick) || m_un->UnType->Plane() || HoldsFire(*m_un);
}

std::string IdleWatch::Describe(const Battle& battle, const std::string& why) const {
    const Unit& un = *m_un;
    return fmt::format("{} of side {} stands at ({}, {}) in tick {} and {}. Target: {}, forced: {}",
                       KindOf(un), un.SideId, un.X, un.Y, battle.GlobalTick, why,
                       un.Obj ? KindOf(*un.Obj) : "none", un.Forced);
}

}  // namespace zarn::server

#include "client/battle/input/targeting/Submitters.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntityUtils.h"
#include "client/battle/input/IBattleHud.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/input/layouts/UIBattleDispatcher.h"
#include "client/battle/input/targeting/Selectors.h"
#include "client/battle/logic/AICommandHelper.h"
#include "client/battle/map/ClientGoldMine.h"
#include "client/battle/selection/EntitySelectionHelper.h"
#include "client/battle/units/ClientUnit.h"
#include "client/texts/LocalizationStringIds.h"
#include "shared/battle/combat/shots/Impacts.h"
#include "shared/battle/rules/AuraType.h"
#include "shared/battle/rules/HeroTypes.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view {

namespace {

using namespace BattleMap3DUtils;
using Act = ScrollActEnum;

constexpr int kNoObject = 0;

void WrongTarget(Vector2 position) { BattleHud().Notify(InputNotice::WrongTarget, GroundUnder(position)); }

/// What the scroll is played on; none where it has nothing to act on.
std::optional<int> ObjectOf(const ScrollType& scroll, Vector2 position, const AbstractSelector& selector) {
    switch (scroll.Act1) {
        case Act::GOLD_HARVEST_INC_PER_TURN_ABS:
        case Act::LOCK_DOWN_BUILDING:
        case Act::UNIT_TRAIN_HASTE_PERC:
            return selector.SelectEntities().at(0)->Id();
        case Act::RESURRECT_HERO_LIFE_PERC:
            return {};
        case Act::LUMBER_HARVEST_INC_PER_TURN_ABS:
            if (!selector.SelectEntities().empty()) return kNoObject;
            WrongTarget(position);
            return {};
        default:
            return kNoObject;
    }
}

}  // namespace

float RangeOf(const AbilityType& ability) {
    return ability.Weapon ? LogicSizeToWorldSize(ability.Weapon->DistanceOriginal) : 0;
}

Reach ReachOf(const AbilityType& ability) {
    if (!ability.Weapon) return {1};
    const WeaponType& weapon = *ability.Weapon;
    const float blast = LogicSizeToWorldSize(weapon.ExplosionRadius + std::abs(weapon.AccuracyStatic));
    if (!ability.Aura || !ShotAct::LeavesAuraOfAbility(weapon)) return {blast, blast, blast};
    const float aura = LogicSizeToWorldSize(ability.Aura->Radius);
    return {.Area = aura, .Units = ability.Aura->enemyApplicable() ? aura : blast, .Buildings = blast};
}

float RadiusOf(const ScrollType& scroll) {
    constexpr int kLargestRadiusInCells = 10;  // the rules give larger ones in logic units
    return scroll.Radius <= kLargestRadiusInCells ? scroll.Radius : LogicSizeToWorldSize(scroll.Radius);
}

Reach ReachOf(const ScrollType& scroll) {
    const float radius = RadiusOf(scroll);
    return scroll.Aura ? Reach{radius} : Reach{radius, radius, radius};
}

std::optional<Refusal> ScrollSubmitter::RefusalAt(Vector2 position) const {
    const Vector3 point = GroundUnder(position);
    const ClientEntity* const tapped = EntitySelectionHelper::EntityAt(position);
    for (const ClientBuilding* tower : Entities().Buildings) {
        if (!IsWardingOffScrolls(*tower) || BattleEntityUtils::IsFriendlyForUs(tower->Side())) continue;
        // Only the scroll that locks a building gets past a tower, and only to that tower itself.
        const bool isWardedOff =
            tower == tapped ? m_scrollType.Act1 != Act::LOCK_DOWN_BUILDING
                            : CheckPointInRadius(point, tower->Position(), TowerProtectRadius(tower->Side()));
        if (isWardedOff) return Refusal::EnemyWardsOffScrolls;
    }
    const ClientBattleCell* const cell = Entities().Map.TryGetCell(CellUnderPoint(point));
    return cell && cell->IsClear() ? std::nullopt : std::optional(Refusal::NobodySeesThisPlace);
}

void ScrollSubmitter::Submit(Vector2 position, const AbstractSelector& selector) {
    const std::optional<Refusal> refusal = RefusalAt(position);
    if (refusal && m_scrollType.Act1 != Act::FOG_OPENER)
        return m_scrollType.Act1 == Act::LOCK_DOWN_BUILDING ? WrongTarget(position)
                                                            : BattleHud().Notify(*refusal);
    if (const std::optional<int> objectId = ObjectOf(m_scrollType, position, selector))
        Send(selector.Position(), *objectId);
    Dispatcher().ActivateLayoutBySelection();
}

void ScrollSubmitter::Send(Vector3 point, int objectId) const {
    AICommandHelper::SendScrollApply(m_scrollType.Id, LogicPointNearest(point), objectId);
}

void EntitySubmitter::Submit(Vector2 position, const AbstractSelector& selector) {
    selector.SelectEntities().empty() ? WrongTarget(position) : ScrollSubmitter::Submit(position, selector);
}

const ClientUnit* MirrorSubmitter::SelectedUnit() const {
    const auto* const unit =
        m_selectedUnit ? static_cast<ClientUnit*>(m_selectedUnit->TryGetEntity()) : nullptr;
    return unit && unit->IsExists() && !unit->IsDead() ? unit : nullptr;
}

void MirrorSubmitter::Update() {
    using enum LocalizationStringIds;
    const int wanted = static_cast<int>(SelectedUnit() ? CHOOSE_PLACE_FOR_COPY : CHOOSE_UNIT_TO_COPY);
    if (std::exchange(m_askedStringId, wanted) != wanted) BattleHud().SetInfoMessage(wanted);
    if (!SelectedUnit()) m_radiuses.Clear();
}

void MirrorSubmitter::Submit(Vector2 position, const AbstractSelector& selector) {
    if (const ClientUnit* const original = SelectedUnit()) {
        if (!CheckPointInRadius(original->Position(), selector.Position(), RadiusOf(m_scrollType)))
            return WrongTarget(position);
        Send(selector.Position(), original->Id());
        return Dispatcher().ActivateLayoutBySelection();
    }
    const std::vector<ClientEntity*> taken = selector.SelectEntities();
    if (taken.empty()) return WrongTarget(position);
    m_selectedUnit = taken[0]->EntityReference();
    m_radiuses.AddCircle(taken[0]->GetTransform(), RadiusOf(m_scrollType), Mark::Range);
}

bool HeroAbilitySubmitter::IsCone() const {
    return m_abilityType.Selector->Selector == SelectorTypeEnum::CONE;
}

bool HeroAbilitySubmitter::Check(Vector2 position) const {
    return IsCone() || !m_abilityType.Weapon ||
           CheckPointInRadius(m_unit->Position(), GroundUnder(position), RangeOf(m_abilityType));
}

void HeroAbilitySubmitter::Submit(Vector2 position, const AbstractSelector&) {
    Vector3 point = GroundUnder(position);
    // Of a cone only the direction counts, and the hero is not to walk for it.
    if (IsCone())
        point = m_unit->Position() +
                Normalized(point - m_unit->Position()) * Vector3(1, 0, 1) * (RangeOf(m_abilityType) / 2);
    AICommandHelper::SendHeroAbilityWithTargetCell(m_unit->Id(), LogicPointNearest(point));
    Dispatcher().ActivateLayoutBySelection();
}

}  // namespace zarn::view

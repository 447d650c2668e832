#include "client/battle/units/ClientUnit.h"

#include "client/battle/entities/BattleEntityUtils.h"
#include "client/battle/entities/Neighbours.h"
#include "client/battle/logic/ParamNames.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "platform/physics/Collider.h"
#include "shared/utils/ParamNames.h"

namespace zarn::view {

void ClientUnit::CheckStates(State checkStates, State requiredStates) const {
    if (m_life.States.Only(checkStates) == requiredStates) return;
    throw HVException("CheckStates failed",
                      {{CEParamNameS::EntityTypeName, "ClientUnit"},
                       {CEParamNameI::UnitId, Id()},
                       {CEParamNameI::UnitPrototypeId, m_life.Prototype ? m_life.Prototype->Id : -1},
                       {CEParamNameS::EntityCheckStates, checkStates},
                       {CEParamNameS::EntityRequiredStates, requiredStates},
                       {CEParamNameS::EntityStates, m_life.States.Value()},
                       {CEParamNameS::EntityStyles, m_life.Styles.Value()},
                       {CEParamNameS::EntityProcessState, m_life.ProcessState},
                       {CEParamNameS::EntityVisibleState, m_life.VisibleState},
                       {CEParamNameS::EntityTaskType, m_life.TaskType}});
}

void ClientUnit::CheckOwn() const {
    CheckAlive();
    HVLogger::Assert(BattleEntityUtils::IsOwnSide(Side()));
}

std::string ClientUnit::ToString() const {
    return fmt::format(
        "ClientUnit: {{name: {}, id: {}, side: {}, states: [{}], instanceID: {}, version: {}}}",
        Object().Name, Id(), m_life.Side ? std::to_string(m_life.Side->Id) : "null", m_life.States.Value(),
        fmt::ptr(this), Version());
}

void ClientUnit::TakeNormalState() {
    m_life.PrototypeState = m_life.Prototype->States[0].get();
    m_life.PrototypeSecondState =
        m_life.Prototype->States.Count() > 1 ? m_life.Prototype->States[1].get() : nullptr;
}

const UnitStateType& ClientUnit::PrototypeSpecState() const {
    if (m_life.Prototype->States.Count() > 1) return *m_life.Prototype->States[1];
    constexpr std::string_view kMissing = "Unit has no prototype for special state";
    HVLogger::Error(fmt::format("{} (unit={}, prototypeId={})", kMissing, ToString(), m_life.Prototype->Id),
                    kMissing);
    return *m_life.Prototype->States[0];
}

void ClientUnit::SetHealth(int health) {
    Alive(m_life.Health) = health;
    if (health < 0 || health > m_life.MaxHealth) {
        HVLogger::Error("ClientUnit::Invalid value health", {{CEParamNameI::UnitId, Id()},
                                                             {CEParamNameI::Health, health},
                                                             {CEParamNameI::HealthMax, m_life.MaxHealth}});
    }
    if (NormalizedHealth() > CRITICAL_THRESHOLD) m_life.HasCriedForHelp = false;
}

void ClientUnit::SetDamageConsumerHealth(int health, int maxHealth) {
    Alive(m_life.DamageConsumerHealth) = health;
    m_life.DamageConsumerMaxHealth = maxHealth;
}

float ClientUnit::NormalizedHealth() const {
    const float own = MaxHealth() - BonusHealth();
    return own > 0 ? std::clamp(Health() / own, 0.0f, 1.0f) : 0;
}

float ClientUnit::NormalizedBonusHealth() const {
    const float most =
        (BonusHealth() < 1 ? 0 : BonusHealth() + MaxHealth() - Health()) + DamageConsumerMaxHealth();
    return most < 1 ? 0 : (BonusHealth() + DamageConsumerHealth()) / most;
}

float ClientUnit::NormalizedEnergy() const {
    if (Energy() == kNoEnergy) throw NotSupportedException();
    const float most = PrototypeState().EnMax;
    return most > 0 ? std::clamp(Energy() / most, 0.0f, 1.0f) : 0;
}

bool ClientUnit::IsEnoughEnergy() const {
    if (Energy() == kNoEnergy) throw NotSupportedException();
    return Energy() >= ClientUnitHelper::GetMinimumRequiredEnergy(*this);
}

void ClientUnit::SetCell(Point2I cell) {
    if (cell == Usable(m_life.Cell)) return;
    ReleaseCell();
    m_life.Cell = cell;
    OccupyCell();
}

void ClientUnit::OccupyCell() {
    if (ClientBattleCell* const cell = Entities().Map.TryGetCell(m_life.Cell)) cell->UnitEnter(*this);
}

void ClientUnit::ReleaseCell() {
    if (ClientBattleCell* const cell = Entities().Map.TryGetCell(m_life.Cell)) cell->UnitLeave(*this);
}

void ClientUnit::SetBearing(Vector3 orientation, float angle) {
    CheckUsable();
    m_life.Orientation = orientation;
    m_life.Angle = angle;
    GetTransform().SetRotation(BattleMap3DUtils::RotateAroundOrientation(orientation, angle));
}

void ClientUnit::SetSurfaceLayer(int layer) {
    if (layer == m_life.SurfaceLayer) return;
    if (m_life.Styles.Has(ClientUnitStyles::Amphibian))
        SetOutlanderMode((layer == LayerManager::LAYER_WATER) != ClientUnitHelper::IsWater(Prototype()));
    m_life.SurfaceLayer = layer;
}

void ClientUnit::SetOccupation(UnitOccupationEnum occupation) {
    m_life.Occupation = occupation;
    m_eventExecutor.Execute(&IUnitGroundable::SetGrounded, *this, occupation == UnitOccupationEnum::GROUND);
}

ClientUnitStateSpecType ClientUnit::GetAvailableSpecTypes() const {
    using enum ClientUnitStateSpecType;
    StateFlags orders =
        StateFlags(ClientUnitStateSpecType{PrototypeState().Spec}).Only(ClientUnitStateSpecTypeEx::ALL) |
        Stop;
    const auto keepWhatApplies = [&](ClientUnitStateSpecType on, ClientUnitStateSpecType off,
                                     ClientUnitTaskType task) {
        if (!orders.Has(on | off)) return;
        orders.Set(on, m_life.TaskType != task);
        orders.Set(off, m_life.TaskType == task);
    };
    keepWhatApplies(Hide, Unhide, ClientUnitTaskType::Hide);
    keepWhatApplies(DontShoot, CanShoot, ClientUnitTaskType::DontShoot);
    return orders.Value();
}

/// The cloud of a spell takes no orders.
bool ClientUnit::IsCanSelectable() const {
    return !Prototype().Scroll() && !IsDead() && IsVisible() && m_collider->IsEnabled();
}

}  // namespace zarn::view

#include "client/battle/flight/FlightEngines.h"

#include "client/art/Models.h"
#include "client/battle/flight/OrientationEngines.h"
#include "client/battle/logic/BattleTimeUtils.h"
#include "client/battle/map/ClientBattleMap.h"
#include "client/battle/stage/BattleStage.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "client/battle/units/UnitMoveEngine.h"
#include "platform/scene/BuiltInResources.h"

namespace zarn::view {

namespace {

/// It is off. The fog switches the unit's own children on and off, so it gets a holder.
SceneObject& AddEffect(Transform& parent, const std::string& name) {
    SceneObject& holder = SceneObject::Create(name, &parent);
    SceneObject& effect =
        SceneObject::Copy(*Live(BuiltInResources::Current().LoadTemplate("Battle/Flight/" + name)),
                          {.Parent = &holder.GetTransform()});
    effect.SetActive(false);
    return effect;
}

template <class Engine>
Engine& AddTransferEngine(SceneObject& object) {
    Engine& engine = object.AddComponent<Engine>();
    engine.PlayableObjects = {&AddEffect(object.GetTransform(), "Downwash")};
    return engine;
}

void AddBirthEngine(SceneObject& object) {
    auto& engine = AddTransferEngine<UnitHelicopterBirthEngine>(object);
    if (Transform* const rotor = art::FindJoint(object, "Rotor")) engine.Fan = &AddEffect(*rotor, "Fan");
}

}  // namespace

void AddFlightEngines(SceneObject& object, const UnitType& type) {
    const bool hasSpecialMode = type.States.Count() > 1;
    if (hasSpecialMode && type.States[0]->Vertical != type.States[1]->Vertical)
        object.AddComponent<UnitSpecToModeOrientationEngine>();
    if (type.Category != UnitCategoryEnum::AIRCRAFT) return;

    object.AddComponent<AirUnitMoveEngine>();
    object.AddComponent<UnitRollOrientationEngine>();
    if (!hasSpecialMode) return AddBirthEngine(object);
    AddTransferEngine<AirUnitSpecToModeEngine>(object);
    AddTransferEngine<AirUnitSpecFromModeEngine>(object);
}

using Transfer = AbstractAirUnitSpecTransferModeEngine;

void Transfer::OnCopied(const CopyMap& copies) {
    for (Live<SceneObject>& object : PlayableObjects) copies.Redirect(object);
}

void Transfer::Create() {
    AbstractUnitComponent::Create();
    Stop();
}

void Transfer::Destroy() {
    Stop();
    AbstractUnitComponent::Destroy();
}

void Transfer::Stop() {
    SetEnabled(false);
    SetPlaying(false);
}

void Transfer::SetPlaying(bool isPlaying) const {
    for (const Live<SceneObject>& object : PlayableObjects) object->SetActive(isPlaying);
}

float Transfer::StateAltitude() const {
    return BattleMap3DUtils::LogicSizeToWorldSize(m_owner->PrototypeState().Altitude);
}

float Transfer::SurfaceHeight() const {
    return BattleSurfaceUtils::GetHeightOnSurfaceFast(m_owner->Position());
}

void Transfer::TransferSpecMode(float targetAltitude, int delay, int duration) {
    m_originalAltitude = GetTransform().Position().y;
    m_targetAltitude = targetAltitude;
    m_startTick = BattleTimeUtils::Tick() + delay;
    m_finishTick = m_startTick + duration;
    SetEnabled(true);
}

void Transfer::OnLateUpdate() {
    if (!m_owner || !m_owner->IsExists() || m_owner->IsDead()) return Stop();
    if (BattleTimeUtils::Tick() < m_startTick) return;
    const float part =
        m_finishTick > m_startTick
            ? std::min(BattleTimeUtils::CalcSmoothDeltaTimeUnclamped(m_startTick, m_finishTick), 1.0f)
            : 1;
    Vector3 position = GetTransform().Position();
    position.y = Mix(m_originalAltitude, m_targetAltitude, part);
    GetTransform().SetPosition(position);
    m_owner->MoveEngine().OnTransformChanged();
    if (part < 1) return SetPlaying(true);
    Stop();
    TransferFinish();
}

void Transfer::TransferFinish() { m_owner->EventExecutor().Execute(&IUnitLiftable::ToTakeoff); }

void AirUnitSpecFromModeEngine::ToTrainingCompleted(ClientBuilding&) {
    TransferSpecMode(Height(), DelayAfterTrainingCompleted, m_owner->Prototype().TickFromSpec);
}

void UnitHelicopterBirthEngine::OnCopied(const CopyMap& copies) {
    Transfer::OnCopied(copies);
    copies.Redirect(Fan);
}

void UnitHelicopterBirthEngine::Destroy() {
    SetFanEnabled(false);
    Transfer::Destroy();
}

void UnitHelicopterBirthEngine::SetFanEnabled(bool enabled) const {
    if (Fan) Fan->SetActive(enabled);
}

void UnitHelicopterBirthEngine::ToTrainingCompleted(ClientBuilding&) {
    SetFanEnabled(true);
    const bool followsTerrain =
        ClientUnitHelper::IsTerrainFollowing(m_owner->Prototype(), m_owner->PrototypeState());
    TransferSpecMode(StateAltitude() + (followsTerrain ? SurfaceHeight() : 0), DelayAfterTrainingCompleted,
                     m_owner->Prototype().TickFromSpec);
}

void AirUnitMoveEngine::Create() {
    AbstractUnitComponent::Create();
    SetEnabled(false);
}

bool AirUnitMoveEngine::TestCameraVisible() {
    return Stage().Camera.IsWorldPointWithinScreen(GetTransform().Position());
}

bool AirUnitMoveEngine::TestVisible() { return m_owner->IsVisibleForUser() && TestCameraVisible(); }

void AirUnitMoveEngine::OnUpdate() {
    if (m_owner && m_owner->IsExists() && !m_owner->IsDead()) m_owner->SetCameraVisible(TestVisible());
}

}  // namespace zarn::view

#include "client/battle/units/UnitMoveEngine.h"

#include "client/battle/logic/BattleTimeUtils.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/map/BattleMap3DUtils.h"
#include "client/battle/units/ClientUnitHelper.h"
#include "core/geometry/Util3d.h"

namespace zarn::view {

namespace {

float EaseInOutSine(float part) { return (1 - std::cos(std::numbers::pi_v<float> * part)) / 2; }

}  // namespace

void UnitMoveEngine::Create() {
    AbstractUnitComponent::Create();
    OnTransformChanged();
    m_move = {};
    m_climb.reset();
    SetEnabled(false);
}

void UnitMoveEngine::Destroy() {
    SetEnabled(false);
    AbstractUnitComponent::Destroy();
}

void UnitMoveEngine::Initiate(ClientUnit& unit) {
    AbstractUnitComponent::Initiate(unit);
    SetEnabled(false);
}

void UnitMoveEngine::OnTransformChanged() { m_version = ClientBattleContext::NextVersion(); }

void UnitMoveEngine::MoveEngineStart(Vector3 targetPosition, Point2I targetCell, int lengthInTicks) {
    const int tick = BattleTimeUtils::Tick();
    if (IsEnabled()) MoveBreak(tick);
    if (lengthInTicks < 1) {
        HVLogger::Fail(fmt::format("UnitMoveEngine.MoveEngineStart::lengthInTicks = {} <= 0", lengthInTicks),
                       "UnitMoveEngine.MoveEngineStart::lengthInTicks <= 0");
    }

    ClientUnit& unit = *m_owner;
    const auto target =
        ClientUnitHelper::CalculatePosition(unit.Prototype(), unit.PrototypeState(), targetPosition);
    const bool tilts =
        target.Orientation && !Util3d::IsVectorEqual(*target.Orientation, unit.Orientation(), 0.001f);
    unit.StopRoutine(m_occupying);
    EnterTargetCell();  // of the move before, which may have ended on the border
    m_move = {.OriginalPosition = unit.Position(),
              .TargetPosition = target.Position,
              .OriginalOrientation = unit.Orientation(),
              .TargetOrientation = tilts ? target.Orientation : std::nullopt,
              .StartTicks = tick,
              .FinishTicks = tick + lengthInTicks,
              .TargetCell = targetCell,
              .HasYetToEnterCell = true};
    if (!IsEnabled()) {
        SetEnabled(true);
        OnUpdate();
    }
    unit.SetSurfaceLayer(target.SurfaceLayer);
}

void UnitMoveEngine::OnUpdate() {
    if (!m_owner) return;
    const float part = BattleTimeUtils::CalcSmoothDeltaTimeUnclamped(m_move.StartTicks, m_move.FinishTicks);
    if (part < 0) {
        HVLogger::Fail(fmt::format("UnitMoveEngine.Update::Invalid deltaTime ({:.4f})", part),
                       "UnitMoveEngine.Update::Invalid deltaTime");
    }
    DoMove(std::min(part, 1.0f));
    if (part >= 1) MoveEngineStop();
}

void UnitMoveEngine::DoMove(float part) {
    ClientUnit& unit = *m_owner;
    Vector3 position = Mix(m_move.OriginalPosition, m_move.TargetPosition, part);
    position.y = HeightAt(position);
    GetTransform().SetPosition(position);
    if (m_move.TargetOrientation)
        unit.SetBearing(Mix(m_move.OriginalOrientation, *m_move.TargetOrientation, part), unit.Angle());

    if (BattleMap3DUtils::CellUnderPoint(position) == m_move.TargetCell) EnterTargetCell();
    OnTransformChanged();
}

float UnitMoveEngine::HeightAt(Vector3 position) const {
    if (m_climb) {
        const bool isOver = BattleTimeUtils::Tick() >= m_climb->FinishTicks;
        const float part =
            isOver ? 1
                   : BattleTimeUtils::CalcSmoothDeltaTimeUnclamped(m_climb->StartTicks, m_climb->FinishTicks);
        const float altitude =
            Mix(float(m_climb->OriginalAltitude), float(m_climb->TargetAltitude), EaseInOutSine(part));
        return ClientUnitHelper::CalculateAltitude(position, altitude);
    }
    const ClientUnit& unit = *m_owner;
    const bool keepsHeight =
        ClientUnitHelper::IsAir(unit) &&
        (!ClientUnitHelper::IsTerrainFollowing(unit.Prototype(), unit.PrototypeState()) ||
         unit.Occupation() == UnitOccupationEnum::GROUND);
    return keepsHeight ? unit.Position().y : position.y;
}

void UnitMoveEngine::MoveBreak(int tick) {
    if (tick >= m_move.FinishTicks) return DoMove(1);
    const float part = float(tick - m_move.StartTicks) / (m_move.FinishTicks - m_move.StartTicks);
    if (part < 0) {
        HVLogger::Error(fmt::format("UnitMoveEngine.MoveBreak::Invalid deltaTime ({:.4f})", part),
                        "UnitMoveEngine.MoveBreak::Invalid deltaTime");
    }
    DoMove(std::max(part, 0.0f));
}

void UnitMoveEngine::MoveEngineStop() {
    // The unit itself waits for that, as this component rests now.
    if (m_move.HasYetToEnterCell) m_occupying = m_owner->StartRoutine(EnterTargetCellLater());
    SetEnabled(false);
}

// A unit that goes idle is in the middle of an event, and entering a cell may raise another.
Routine UnitMoveEngine::EnterTargetCellLater() {
    co_yield RoutineWait::NextFrame();
    if (m_owner && m_owner->IsExists()) EnterTargetCell();
}

void UnitMoveEngine::EnterTargetCell() {
    if (std::exchange(m_move.HasYetToEnterCell, false)) m_owner->SetCell(m_move.TargetCell);
}

void UnitMoveEngine::ToIdle() {
    if (!IsEnabled()) return;
    const bool hasYetToEnter = std::exchange(m_move.HasYetToEnterCell, false);
    MoveBreak(BattleTimeUtils::Tick() + 1);
    m_move.HasYetToEnterCell = hasYetToEnter;
    MoveEngineStop();
}

void UnitMoveEngine::MoveEngineTeleport(Vector3 targetPosition, Point2I targetCell, float angle) {
    ClientUnit& unit = *m_owner;
    unit.StopRoutine(m_occupying);
    m_move.HasYetToEnterCell = false;
    SetEnabled(false);
    unit.SetBearing(unit.Orientation(), Util3d::NormalizeAngle360(angle));
    GetTransform().SetPosition(
        ClientUnitHelper::CalculatePosition(unit.Prototype(), unit.PrototypeState(), targetPosition)
            .Position);
    unit.SetCell(targetCell);
    OnTransformChanged();
}

void UnitMoveEngine::MoveAltitudeStart(int altitude, int lengthInTicks) {
    const int tick = BattleTimeUtils::Tick();
    // A change of its mode may have lifted it meanwhile.
    const int height = BattleMap3DUtils::WorldSizeToLogicSize(GetTransform().Position().y);
    m_climb = {height, altitude, tick, tick + lengthInTicks};
}

}  // namespace zarn::view

#pragma once

#include "client/battle/entities/ComponentEvents.h"
#include "core/geometry/Points.h"

namespace zarn::view {

/// Lets a unit glide to where the simulation has sent it, over as many ticks as that takes. It runs only
/// while the unit moves.
class UnitMoveEngine final : public AbstractUnitComponent, public IUnitIdlingEngine {
 public:
    void MoveEngineStart(Vector3 targetPosition, Point2I targetCell, int lengthInTicks);
    void MoveEngineTeleport(Vector3 targetPosition, Point2I targetCell, float angle);
    /// In logic units. It climbs or sinks only while it moves.
    void MoveAltitudeStart(int altitude, int lengthInTicks);
    /// Puts the unit where the move has it at that tick.
    void MoveBreak(int tick);
    void MoveEngineStop();

    /// Grows whenever the unit moves or turns; whoever else does that to it says so.
    int Version() const { return m_version; }
    void OnTransformChanged();

    void Create() override;
    void Destroy() override;
    void Initiate(ClientUnit& unit) override;
    void ToIdle() override;

 private:
    struct Move {
        Vector3 OriginalPosition{0}, TargetPosition{0}, OriginalOrientation = kUp;
        std::optional<Vector3> TargetOrientation;
        int StartTicks = 0, FinishTicks = 0;
        Point2I TargetCell;
        bool HasYetToEnterCell = false;
    };
    struct Climb {
        int OriginalAltitude, TargetAltitude, StartTicks, FinishTicks;
    };

    void OnUpdate() override;
    void DoMove(float part);
    float HeightAt(Vector3 position) const;
    Routine EnterTargetCellLater();
    void EnterTargetCell();

    Move m_move;
    std::optional<Climb> m_climb;
    RoutineHandle m_occupying;  // of the target's cell, by a unit that has stopped at its border
    int m_version = 0;
};

}  // namespace zarn::view

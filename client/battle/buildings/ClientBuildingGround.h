#pragma once

#include "client/battle/entities/ClientEntity.h"
#include "client/battle/entities/ComponentEvents.h"

namespace zarn::inline battle {
struct BuildingLevelType;
struct BuildingType;
}  // namespace zarn::inline battle

namespace zarn::view {

class BuildingGroundAnimation;

ENUM(ClientBuildingGroundState, Start = 1, Wait, Loop, End, Destructed, Fade)

/// The scaffolding around a building that is built or upgraded. For the player's own order it may stand
/// before the building does.
class ClientBuildingGround final : public ClientEntity {
 public:
    void Initiate(ClientBattleSide& side, const BuildingType& prototype,
                  const BuildingLevelType& prototypeLevel);
    void Birth(ClientBuildingVisibleState visibleState, bool isUpgrade);
    /// It waits for the building of that order, but not for ever.
    void SetRequestId(int requestId);
    void SetBuilding(ClientBuilding& building);
    /// It is taken down, and then destroys its object.
    void Free();
    void ForcedReset();

    void SetProgress(float progress);
    void ProcessPause();
    void SetFogVisible(ClientBuildingVisibleState visibleState);

    ClientBattleSide& Side() const { return *m_side; }
    const BuildingType& Prototype() const { return *m_prototype; }
    ClientBuilding* Building() const { return m_building.Get(); }
    ClientBuildingGroundState State() const { return m_state; }
    bool IsDestructed() const { return m_state == ClientBuildingGroundState::Destructed; }
    bool IsShowAtLeastOnce() const { return m_isShowAtLeastOnce; }
    float Progress() const { return m_progress; }
    static constexpr float kProgressForBuildEnd = 1;
    std::string ToString() const override;

 private:
    void DoSetVisible(ClientBuildingVisibleState visibleState);
    void UpdateWorkState();
    void TranslateToLoop(bool isUpgrade);
    void FreeInternal();
    void ForgetRequest() const;
    Routine WaitForBuildStartAnimation(bool isUpgrade);
    Routine SetBuildingWaiter();
    Routine FreeAfter(Seconds time);

    BuildingGroundAnimation* m_animation = nullptr;
    ComponentEventExecutor m_eventExecutor;
    ClientBattleSide* m_side = nullptr;
    const BuildingType* m_prototype = nullptr;
    const BuildingLevelType* m_prototypeLevel = nullptr;
    Live<ClientBuilding> m_building;
    int m_requestId = 0;

    ClientBuildingGroundState m_state = ClientBuildingGroundState::Start;
    std::optional<ClientBuildingGroundWorkState> m_workState;
    ClientBuildingVisibleState m_visibleState = ClientBuildingVisibleState::Undefined;
    bool m_isShowAtLeastOnce = false, m_isPaused = false, m_readyToBuild = false;
    float m_progress = 0;
};

}  // namespace zarn::view

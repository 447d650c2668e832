/*
 * Picks the academy's missions out of the mission dictionary once that is ready, and filters them
 * by the player's progress on each request.
 */
#include "client/meta/academy/AcademyMissionsRepository.h"

namespace zarn::academy {

void AcademyMissionsRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_missions);
}

void AcademyMissionsRepository::OnDataReady() {
    // Emptied first, so that a further run does not add missions twice.
    m_academyMissions.Clear();
    for (const Ref<MissionDescription>& mission : m_missions->Missions()) {
        if (mission->BattleType->SinglePlayerMissionType == SinglePlayerMissionTypeEnum::ACADEMY)
            m_academyMissions.Add(mission);
    }
    // Comes last, so that whoever waits for readiness finds the full list.
    SetDataReady();
}

List<Ref<MissionDescription>> AcademyMissionsRepository::GetAvailableMissions() const {
    List<Ref<MissionDescription>> available{Present};
    for (const Ref<MissionDescription>& mission : m_academyMissions) {
        if (m_progress->IsMissionUnlocked(mission)) available.Add(mission);
    }
    return available;
}

}  // namespace zarn::academy

#include "client/data/leagues/ArenaTutorialRepository.h"

#include "client/app/sources/DictionaryDataSources.h"
#include "client/data/account/MissionsProgressRepository.h"

namespace zarn {

void ArenaTutorialRepository::Initialize() {
    auto& progress = m_progress->MissionsProgress();
    Subscriptions += progress.ObserveAdd().Subscribe(
        [this](const auto& added) { OnMissionProgressChanged(*added.Key, added.Value); });
    Subscriptions += progress.ObserveReplace().Subscribe(
        [this](const auto& replaced) { OnMissionProgressChanged(*replaced.Key, replaced.NewValue); });
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_missions, m_progress);
}

void ArenaTutorialRepository::OnDataReady() {
    const auto find = [this](int id) -> Ref<MissionDescription> {
        for (const Ref<MissionDescription>& mission : m_missions->Missions()) {
            if (mission->Id == id) return mission;
        }
        return nullptr;
    };
    m_light = find(TUTORIAL_LIGHT_ARENA_MISSION_ID);
    m_dark = find(TUTORIAL_DARK_ARENA_MISSION_ID);
    m_isTutorialFinished = IsMissionComplete(m_light) || IsMissionComplete(m_dark) ||
                           IsMissionComplete(find(TUTORIAL_LIGHT_ARENA_OLD_MISSION_ID));
    SetDataReady();
}

bool ArenaTutorialRepository::IsMissionComplete(const Ref<MissionDescription>& mission) const {
    return !mission || m_progress->GetMissionProgress(mission).value_or(0) > 0;
}

void ArenaTutorialRepository::OnMissionProgressChanged(const MissionDescription& mission, int progress) {
    const int id = mission.Id;
    if (progress > 0 && (id == TUTORIAL_LIGHT_ARENA_MISSION_ID || id == TUTORIAL_DARK_ARENA_MISSION_ID))
        m_isTutorialFinished = true;
}

}  // namespace zarn

/*
 * Keeps a map from missions to stars, in which being present means unlocked. It is rebuilt from
 * the account when that is ready, then changed by battle results and newly opened missions.
 */
#include "client/data/account/MissionsProgressRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountProgress.h"

namespace zarn {

void PersistentMissionsProgressRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnAccountReady(); }, Cts.Token(), m_account);
}

void PersistentMissionsProgressRepository::OnAccountReady() {
    // Without this, missions of a previously loaded account would stay unlocked.
    m_missionsProgress.Clear();
    for (const auto& [mission, stars] : m_account->Account()->Missions->PveMissionsResult)
        m_missionsProgress.Add(mission, stars);
    SetDataReady();
}

std::optional<int> PersistentMissionsProgressRepository::GetMissionProgress(const Mission& mission) const {
    const int* const stars = m_missionsProgress.Find(mission);
    return stars ? std::optional(*stars) : std::nullopt;
}

void PersistentMissionsProgressRepository::SetMissionProgress(const Mission& mission, int starAmount) {
    const std::optional<int> before = GetMissionProgress(mission);
    // With 3 stars stored, a result of 2 leaves 3 for a survival mission but stores 2 for any
    // other. A first result is stored as it is.
    const bool keepsBest =
        before && mission->BattleType->SinglePlayerMissionType == SinglePlayerMissionTypeEnum::SURVIVAL;
    m_missionsProgress.Set(mission, keepsBest ? std::max(*before, starAmount) : starAmount);
}

void PersistentMissionsProgressRepository::SetMissionsAvailable(const List<Mission>& missions) {
    for (const Mission& mission : missions) {
        // Missions already present are skipped, so that opening them again does not set their
        // stars back to 0.
        if (!IsMissionUnlocked(mission)) m_missionsProgress.Add(mission, 0);
    }
}

}  // namespace zarn

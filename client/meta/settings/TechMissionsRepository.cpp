/*
 * Picks the technical missions out of the mission data whenever it arrives and keeps them in a
 * dictionary, where they are found by faction and type.
 */
#include "client/meta/settings/TechMissionsRepository.h"

#include "client/app/sources/DictionaryDataSources.h"
#include "core/text/ToText.h"

namespace zarn::settings {

void TechMissionsRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m_missions);
}

void TechMissionsRepository::OnDataReady() {
    m_missionsDictionary.clear();
    try {
        for (const Ref<MissionDescription>& mission : m_missions->Missions()) {
            const SinglePlayerMissionTypeEnum type = mission->BattleType->SinglePlayerMissionType;
            // There is one technical type, so each faction has room for one mission. try_emplace
            // reports a second, and the throw skips SetDataReady().
            if (IsMissionTechnical(type) &&
                !m_missionsDictionary.try_emplace({mission->FactionEnum, type}, mission).second)
                throw ArgumentException("A faction has two of them");
        }
        SetDataReady();
    } catch (...) {
        HVLogger::Exception("There was an error with finding test fps missions.", std::current_exception());
    }
}

const Ref<MissionDescription>& TechMissionsRepository::GetMissionByTypeAndFaction(
    SinglePlayerMissionTypeEnum type, FactionEnum faction) const {
    ThrowIfDataNotReady();
    const auto found = m_missionsDictionary.find({faction, type});
    if (found == m_missionsDictionary.end())
        throw HVKeyNotFoundException("The key is not found in the dictionary", faction);
    // The reference points into the dictionary, which OnDataReady() clears when data arrives
    // again, so it should not be kept.
    return found->second;
}

}  // namespace zarn::settings

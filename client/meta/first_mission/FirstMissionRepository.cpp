#include "client/meta/first_mission/FirstMissionRepository.h"

namespace zarn::first_mission {

FirstMissionRepository::FirstMissionRepository(
    std::shared_ptr<campaign::CampaignMapRepository> campaign,
    std::shared_ptr<PersistentMainReadyToActModel> readyToAct, std::shared_ptr<ClientPrefs> prefs,
    std::shared_ptr<PersistentMissionsProgressRepository> progress,
    std::shared_ptr<PersistentClientFeatureToggleRepository> toggles)
    : m_campaignMapRepository(std::move(campaign)),
      m_mainReadyToActModel(std::move(readyToAct)),
      m_clientPrefsService(std::move(prefs)),
      m_missionsProgressRepository(std::move(progress)),
      m_clientFeatureToggleRepository(std::move(toggles)) {}

void FirstMissionRepository::Initialize() {
    const auto becomeReady = [this] {
        if (!IsReady()) SetDataReady();
    };
    SubscribeToAllDataReady(becomeReady, Cts.Token(), m_mainReadyToActModel, m_missionsProgressRepository,
                            m_campaignMapRepository);
}

Ref<MissionDescription> FirstMissionRepository::FindFirstMissionDescription() const {
    const auto failure = [](const char* message) {
        return HVException(message, {{CEParamNameS::Faction, FactionEnum::LIGHT}});
    };
    const List<Ref<Chapter>>* const chapters =
        m_campaignMapRepository->AvailableChaptersByFaction().Find(FactionEnum::LIGHT);
    if (!chapters)
        throw failure("FirstMissionRepository.FindFirstMissionDescription. Cant find available chapters");
    if (chapters->IsEmpty())
        throw failure("FirstMissionRepository.FindFirstMissionDescription. Chapters list is empty");
    const List<Ref<MissionDescription>>& missions = (*chapters)[0]->Missions;
    if (missions.IsEmpty())
        throw failure(
            "FirstMissionRepository.FindFirstMissionDescription. Missions list in first chapter is empty");
    return missions[0];
}

bool FirstMissionRepository::CanStartFirstMission(const Ref<MissionDescription>& mission) const {
    ThrowIfDataNotReady();
    constexpr auto kToggle = ClientFeatureToggleTypes::DisableFirstMissionAutoRun;
    if (m_clientFeatureToggleRepository->IsFeatureEnabled(kToggle)) {
        HVLogger::InfoFmt("{0}::{1} false. Reason - FT {2} is disabled", ShortTypeName(),
                          "CanStartFirstMission", kToggle);
    } else if (m_clientPrefsService->GetKey(PrefKeysB::FirstMissionStarted, false)) {
        HVLogger::Info(
            "FirstMissionRepository::CanStartFirstMission false. Reason - first mission was started");
    } else if (m_missionsProgressRepository->GetMissionProgress(mission).value_or(0) != 0) {
        HVLogger::Info(
            "FirstMissionRepository::CanStartFirstMission false. Reason - first mission completed");
    } else {
        return true;
    }
    return false;
}

void FirstMissionRepository::SetFirstMissionStarted() const {
    m_clientPrefsService->SetKey(PrefKeysB::FirstMissionStarted, true);
    m_clientPrefsService->Save();
}

}  // namespace zarn::first_mission

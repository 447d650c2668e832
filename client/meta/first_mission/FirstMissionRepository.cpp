/*
 * Finds the mission a new player starts with and decides whether it may start by itself. Questions
 * about starting are allowed only after the campaign, the progress and the permission to act have
 * arrived. Asking does not mark the mission as started; the caller does that with
 * SetFirstMissionStarted.
 */
#include "client/meta/first_mission/FirstMissionRepository.h"
#include "client/app/ParamNames.h"

namespace zarn::first_mission {

void FirstMissionRepository::Initialize() {
    const auto becomeReady = [this] {
        // Keeps the data from being declared ready twice if the sources report again.
        if (!IsReady()) SetDataReady();
    };
    SubscribeToAllDataReady(becomeReady, Cts.Token(), m.ReadyToAct, m.Progress, m.Campaign);
}

// Takes the first mission of the first light chapter, and has a separate message for each thing
// that can be absent: the faction's entry, its chapters, the chapter's missions.
Ref<MissionDescription> FirstMissionRepository::FindFirstMissionDescription() const {
    const auto failure = [](const char* message) {
        return HVException(message, {{CEParamNameS::Faction, FactionEnum::LIGHT}});
    };
    const List<Ref<Chapter>>* const chapters =
        m.Campaign->AvailableChaptersByFaction().Find(FactionEnum::LIGHT);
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
    if (m.Toggles->IsFeatureEnabled(kToggle)) {
        HVLogger::InfoFmt("{0}::{1} false. Reason - FT {2} is disabled", ShortTypeName(),
                          "CanStartFirstMission", kToggle);
    } else if (m.Prefs->GetKey(PrefKeysB::FirstMissionStarted, false)) {
        // A mission without an entry counts as 0, not yet won; another value, such as 1, rules it
        // out.
        HVLogger::Info(
            "FirstMissionRepository::CanStartFirstMission false. Reason - first mission was started");
    } else if (m.Progress->GetMissionProgress(mission).value_or(0) != 0) {
        HVLogger::Info(
            "FirstMissionRepository::CanStartFirstMission false. Reason - first mission completed");
    } else {
        return true;
    }
    return false;
}

void FirstMissionRepository::SetFirstMissionStarted() const {
    m.Prefs->SetKey(PrefKeysB::FirstMissionStarted, true);
    // Saved at once, so that the mark does not depend on a later save.
    m.Prefs->Save();
}

}  // namespace zarn::first_mission

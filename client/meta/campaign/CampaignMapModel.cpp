/*
 * Holds the selected chapter and mission and offers several ways to choose them: by index, by
 * mission id, or the furthest the player has come. Whole selections go through Select, so chapter
 * and mission stay a pair; picking a mission by index keeps the chapter and therefore needs one to
 * be selected.
 */
#include "client/meta/campaign/CampaignMapModel.h"

#include "core/collections/ListUtils.h"

namespace zarn::campaign {

void CampaignMapModel::Initialize() {
    const auto begin = [this] {
        // The selection is made before the model reports that it is ready, so whoever waits for it
        // finds a chapter.
        SetSelectedChapterByIndex(0, FactionEnum::LIGHT);
        SetDataReady();
    };
    SubscribeToAllDataReady(begin, Cts.Token(), m_chapters);
}

int CampaignMapModel::GetSelectedChapterIndex() const {
    const auto* chapters =
        m_chapters->AvailableChaptersByFaction().Find(m_factions->SelectedFaction().Value());
    return chapters ? chapters->IndexOf(m_selectedChapter.Value()) : CampaignMapRepository::kNone;
}

void CampaignMapModel::SetSelectionByMissionId(int missionId) {
    for (const auto& [faction, chapters] : m_chapters->AvailableChaptersByFaction()) {
        for (const Ref<Chapter>& chapter : chapters) {
            for (const Ref<MissionDescription>& mission : chapter->Missions) {
                // Leaves all three loops at the first match. The selected faction stays as it was,
                // so after a mission of the other faction GetSelectedChapterIndex gives -1.
                if (mission->Id == missionId) return Select(chapter, mission);
            }
        }
    }
    throw ArgumentException(fmt::format("No chapter has the mission {}", missionId));
}

void CampaignMapModel::SetSelectedMissionByIndex(int missionOrder) {
    m_selectedMission = GetValueEx(m_selectedChapter.Value()->Missions, missionOrder);
}

void CampaignMapModel::SetSelectedChapterByIndex(int chapterOrder, FactionEnum faction) {
    const Ref<Chapter> chapter = GetValueEx(m_chapters->AvailableChaptersByFaction()[faction], chapterOrder);
    Select(chapter, m_chapters->GetLatestAvailableMission(*chapter));
}

void CampaignMapModel::SelectLastAvailableChapterAndMission() {
    const Ref<Chapter> chapter = m_chapters->GetLatestAvailableChapter(m_factions->SelectedFaction().Value());
    // Without a chapter both become null, so no mission of a former chapter stays selected.
    Select(chapter, chapter ? m_chapters->GetLatestAvailableMission(*chapter) : nullptr);
}

void CampaignMapModel::Select(const Ref<Chapter>& chapter, const Ref<MissionDescription>& mission) {
    m_selectedChapter = chapter;
    m_selectedMission = mission;
}

}  // namespace zarn::campaign

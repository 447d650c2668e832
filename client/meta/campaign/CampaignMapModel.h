#pragma once
#include "client/meta/campaign/CampaignMapRepository.h"

namespace zarn::campaign {

/// What the campaign screen shows: a chapter, and one of its missions. There may be neither.
class CampaignMapModel final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    CampaignMapModel(std::shared_ptr<CampaignMapRepository> chapters,
                     std::shared_ptr<PersistentSelectedFactionRepository> factions)
        : m_chapters(std::move(chapters)), m_factions(std::move(factions)) {}
    void Initialize() override;

    IReadOnlyReactiveProperty<Ref<Chapter>>& SelectedChapter() const { return m_selectedChapter; }
    IReadOnlyReactiveProperty<Ref<MissionDescription>>& SelectedMission() const { return m_selectedMission; }
    /// Among those of the selected faction; -1 for none of them.
    int GetSelectedChapterIndex() const;

    /// Whichever faction's it is. Throws ArgumentException where no chapter has it.
    void SetSelectionByMissionId(int missionId);
    void SetSelectedMissionByIndex(int missionOrder);
    void SetSelectedChapterByIndex(int chapterOrder, FactionEnum faction);
    /// Of the selected faction.
    void SelectLastAvailableChapterAndMission();

 private:
    /// Whoever follows the chapter hears of it while the former mission is still selected.
    void Select(const Ref<Chapter>& chapter, const Ref<MissionDescription>& mission);

    const std::shared_ptr<CampaignMapRepository> m_chapters;
    const std::shared_ptr<PersistentSelectedFactionRepository> m_factions;
    ReactiveProperty<Ref<Chapter>> m_selectedChapter;
    ReactiveProperty<Ref<MissionDescription>> m_selectedMission;
};

}  // namespace zarn::campaign

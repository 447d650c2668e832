#pragma once
#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/DictionaryDataSources.h"
#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/MissionsProgressRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/account/SelectedFactionRepository.h"

namespace zarn::campaign {

ENUM(ChapterAvailabilityStatus, Unlocked, LockedByChaptersProgress, LockedByLeaguesProgress)

/// The chapters of both factions, and how far they are open to the player. A chapter's index is its place
/// among those of its faction; where no faction is named, it is the selected one, and the rating is always
/// that one's.
class CampaignMapRepository final : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    static constexpr int kNone = -1;
    struct Place {
        int ChapterIndex = kNone, MissionIndex = kNone;
        friend bool operator==(const Place&, const Place&) = default;
    };

    struct Needs {
        std::shared_ptr<PersistentMissionsProgressRepository> Progress;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<MetaDictionaryDataSource> Divisions;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<MissionDictionaryDataSource> Missions;
        std::shared_ptr<PersistentLeaguesRepository> Leagues;
    };

    explicit CampaignMapRepository(Needs needs) : m(std::move(needs)) {}
    void Initialize() override;

    const Map<FactionEnum, List<Ref<Chapter>>>& AvailableChaptersByFaction() const {
        return m_availableChaptersByFaction;
    }
    ChapterAvailabilityStatus GetChapterAvailabilityStatus(const Chapter& chapter) const;
    ChapterAvailabilityStatus GetChapterAvailabilityStatus(int chapterOrder) const;
    Ref<Division> GetChapterRequiredDivision(FactionEnum faction, int chapterOrder) const;

    /// The last of the open ones that follow the first without a gap. Null for none.
    Ref<Chapter> GetLatestAvailableChapter(FactionEnum faction) const;
    /// The first open one that is not won, or else the last open one. Null for none.
    Ref<MissionDescription> GetLatestAvailableMission(const Chapter& chapter) const;
    int FindPreviousAvailableChapterIndex(int currentChapterIndex) const {
        return FindOpenChapter(currentChapterIndex, -1);
    }
    int FindNextAvailableChapterIndex(int currentChapterIndex) const {
        return FindOpenChapter(currentChapterIndex, 1);
    }

    Place GetLatestCompletedChapterAndMissionOrder(FactionEnum faction) const;
    Place GetChapterAndMissionNumberById(int chapterId, int missionId, FactionEnum faction) const;

 private:
    void OnDataReady();
    bool IsOffered(const Chapter& chapter) const;
    const List<Ref<Chapter>>& ChaptersOf(FactionEnum faction) const;
    FactionEnum SelectedFaction() const { return m.Factions->SelectedFaction().Value(); }
    Ref<Division> DivisionFor(const Chapter& chapter) const;
    bool IsOpen(const Chapter& chapter) const {
        return GetChapterAvailabilityStatus(chapter) == ChapterAvailabilityStatus::Unlocked;
    }
    int FindOpenChapter(int from, int step) const;

    const Needs m;
    Map<FactionEnum, List<Ref<Chapter>>> m_availableChaptersByFaction;
};

namespace CampaignMapUtils {

std::optional<int> GetMissionOrderInChapterFromDescription(const Chapter& chapter,
                                                           const Ref<MissionDescription>& mission);

}  // namespace CampaignMapUtils
}  // namespace zarn::campaign

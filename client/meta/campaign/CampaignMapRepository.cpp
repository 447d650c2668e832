/*
 * Sorts the chapters by faction and order and tells how far the player may go in them. OnDataReady
 * builds the lists once account, features, progress and missions are there. The queries read
 * rating and progress at the moment of the call, so a change in either needs no new lists. Whether
 * a chapter is open is decided in GetChapterAvailabilityStatus, which the searches for the latest,
 * next and previous chapter share through IsOpen.
 */
#include "client/meta/campaign/CampaignMapRepository.h"

#include "shared/protocol/account/League.h"
#include "shared/wire/records/ProxyEntity.h"

namespace zarn::campaign {
namespace {

template <class T>
int LastIndexOfId(const List<Ref<T>>& entities, int id) {
    // An empty list starts at -1 and skips the loop, so "not found" comes out as -1, the same as
    // kNone. Of two equal ids the later one is found.
    int index = entities.Count() - 1;
    while (index >= 0 && entities[index]->Id != id) --index;
    return index;
}

}  // namespace

void CampaignMapRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m.Account, m.Features, m.Progress,
                            m.Missions);
}

void CampaignMapRepository::OnDataReady() {
    // Both factions are there from the start, so each gets a list even without chapters. The inner
    // map sorts by order: chapters that arrive with the orders 1, 3, 2 get the indexes 0, 2, 1.
    std::map<FactionEnum, std::map<int, Ref<Chapter>>> byOrder{{FactionEnum::LIGHT, {}},
                                                               {FactionEnum::DARK, {}}};
    for (const Ref<Chapter>& chapter : m.Missions->Chapters()) {
        // Skipped before the checks, so a chapter that is not offered cannot clash with the order
        // of one that is.
        if (!IsOffered(*chapter)) continue;
        if (!byOrder.contains(chapter->FactionEnum))
            throw ArgumentOutOfRangeException("FactionEnum: Invalid faction");
        // emplace keeps the first entry and reports false for a second with the same order, which
        // would leave its index undecided.
        if (!byOrder[chapter->FactionEnum].emplace(chapter->Order, chapter).second)
            throw ArgumentException(fmt::format("Two chapters have the order {}", chapter->Order));
    }
    // The old lists go only after the loop above has accepted the new chapters; if it throws, they
    // stay as they were.
    m_availableChaptersByFaction.Clear();
    for (const auto& [faction, chapters] : byOrder) {
        List<Ref<Chapter>>& list = m_availableChaptersByFaction.Add(faction, List<Ref<Chapter>>{Present});
        for (const auto& [order, chapter] : chapters) list.Add(chapter);
    }
    SetDataReady();
}

bool CampaignMapRepository::IsOffered(const Chapter& chapter) const {
    if (chapter.Availability == ChapterAvailability::TESTER)
        return m.Features->IsFeatureEnabled(CommonFeature::CHEATS);
    return chapter.Availability == ChapterAvailability::NORMAL;
}

const List<Ref<Chapter>>& CampaignMapRepository::ChaptersOf(FactionEnum faction) const {
    // Static, so the returned reference stays valid for a faction that has no list, as is the case
    // before the data is ready.
    static const List<Ref<Chapter>> kNoChapters;
    const List<Ref<Chapter>>* const chapters = m_availableChaptersByFaction.Find(faction);
    return chapters ? *chapters : kNoChapters;
}

Ref<Division> CampaignMapRepository::DivisionFor(const Chapter& chapter) const {
    return m.Divisions->DivisionsDictionary()[chapter.DivisionProxy->EntityId];
}

Ref<Division> CampaignMapRepository::GetChapterRequiredDivision(FactionEnum faction, int chapterOrder) const {
    return DivisionFor(*ChaptersOf(faction)[chapterOrder]);
}

ChapterAvailabilityStatus CampaignMapRepository::GetChapterAvailabilityStatus(const Chapter& chapter) const {
    using enum ChapterAvailabilityStatus;
    const auto& rating =
        SelectedFaction() == FactionEnum::LIGHT ? m.Leagues->LightRating() : m.Leagues->DarkRating();
    // Reaching the division's rating is enough: where it is 200, 199 is locked and 200 is not. The
    // rating is checked first, so it is the reason given when the missions are locked too.
    if (rating.Value() < DivisionFor(chapter)->Rating) return LockedByLeaguesProgress;
    // The check for an empty list has to come first, as the first mission is read right after it.
    const bool isOpen = !chapter.Missions.IsEmpty() && m.Progress->IsMissionUnlocked(chapter.Missions[0]);
    return isOpen ? Unlocked : LockedByChaptersProgress;
}

ChapterAvailabilityStatus CampaignMapRepository::GetChapterAvailabilityStatus(int chapterOrder) const {
    return GetChapterAvailabilityStatus(*ChaptersOf(SelectedFaction())[chapterOrder]);
}

Ref<Chapter> CampaignMapRepository::GetLatestAvailableChapter(FactionEnum faction) const {
    const List<Ref<Chapter>>& chapters = ChaptersOf(faction);
    if (chapters.IsEmpty() || (chapters.Count() == 1 && !IsOpen(*chapters[0]))) return nullptr;
    int next = 1;
    // A locked chapter ends the run, whatever follows it. With the first and third open and the
    // second locked, next stays 1 and the first is returned; once the second opens, next reaches 3
    // and the third is. A testers' chapter ends the run even when open.
    while (next < chapters.Count() && chapters[next]->Availability != ChapterAvailability::TESTER &&
           IsOpen(*chapters[next]))
        ++next;
    return chapters[next - 1];
}

Ref<MissionDescription> CampaignMapRepository::GetLatestAvailableMission(const Chapter& chapter) const {
    Ref<MissionDescription> latest;
    for (const Ref<MissionDescription>& mission : chapter.Missions) {
        const std::optional<int> stars = m.Progress->GetMissionProgress(mission);
        // Progress without a value means a mission that is not open, and it does not equal 0.
        // Stars of 3, 0, none give the second mission at once; 3, 2, none give the second as the
        // last one seen.
        if (stars == 0) return mission;
        if (stars) latest = mission;
    }
    return latest;
}

int CampaignMapRepository::FindOpenChapter(int from, int step) const {
    const List<Ref<Chapter>>& chapters = ChaptersOf(SelectedFaction());
    // Starts beside the given index and steps over locked chapters: from 0 with step 1, a locked 1
    // and an open 2 give 2.
    for (int index = from + step; index >= 0 && index < chapters.Count(); index += step) {
        if (IsOpen(*chapters[index])) return index;
    }
    return kNone;
}

CampaignMapRepository::Place CampaignMapRepository::GetLatestCompletedChapterAndMissionOrder(
    FactionEnum faction) const {
    const List<Ref<Chapter>>& chapters = ChaptersOf(faction);
    for (int chapter = chapters.Count() - 1; chapter >= 0; --chapter) {
        const List<Ref<MissionDescription>>& missions = chapters[chapter]->Missions;
        for (int mission = missions.Count() - 1; mission >= 0; --mission) {
            // A missing value is less than 0 to std::optional, so closed missions fail here just
            // as those with no stars do. The chapter need not be open now: what was won still
            // counts.
            if (m.Progress->GetMissionProgress(missions[mission]) > 0) return {chapter, mission};
        }
    }
    return {};
}

CampaignMapRepository::Place CampaignMapRepository::GetChapterAndMissionNumberById(
    int chapterId, int missionId, FactionEnum faction) const {
    const List<Ref<Chapter>>& chapters = ChaptersOf(faction);
    const int chapter = LastIndexOfId(chapters, chapterId);
    // A known chapter with an unknown mission keeps its index and gets -1 for the mission; an
    // unknown chapter leaves both at -1.
    return chapter == kNone ? Place{} : Place{chapter, LastIndexOfId(chapters[chapter]->Missions, missionId)};
}

std::optional<int> CampaignMapUtils::GetMissionOrderInChapterFromDescription(
    const Chapter& chapter, const Ref<MissionDescription>& mission) {
    for (int index = 0; index < chapter.Missions.Count(); ++index) {
        if (chapter.Missions[index] == mission) return index;
    }
    return std::nullopt;
}

}  // namespace zarn::campaign

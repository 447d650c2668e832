/*
 * Checks which chapters and missions are open as stars, rating and availability change. A test
 * first shapes the chapters, then logs on, which lets the repository build its lists, and after
 * that changes stars and rating at the client. The queries have to follow those changes without
 * another log-on.
 */
#include <gtest/gtest.h>

#include "client/data/testing/TestAppWithData.h"
#include "client/meta/campaign/CampaignMapRepository.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/missions/BattleType.h"
#include "shared/wire/records/ProxyEntity.h"

namespace zarn::campaign {
namespace {

using enum ChapterAvailabilityStatus;
using Place = CampaignMapRepository::Place;

constexpr FactionEnum kLight = FactionEnum::LIGHT;
// The tests use 199 and 200 to stand on either side of the second division's limit.
constexpr int kFirstDivision = 1, kSecondDivision = 2, kRatingOfSecondDivision = 200;

class CampaignMapTest : public testing::Test {
 protected:
    CampaignMapTest() {
        m_app.Services.BindInterfacesAndSelfTo<CampaignMapRepository>();
        // The first chapter is our own, and the tests add the others.
        while (m_app.Missions->Chapters.Count() > 1) m_app.Missions->Chapters.RemoveAt(1);
    }

    /// Its id is ten times its order, and those of its two missions follow.
    Ref<Chapter> AddChapter(int order, int divisionId) {
        const auto chapter = m_app.Missions->Chapters.Add(New<Chapter>());
        chapter->Id = 10 * order;
        chapter->Order = order;
        chapter->FactionEnum = kLight;
        chapter->Availability = ChapterAvailability::NORMAL;
        chapter->DivisionProxy = New<ProxyEntity>(Division::Record.Id, divisionId);
        for (const int number : {1, 2}) {
            const auto mission = chapter->Missions.Add(New<MissionDescription>());
            mission->Id = chapter->Id + number;
            mission->BattleType = New<BattleType>();
        }
        // The caller shares the chapter with the app's content and can still change it until
        // LogOn.
        return chapter;
    }
    CampaignMapRepository& LogOn() {
        // Chapters and their availability have to be settled before this, since the repository
        // sorts and filters them when the data arrives.
        m_app.LogOn();
        return m_app.Get<CampaignMapRepository>();
    }
    void SetStars(const Ref<MissionDescription>& mission, int stars) {
        m_app.Get<PersistentMissionsProgressRepository>().SetMissionProgress(mission, stars);
    }

    /// As the server tells it after a battle.
    void SetRating(int rating) {
        const SetAccountRating news(kLight, m_app.Profile->Account->AccountLightFactionInfo);
        news.FactionInfo->Rating = rating;
        m_app.Get<PersistentLeaguesRepository>().SetAccountRating(news);
    }

    TestAppWithData m_app;
};

TEST_F(CampaignMapTest, OurOwnChapterIsOpenToANewPlayerWhoGoesOnWhereTheyHaveNoStars) {
    const CampaignMapRepository& campaign = LogOn();
    EXPECT_EQ(campaign.GetChapterAvailabilityStatus(0), Unlocked);
    EXPECT_EQ(campaign.GetChapterRequiredDivision(kLight, 0)->Id, kFirstDivision);
    // The dark faction has no chapters here, and that gives null, not an exception.
    EXPECT_FALSE(campaign.GetLatestAvailableChapter(FactionEnum::DARK));
    const Chapter& chapter = *campaign.GetLatestAvailableChapter(kLight);
    EXPECT_EQ(campaign.GetLatestCompletedChapterAndMissionOrder(kLight), Place());

    SetStars(chapter.Missions[0], 3);
    // The second mission has no progress yet, so the won one is the last open one and is returned.
    EXPECT_EQ(campaign.GetLatestAvailableMission(chapter), chapter.Missions[0]);
    // Zero stars mean open but not won: the mission becomes the one to play next, yet the last
    // completed place below stays at the first.
    SetStars(chapter.Missions[1], 0);
    EXPECT_EQ(campaign.GetLatestAvailableMission(chapter), chapter.Missions[1]);
    EXPECT_EQ(campaign.GetLatestCompletedChapterAndMissionOrder(kLight), Place(0, 0));
}

TEST_F(CampaignMapTest, AChapterNeedsItsDivisionAndItsFirstMission) {
    // The third is added before the second, so the index 2 found for it below shows that the order
    // decides and not the time of adding.
    const Ref<Chapter> third = AddChapter(3, kFirstDivision), second = AddChapter(2, kSecondDivision);
    const CampaignMapRepository& campaign = LogOn();
    EXPECT_EQ(campaign.GetChapterAndMissionNumberById(30, 32, kLight), Place(2, 1));
    // Mission 32 exists, but without a chapter 40 it is not looked for, and both indexes stay at
    // -1.
    EXPECT_EQ(campaign.GetChapterAndMissionNumberById(40, 32, kLight), Place());
    EXPECT_EQ(campaign.GetChapterAvailabilityStatus(*third), LockedByChaptersProgress);
    EXPECT_FALSE(campaign.GetLatestAvailableMission(*third));

    SetStars(second->Missions[0], 1);
    SetStars(third->Missions[0], 0);
    SetRating(kRatingOfSecondDivision - 1);
    EXPECT_EQ(campaign.GetChapterAvailabilityStatus(*second), LockedByLeaguesProgress);
    // The second chapter, at index 1, has its first mission open but lacks one point of rating, so
    // the search steps over it.
    EXPECT_EQ(campaign.FindNextAvailableChapterIndex(0), 2);
    EXPECT_EQ(campaign.FindNextAvailableChapterIndex(2), -1);
    EXPECT_EQ(campaign.FindPreviousAvailableChapterIndex(2), 0);
    // The third is open too, but the locked second interrupts the run, so the first is the latest.
    EXPECT_EQ(campaign.GetLatestAvailableChapter(kLight)->Order, 1);
    // The second chapter's star counts though the chapter is locked, while the third's zero stars
    // do not.
    EXPECT_EQ(campaign.GetLatestCompletedChapterAndMissionOrder(kLight), Place(1, 0)) << "what is won counts";

    SetRating(kRatingOfSecondDivision);
    // With the one missing point the second chapter opens, the gap closes and the run reaches the
    // third.
    EXPECT_EQ(campaign.GetLatestAvailableChapter(kLight), third);
    EXPECT_EQ(campaign.GetLatestCompletedChapterAndMissionOrder(kLight), Place(1, 0));
}

TEST_F(CampaignMapTest, AChapterThatIsStillToComeHasNoMissions) {
    // Without missions there is no first one to ask about, and the status must come out as locked
    // by progress.
    AddChapter(2, kFirstDivision)->Missions.Clear();
    const CampaignMapRepository& campaign = LogOn();
    EXPECT_EQ(campaign.GetChapterAvailabilityStatus(1), LockedByChaptersProgress);
    EXPECT_EQ(campaign.GetLatestAvailableChapter(kLight)->Order, 1);
}

TEST_F(CampaignMapTest, AChapterForTestersIsNeverTheLatestAndOneWithoutAvailabilityIsNotThere) {
    const Ref<Chapter> trial = AddChapter(2, kFirstDivision);
    trial->Availability = ChapterAvailability::TESTER;
    // An empty value is neither NORMAL nor TESTER, so this chapter is left out and the count below
    // is 2: our own and the trial one.
    AddChapter(3, kFirstDivision)->Availability = {};
    // Set before the log-on, because whether testers' chapters are offered is decided when the
    // lists are built.
    m_app.MainServer.Game.HasTesters = true;
    const CampaignMapRepository& campaign = LogOn();
    SetStars(trial->Missions[0], 0);
    EXPECT_EQ(campaign.AvailableChaptersByFaction()[kLight].Count(), 2);
    EXPECT_EQ(campaign.GetChapterAvailabilityStatus(1), Unlocked);
    // The trial chapter is open, as the line above shows, but its availability alone ends the run
    // before it.
    EXPECT_EQ(campaign.GetLatestAvailableChapter(kLight)->Order, 1);
}

}  // namespace
}  // namespace zarn::campaign

#include "client/app/testing/TestApp.h"
#include "client/gui/layers/OrderedWindowAbstract.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/lobby/common/LobbyRepository.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/meta/lobby/matching/MatchingNotifyRepository.h"
#include "client/meta/testing/TestHours.h"
#include "core/testing/TestLog.h"
#include "core/time/DateText.h"
#include "platform/scene/FindNearest.h"
#include "platform/ui/text/TextLabel.h"

namespace zarn::lobby {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr ModeInfo kTeams{MultiplayerMissionTypeEnum::PVP, MissionPlayersConfigEnum::C2x2};

class KeptRemindersTest : public testing::Test, public ITimeSource {
 protected:
    DateTime GetDateTimeNow() const override { return *ParseIsoDate("2026-05-01T" + Clock); }
    static DateTime At(const std::string& clock) { return *ParseIsoDate("2026-05-01T" + clock); }

    /// The reminders of another scene, after `use` has done something with them.
    std::string StoredAfter(const std::function<void(MatchingNotifyRepository&)>& use) {
        MatchingNotifyRepository reminders(m_app.Services.Resolve<ClientPrefs>(),
                                           {std::shared_ptr<ITimeSource>(), this});
        reminders.Initialize();
        EXPECT_TRUE(reminders.IsReady());
        use(reminders);
        reminders.Dispose();
        return m_app.Get<ClientPrefs>().GetKey(PrefKeysS::CachedScheduledMatchingNotify);
    }

    std::string Clock = "10:00:00Z";
    TestLog m_log;
    TestApp m_app;
};

TEST_F(KeptRemindersTest, OnlyThoseThatAreStillToComeAreKept) {
    StoredAfter([this](MatchingNotifyRepository& reminders) {
        reminders.Schedule(kTeams, At("10:30:00Z"));
        reminders.Schedule(7, At("10:20:00Z"));
        reminders.Schedule(8, At("10:10:00Z"));
        reminders.Schedule(kTeams, At("10:50:00Z"));
        EXPECT_THAT(m_log.Entries, Contains(HasSubstr("Tried to scheduled for mode twice")));
        reminders.Schedule(7, At("10:50:00Z"));
        EXPECT_THAT(m_log.Entries, Contains(HasSubstr("Tried to scheduled for competition twice")));
    });
    Clock = "10:10:00Z";
    const std::string stored = StoredAfter([](MatchingNotifyRepository& reminders) {
        EXPECT_TRUE(reminders.IsModeScheduled(kTeams) && reminders.IsModeScheduled(7));
        EXPECT_FALSE(reminders.IsModeScheduled(8)) << "its moment is now";
        reminders.CancelSchedule(8);
    });
    EXPECT_EQ(stored,
              "<CachedScheduledMatchingNotifyDatas><Datas>"
              "<ScheduledMatchingNotifyData><ModeInfo><MultiplayerMissionType>PVP</MultiplayerMissionType>"
              "<MissionPlayersConfig>C2x2</MissionPlayersConfig></ModeInfo><Time>2026-05-01T10:30:00Z</Time>"
              "<CompetitionId xsi:nil=\"true\" xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\"/>"
              "</ScheduledMatchingNotifyData>"
              "<ScheduledMatchingNotifyData><Time>2026-05-01T10:20:00Z</Time><CompetitionId>7</CompetitionId>"
              "</ScheduledMatchingNotifyData></Datas></CachedScheduledMatchingNotifyDatas>");
    Clock = "10:20:00Z";
    EXPECT_THAT(StoredAfter([](MatchingNotifyRepository& reminders) { reminders.CancelSchedule(kTeams); }),
                HasSubstr("<Datas/>"));
}

TEST_F(KeptRemindersTest, WhatCannotBeReadIsForgotten) {
    for (const char* stored : {"<CachedScheduled",
                               "<CachedScheduledMatchingNotifyDatas><Datas>"
                               "<ScheduledMatchingNotifyData><ModeInfo>"
                               "<MultiplayerMissionType>GONE</MultiplayerMissionType>"
                               "</ModeInfo></ScheduledMatchingNotifyData>"
                               "</Datas></CachedScheduledMatchingNotifyDatas>"}) {
        m_app.Get<ClientPrefs>().SetKey(PrefKeysS::CachedScheduledMatchingNotify, stored);
        StoredAfter([](MatchingNotifyRepository& reminders) {
            EXPECT_THAT(reminders.ScheduledMatchingNotifyDatas.Items(), IsEmpty());
        });
        EXPECT_THAT(m_log.Entries, Contains(HasSubstr("FormatException")));
    }
}

class RemindersTest : public TestHours {
 protected:
    bool CanGather() { return Get<MatchingIntervalsRepository>().IsModeAvailable(kTeams); }
    /// Just after a battle, so that a reminder of the next one is offered.
    void ComeTooEarly() {
        StartAtMainScreen();
        MoveOnUntilJust("closed mode", [this] { return !CanGather(); });
        Tap("Ranked2x2");
        Settle();
        EXPECT_TRUE(Find("Accept"));
    }
};

TEST_F(RemindersTest, WhoComesTooEarlyIsRemindedAndGathersATeamThen) {
    StartAtMainScreen();
    auto& intervals = Get<MatchingIntervalsRepository>();
    const auto& reminders = Get<MatchingNotifyRepository>();
    MoveOnUntilJust("closed mode", [&] { return !intervals.IsModeAvailable(kTeams); });
    LookAtScreen(*Client, "ranked-tiles");
    Tap("Ranked2x2");
    Settle();
    LookAtScreen(*Client, "reminder-offer");
    Tap("Accept");
    Settle();
    EXPECT_TRUE(reminders.IsModeScheduled(kTeams) && Find("Reminder"));

    Tap("Ranked2x2");
    Settle();
    Tap("Cancel");
    Settle();
    EXPECT_FALSE(reminders.IsModeScheduled(kTeams) || Find("Reminder"));
    Tap("Ranked2x2");
    Settle();
    Tap("Accept");
    Settle();

    MoveOnUntil("reminder", [] { return Find("Accept") != nullptr; });
    EXPECT_FALSE(reminders.IsModeScheduled(kTeams));
    Settle();
    LookAtScreen(*Client, "reminder-due");
    Tap("Accept");
    Expect("team", [this] { return Get<LobbyRepository>().IsInLobbyNow().Value(); });
    Settle();
    EXPECT_FALSE(Get<ScreenDispatcher>().IsLocationActive(LocationType::MatchingNotifyWindow));
    EXPECT_FALSE(Find("Start")) << "too early";
    EXPECT_THAT(ShownTexts(),
                testing::Contains("Invite your friends, and press “Ready” in the last 3 minutes."));
}

TEST_F(RemindersTest, TheGameMayBeClosedWhileAReminderIsOffered) { ComeTooEarly(); }

TEST_F(RemindersTest, TheOfferOfAReminderDoesNotKeepThePlayerOut) {
    ComeTooEarly();
    MoveOnUntil("open mode", [this] { return CanGather(); });
    Settle();
    EXPECT_FALSE(Find("Accept"));
    Tap("Ranked2x2");
    Expect("team", [this] { return Get<LobbyRepository>().IsInLobbyNow().Value(); });
}

class TwoRemindersTest : public RemindersTest {
 protected:
    static bool IsAbout(const char* mode) {
        const SceneObject* const button = Find("Accept");
        const auto* const window =
            button ? FindAbove<OrderedWindowAbstract>(button->GetTransform()) : nullptr;
        return window && FindNamed(window->GetTransform(), "Title")
                             ->GetComponent<TextLabel>()
                             ->ParsedText()
                             .contains(mode);
    }
    /// Both fall due together.
    void WaitForTheFirst() {
        StartAtMainScreen();
        MoveOnUntilJust("closed mode", [this] { return !CanGather(); });
        for (const char* tile : {"Ranked2x2", "Ranked3x3"}) {
            Tap(tile);
            Settle();
            Tap("Accept");
            Settle();
        }
        MoveOnUntil("first reminder", [] { return IsAbout("2 vs 2"); });
        Settle();
        EXPECT_TRUE(IsAbout("2 vs 2"));
    }
};

TEST_F(TwoRemindersTest, TheSecondDoesNotDisturbWhoHasFollowedTheFirst) {
    WaitForTheFirst();
    Tap("Accept");
    Expect("team", [this] { return Get<LobbyRepository>().IsInLobbyNow().Value(); });
    Settle();
    EXPECT_FALSE(Get<ScreenDispatcher>().IsLocationActive(LocationType::MatchingNotifyWindow));
}

TEST_F(TwoRemindersTest, TheSecondWaitsForTheFirst) {
    WaitForTheFirst();
    Tap("Cancel");
    Expect("second reminder", [] { return IsAbout("3 vs 3"); });
    Settle();
    Tap("Accept");
    Expect("team", [this] { return Get<LobbyRepository>().IsInLobbyNow().Value(); });
    EXPECT_EQ(Get<LobbyRepository>().PlayersConfig, MissionPlayersConfigEnum::C3x3);
}

}  // namespace
}  // namespace zarn::lobby

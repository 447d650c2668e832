#include "client/app/config/ClientContext.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/data/leagues/CompetitionsRepository.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/competitions/CompetitionScreen.h"
#include "client/meta/lobby/matching/MatchingIntervalsRepository.h"
#include "client/meta/testing/TestHours.h"
#include "server/content/Balance.h"
#include "server/game/Player.h"
#include "shared/protocol/competitions/CompetitionMessages.h"

namespace zarn::competitions {
namespace {

class CompetitionsTest : public TestHours {
 protected:
    // Looks the competition up on each call, so after one has given way to the next the result may
    // be another. Throws where none is active.
    PersistentCompetitionsRepository::CompetitionPtr Competition() {
        return Get<PersistentCompetitionsRepository>().ActiveCompetitions().at(0);
    }
    /// They end before the last stage does.
    void MoveToTheLastBattles() {
        // The end of the competition is the beginning of the present run of days plus its whole
        // length: 3 stages of 2 days would make 6 days. From there it goes back by the quiet time
        // and 3 minutes more, so battles are still on, but only just.
        Servers->Within([](server::GameServer& server) {
            const auto& rules = server.Rules.Balance().Competition;
            const int days = rules.Stages * rules.DaysOfStage;
            const DateTime end = server.Calendar.BeginningOf(days) + days * server::Calendar::kDay;
            server.Calendar.MoveOn(std::chrono::duration_cast<server::Milliseconds>(
                end - rules.QuietTime - std::chrono::minutes(3) - server.Calendar.Now()));
        });
    }
};

TEST_F(CompetitionsTest, APlayerLooksAtTheStagesAndJoinsShortlyBeforeABattle) {
    StartAtMainScreen();
    OpenDarkArmy();
    Settle();
    LookAtScreen(*Client, "main-with-competition");
    const auto& intervals = Get<lobby::MatchingIntervalsRepository>();
    const int id = Competition()->CompetitionId;
    MoveOnUntilJust("active stage", [&] {
        // The state depends on the time, so it is refreshed before it is read. The queue has to be
        // closed as well, since the steps below need ToBattle to offer a reminder instead of a
        // search.
        Competition()->Refresh(Get<ITimeSource>().GetDateTimeNow());
        return Competition()->GetClosestStage(FactionEnum::LIGHT)->CurrentState.Value() ==
                   ClientCompetitionStageState::Active &&
               !intervals.IsMatchingQueueAvailable(id);
    });
    Tap("NextBattles");
    Settle();
    LookAtScreen(*Client, "competition");
    Tap("Switch");
    Settle();
    LookAtScreen(*Client, "competition-dark");

    Tap("ToBattle");
    Settle();
    LookAtScreen(*Client, "competition-reminder");
    Tap("Accept");
    Settle();
    Tap("Rating");
    Settle();
    LookAtScreen(*Client, "competition-rating");
    Tap("AboutTab");
    Settle();
    LookAtScreen(*Client, "competition-about");
    Tap("Close");
    Settle();

    // Indices start at 0 and the names of the tabs at 1: with 3 stages, last is 2 and the tab is
    // Stage3.
    const int last = Competition()->GetStagesCount(FactionEnum::DARK) - 1;
    Tap("Stage" + std::to_string(last + 1));
    Settle();
    LookAtScreen(*Client, "competition-stage");

    // The reminder accepted earlier comes due when the queue opens. Only then does ToBattle lead
    // to a search.
    MoveOnUntilJust("open queue", [&] { return intervals.IsMatchingQueueAvailable(id); });
    Expect("reminder", [] { return Find("Accept") != nullptr; });
    Settle();
    LookAtScreen(*Client, "competition-reminder-due");
    Tap("Accept");
    Settle();
    Tap("ToBattle");
    Expect("search", [] { return Find("Cancel") != nullptr; });
    Tap("Back");
    ExpectMainScreen();
    Expect("end of the search",
           [this] { return !Get<view::MatchingStateModel>().CurrentMatchingParams.Value(); });

    // The client measures its pings first, and who asks too late may not join.
    const auto isWaiting = [this] {
        // The answer leaves the server's closure through this local. The server is asked, as the
        // client's own search begins before it has a place in the queue.
        bool isWaiting = false;
        Servers->Within([&](server::GameServer& server) {
            isWaiting = server.Matching.IsWaiting(*server.PlayerOf(ClientContext::AccountId()));
        });
        return isWaiting;
    };
    // Joins, leaves and joins again, so it also shows that leaving by Back gives up the place and
    // does not bar the player from a new one.
    Tap("NextBattles");
    Tap("ToBattle");
    Expect("place in the queue", isWaiting);
    Tap("Back");
    Expect("no place in the queue", [&] { return !isWaiting(); });
    Tap("NextBattles");
    Tap("ToBattle");
    Expect("place in the queue", isWaiting);
    MoveOnUntil("battle", [] { return !IsInMain(); });
}

TEST_F(CompetitionsTest, WhoHasFoughtAllBattlesIsNotRemindedOfMore) {
    // Returning false leaves a message to the usual handling; true means it has been answered
    // here. The request is accepted first, then the made-up answer is sent.
    Interfere({.OnMessage = [](server::Connection& connection, Message& message) {
        if (!dynamic_cast<CompetitionStageInfoRequest*>(&message)) return false;
        connection.Named->Accept(message);
        const auto answer = New<CompetitionStageInfoAnswer>();
        // The 10 is the number of battles awaited below.
        answer->StageProgress = New<CompetitionStageProgress>(1, 300, 10);
        connection.Named->Send(answer);
        return true;
    }});
    StartAtMainScreen();
    Settle();
    Tap("NextBattles");
    const auto stage = Competition()->GetClosestStage(FactionEnum::LIGHT);
    Expect("ten battles", [&] { return stage->BattlesPlayed.Value() == 10; });
    Settle();
    LookAtScreen(*Client, "competition-all-fought");
    Tap("ToBattle");
    Settle();
    // ToBattle has opened no window that could be closed.
    EXPECT_FALSE(Find("Close"));
}

TEST_F(CompetitionsTest, AStageBeginsWithoutBattles) {
    constexpr std::chrono::minutes kSinceStart{3};
    Servers->Within([=](server::GameServer& server) {
        constexpr int kDaysOfStage = 2;
        // Moves to 3 minutes after the next stage begins. Five hours into a stage of 48 hours,
        // that is 43 hours and 3 minutes. The constant has to match the length of a stage in the
        // server's rules, or the move ends elsewhere.
        const DateTime next =
            server.Calendar.BeginningOf(kDaysOfStage) + kDaysOfStage * server::Calendar::kDay;
        server.Calendar.MoveOn(
            std::chrono::duration_cast<server::Milliseconds>(next - server.Calendar.Now() + kSinceStart));
    });
    StartAtMainScreen();
    Settle();
    Tap("NextBattles");
    Settle();
    LookAtScreen(*Client, "competition-before-the-first-battle");
    const auto stage = Competition()->GetClosestStage(FactionEnum::LIGHT);
    ASSERT_EQ(stage->CurrentState.Value(), ClientCompetitionStageState::WaitingForFirstMatching);
    EXPECT_FALSE(Find("TimeLeft"));
    MoveOnUntil("first battles", [&] {
        return stage->CurrentState.Value() == ClientCompetitionStageState::Active && Find("TimeLeft");
    });
}

TEST_F(CompetitionsTest, TheTileCountsToTheEndOfTheLastStageThoughItsBattlesEndEarlier) {
    MoveToTheLastBattles();
    StartAtMainScreen();
    Settle();
    const std::string left = Find("End")->GetComponentInChildren<TextLabel>()->GetText();
    // Reads the number after the last '>', so "<icon>12" gives 12; without any '>' the search
    // result wraps round to 0 and the whole text is read. Battles end about 3 minutes from here,
    // so a count to their end would stay below 10.
    EXPECT_GE(std::stoi(left.substr(left.rfind('>') + 1)), 10) << left;  // behind the icon
}

TEST_F(CompetitionsTest, WhoStaysSeesTheNextStageAndTheNextCompetition) {
    StartAtMainScreen();
    Settle();
    Tap("NextBattles");
    Settle();
    const auto& model = Get<CompetitionModel>();
    const int first = model.CompetitionId;
    // Gathers the indices seen, the present one first. Beginning at 0 with 3 stages, it becomes 0,
    // 1, 2, 0, and the loop ends since the competition has changed. The limit of 5 stops it if
    // none follows.
    std::vector<int> stages{model.CurrentSelection.Value().second};
    const auto isTyping = [this] {
        return Get<ScreenDispatcher>().IsLocationActive(LocationType::ChangeProfileName);
    };
    // With another window on top, the stages change behind it. The check in the loop makes sure
    // that no change closes that window.
    Get<ScreenDispatcher>().GoTo({LocationType::ChangeProfileName});
    Expect("another window", isTyping);
    while (model.CompetitionId == first && stages.size() < 5) {
        MoveOnUntil("next stage", [&] {
            return model.CompetitionId != first || model.CurrentSelection.Value().second != stages.back();
        });
        stages.push_back(model.CurrentSelection.Value().second);
        EXPECT_TRUE(isTyping());
    }
    Get<ScreenDispatcher>().CloseWindow(LocationType::ChangeProfileName);
    Settle();
    LookAtScreen(*Client, "competition-that-has-followed");
    EXPECT_EQ(stages.back(), 0);
    EXPECT_TRUE(Find("ToBattle")->GetComponent<UIButton>()->Interactive());
}

TEST_F(CompetitionsTest, WhoLooksAtAStageThatIsOverSeesTheNextCompetition) {
    MoveToTheLastBattles();
    StartAtMainScreen();
    Settle();
    Tap("NextBattles");
    Settle();
    Tap("Stage1");
    Settle();
    const auto& model = Get<CompetitionModel>();
    // A copy, as the model behind the reference changes. The wait compares competitions because
    // the stage index is 0 both before and after.
    const int first = model.CompetitionId;
    ASSERT_EQ(model.CurrentSelection.Value().second, 0);
    MoveOnUntil("next competition", [&] { return model.CompetitionId != first; });
    Settle();
    // It has the same stage.
    EXPECT_EQ(model.CurrentSelection.Value().second, 0);
    EXPECT_TRUE(Find("ToBattle")->GetComponent<UIButton>()->Interactive());
}

TEST_F(CompetitionsTest, WhoSleepsPastTheEndOfAStageSeesTheNextOne) {
    StartAtMainScreen();
    Settle();
    Tap("NextBattles");
    Settle();
    const auto& model = Get<CompetitionModel>();
    const StageId before = model.SelectedStage();
    const DateTime end = Competition()->GetClosestStage(before.Faction)->Dates->StageFinishDate;
    // One jump to a minute past the end, unlike the waits elsewhere that move on until something
    // is seen. The client has to notice a boundary it did not live through.
    MoveOn(end - Get<ITimeSource>().GetDateTimeNow() + std::chrono::minutes(1));
    Expect("next stage", [&] { return model.SelectedStage() != before; });
}

TEST_F(CompetitionsTest, WhereTheServerRefusesTheListIsEmptyAndTheScreenStays) {
    constexpr const char* kRefusal = "ServerNotConfirmedException";
    ExpectedErrors = testing::HasSubstr(kRefusal);
    Interfere({.OnMessage = [](server::Connection& connection, Message& message) {
        // Both requests are refused, each with its own type of answer; all other messages pass.
        const bool isAboutRating = dynamic_cast<CompetitionRatingsRequest*>(&message) != nullptr;
        if (!isAboutRating && !dynamic_cast<CompetitionStageInfoRequest*>(&message)) return false;
        connection.Named->Accept(message);
        if (isAboutRating) {
            connection.Named->Send(
                server::Refusal<CompetitionRatingsAnswer>(CompetitionRatingsAnswer::STATUS_EXCEPTION));
        } else {
            connection.Named->Send(
                server::Refusal<CompetitionStageInfoAnswer>(CompetitionStageInfoAnswer::STATUS_EXCEPTION));
        }
        return true;
    }});
    StartAtMainScreen();
    Settle();
    Tap("NextBattles");
    Settle();
    Tap("Rating");
    Expect("refusals", [this] {
        const std::string errors = Logged(DebugLevel::Error);
        // The first and last places differ only if the text occurs at least twice. With one
        // refusal they are equal, and with none both are npos.
        return errors.find(kRefusal) != errors.rfind(kRefusal);
    });
    // Rank is a part of a row, so its absence shows that the list is empty while the window itself
    // still stands.
    EXPECT_TRUE(Find("AboutTab") && !Find("Rank"));
    Tap("Close");
    Settle();
    EXPECT_TRUE(Find("Profile") && Find("Rating"));
}

}  // namespace
}  // namespace zarn::competitions

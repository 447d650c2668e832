#include "server/game/Calendar.h"

#include <gtest/gtest.h>

#include "server/game/Attendance.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/EntranceRewards.h"
#include "shared/protocol/shop/Offers.h"

namespace zarn::server {
namespace {

TEST(Calendar, WhoHasBeenThereWithADateAheadHasEachNewDayAsBefore) {
    constexpr TimeSpan kMonth = 30 * Calendar::kDay;
    TestServer server;
    const Calendar& calendar = server.Game.Calendar;
    const auto player = server.Enter();
    server.Game.TakeOutcome(MakeOutcome<PvpBattleResult>(*player, "duel", /*hasWon=*/true));
    const auto enterAfter = [&](TimeSpan time) {
        server.Game.Calendar.MoveOn(std::chrono::duration_cast<Milliseconds>(time));
        server.Enter(player->AccountId);
    };
    enterAfter(kMonth);
    server.Game.Step([&] { NoteAttendance(server.Game, player->AccountId, /*hasCome=*/false); });
    enterAfter(-kMonth);
    EXPECT_NE(CompanyFor(server.Game, player->AccountId), Company::Bots);
    enterAfter(Calendar::kDay);

    const Account& account = server.Game.Accounts.Get(player->AccountId);
    EXPECT_EQ(account.NextDate, calendar.Tomorrow());
    EXPECT_EQ(account.Sales->DailyDt, calendar.Tomorrow());
    EXPECT_EQ(account.AccountEntrance->UpdateDate, calendar.Tomorrow());
    for (const auto& [id, group] : account.Quests->QuestGroupsById) {
        if (group->QuestGroup->RefreshInterval == 1) EXPECT_EQ(group->StartDate, calendar.Today());
        EXPECT_LE(group->StartDate, calendar.Today());
    }
    for (const auto& [id, scale] : account.Quests->PrizeScaleById)
        EXPECT_LE(scale->StartDate, calendar.Today());
}

}  // namespace
}  // namespace zarn::server

#include "server/game/Calendar.h"

#include <gtest/gtest.h>

#include "server/game/Attendance.h"
#include "server/game/BattlePass.h"
#include "server/game/PrizeScales.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Ads.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/EntranceRewards.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/shop/Offers.h"
#include "shared/protocol/shop/Sales.h"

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

TEST(Calendar, WhatIsEarnedOnADayIsPaidAlsoWhereThatDayHasBeenBefore) {
    TestServer server;
    const int id = server.Enter()->AccountId;
    const Content& rules = server.Game.Rules;
    int points = 0;
    // The crowns of a quest, of the arena's first prize and of an advert.
    const auto earn = [&] {
        const auto player = server.Enter(id);
        const auto crowns = [&] { return player->Purse().Amount(Currency::ID_SOFT); };
        const int before = crowns();
        server.Game.Step([&] {
            BattlePass pass(server.Game, id);
            const int quest = rules.IdOf<QuestType>("DailyVictory");
            EXPECT_TRUE(pass.Complete(quest) && pass.Take(quest, /*choice=*/0, BattlePass::Shown::All));
            pass.Tell();
            player->Purse().Grant(ArenaPointsOf(FactionEnum::LIGHT), 20, fmt::format("test/{}", ++points));
        });
        const auto advert = New<AdsShownRequest>();
        advert->AdsType = AdsType::DAILY_CHEST;
        advert->ObjectId = rules.IdOf<SalePreset>("WatchedCrowns");
        player->Ask(advert);
        player->Inbox.clear();
        server.Game.BeginMainScene(*player);
        const auto waiting = player->Heard<NewReactiveRewardItems>();
        if (!waiting) return 0;
        for (const auto& item : waiting->Items) player->Ask(New<ReactiveRewardGiveRequest>(item));
        return crowns() - before;
    };
    EXPECT_EQ(earn(), 50 + 150 + 150);
    server.Game.Calendar.MoveOn(-std::chrono::hours(24));  // the clock was ahead, and is set right
    server.Enter(id);
    server.Game.Calendar.MoveOn(std::chrono::hours(25));
    EXPECT_EQ(earn(), 50 + 150 + 150);
}

}  // namespace
}  // namespace zarn::server

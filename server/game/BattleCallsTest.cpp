#include "server/game/BattleCalls.h"

#include <gtest/gtest.h>

#include "platform/testing/TestFolder.h"
#include "server/content/Loadout.h"
#include "server/game/Ladder.h"
#include "server/game/Lobbies.h"
#include "server/game/Residents.h"
#include "server/game/TeamMatching.h"
#include "server/testing/TestOutcome.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/economy/FeaturePacks.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/rewards/Products.h"

namespace zarn::server {
namespace {

TEST(BattleCalls, BotsPlayAsThePlayersDivisionTellsAndMilderAfterTwoDefeats) {
    using enum MultiplayerMissionTypeEnum;
    TestServer server;
    const auto player = server.Enter();
    const auto league = [&](FactionEnum faction, MultiplayerMissionTypeEnum mode = PVP) {
        return EntrantOf(server.Game, player->AccountId, faction, mode).League;
    };
    EXPECT_EQ(league(FactionEnum::LIGHT), 2);
    server.Game.Step([&] { ChangeRating(server.Game, player->AccountId, FactionEnum::DARK, 700); });
    EXPECT_EQ(league(FactionEnum::LIGHT), 2);
    EXPECT_EQ(league(FactionEnum::DARK), 5);

    const auto fight = [&](bool hasWon, int seconds = 600) {
        Outcome outcome = MakeOutcome<PvpBattleResult>(*player, "duel", hasWon);
        outcome.Ticks = outcome.Result->BaseResult->Duration = 10 * seconds;
        server.Game.TakeOutcome(outcome);
        return league(FactionEnum::LIGHT);
    };
    for (int i = 0; i < 2; ++i) EXPECT_EQ(fight(false, 20), 2) << "he has not even tried";
    EXPECT_EQ(fight(false), 2);
    EXPECT_EQ(fight(false), 1);
    EXPECT_EQ(fight(false), 1);
    EXPECT_EQ(league(FactionEnum::DARK), 5);
    EXPECT_EQ(league(FactionEnum::LIGHT, ADVENTURE), 2) << "in the arena he has not lost";
    const auto train = [&](bool hasWon) {
        Outcome outcome = MakeOutcome<PvpBattleResult>(*player, "duel", hasWon);
        outcome.IsTraining = true;
        server.Game.TakeOutcome(outcome);
        return league(FactionEnum::LIGHT);
    };
    EXPECT_EQ(train(true), 1);
    EXPECT_EQ(fight(true), 2);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(train(false), 2);
}

TEST(BattleCalls, EachTwoEasyVictoriesLeadToBetterBotsAndADefeatOneStepBack) {
    using enum MultiplayerMissionTypeEnum;
    TestServer server;
    const auto player = server.Enter();
    const auto league = [&](FactionEnum faction) {
        return EntrantOf(server.Game, player->AccountId, faction, PVP).League;
    };
    const auto fight = [&](bool hasWon, int soldiersLost, int buildingsLost = 0, int seconds = 600) {
        Outcome outcome = MakeOutcome<PvpBattleResult>(*player, "duel", hasWon);
        outcome.Ticks = outcome.Result->BaseResult->Duration = 10 * seconds;
        HistorySideStatistics& deeds = *outcome.Statistics->HistorySideStatistics;
        deeds.UnitsKilled = 20;
        deeds.UnitsLost = static_cast<std::int16_t>(soldiersLost);
        deeds.BuLost = static_cast<std::int16_t>(buildingsLost);
        server.Game.TakeOutcome(outcome);
        server.Game.Step([&] {  // so that he stays in the first division
            const int rating = StandingOf(player->Account(), FactionEnum::LIGHT).Rating;
            ChangeRating(server.Game, player->AccountId, FactionEnum::LIGHT, -rating);
        });
        return league(FactionEnum::LIGHT);
    };
    EXPECT_EQ(fight(true, 4), 2);
    EXPECT_EQ(fight(true, 15), 2);
    EXPECT_EQ(fight(true, 4), 2);
    EXPECT_EQ(fight(true, 4, 1), 2);
    EXPECT_EQ(fight(true, 4), 2);
    EXPECT_EQ(fight(true, 4), 3);
    EXPECT_EQ(league(FactionEnum::DARK), 2);
    EXPECT_EQ(fight(true, 15), 3);
    for (const int expected : {3, 4, 4, 5, 5, 6, 6}) EXPECT_EQ(fight(true, 4), expected);

    // Only better armies are left then, also beside a friend who has yet to win so easily.
    const auto betterRatedFriend = server.Enter();
    server.Game.Step(
        [&] { ChangeRating(server.Game, betterRatedFriend->AccountId, FactionEnum::LIGHT, 100); });
    server.Game.Step([&] {
        const Content& rules = server.Game.Rules;
        server.Game.Accounts.Edit(player->AccountId)
            .Units->Units.Add(rules.Find<UpgradeLevel>(rules.IdOf<UpgradeLevel>("Footman3")));
    });
    const auto levelsOfFootmen = [&] {
        const Content& rules = server.Game.Rules;
        const int guest = Residents(server.Game).front();
        std::vector<Entrant> entrants;
        for (const int id : {betterRatedFriend->AccountId, player->AccountId, guest})
            entrants.push_back(EntrantOf(server.Game, id, FactionEnum::LIGHT, PVP));
        AddResidents(server.Game,
                     *rules.Find<MissionDescription>(rules.IdOf<MissionDescription>("SixHearths-team_pvp")),
                     entrants);
        std::set<int> levels;
        for (const Entrant& resident : entrants | std::views::filter(&Entrant::IsBot)) {
            for (const char* const footman : {"Footman", "ShieldOrc"})
                levels.insert(
                    ReachedLevel(*resident.Loadout, UpgradeTypeEnum::UNIT, rules.IdOf<UnitType>(footman)));
        }
        return levels;
    };
    const std::set usual = levelsOfFootmen();
    EXPECT_FALSE(usual.contains(3));
    for (const int expected : {5, 5, 6, 6, 6, 6, 6}) EXPECT_EQ(fight(true, 4), expected);
    EXPECT_EQ(levelsOfFootmen(), std::set{3});
    EXPECT_EQ(fight(false, 0, 0, 20), 6) << "he has not even tried";
    EXPECT_EQ(fight(false, 20), 5);
    EXPECT_EQ(levelsOfFootmen(), std::set{3});
    for (const int expected : {5, 4, 3, 2, 1, 1}) EXPECT_EQ(fight(false, 20), expected);
    EXPECT_EQ(levelsOfFootmen(), usual);
}

TEST(BattleCalls, ResidentsComeWithEitherArmyAndAreAsGoodWithItAsTheBestPlayer) {
    constexpr int kRating = 300, kAbout = 100;
    TestServer server;
    const auto player = server.Enter(), friendWhoLeads = server.Enter();
    server.Game.Step([&] { ChangeRating(server.Game, player->AccountId, FactionEnum::LIGHT, kRating); });
    const Content& rules = server.Game.Rules;
    for (const char* const name : {"duel", "SixHearths-team_pvp"}) {
        const Ref<MissionDescription> mission =
            rules.Find<MissionDescription>(rules.IdOf<MissionDescription>(name));
        std::map<FactionEnum, int> armies;
        std::vector people{player};
        if (PlacesIn(*mission) > 2) people.insert(people.begin(), friendWhoLeads);
        for (int i = 0; i < 40; ++i) {
            std::vector<Entrant> entrants;
            for (const auto& one : people)
                entrants.push_back(EntrantOf(server.Game, one->AccountId, FactionEnum::LIGHT,
                                             mission->MultiplayerMissionType));
            AddResidents(server.Game, *mission, entrants);
            ASSERT_EQ(entrants.size(), PlacesIn(*mission));
            for (const Entrant& resident : entrants | std::views::drop(people.size())) {
                ++armies[resident.Faction];
                const Account& account = server.Game.Accounts.Get(resident.Account->Id);
                EXPECT_NEAR(StandingOf(account, resident.Faction).Rating, kRating, kAbout);
            }
        }
        EXPECT_GT(armies[FactionEnum::LIGHT], 0) << name;
        EXPECT_GT(armies[FactionEnum::DARK], 0) << name;
    }
}

TEST(BattleCalls, WhoPlaysAloneMeetsManyResidents) {
    constexpr int kDuelsOfMonth = 84;
    TestServer server;
    server.Game.Chance.seed(1);
    const auto player = server.Enter();
    const Content& rules = server.Game.Rules;
    const auto duel = rules.Find<MissionDescription>(rules.IdOf<MissionDescription>("duel"));
    for (const int rating : {0, 2000}) {
        server.Game.Step([&] { ChangeRating(server.Game, player->AccountId, FactionEnum::LIGHT, rating); });
        std::set<int> opponents;
        for (int i = 0; i < kDuelsOfMonth; ++i) {
            std::vector<Entrant> entrants{
                EntrantOf(server.Game, player->AccountId, FactionEnum::LIGHT, duel->MultiplayerMissionType)};
            AddResidents(server.Game, *duel, entrants);
            opponents.insert(entrants.back().Account->Id);
        }
        EXPECT_GE(opponents.size(), 15) << "with a rating of " << rating;
    }
}

TEST(BattleCalls, NobodyPlaysOnTheSameMapTwiceInARow) {
    using enum MultiplayerMissionTypeEnum;
    TestServer server;
    const auto player = server.Enter();
    const std::vector<Entrant> players{EntrantOf(server.Game, player->AccountId, FactionEnum::LIGHT, PVP)};
    const auto duels = MissionsOf(server.Game.Rules, PVP, MissionPlayersConfigEnum::C1x1);
    std::set<int> maps;
    int last = 0;
    for (int i = 0; i < 30; ++i) {
        const Ref<MissionDescription> next = DrawMission(server.Game, duels, players);
        EXPECT_NE(next->Id, last);
        maps.insert(last = next->Id);
        for (const Ref<MissionDescription>& played : {next, server.Game.Rules.Find<MissionDescription>(12)}) {
            Outcome outcome = MakeOutcome<PvpBattleResult>(*player, "duel", /*hasWon=*/true);
            outcome.Mission = played;  // a battle of teams lies in between
            server.Game.TakeOutcome(outcome);
        }
    }
    EXPECT_EQ(maps.size(), duels.size());
    EXPECT_EQ(DrawMission(server.Game, {duels.front()}, players), duels.front());
}

TEST(BattleCalls, ChanceDecidesInWhichCornerSomebodyBegins) {
    const TestFolder folder;
    WebHost web;
    ReplayShelf replays(folder.Path, web);
    BattleServer battles(Content::Standard(), web, replays, Milliseconds(100));
    TestServer server(&battles);
    server.Game.Chance.seed(1);
    const auto player = server.Enter();
    Connection line{net::Descriptor()};
    LoginAnswer welcome;
    player->Attach(line, LoginRequest(), welcome);
    std::set<int> corners;
    battles.OnCalledOff = [&](const HostedBattle&, const Seat& seat, bool) { corners.insert(seat.SideId); };
    const Content& rules = server.Game.Rules;
    for (const char* const name : {"duel", "Trident-arena_pvp"}) {
        const auto mission = rules.Find<MissionDescription>(rules.IdOf<MissionDescription>(name));
        corners.clear();
        for (int i = 0; i < 12; ++i) {
            server.Game.Matching.Join(*player, {mission}, FactionEnum::LIGHT);
            server.Game.Matching.Advance();
            battles.GiveUp(player->AccountId);
        }
        EXPECT_EQ(corners.size(), PlacesIn(*mission)) << name;
    }

    corners.clear();
    for (int i = 0; i < 12; ++i) {
        server.Game.Step([&] {
            OpenLobby::Create(server.Game, player->AccountId, LobbyTypeEnum::TEAM, FactionEnum::LIGHT,
                              MultiplayerMissionTypeEnum::PVP, MissionPlayersConfigEnum::C2x2)
                .Queue(server.Game.Calendar.Now());
            MatchTeams(server.Game);
        });
        battles.GiveUp(player->AccountId);
    }
    EXPECT_EQ(corners, std::set({1, 3})) << "the first place of either team";
}

TEST(BattleCalls, APlayersPremiumIsKnownInHisBattlesForAsLongAsItLasts) {
    TestServer server;
    const auto player = server.Enter();
    const auto hasPremium = [&] {
        return EntrantOf(server.Game, player->AccountId, FactionEnum::LIGHT, MultiplayerMissionTypeEnum::PVP)
            .Loadout->Premium;
    };
    const auto grantWeek = [&](const char* reason) {
        const int week = server.Game.Rules.IdOf<FeaturePackType>("PremiumWeek");
        const Products products(List{New<ProductItem>(ProductItemTypeEnum::FEATURE_PACK, week, 1)});
        server.Game.Step([&] { player->Purse().Grant(products, reason); });
    };
    EXPECT_FALSE(hasPremium());
    grantWeek("test/premium");
    EXPECT_TRUE(hasPremium()) << "or its quests would stay as they are";
    server.Game.Calendar.MoveOn(std::chrono::hours(24 * 8));
    EXPECT_FALSE(hasPremium());

    const DateTime largest = DateTime::FromUnixMilliseconds(1000LL * std::numeric_limits<int>::max());
    server.Game.Calendar.MoveOn(std::chrono::floor<Milliseconds>(largest - server.Game.Calendar.Now()) -
                                std::chrono::hours(24 * 5));
    grantWeek("test/late");
    EXPECT_TRUE(hasPremium()) << "until the last date that fits";
}

TEST(BattleCalls, WhoGoesToABattleWaitsForNoOther) {
    const TestFolder folder;
    WebHost web;
    ReplayShelf replays(folder.Path, web);
    BattleServer battles(Content::Standard(), web, replays, Milliseconds(100));
    TestServer server(&battles);
    const auto player = server.Enter();
    const Content& rules = server.Game.Rules;
    const auto duel = rules.Find<MissionDescription>(rules.IdOf<MissionDescription>("duel"));
    server.Game.Matching.Join(*player, {duel}, FactionEnum::LIGHT);
    const auto entrant =
        EntrantOf(server.Game, player->AccountId, FactionEnum::LIGHT, MultiplayerMissionTypeEnum::PVP);
    ASSERT_TRUE(BeginBattle(server.Game, duel, {entrant}));
    EXPECT_FALSE(server.Game.Matching.IsWaiting(*player));
}

}  // namespace
}  // namespace zarn::server

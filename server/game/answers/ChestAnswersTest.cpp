/*
 * Checks chests from three sides: the contents a client can ask about, the goods drawn on opening,
 * and the reward that waits until the player takes it. Where a test changes an account directly,
 * it does so inside Game.Step. The inbox is cleared before requests whose messages could be
 * confused with older ones. Draws are random, so they are repeated, and the checks are on what
 * must hold for each draw or on a rough share of many.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "server/game/Chests.h"
#include "server/game/Rewards.h"
#include "server/testing/TestOutcome.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Ads.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/talents/Talents.h"

namespace zarn::server {
namespace {

TEST(ChestAnswers, WhatIsToldOfAChestIsWhatComesOutOfIt) {
    TestServer server;
    const auto player = server.Enter();
    const auto& rules = server.Game.Rules;
    for (const Ref<League>& league : rules.All<League>()) {
        // Both armies get the league, so it makes no difference which of them the contents go by.
        server.Game.Step([&] {
            player->Account().AccountLightFactionInfo->League = league;
            player->Account().AccountDarkFactionInfo->League = league;
        });
        for (const Ref<ChestType>& chest : rules.All<ChestType>()) {
            SCOPED_TRACE(fmt::format("chest {} in league {}", chest->Id, league->Id));
            const auto answer = player->Ask(New<ChestRewardInfoRequest>(chest->Id));
            ASSERT_TRUE(answer && answer->Confirm());
            // The sum of the chances for each slot. A slot stands for one product that comes out,
            // and its lines are the alternatives for it, so they must add up to 1000, as 700 and
            // 300 would.
            std::map<int, int> chances;
            for (const Ref<ChestItem>& line : answer->ChestItems) {
                chances[line->Slot] += line->Prob;
                // This holds both ways: currency is found in slot 0 and nowhere else, and slot 0
                // has nothing but currency.
                EXPECT_EQ(line->Type == ChestItemTypeEnum::CURRENCY, line->Slot == 0) << line->Id;
                // Lines whose id is not in the rules are free to have any chance; one that shares
                // an id with the rules must share the chance too.
                const auto known = rules.Find<ChestItem>(line->Id);
                EXPECT_TRUE(!known || known->Prob == line->Prob) << "the client has other chances by that id";
            }
            for (const auto& [slot, chance] : chances) EXPECT_EQ(chance, 1000) << "slot " << slot;
            // As each slot yields one product, the number of slots has to lie within the limits of
            // the chest. A chest with a PrizeMax of 0 has no slots and must open empty.
            EXPECT_THAT(std::ssize(chances),
                        testing::AllOf(testing::Ge(chest->PrizeMin), testing::Le(chest->PrizeMax)));

            // What comes out is drawn anew each time, but the number of products must equal the
            // number of slots in every draw.
            for (int i = 0; i < 20; ++i) {
                server.Game.Step([&] {
                    const auto opened = OpenChest(server.Game, player->Account(), *chest);
                    EXPECT_EQ(opened->Products->ProductItems.Count(), std::ssize(chances));
                });
            }
        }
    }
    EXPECT_EQ(player->Ask(New<ChestRewardInfoRequest>(-1))->Status, ChestRewardInfoAnswer::STATUS_ERROR);
}

TEST(ChestAnswers, RareUnitsComeOnceThePlayerCanUseOne) {
    TestServer server;
    const auto player = server.Enter();
    const auto& rules = server.Game.Rules;
    const auto hasRareUnits = [&] {
        const auto chest = rules.Find<ChestType>(rules.IdOf<ChestType>("WoodenChest"));
        const auto lines = LinesOfChest(server.Game, server.Game.Accounts.Get(player->AccountId), *chest);
        return std::ranges::any_of(lines, [&](const Ref<ChestItem>& line) {
            // The TypeId is looked up as a card for card lines alone; on other lines the same
            // number could belong to a currency.
            const auto card =
                line->Type == ChestItemTypeEnum::CARD ? rules.Find<CardType>(line->TypeId) : nullptr;
            return card && card->Type == CardTypeEnum::UNIT && card->Rarity == RarityEnum::RARE;
        });
    };
    EXPECT_FALSE(hasRareUnits());
    // Nothing else changes between the two checks, so this unit is what lets the rare ones in.
    server.Game.Step([&] {
        player->Account().Units->Units.Add(rules.Find<UpgradeLevel>(rules.IdOf<UpgradeLevel>("WindMage1")));
    });
    EXPECT_TRUE(hasRareUnits());
}

TEST(ChestAnswers, NoCardComesTwiceAndNoneThatIsOfNoUseAnyMore) {
    TestServer server;
    const auto player = server.Enter();
    const auto& rules = server.Game.Rules;
    const int footman = rules.IdOf<CardType>("FootmanCard"), chest = rules.IdOf<ChestType>("IronChest");
    server.Game.Step([&] {
        // Gives the player each level of this card, which leaves nothing that another copy of it
        // could be used for.
        for (const Ref<UpgradeLevel>& level : rules.All<UpgradeLevel>()) {
            if (level->Card->Id == footman) player->Account().Units->Units.Add(level);
        }
        for (int i = 0; i < 200; ++i) {
            std::vector<std::pair<ProductItemTypeEnum, int>> goods;
            for (const Ref<ProductItem>& item :
                 OpenChest(server.Game, player->Account(), *rules.Find<ChestType>(chest))
                     ->Products->ProductItems)
                goods.emplace_back(item->Type, item->TypeId);
            EXPECT_THAT(goods,
                        testing::Not(testing::Contains(std::pair(ProductItemTypeEnum::CARD, footman))));
            // A set drops repeats, so the sizes differ as soon as one pair of type and id occurs
            // twice: five goods with one repeated would leave four.
            EXPECT_EQ(std::set(goods.begin(), goods.end()).size(), goods.size());
        }
    });
}

TEST(ChestAnswers, AnAdvertAddsToTheChestThatIsOpenAndOnlyOnce) {
    TestServer server;
    const auto player = server.Enter();
    const auto watch = [&](AdsType type) {
        const auto shown = New<AdsShownRequest>();
        shown->AdsType = type;
        player->Inbox.clear();
        return player->Ask(shown)->Confirm();
    };
    const auto crowns = [&] {
        const Account& account = server.Game.Accounts.Get(player->AccountId);
        return account.Balance->Currency.GetOr(server.Game.Rules.Find<Currency>(Currency::ID_SOFT), 0);
    };
    // Without the talent and the division the chest would have no part from talents, and the
    // assertion on that part further down would fail.
    server.Game.Step([&] {
        Account& account = player->Account();
        account.AccountTalents->FinishedElements.Add(
            server.Game.Rules.IdOf<MilestoneElement>("HeavyChests1"));
        account.AccountDarkFactionInfo->Division =
            server.Game.Rules.Find<Division>(Division::START_DIVISION_DARK_ID + 2);
    });
    // A promise just puts the chest among the waiting rewards. It counts as open once the client
    // has asked about it, which look() does.
    server.Game.Step([&] {
        PromiseChest(server.Game, player->AccountId, *server.Game.Rules.Find<ChestType>(2), "a gift");
    });
    const Ref<ReactiveRewardItem> item = player->Next<NewReactiveRewardItems>()->Items[0];
    EXPECT_FALSE(watch(AdsType::CHEST_GOLD));  // it is still closed

    // Asking does not take the reward, so it can be repeated. The second look stands for a client
    // that opens the chest again after the advert.
    const auto look = [&] {
        player->Inbox.clear();
        player->Ask(New<ReactiveRewardInfoRequest>(item));
        return player->Next<ChestRewardNotification>();
    };
    const auto before = look();
    ASSERT_TRUE(before);
    EXPECT_TRUE(watch(AdsType::CHEST_GOLD));
    EXPECT_FALSE(watch(AdsType::CHEST_GOLD));
    EXPECT_FALSE(watch(AdsType::POST_COMBAT));
    const auto after = look();
    ASSERT_TRUE(after);
    // The extra item moves from the adverts to the products, hence one more here and one fewer
    // there. The comparison needs a copy in before, as AddToOpenChest changes the kept chest in
    // place.
    EXPECT_EQ(after->Products->ProductItems.Count(), before->Products->ProductItems.Count() + 1);
    EXPECT_EQ(after->AdsItemsByType.Count(), before->AdsItemsByType.Count() - 1);

    const int owned = crowns();
    // Adds up currency of whatever kind, while crowns() counts the soft one. The sums agree as
    // long as the chest holds no other currency.
    int promised = 0;
    ASSERT_FALSE(after->ProductsFromTalents->ProductItems.IsEmpty());
    for (const Ref<Products>& products : {after->Products, after->ProductsFromTalents}) {
        for (const Ref<ProductItem>& product : products->ProductItems)
            promised += product->Type == ProductItemTypeEnum::CURRENCY ? product->Amount : 0;
    }
    player->Ask(New<ReactiveRewardGiveRequest>(item));
    EXPECT_EQ(crowns(), owned + promised);
    // The reward has been given, so no chest is open any more that an advert could add to.
    EXPECT_FALSE(watch(AdsType::CHEST_CARDS));
}

TEST(ChestAnswers, OnlyTheFirstDuelThatIsWonBringsAChest) {
    TestServer server;
    const auto player = server.Enter();
    const auto& missions = server.Game.Rules.All<MissionDescription>();
    Outcome outcome;
    outcome.AccountId = player->AccountId;
    // The result of the search is used unchecked, so the rules must contain a mission of this
    // type.
    outcome.Mission = *std::ranges::find(missions, MultiplayerMissionTypeEnum::PVP,
                                         &MissionDescription::MultiplayerMissionType);
    std::vector<bool> chests;
    // The outcome stays the same but for HasWon. Clearing the inbox each time keeps the chest of
    // one duel from being counted for the next.
    for (const bool hasWon : {false, true, true}) {
        outcome.HasWon = hasWon;
        player->Inbox.clear();
        server.Game.TakeOutcome(outcome);
        // Other news may arrive as well, so all messages are searched. Within one, the first item
        // alone is looked at.
        chests.push_back(std::ranges::any_of(player->Inbox, [](const Ref<Message>& news) {
            const auto rewards = boost::dynamic_pointer_cast<NewReactiveRewardItems>(news);
            return rewards && rewards->Items[0]->Type->Type == ReactiveRewardTypes::CHEST;
        }));
    }
    // The lost duel does not use up the chest: it comes with the first win after it, and the
    // second win brings none.
    EXPECT_THAT(chests, testing::ElementsAre(false, true, false));
}

TEST(ChestAnswers, TheChestOfAFirstDuelHasCardsOfTheArmyThatWonIt) {
    TestServer server;
    const Content& rules = server.Game.Rules;
    int cards = 0, ofTheDark = 0;
    // A new player for each round, because another win of the same one would bring no further
    // chest.
    for (int i = 0; i < 100; ++i) {
        const auto player = server.Enter();
        server.Game.Step([&] {
            const int darkArmy = rules.IdOf<FeaturePackType>("DarkArmy");
            player->Purse().Grant(
                Products({New<ProductItem>(ProductItemTypeEnum::FEATURE_PACK, darkArmy, 1)}), "a test");
        });
        Outcome outcome = MakeOutcome<PvpBattleResult>(*player, "duel", /*hasWon=*/true);
        outcome.Faction = FactionEnum::DARK;
        server.Game.TakeOutcome(outcome);
        // The cards are read from what the server keeps for the player, so the chest need not be
        // opened.
        for (const PendingReward& reward : server.Kept.Find<KeptRewards>(player->AccountId)->Items) {
            if (reward.Type != ReactiveRewardTypes::CHEST) continue;
            for (const Ref<ProductItem>& item : reward.Brings->ProductItems) {
                if (item->Type != ProductItemTypeEnum::CARD) continue;
                ++cards;
                ofTheDark += rules.Find<CardType>(item->TypeId)->Faction == FactionEnum::DARK;
            }
        }
    }
    EXPECT_GE(cards, 100);
    // More than a third must be of the winning army: of 120 cards at least 41, since 40 * 3 is not
    // more than 120. The check before it makes sure that the share rests on enough cards.
    EXPECT_GT(ofTheDark * 3, cards);
}

TEST(ChestAnswers, TalentsPutMoreIntoAChest) {
    TestServer server;
    const auto player = server.Enter();
    const auto& rules = server.Game.Rules;
    const auto open = [&] {
        Ref<ChestRewardNotification> opened;
        server.Game.Step([&] {
            opened = OpenChest(server.Game, player->Account(),
                               *rules.Find<ChestType>(rules.IdOf<ChestType>("IronChest")));
        });
        return opened;
    };
    EXPECT_TRUE(open()->ProductsFromTalents->ProductItems.IsEmpty());
    // The talent and the division are set together, so this test does not show what either would
    // do alone.
    server.Game.Step([&] {
        player->Account().AccountTalents->FinishedElements.Add(rules.IdOf<MilestoneElement>("HeavyChests1"));
        player->Account().AccountDarkFactionInfo->Division =
            rules.Find<Division>(Division::START_DIVISION_DARK_ID + 2);
    });
    const auto opened = open();
    ASSERT_EQ(opened->ProductsFromTalents->ProductItems.Count(), 1);
    // Relies on the currency being the first product of the chest.
    const int crowns = opened->Products->ProductItems[0]->Amount;
    // The talent adds 5 percent in whole crowns, and the tolerance leaves room for rounding: for
    // 250 crowns the exact share is 12.5, and both 12 and 13 pass.
    EXPECT_NEAR(opened->ProductsFromTalents->ProductItems[0]->Amount, crowns * 5 / 100.0, 0.5);
}

TEST(ChestAnswers, EachChestHasGemsForTheTalentThatSeeksThem) {
    TestServer server;
    const auto player = server.Enter();
    const auto areForTheTalent = [](const Ref<ChestItem>& line) {
        // With a chance of 0 the line adds nothing to the 1000 of its slot, which also sets it
        // apart from gems that are drawn in the usual way.
        return line->TypeId == Currency::ID_HARD && line->Prob == 0;
    };
    for (const Ref<ChestType>& chest : server.Game.Rules.All<ChestType>()) {
        // A chest that yields nothing needs no such line.
        if (chest->PrizeMax == 0) continue;
        const auto lines = LinesOfChest(server.Game, server.Game.Accounts.Get(player->AccountId), *chest);
        EXPECT_EQ(std::ranges::count_if(lines, areForTheTalent), 1) << chest->Icon;
    }
}

/// The client takes these endings for random cards.
TEST(ChestAnswers, OnlyRandomCardsHaveTheirEndings) {
    for (const Ref<CardType>& card : Content::Standard().All<CardType>()) {
        const bool isRandom = card->EntityId <= CardType::ENTITY_ID_RANDOM_ANY;
        // Must hold both ways: an id that ends in 91 to 99 belongs to a random card, and each
        // random card has such an id. So 1291 has to be random and 1290 must not be.
        EXPECT_EQ(card->Id % 100 > 90, isRandom) << card->Id;
    }
}

}  // namespace
}  // namespace zarn::server

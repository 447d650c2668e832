/*
 * Tests the repositories that hold the account's currencies, cards, divisions and chat state. The
 * usual course is to fill the profile or the game's meta data, call LogOn to bring it to the
 * repositories, then apply an update and read the result. An update may name only some of the
 * entries, and several checks are about what happens to the rest.
 */
#include <gmock/gmock.h>

#include "client/data/account/ChatRepositories.h"
#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/account/PersistentLeaguesRepository.h"
#include "client/data/testing/TestAppWithData.h"
#include "core/testing/TestLog.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/chat/ChatMessages.h"
#include "shared/protocol/chat/ChatRecords.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/shop/Goods.h"

namespace zarn {
namespace {

using testing::ElementsAre;

class AccountDataTest : public testing::Test {
 protected:
    /// Replaces the ranks: for each faction divisions from 0, 100 and 300 points, each in a league of its
    /// own.
    void MakeRanks() {
        m_app.Meta->Divisions.Clear();
        m_app.Meta->Leagues.Clear();
        for (const auto& [faction, firstId] :
             {std::pair(FactionEnum::LIGHT, 1), std::pair(FactionEnum::DARK, 1001)}) {
            int id = firstId;
            for (const int rating : {0, 100, 300}) {
                Division& division = *m_app.Meta->Divisions.Add(WithId<Division>(id));
                // A league takes the same id as its division, and the increment then leaves id at
                // the next division.
                division.League = m_app.Meta->Leagues.Add(WithId<League>(id++));
                division.League->HintColor = "FF0000";
                division.Faction = faction;
                division.Rating = rating;
                // By now id is that of the following division, so LIGHT is chained 1, 2, 3, and 0
                // ends the chain at 300 points.
                division.NextId = rating == 300 ? 0 : id;
            }
        }
    }
    // The division is given by the caller, not worked out from the rating, so the two must fit
    // each other. It must also exist, as the result of the lookup is used unchecked.
    void Rate(FactionEnum faction, int rating, int divisionId) {
        auto& leagues = m_app.Get<PersistentLeaguesRepository>();
        const Ref<Division> division = leagues.GetDivisionByIdUnsafe(divisionId)->Division;
        leagues.SetAccountRating({faction, New<AccountFactionInfo>(rating, division->League, division)});
    }

    TestLog m_log;
    TestAppWithData m_app;
    // Refers into the profile of m_app and so must be declared after it. Changes made through it
    // reach the repositories at the next LogOn.
    AccountBalance& m_balance = *m_app.Profile->Account->Balance;
    const Ref<Currency> m_soft = WithId<Currency>(Currency::ID_SOFT),
                        m_hard = WithId<Currency>(Currency::ID_HARD);
};

TEST_F(AccountDataTest, CurrenciesFollowTheNewsAndDoNotPassToTheNextAccount) {
    m_balance.Currency = {{m_soft, 100}, {m_hard, 5}};
    m_balance.LimitCurrency.Add(m_soft, New<AccountLimitCurrency>(CurrencyLimitTypeEnum::WEEK, 900, 10));
    m_app.LogOn();
    auto& currencies = m_app.Get<PersistentCurrencyRepository>();

    // Only the soft currency is named: it goes from 100 to 70 and keeps 100 as its previous value,
    // while the hard one stays at 5.
    currencies.SetAccountCurrency({{m_soft, 70}});
    EXPECT_EQ(currencies.SoftCurrency().Value(), 70);
    EXPECT_EQ(currencies.PreviousSoftCurrencyValue(), 100);
    EXPECT_EQ(currencies.HardCurrency().Value(), 5);

    // The update carries numbers but no type, so WEEK must survive from the profile. The hard
    // currency had no limit there, and the 1 given for it must not create one.
    currencies.SetLimitCurrency({{m_soft, 20}}, {{m_soft, 950}, {m_hard, 1}});
    EXPECT_EQ(*currencies.CurrencyLimitCollection().Find(m_soft->Id), 20);
    EXPECT_EQ(currencies.CurrencyLimitInfo().Find(m_soft->Id)->Amount, 950);
    EXPECT_EQ(currencies.CurrencyLimitInfo().Find(m_soft->Id)->Type, CurrencyLimitTypeEnum::WEEK);
    EXPECT_FALSE(currencies.CurrencyLimitInfo().Contains(m_hard->Id));

    // The second logon brings no hard currency, so the 5 from the first must be gone rather than
    // kept as in an update.
    m_balance.Currency = {{m_soft, 1}};
    m_app.LogOn();
    EXPECT_EQ(currencies.SoftCurrency().Value(), 1);
    EXPECT_EQ(currencies.HardCurrency().Value(), 0);
}

TEST_F(AccountDataTest, SaysWhatThePlayerCanAfford) {
    m_balance.Currency = {{m_soft, 100}};
    m_app.LogOn();
    // The player holds 100 soft and nothing else. Twice 50 is just enough and twice 51 is not;
    // four times 1 << 30 is 2^32, which would wrap to 0 in 32 bits and look affordable. The hard
    // goods with a Sku depend on the open store, the real ones do not, and without a Sku an open
    // store is no help.
    const struct {
        int CurrencyId, Cost, Amount;
        const char* Sku;
        bool IsStoreOpen, IsEnough;
    } cases[] = {
        {Currency::ID_SOFT, 50, 2, "", false, true},       {Currency::ID_SOFT, 51, 2, "", false, false},
        {Currency::ID_SOFT, 1 << 30, 4, "", false, false}, {Currency::ID_HARD, 0, 1, "", false, true},
        {Currency::ID_FREE, 9, 1, "", false, true},        {Currency::ID_HARD, 9, 1, "gems", true, true},
        {Currency::ID_HARD, 9, 1, "gems", false, false},   {Currency::ID_REAL, 9, 1, "gems", false, true},
        {Currency::ID_ARENA_TICKET, 1, 1, "", true, false}};
    for (const auto& one : cases) {
        Goods goods;
        goods.CostType = WithId<Currency>(one.CurrencyId);
        goods.CostValue = one.Cost;
        goods.Sku = one.Sku;
        // The difference of the pointers is the index of the case, which names it in a failure.
        EXPECT_EQ(
            m_app.Get<PersistentCurrencyRepository>().IsEnoughCurrency(goods, one.IsStoreOpen, one.Amount),
            one.IsEnough)
            << "case " << &one - cases;
    }
}

TEST_F(AccountDataTest, CardsThatTheNewsDoNotNameKeepTheirCounts) {
    UpgradeLevel first, second;
    first.Card = WithId<CardType>(1);
    second.Card = WithId<CardType>(2);
    m_balance.CardAmounts = {{first.Card, 3}, {second.Card, 4}};
    m_app.LogOn();
    auto& cards = m_app.Get<PersistentCardsRepository>();
    cards.SetAccountCards({{first.Card, 9}});
    EXPECT_EQ(cards.GetCardsCountForUpgrade(first), 9);
    EXPECT_EQ(cards.GetCardsCountForUpgrade(second), 4);
    // An upgrade level without a card must count as 0 rather than fail.
    EXPECT_EQ(cards.GetCardsCountForUpgrade({}), 0);
}

TEST_F(AccountDataTest, RatingsPlaceThePlayerInTheDivisions) {
    using enum FactionEnum;
    MakeRanks();
    m_app.LogOn();
    const auto& leagues = m_app.Get<PersistentLeaguesRepository>();
    // Asked before any rating is set, when the player must count as below division 2.
    EXPECT_TRUE(leagues.IsPlayerDivisionLessThenMinimalDivision(2));
    Rate(LIGHT, 150, 2);
    Rate(DARK, 450, 1003);

    EXPECT_FALSE(leagues.IsPlayerDivisionLessThenMinimalDivision(3));
    // LIGHT has 150 points. Division 1 ends at 100, so it is full and capped at 1; division 2 runs
    // from 100 to 300, so 50 of 200 gives 0.25; division 3 is not reached and gives 0. DARK is in
    // the last division, where 450 points against its 300 give 1.5, without a cap.
    EXPECT_EQ(leagues.GetNormalizedProgressOfDivision(1, LIGHT), 1);
    EXPECT_EQ(leagues.GetNormalizedProgressOfDivision(2, LIGHT), 0.25f);
    EXPECT_EQ(leagues.GetNormalizedProgressOfDivision(3, LIGHT), 0);
    EXPECT_EQ(leagues.GetNormalizedProgressOfDivision(1003, DARK), 1.5f);
    EXPECT_FALSE(leagues.IsDivisionCurrent(1, LIGHT));
    EXPECT_TRUE(leagues.IsDivisionCurrent(2, LIGHT));
    EXPECT_TRUE(leagues.IsDivisionCurrent(1003, DARK));
    // With 0 as the first argument the player's own league answers: 2 where no faction is named
    // and 1003 for DARK. Another number is taken as the league's id, so 1001 comes back as it is
    // and 77, which does not exist, throws.
    EXPECT_EQ(leagues.GetLeagueForReward(0, 0, NONE)->Id, 2);
    EXPECT_EQ(leagues.GetLeagueForReward(1001, 0, NONE)->Id, 1001);
    EXPECT_EQ(leagues.GetLeagueForReward(0, 1, DARK)->Id, 1003);
    EXPECT_THROW(leagues.GetLeagueForReward(77, 0, DARK), HVException);
}

TEST_F(AccountDataTest, ADivisionListsTheCardsThatItOpens) {
    MakeRanks();
    m_app.Meta->CardTypes.Clear();
    // Puts each card into division 2, which MakeRanks gives to LIGHT, so faction, type and entity
    // alone decide what is listed.
    const auto add = [this](int id, CardTypeEnum type, int entityId, FactionEnum faction) {
        CardType& card = *m_app.Meta->CardTypes.Add(WithId<CardType>(id));
        card.Type = type;
        card.EntityId = entityId;
        card.Faction = faction;
        card.Division = 2;
    };
    add(1, CardTypeEnum::SCROLL, 1, FactionEnum::LIGHT);
    add(2, CardTypeEnum::SCROLL, 2, FactionEnum::DARK);
    add(3, CardTypeEnum::HERO, 1, FactionEnum::LIGHT);
    add(4, CardTypeEnum::UNIT, CardType::ENTITY_ID_RANDOM_ANY, FactionEnum::LIGHT);
    m_app.LogOn();
    std::vector<int> ids;
    for (const CardInfo& card : m_app.Get<PersistentLeaguesRepository>().GetDivisionByIdUnsafe(2)->Cards)
        ids.push_back(card.CardType->Id);
    // Card 2 is missing because it is DARK, and card 4 because it stands for a random entity. The
    // hero comes before the scroll although it was added later, so the list is sorted and not in
    // the order of the data.
    EXPECT_THAT(ids, ElementsAre(3, 1));
}

TEST_F(AccountDataTest, TheChatKeepsItsBanAndItsRoomsInOrder) {
    // The profile and the local name share one object, so the lines below still fill the profile
    // before the logon.
    const Ref<ChatConfiguration> chat = m_app.Profile->ChatConfiguration = New<ChatConfiguration>();
    chat->BanEndDate = DateTime(5);
    chat->AccountIdsForPrivateRooms = {1, 2, 3};
    m_app.LogOn();
    auto& bans = m_app.Get<PersistentChatBanRepository>();
    EXPECT_EQ(bans.BanEndDate().Value(), DateTime(5));
    bans.UpdateBanEndDate(ChatBanChangeNotification(DateTime(9)));
    EXPECT_EQ(bans.BanEndDate().Value(), DateTime(9));

    auto& rooms = m_app.Get<PersistentPrivateChatRoomsRepository>();
    // The rooms start as 1, 2, 3. Adding 4 gives 4, 1, 2, 3; adding 2 changes nothing, since it is
    // there already; pushing 3 moves it to the front without a second entry.
    rooms.TryAddElementToTop(4);
    rooms.TryAddElementToTop(2);
    rooms.PushElementToTopOrAdd(3);
    EXPECT_THAT(rooms.PrivateChatRooms(), ElementsAre(3, 4, 1, 2));
}

}  // namespace
}  // namespace zarn

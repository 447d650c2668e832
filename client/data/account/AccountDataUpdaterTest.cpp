/*
 * Logs a test account on, sends one message of each kind through the client's dispatcher and reads
 * the result from the real repositories. It then disposes the updater and shows that a further
 * message changes nothing. The steps build on one another: the balance set by the first message is
 * the one expected again at the end.
 */
#include "client/data/account/AccountDataUpdater.h"

#include <gtest/gtest.h>

#include "client/connector/testing/TestSession.h"
#include "client/data/account/PersistentCardsRepository.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/talents/ResearchedMilestoneElementsRepository.h"
#include "client/data/testing/TestAppWithData.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountBalance.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/shop/Goods.h"
#include "shared/protocol/talents/Talents.h"

namespace zarn {
namespace {

class AccountDataUpdaterTest : public testing::Test, protected net::TestSession {
 protected:
    // Goes through the same dispatcher as the session's messages. The expectations follow
    // directly, so they rely on the handlers having run when Dispatch returns.
    void Receive(const Ref<Message>& news) { Client.Connection.Dispatcher().Dispatch(*news); }

    TestAppWithData m_app;
};

TEST_F(AccountDataUpdaterTest, BringsTheNewsToTheKeepersUntilItIsDisposed) {
    const Ref<Currency> soft = New<Currency>();
    soft->Id = Currency::ID_SOFT;
    // The account has to be filled before LogOn, because the repositories copy its balance once it
    // is ready.
    AccountBalance& balance = *m_app.Profile->Account->Balance;
    balance.Currency = {{soft, 100}};
    // This entry is needed for the limit check below: SetLimitCurrency replaces a limit only where
    // the login brought one, so without it 950 would be dropped and Find would return null.
    balance.LimitCurrency = {{soft, New<AccountLimitCurrency>(CurrencyLimitTypeEnum::WEEK, 900, 10)}};
    m_app.LogOn();
    const auto currencies = m_app.Services.Resolve<PersistentCurrencyRepository>();
    const auto cards = m_app.Services.Resolve<PersistentCardsRepository>();
    const auto talents = m_app.Services.Resolve<ResearchedMilestoneElementsRepository>();
    AccountDataUpdater updater(Messages, currencies, cards, talents);
    updater.Initialize();

    Receive(New<SetAccountBalance>(soft, 70));
    EXPECT_EQ(currencies->SoftCurrency().Value(), 70);

    // 20 is the earned count and 950 the new limit; they end up in two separate collections.
    const auto limits = New<SetAccountBalanceLimit>(soft, 20);
    limits->NumberLimitCurrency = {{soft, 950}};
    Receive(limits);
    EXPECT_EQ(*currencies->CurrencyLimitCollection().Find(soft->Id), 20);
    EXPECT_EQ(currencies->CurrencyLimitInfo().Find(soft->Id)->Amount, 950);

    UpgradeLevel level;
    level.Card = New<CardType>();
    level.Card->Id = 1;
    const auto newCards = New<SetAccountCards>();
    newCards->Cards = {{level.Card, 9}};
    Receive(newCards);
    EXPECT_EQ(cards->GetCardsCountForUpgrade(level), 9);

    const auto newTalents = New<SetAccountTalents>();
    newTalents->AccountTalents = New<AccountTalents>(List<int>{4});
    Receive(newTalents);
    EXPECT_TRUE(talents->IsMilestoneElementResearched(4));

    // The message after this would set the balance to 1, so a value still at 70 proves that the
    // subscription has ended.
    updater.Dispose();
    Receive(New<SetAccountBalance>(soft, 1));
    EXPECT_EQ(currencies->SoftCurrency().Value(), 70);
}

}  // namespace
}  // namespace zarn

/*
 * Lets the server side of a test send account messages to a running client and checks what arrives
 * in the purse, the log and the dialogs. The fixture starts the client in its constructor, so a
 * test can send at once, but it has to wait before it reads the result.
 */
#include "client/app/sources/SessionDataSources.h"
#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "client/meta/testing/MetaTest.h"
#include "client/texts/TimeAndNumberTexts.h"
#include "shared/protocol/account/AccountMessages.h"
#include "shared/protocol/economy/Currency.h"

namespace zarn::account {
namespace {

using namespace std::chrono_literals;
using testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::StartsWith;

class AccountTest : public MetaTest {
 protected:
    AccountTest() { Start(); }
};

TEST_F(AccountTest, WhatTheServerGivesIsInThePurseAtOnce) {
    Give(Currency::ID_HARD, 50);
    Wait(0.02);
    EXPECT_EQ(Get<PersistentCurrencyRepository>().HardCurrency().Value(), 50);
}

TEST_F(AccountTest, OnlyTheDailyLimitOfBattlePassPointsIsExplained) {
    // The handler throws for this currency and catches that itself, so one log entry and no dialog
    // is the expected outcome.
    Player.Tell(New<CurrencyLimitNotification>(Currency::ID_SOFT));
    Wait(1);
    EXPECT_FALSE(Find("button_action"));
    EXPECT_THAT(TakeErrors(),
                ElementsAre(StartsWith("CurrencyLimitNotificationHandler.LimitNotificationHandler")));

    // The reset of the day before yesterday is all that the account knows.
    Get<AccountDataSource>().Account()->NextDate = Now() - 48h + 90min + 59s;
    // The date is 46 h 29 min 1 s past. Its remainder by a day is -22 h 29 min 1 s, and a day more
    // makes 1 h 30 min 59 s. The 59 seconds are a reserve: the text still says 90 minutes after
    // the wait below.
    Player.Tell(New<CurrencyLimitNotification>(Currency::ID_BATTLE_PASS_POINT));
    Wait(1);
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr("no more Battle Pass points")));
    EXPECT_THAT(ShownTexts(), Contains(HasSubstr(GUIUtils::FormatLocalizedTime(90min))));
    LookAt("currency-limit");
}

}  // namespace
}  // namespace zarn::account

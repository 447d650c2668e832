/*
 * Sends debug commands as JSON through a player's session on a test server and reads the outcome
 * from the answer's status, from its message and from the account. HasTesters is off to begin
 * with, so each test that expects more than a refusal sets it first. In the longer tests the steps
 * build on one another: a check relies on the state that earlier commands left.
 */
#include <gmock/gmock.h>

#include "core/testing/TestLog.h"
#include "server/content/Loadout.h"
#include "server/testing/TestServer.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"
#include "shared/protocol/rewards/EntranceRewards.h"
#include "shared/protocol/session/DebugMessages.h"
#include "shared/protocol/shop/OfferMessages.h"
#include "shared/protocol/shop/Offers.h"
#include "shared/protocol/shop/Sales.h"

namespace zarn::server {
namespace {

class CheatAnswersTest : public testing::Test {
 protected:
    /// The status of the answer.
    int Send(std::string command) {
        const auto request = New<UniversalDebugRequest>();
        request->Command = std::move(command);
        // Emptied first, so that what the inbox holds afterwards came with this command and not
        // with an earlier one.
        m_player->Inbox.clear();
        return m_player->Ask(request)->Status;
    }
    static std::string Invoice(std::string_view item) {
        // Doubled braces are literal ones for fmt; the single pair takes the item. Since it stands
        // inside the brackets of a list, the text may also hold several items with commas between
        // them. The accountID is 1 whoever sends it.
        return fmt::format(
            R"({{"type": "Billing", "command": "newInvoice", "accountID": 1, "product": [{}]}})", item);
    }
    int Gems(DirectPlayer& player) { return player.Purse().Amount(Currency::ID_HARD); }

    TestLog m_log;
    TestServer m_server;
    // Both enter m_server, so they must be declared after it: members are built in the order of
    // their declaration.
    const std::shared_ptr<DirectPlayer> m_other = m_server.Enter(), m_player = m_server.Enter();
};

const std::string kSomeGems = R"({"type": "CURRENCY", "typeId": 3, "amount": 100 })";

TEST_F(CheatAnswersTest, OnlyTestersMay) {
    const int before = Gems(*m_player);
    EXPECT_EQ(Send(Invoice(kSomeGems)), UniversalDebugAnswer::STATUS_CHEATER);
    EXPECT_EQ(Gems(*m_player), before);
}

TEST_F(CheatAnswersTest, WhatIsGivenIsForTheSessionsOwnAccountAndEachTimeAnew) {
    m_server.Game.HasTesters = true;
    const int before = Gems(*m_player), ofOther = Gems(*m_other);
    EXPECT_EQ(Send(Invoice(kSomeGems)), 0);
    EXPECT_EQ(Send(Invoice(kSomeGems)), 0);
    // Two equal commands of 100 give 200, so a repeated invoice is not taken for a duplicate.
    EXPECT_EQ(Gems(*m_player), before + 200);
    EXPECT_EQ(Gems(*m_other), ofOther);
}

TEST_F(CheatAnswersTest, WhatIsDamagedOrOutOfRangeChangesNothing) {
    m_server.Game.HasTesters = true;
    const int before = Gems(*m_player);
    // The first two are no JSON, the next two are JSON but no object. Then come a name that is a
    // number, an unknown name, a product that is not in a list, and amounts that are negative,
    // beyond 64 bits or fractional. After an unknown type, the last command puts a bad item behind
    // a good one.
    for (const std::string& command :
         {std::string(), std::string("{"), std::string("[]"), std::string("7"),
          std::string(R"({"command": 7})"), std::string(R"({"command": "openTheGates"})"),
          std::string(R"({"command": "newInvoice", "product": {"type": "CURRENCY"}})"),
          Invoice(R"({"type": "CURRENCY", "typeId": 3, "amount": -100})"),
          Invoice(R"({"type": "CURRENCY", "typeId": 3, "amount": 99999999999999999999})"),
          Invoice(R"({"type": "CURRENCY", "typeId": 3, "amount": 1.5})"),
          Invoice(R"({"type": "CASTLE", "typeId": 3, "amount": 1})"),
          Invoice(kSomeGems + R"(, {"type": "CURRENCY", "typeId": 4711, "amount": 1})")})
        EXPECT_GT(Send(command), 0) << command;
    // This also covers the last command: its good item, worth 100, must not be granted on its own.
    EXPECT_EQ(Gems(*m_player), before);
}

TEST_F(CheatAnswersTest, EachDoesWhatItsButtonSays) {
    m_server.Game.HasTesters = true;
    const Content& rules = m_server.Game.Rules;
    const auto account = [this]() -> const Account& {
        return m_server.Game.Accounts.Get(m_player->AccountId);
    };
    // The command is a fragment that starts with the quoted name. Whatever follows the name lands
    // beside it in the same object, so "setEquipments", "equipmentLVL": 2 yields two members.
    const auto send = [this](std::string command) {
        EXPECT_EQ(Send(fmt::format(R"({{"type": "Debug", "accountId": 1, "command": {}}})", command)), 0)
            << command;
    };
    const auto levelOf = [&](const char* unit) {
        return ReachedLevel(account(), UpgradeTypeEnum::UNIT, rules.IdOf<UnitType>(unit));
    };

    send(R"("executeMission", "missionId": )" + std::to_string(rules.IdOf<MissionDescription>("vigil")));
    EXPECT_EQ(account().Missions->PveMissionsResult.Count(), 1);

    send(R"("setProfileMmr","faction": "DARK", "mmr": 120)");
    EXPECT_EQ(account().AccountDarkFactionInfo->Rating, 120);
    // Asked by hand because Send returns the status alone, and here the rating comes back as text
    // in the message.
    const auto read = New<UniversalDebugRequest>();
    read->Command = R"({"command": "getProfileMmr", "faction": "DARK"})";
    m_player->Inbox.clear();
    EXPECT_EQ(m_player->Ask(read)->Message, "120");

    send(R"("allUpgradeUnitsBuildingsScrolls", "maxUpgradeLVL": 3)");
    EXPECT_EQ(levelOf("Footman"), 3);
    const auto footman = rules.IdOf<UnitType>("Footman");
    // After everything was raised to 3, this one goes down to 2. So the command sets a level
    // rather than just raising it, and the Archer, still at 3, shows that it touches a single
    // unit.
    send(fmt::format(R"("upgradeUnitBuildingScroll", "entityId": {}, "upgradeTypeEnum":"UNIT", )"
                     R"("maxUpgradeLVL": 2)",
                     footman));
    EXPECT_EQ(levelOf("Footman"), 2);
    EXPECT_EQ(levelOf("Archer"), 3);

    send(R"("deleteEquipments")");
    EXPECT_TRUE(account().Equipment->Equipments.IsEmpty());
    send(R"("setEquipments", "equipmentLVL": 2)");
    EXPECT_FALSE(account().Equipment->Equipments.IsEmpty());

    send(fmt::format(R"("makeOffer", "offerId": {})", rules.IdOf<Sale>("CrownSale")));
    const auto offers = m_player->Heard<OffersUpdateNotification>();
    // Exactly one, so the offer is neither missing from the notification nor listed twice.
    EXPECT_EQ(std::ranges::count(offers->Offers, rules.IdOf<Sale>("CrownSale"), &Offer::Id), 1);

    // Seven skips, one for each day, bring the calendar of the first week to its end.
    for (int day = 0; day < 7; ++day) send(R"("skipOneDayOfEntrance", "entranceEnum": "ENTRANCE_7")");
    EXPECT_FALSE(account().AccountEntrance->AccountEntrance14);
    // An assertion, because today() below goes through this pointer.
    ASSERT_TRUE(account().AccountEntrance->AccountEntrance30) << "the month follows the first week";

    // Whatever a calendar has brought, it brings again.
    const auto today = [&] { return account().AccountEntrance->AccountEntrance30->Day; };
    const auto take = [this] {
        m_player->Inbox.clear();
        const auto request = New<EntranceRewardTakeRequest>();
        request->EntranceEnum = EntranceEnum::ENTRANCE_30;
        return m_player->Ask(request)->Status;
    };
    send(R"("updateEntrance", "entranceEnum": "ENTRANCE_30")");
    EXPECT_EQ(take(), 0);
    send(R"("skipOneDayOfEntrance", "entranceEnum": "ENTRANCE_30")");
    EXPECT_EQ(today(), 1);
    // The reward of day 0 was taken above and the skip moved on to day 1. The update goes back to
    // day 0 and makes its reward free to take once more.
    send(R"("updateEntrance", "entranceEnum": "ENTRANCE_30")");
    EXPECT_EQ(today(), 0);
    EXPECT_EQ(take(), 0);
}

TEST_F(CheatAnswersTest, ASeasonThatEndsEarlyIsFollowedByAWholeOne) {
    m_server.Game.HasTesters = true;
    const int scaleId = m_server.Game.Rules.IdOf<PrizeScaleType>("Season");
    // Asks for the scale as a client would and returns the start of its current season, which
    // tells whether a new one has begun.
    const auto refresh = [&] {
        m_player->Inbox.clear();
        const auto request = New<RefreshQuestRequest>();
        request->PrizeScaleId = List<int>{scaleId};
        return m_player->Ask(request)->PrizeScaleById[scaleId]->StartDate;
    };
    EXPECT_EQ(Send(fmt::format(R"({{"command": "setRemainingMinutesToScalesByScaleId", "expirationTime": 5, )"
                               R"("timeUnit": "SECONDS", "scaleId": {}}})",
                               scaleId)),
              0);
    // Read after the command, yet taken as the moment from which the 5 seconds count; the sums
    // below need a calendar that stands still until it is moved.
    const DateTime now = m_server.Game.Calendar.Now();
    EXPECT_LT(refresh(), now) << "it has not ended yet";
    m_server.Game.Calendar.MoveOn(std::chrono::seconds(6));
    // The clock is now 6 seconds on, one past the end. The new season starts where the old one
    // ended, at 5, and not at the moment of asking. The second call gives the same start, so
    // asking again does not begin another.
    EXPECT_EQ(refresh(), now + std::chrono::seconds(5));
    EXPECT_EQ(refresh(), now + std::chrono::seconds(5));
}

}  // namespace
}  // namespace zarn::server

#include <gmock/gmock.h>

#include "core/testing/TestLog.h"
#include "server/testing/TestServer.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/session/DebugMessages.h"

namespace zarn::server {
namespace {

class CheatAnswersTest : public testing::Test {
 protected:
    /// The status of the answer.
    int Send(std::string command) {
        const auto request = New<UniversalDebugRequest>();
        request->Command = std::move(command);
        m_player->Inbox.clear();
        return m_player->Ask(request)->Status;
    }
    static std::string Invoice(std::string_view item) {
        return fmt::format(
            R"({{"type": "Billing", "command": "newInvoice", "accountID": 1, "product": [{}]}})", item);
    }
    int Gems(DirectPlayer& player) { return player.Purse().Amount(Currency::ID_HARD); }

    TestLog m_log;
    TestServer m_server;
    const std::shared_ptr<DirectPlayer> m_other = m_server.Enter(), m_player = m_server.Enter();
};

const std::string kGems = R"({"type": "CURRENCY", "typeId": 3, "amount": 100 })";

TEST_F(CheatAnswersTest, OnlyTestersMay) {
    const int before = Gems(*m_player);
    EXPECT_EQ(Send(Invoice(kGems)), UniversalDebugAnswer::STATUS_CHEATER);
    EXPECT_EQ(Gems(*m_player), before);
}

TEST_F(CheatAnswersTest, WhatIsGivenIsForTheSessionsOwnAccountAndEachTimeAnew) {
    m_server.Game.HasTesters = true;
    const int before = Gems(*m_player), ofOther = Gems(*m_other);
    EXPECT_EQ(Send(Invoice(kGems)), 0);
    EXPECT_EQ(Send(Invoice(kGems)), 0);
    EXPECT_EQ(Gems(*m_player), before + 200);
    EXPECT_EQ(Gems(*m_other), ofOther);
}

TEST_F(CheatAnswersTest, WhatIsDamagedOrOutOfRangeChangesNothing) {
    m_server.Game.HasTesters = true;
    const int before = Gems(*m_player);
    for (const std::string& command :
         {std::string(), std::string("{"), std::string("[]"), std::string("7"),
          std::string(R"({"command": 7})"), std::string(R"({"command": "openTheGates"})"),
          std::string(R"({"command": "newInvoice", "product": {"type": "CURRENCY"}})"),
          Invoice(R"({"type": "CURRENCY", "typeId": 3, "amount": -100})"),
          Invoice(R"({"type": "CURRENCY", "typeId": 3, "amount": 99999999999999999999})"),
          Invoice(R"({"type": "CURRENCY", "typeId": 3, "amount": 1.5})"),
          Invoice(R"({"type": "CASTLE", "typeId": 3, "amount": 1})"),
          Invoice(kGems + R"(, {"type": "CURRENCY", "typeId": 4711, "amount": 1})")})
        EXPECT_GT(Send(command), 0) << command;
    EXPECT_EQ(Gems(*m_player), before);
}

}  // namespace
}  // namespace zarn::server

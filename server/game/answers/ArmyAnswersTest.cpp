#include <gtest/gtest.h>

#include "core/testing/TestLog.h"
#include "server/testing/TestServer.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Upgrade.h"

namespace zarn::server {
namespace {

class ArmyAnswersTest : public testing::Test {
 protected:
    template <class T>
    Ref<T> Rule(std::string_view name) {
        return m_server.Game.Rules.Find<T>(m_server.Game.Rules.IdOf<T>(name));
    }
    const Account& LogOn() {
        m_player = m_server.Enter(m_player->AccountId);
        return m_server.Game.Accounts.Get(m_player->AccountId);
    }

    TestLog m_log;
    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

TEST_F(ArmyAnswersTest, ADivisionOpensItsPartOfTheArmyOnce) {
    const Ref<UnitType> footman = Rule<UnitType>("Footman"), pikeman = Rule<UnitType>("Pikeman");
    const Ref<UpgradeLevel> first = Rule<UpgradeLevel>("Footman1");
    const Account& beginner = LogOn();
    EXPECT_TRUE(beginner.Units->OpenUnits.Contains(footman) && beginner.Units->Units.Contains(first));
    EXPECT_TRUE(beginner.Buildings->OpenBuildings.Contains(Rule<BuildingType>("Keep")->Levels[2]));
    EXPECT_TRUE(beginner.Scrolls->OpenScrolls.Contains(Rule<ScrollType>("Fury")));
    EXPECT_FALSE(beginner.Units->OpenUnits.Contains(pikeman));
    EXPECT_TRUE(beginner.Units->NewUnits.IsEmpty());

    m_server.Game.Step([&] {
        Account& account = m_player->Account();
        account.Units->Units.Remove(first);
        account.Units->Units.Add(Rule<UpgradeLevel>("Footman2"));
        account.AccountLightFactionInfo->Division = Rule<Division>("LightDivision2");
    });
    const Account& risen = LogOn();
    EXPECT_TRUE(risen.Units->OpenUnits.Contains(pikeman) && risen.Units->NewUnits.Contains(pikeman));
    EXPECT_FALSE(risen.Units->OpenUnits.Contains(Rule<UnitType>("Ghoul"))) << "the other faction's";
    EXPECT_FALSE(risen.Units->Units.Contains(first));
}

}  // namespace
}  // namespace zarn::server

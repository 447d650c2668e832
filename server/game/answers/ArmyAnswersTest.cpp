#include <gmock/gmock.h>

#include "core/testing/TestLog.h"
#include "server/testing/TestOutcome.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/economy/UpgradeMessages.h"

namespace zarn::server {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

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

    /// Looks at everything that is new, as the client does, and says what was.
    std::vector<int> TakeNewcomers() {
        m_player->Inbox.clear();
        m_server.Game.BeginMainScene(*m_player);
        std::map<int, Ref<ReactiveRewardItem>> announced;
        for (const Ref<Message>& news : std::exchange(m_player->Inbox, {})) {
            if (const auto rewards = boost::dynamic_pointer_cast<NewReactiveRewardItems>(news)) {
                for (const Ref<ReactiveRewardItem>& item : rewards->Items) announced[item->Id] = item;
            }
        }
        std::vector<int> newcomers;
        for (const auto& [id, item] : announced) {
            if (item->Type->Type != ReactiveRewardTypes::OPEN_ENTITY) continue;
            m_player->Ask(New<ReactiveRewardInfoRequest>(item));
            const auto opened = m_player->Next<OpenEntityNotification>();
            EXPECT_EQ(opened->SilentOpen, opened->UpgradeLevel->Type != UpgradeTypeEnum::UNIT)
                << "only soldiers have a window";
            newcomers.push_back(opened->EntityId);
            m_player->Ask(New<ReactiveRewardGiveRequest>(item));
        }
        return newcomers;
    }

    TestLog m_log;
    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

TEST_F(ArmyAnswersTest, ANewPlayerBeginsWithTheArmyOfTheFirstDivision) {
    const Account& beginner = LogOn();
    EXPECT_TRUE(beginner.Units->OpenUnits.Contains(Rule<UnitType>("Footman")));
    EXPECT_TRUE(beginner.Units->Units.Contains(Rule<UpgradeLevel>("Footman1")));
    EXPECT_TRUE(beginner.Buildings->OpenBuildings.Contains(Rule<BuildingType>("Keep")->Levels[2]));
    EXPECT_TRUE(beginner.Scrolls->OpenScrolls.Contains(Rule<ScrollType>("Fury")));
    EXPECT_FALSE(beginner.Units->OpenUnits.Contains(Rule<UnitType>("Pikeman")));
    EXPECT_TRUE(beginner.Units->NewUnits.IsEmpty());
    EXPECT_THAT(TakeNewcomers(), IsEmpty());
}

TEST_F(ArmyAnswersTest, BuildingsOfLaterDivisionsAreLockedUntilThen) {
    const Account& beginner = LogOn();
    for (const Ref<UpgradeLevel>& first : m_server.Game.Rules.All<UpgradeLevel>()) {
        if (first->Type != UpgradeTypeEnum::BUILDING || first->Level != 1) continue;
        for (const Ref<BuildingLevelType>& level :
             m_server.Game.Rules.Find<BuildingType>(first->OwnerId)->Levels) {
            EXPECT_TRUE(beginner.Buildings->OpenBuildings.Contains(level) ||
                        level->AvailableEnum == EntityAvailableEnum::NOT_AVAILABLE_CAN_BE_SHOWN)
                << "a client would offer to improve " << level->Id;
        }
    }
}

TEST_F(ArmyAnswersTest, ADivisionOpensItsPartOfTheArmyOnceThePlayerHasSeenIt) {
    const Account& account = LogOn();
    m_server.Game.Step([&] {
        Account& risen = m_player->Account();
        risen.Units->Units.Remove(Rule<UpgradeLevel>("Footman1"));
        risen.Units->Units.Add(Rule<UpgradeLevel>("Footman2"));
        risen.AccountLightFactionInfo->Division = Rule<Division>("LightDivision2");
    });
    LogOn();
    const Ref<UnitType> pikeman = Rule<UnitType>("Pikeman");
    EXPECT_FALSE(account.Units->OpenUnits.Contains(pikeman));
    EXPECT_THAT(TakeNewcomers(), AllOf(Contains(pikeman->Id), Not(Contains(Rule<UnitType>("Ghoul")->Id))))
        << "those of the other faction stay closed";
    EXPECT_TRUE(account.Units->OpenUnits.Contains(pikeman) && account.Units->NewUnits.Contains(pikeman));
    EXPECT_TRUE(account.Scrolls->NewScroll.IsEmpty()) << "the client knows of no news without a window";
    EXPECT_TRUE(account.Units->Units.Contains(Rule<UpgradeLevel>("Pikeman1")));
    EXPECT_FALSE(account.Units->Units.Contains(Rule<UpgradeLevel>("Footman1")));
    LogOn();
    EXPECT_THAT(TakeNewcomers(), IsEmpty());
}

TEST_F(ArmyAnswersTest, SomeVictoriesOpenAUnitBeforeTheDivisionDoes) {
    const Account& account = LogOn();
    for (const int stars : {0, 1, 3})
        m_server.Game.TakeOutcome(MakeOutcomeOfMission(*m_player, "reckoning", stars));
    EXPECT_THAT(TakeNewcomers(), ElementsAre(UnitType::NECROMANT_ID));
    EXPECT_TRUE(account.Units->OpenUnits.Contains(Rule<UnitType>("Skeleton"))) << "that it raises";
}

}  // namespace
}  // namespace zarn::server

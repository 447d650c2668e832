#include <gmock/gmock.h>

#include "core/testing/TestLog.h"
#include "server/battle/Outcome.h"
#include "server/game/Chests.h"
#include "server/game/Quests.h"
#include "server/game/Rewards.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountArmy.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/economy/UpgradeMessages.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/equipment/EquipmentMessages.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestRewardMessages.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/quests/QuestUpdateMessages.h"
#include "shared/protocol/rewards/Chests.h"
#include "shared/protocol/rewards/ReactiveRewards.h"
#include "shared/protocol/rewards/RewardMessages.h"
#include "shared/protocol/talents/Talents.h"

namespace zarn::server {
namespace {

class QuestAnswersTest : public testing::Test {
 protected:
    template <class T = MainScreenQuestType>
    int Id(std::string_view name) const {
        return m_server.Game.Rules.IdOf<T>(name);
    }
    void Fight(bool wins, FactionEnum faction = FactionEnum::LIGHT) {
        Outcome outcome = MakeOutcome<PvpBattleResult>(*m_player, "duel", wins);
        outcome.Faction = faction;
        m_server.Game.TakeOutcome(outcome);
    }
    const AccountQuests& Quests() { return *m_server.Game.Accounts.Get(m_player->AccountId).Quests; }
    bool Execute(std::string_view quest) {
        m_player->Inbox.clear();
        return m_player->Ask(New<QuestExecuteRequest>(Id(quest)))->Confirm();
    }
    bool Take(std::string_view quest) {
        m_player->Inbox.clear();
        return m_player->Ask(New<MainScreenQuestRewardRequest>(Id(quest)))->Confirm();
    }
    /// The state of the quest; none for one that the player does not have.
    std::optional<QuestStateEnum> State(std::string_view quest) {
        const auto* const found = Quests().AccountMainScreenQuestsById.Find(Id(quest));
        return found ? std::optional((*found)->State) : std::nullopt;
    }

    TestLog m_log;
    TestServer m_server;
    const std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

using enum QuestStateEnum;

TEST_F(QuestAnswersTest, TheFirstBattleBringsThemAndEachLeadsToTheNext) {
    EXPECT_FALSE(State("VisitTheTree"));
    Fight(false);
    const auto opening = m_player->Heard<OpenQuestsAndOffersNotification>();
    ASSERT_TRUE(opening);
    EXPECT_TRUE(opening->MainScreenQuestsById.Contains(Id("VisitTheTree")));
    EXPECT_TRUE(opening->AccountUpgradeQuestsById.Contains(Id<UpgradeQuestType>("DarkUpgrade")));
    EXPECT_FALSE(State("FirstTalent"));

    EXPECT_FALSE(Take("VisitTheTree")) << "not done yet";
    EXPECT_TRUE(Execute("VisitTheTree"));
    EXPECT_FALSE(Execute("VisitTheTree"));
    EXPECT_FALSE(Execute("LightFirstDuel")) << "that takes more than a visit";
    EXPECT_TRUE(Take("VisitTheTree"));
    EXPECT_GT(m_player->Purse().Amount(Currency::ID_COMMON_RUNES), 0);
    EXPECT_EQ(State("FirstTalent"), STATE_IN_PROGRESS);
    const auto isNews = [](const Ref<Message>& news) {
        return boost::dynamic_pointer_cast<SetAccountQuests>(news) != nullptr;
    };
    const auto news = std::ranges::find_if(m_player->Inbox, isNews);
    ASSERT_NE(news, m_player->Inbox.end());
    const auto& quests = static_cast<SetAccountQuests&>(**news).AccountMainScreenQuests;
    ASSERT_EQ(quests.Count(), 2);
    EXPECT_EQ(quests[0]->State, STATE_REWARD_TAKEN);
    EXPECT_FALSE(Take("VisitTheTree")) << "twice";
}

TEST_F(QuestAnswersTest, WhoDoesWhatTheNextOneAsksForNeedsNoGuideThere) {
    Fight(false);
    m_server.Game.Step(
        [&] { AdvanceQuests(m_server.Game, m_player->AccountId, {QuestConditionEnum::LEARN_TALENT}); });
    EXPECT_EQ(State("VisitTheTree"), STATE_COMPLETE);
}

TEST_F(QuestAnswersTest, TalentsThatWereLearntBeforeCount) {
    Fight(false);
    m_server.Game.Step([&] {
        List<int>& researched = m_player->Account().AccountTalents->FinishedElements;
        for (int i = 0; i < 2; ++i) researched.Add(m_server.Game.Rules.All<MilestoneElement>()[i]->Id);
    });
    EXPECT_TRUE(Execute("VisitTheTree"));
    EXPECT_TRUE(Take("VisitTheTree"));
    EXPECT_TRUE(Take("FirstTalent"));
    EXPECT_EQ(Quests().AccountMainScreenQuestsById[Id("Scholar")]->Amount, 2);
}

TEST_F(QuestAnswersTest, ARewardBringsTheNextQuestFurtherAndTheClientHearsSo) {
    Fight(false);
    const auto copyOf = [this](std::string_view name) {
        return New<MainScreenQuestType>(*m_server.Game.Rules.Find<MainScreenQuestType>(Id(name)));
    };
    const Ref<MainScreenQuestType> next = copyOf("FirstTalent"), visit = copyOf("VisitTheTree");
    next->ConditionType = QuestConditionEnum::GET_CURRENCY;
    next->ConditionParam = Currency::ID_COMMON_RUNES;
    next->ConditionAmount = 100;
    visit->OpenQuests = {next};
    m_server.Game.Step(
        [&] { m_player->Account().Quests->AccountMainScreenQuestsById[visit->Id]->QuestType = visit; });
    ASSERT_TRUE(Execute("VisitTheTree"));
    ASSERT_TRUE(Take("VisitTheTree"));
    int told = -1;
    while (const auto news = m_player->Heard<SetAccountQuests>()) {
        for (const Ref<AccountMainScreenQuest>& quest : news->AccountMainScreenQuests) {
            if (quest->QuestType == next) told = quest->Amount;
        }
    }
    EXPECT_GT(told, 0);
    EXPECT_EQ(told, Quests().AccountMainScreenQuestsById[next->Id]->Amount);
}

TEST_F(QuestAnswersTest, OnlyWhatTheyAskForCounts) {
    for (int battle = 0; battle < 2; ++battle) Fight(true);
    EXPECT_TRUE(Take("LightFirstDuel"));
    for (int battle = 0; battle < 2; ++battle) Fight(false);
    Fight(true, FactionEnum::DARK);
    EXPECT_EQ(State("LightDuels"), STATE_IN_PROGRESS);
    Fight(false);
    EXPECT_EQ(State("LightDuels"), STATE_COMPLETE);
    EXPECT_EQ(State("DarkFirstDuel"), STATE_COMPLETE);
    EXPECT_TRUE(Take("LightDuels"));
    Fight(false);
    EXPECT_EQ(Quests().AccountMainScreenQuestsById[Id("LightVictories")]->Amount, 0);

    const auto upgrade = New<UpgradeRequest>();
    upgrade->Level = m_server.Game.Rules.Find<UpgradeLevel>(Id<UpgradeLevel>("Footman2"));
    m_player->Inbox.clear();
    ASSERT_TRUE(m_player->Ask(upgrade)->Confirm());
    const auto& upgrades = Quests().AccountUpgradeQuestsById;
    EXPECT_EQ(upgrades[Id<UpgradeQuestType>("LightUpgrade")]->State, STATE_COMPLETE);
    EXPECT_EQ(upgrades[Id<UpgradeQuestType>("DarkUpgrade")]->State, STATE_IN_PROGRESS);
}

TEST_F(QuestAnswersTest, WhatSoldiersWearBelongsToTheArmyThatIsToBeUpgraded) {
    Fight(false);
    const auto item = m_server.Game.Rules.Find<EquipmentLevelType>(Id<EquipmentLevelType>("IronHelm1"));
    m_server.Game.Step([&] {
        Account& account = m_player->Account();
        account.Units->Units.Add(m_server.Game.Rules.Find<UpgradeLevel>(Id<UpgradeLevel>("Footman5")));
        account.Equipment->Equipments.Set(item, 1);
    });
    const auto upgrade = New<EquipmentUpgradeRequest>();
    upgrade->Equipment = item;
    m_player->Inbox.clear();
    ASSERT_TRUE(m_player->Ask(upgrade)->Confirm());
    EXPECT_EQ(Quests().AccountUpgradeQuestsById[Id<UpgradeQuestType>("LightUpgrade")]->State, STATE_COMPLETE);
}

TEST_F(QuestAnswersTest, ChestsAndCrownsCountWhoeverTheyComeFromAndGoTo) {
    Fight(false);
    const auto begin = [this](std::string_view name) {
        m_server.Game.Step([&] {
            const auto quest = New<AccountMainScreenQuest>();
            quest->QuestType = m_server.Game.Rules.Find<MainScreenQuestType>(Id(name));
            m_player->Account().Quests->AccountMainScreenQuestsById.Set(Id(name), quest);
        });
    };
    const auto amountOf = [this](std::string_view name) {
        return Quests().AccountMainScreenQuestsById[Id(name)]->Amount;
    };
    begin("Benefactor");
    m_server.Game.Step([&] {
        m_player->Purse().Pay(Currency::ID_SOFT, 70, "test");
        m_player->Purse().Pay(Currency::ID_HARD, 1, "test");
    });
    EXPECT_EQ(amountOf("Benefactor"), 70);

    begin("TreasureHunter");
    m_player->Inbox.clear();
    m_server.Game.Step([&] {
        const auto chest =
            m_server.Game.Rules.Find<ChestType>(m_server.Game.Rules.IdOf<ChestType>("RuneChest"));
        PromiseChest(m_server.Game, m_player->AccountId, *chest, "test");
    });
    const auto news = m_player->Heard<NewReactiveRewardItems>();
    ASSERT_TRUE(news);
    m_player->Ask(New<ReactiveRewardInfoRequest>(news->Items[0]));
    m_player->Inbox.clear();
    EXPECT_EQ(amountOf("TreasureHunter"), 0);
    EXPECT_TRUE(m_player->Ask(New<ReactiveRewardGiveRequest>(news->Items[0]))->Confirm());
    EXPECT_EQ(amountOf("TreasureHunter"), 1);
}

TEST_F(QuestAnswersTest, WhoHadDoneAllQuestsGetsOneThatIsNewToTheGame) {
    Fight(false);
    ASSERT_TRUE(Execute("VisitTheTree") && Take("VisitTheTree"));
    m_server.Game.Step(
        [&] { m_player->Account().Quests->AccountMainScreenQuestsById.Remove(Id("FirstTalent")); });
    m_server.Enter(m_player->AccountId);
    EXPECT_EQ(State("FirstTalent"), STATE_IN_PROGRESS);
    EXPECT_FALSE(State("VisitTheTree")) << "twice";
    EXPECT_FALSE(State("Scholar")) << "too early";
}

/// A client shows no quests at all where there are more than it has places for.
TEST_F(QuestAnswersTest, ThereIsAPlaceForEachQuestWhateverThePlayerDoesFirst) {
    Fight(false);
    const auto expectPlaces = [this] {
        const AccountQuests& quests = Quests();
        std::map<std::pair<bool, FactionEnum>, int> counts;
        for (const auto& [id, quest] : quests.AccountMainScreenQuestsById)
            ++counts[{false, quest->QuestType->Faction}];
        for (const auto& [id, quest] : quests.AccountUpgradeQuestsById)
            ++counts[{quest->QuestType->Faction != FactionEnum::NONE, quest->QuestType->Faction}];
        for (const auto& [place, count] : counts) EXPECT_EQ(count, 1) << EnumText(place.second);
    };
    expectPlaces();
    for (int round = 0; round < 100 && !Quests().AccountMainScreenQuestsById.IsEmpty(); ++round) {
        int next = 0;
        m_server.Game.Step([&] {
            const auto& quests = m_player->Account().Quests->AccountMainScreenQuestsById;
            const auto [id, quest] = *std::next(quests.begin(), round % quests.Count());
            quest->State = STATE_COMPLETE;
            next = id;
        });
        m_player->Inbox.clear();
        EXPECT_TRUE(m_player->Ask(New<MainScreenQuestRewardRequest>(next))->Confirm());
        expectPlaces();
    }
    EXPECT_TRUE(Quests().AccountMainScreenQuestsById.IsEmpty()) << "the chains lead in a circle";
    Fight(true);
    EXPECT_TRUE(Quests().AccountMainScreenQuestsById.IsEmpty()) << "they begin anew";
}

}  // namespace
}  // namespace zarn::server

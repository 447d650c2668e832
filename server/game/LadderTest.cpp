#include "server/game/Ladder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "core/testing/TestLog.h"
#include "server/game/Letters.h"
#include "server/game/Quests.h"
#include "server/game/Rewards.h"
#include "server/game/account/Packs.h"
#include "server/testing/TestOutcome.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/account/League.h"
#include "shared/protocol/economy/AccountNotifications.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/inbox/Letter.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestRewardMessages.h"
#include "shared/protocol/quests/QuestTypes.h"
#include "shared/protocol/rewards/RewardMessages.h"

namespace zarn::server {
namespace {

using FactionEnum::DARK;
using FactionEnum::LIGHT;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

class LadderTest : public testing::Test {
 protected:
    void Climb(int change, FactionEnum faction = LIGHT) {
        m_server.Game.Step([&] { ChangeRating(m_server.Game, m_player->AccountId, faction, change); });
    }
    /// What the player is shown next, and then has. Null where nothing of that kind comes.
    template <class T>
    Ref<T> See() {
        const KeptRewards* const kept = m_server.Kept.Find<KeptRewards>(m_player->AccountId);
        if (!kept || kept->Items.empty()) return nullptr;
        const auto item = New<ReactiveRewardItem>(kept->Items.front().Id, nullptr, DateTime());
        m_player->Inbox.clear();
        m_player->Ask(New<ReactiveRewardInfoRequest>(item));
        const Ref<T> seen = m_player->Next<T>();
        m_player->Ask(New<ReactiveRewardGiveRequest>(item));
        return seen;
    }
    int Amount(int currency) const { return m_player->Purse().Amount(currency); }
    const Account& Kept() { return m_server.Game.Accounts.Get(m_player->AccountId); }

    TestLog m_log;
    TestServer m_server;
    std::shared_ptr<DirectPlayer> m_player = m_server.Enter();
};

TEST_F(LadderTest, EachDivisionIsCelebratedOnceAndBringsItsReward) {
    const int crowns = Amount(Currency::ID_SOFT);
    Climb(150);
    EXPECT_FALSE(See<LeagueRewardNotification>()) << "still in the first division";
    Climb(100);
    const Ref<LeagueRewardNotification> second = See<LeagueRewardNotification>();
    ASSERT_TRUE(second);
    EXPECT_EQ(second->Faction, LIGHT);
    EXPECT_EQ(second->League, Division::START_DIVISION_LIGHT_ID + 1);
    EXPECT_EQ(Amount(Currency::ID_SOFT), crowns + second->Products->ProductItems[0]->Amount);

    Climb(-100);
    Climb(100);
    EXPECT_FALSE(See<LeagueRewardNotification>()) << "for the second time";
    Climb(1000);
    std::vector<int> reached;
    for (int i = 0; i < 6; ++i) {
        if (const auto reward = See<LeagueRewardNotification>()) reached.push_back(reward->League);
    }
    EXPECT_THAT(reached, ElementsAre(3, 4)) << "and chests between them";
    EXPECT_EQ(Kept().AccountLightFactionInfo->League->LeagueNumber, 2);
    EXPECT_EQ(Kept().AccountDarkFactionInfo->Rating, 0);
}

TEST_F(LadderTest, TheNewLeaguesLeadAlongATrackThatOpensPartsOfTheGame) {
    m_server.Game.HasNewLeagues = true;
    const auto packs = [this] {
        std::vector<FeaturePackEffectEnum> effects;
        for (const auto& [effect, pack] : PacksOf(m_server.Game, Kept())->EnabledFeatures)
            effects.push_back(effect);
        return effects;
    };
    EXPECT_THAT(packs(), Not(Contains(FeaturePackEffectEnum::Talents)));
    Climb(40, DARK);
    EXPECT_FALSE(See<VPRStepReachedNotification>());
    Climb(120, DARK);
    const Ref<VPRStepReachedNotification> steps = See<VPRStepReachedNotification>();
    ASSERT_TRUE(steps);
    EXPECT_EQ(steps->Faction, DARK);
    EXPECT_FALSE(See<VPRStepReachedNotification>()) << "it is one climb";
    EXPECT_THAT(packs(), Contains(FeaturePackEffectEnum::Talents));

    m_player->Inbox.clear();
    TellStanding(*m_player);
    const Ref<SetAccountBalance> points = m_player->Heard<SetAccountBalance>();
    EXPECT_EQ(points->Currency[m_server.Game.Rules.Find<Currency>(Currency::VPR_DARK)], 160);
    EXPECT_TRUE(m_player->Heard<SetAccountFeatures>());

    Climb(-30, DARK);
    EXPECT_THAT(packs(), Contains(FeaturePackEffectEnum::Talents)) << "what was opened stays open";
}

TEST_F(LadderTest, QuestsAndLettersLeadNowhereBeforeTheTrackHasOpenedIt) {
    m_server.Game.HasNewLeagues = true;
    m_player = m_server.Enter();
    m_server.Game.TakeOutcome(MakeOutcomeOfMission(*m_player, "siege", 0));  // then there are quests
    const auto placesNamed = [this] {
        std::set<std::string> places;
        for (const auto& [id, quest] : Kept().Quests->AccountMainScreenQuestsById) {
            if (!quest->QuestType->Location.IsEmpty()) places.insert(quest->QuestType->Location[0].Str());
        }
        for (const Ref<Letter>& letter : LettersOf(m_server.Game, m_player->AccountId)) {
            for (const auto& button : letter->ButtonsInfo) places.insert(button->Url.Str());
        }
        return places;
    };
    EXPECT_THAT(placesNamed(), IsEmpty());
    Climb(120);
    while (See<VPRStepReachedNotification>()) {
    }
    EXPECT_THAT(placesNamed(), ElementsAre("Talents"));
    m_server.Game.Calendar.MoveOn(std::chrono::days(1));
    m_player = m_server.Enter(m_player->AccountId);
    EXPECT_THAT(placesNamed(), ElementsAre("Academy", "Talents"));
}

TEST_F(LadderTest, ARewardOfTheOtherSystemIsCreditedWithoutAWindow) {
    Climb(250);
    const int crowns = Amount(Currency::ID_SOFT);
    m_server.Game.HasNewLeagues = true;
    m_server.Game.Step([&] { AnnounceRewards(*m_player); });
    EXPECT_GT(Amount(Currency::ID_SOFT), crowns);
    EXPECT_TRUE(m_server.Kept.Find<KeptRewards>(m_player->AccountId)->Items.empty());
}

TEST_F(LadderTest, QuestsMayAskForALeagueAlsoForOneThatIsReachedAlready) {
    const auto isComplete = [this](const char* quest) {
        const auto* const found = Kept().Quests->AccountMainScreenQuestsById.Find(
            m_server.Game.Rules.IdOf<MainScreenQuestType>(quest));
        return found && (*found)->State == QuestStateEnum::STATE_COMPLETE;
    };
    m_server.Game.TakeOutcome(MakeOutcomeOfMission(*m_player, "siege", 0));  // then there are quests
    const auto finish = [this](const char* quest, QuestConditionEnum deed, FactionEnum faction) {
        m_server.Game.Step([&] { AdvanceQuests(m_server.Game, m_player->AccountId, {deed, 0, 3, faction}); });
        m_player->Ask(
            New<MainScreenQuestRewardRequest>(m_server.Game.Rules.IdOf<MainScreenQuestType>(quest)));
    };
    finish("LightFirstDuel", QuestConditionEnum::COMPLETE_PVP_BATTLE, LIGHT);
    finish("LightDuels", QuestConditionEnum::COMPLETE_PVP_BATTLE, LIGHT);
    finish("LightVictories", QuestConditionEnum::WIN_BATTLE, LIGHT);
    EXPECT_FALSE(isComplete("LightSilver"));
    Climb(450);
    EXPECT_TRUE(isComplete("LightSilver"));

    Climb(450, DARK);
    Climb(-100, DARK);
    finish("DarkFirstDuel", QuestConditionEnum::COMPLETE_PVP_BATTLE, DARK);
    finish("DarkDuels", QuestConditionEnum::COMPLETE_PVP_BATTLE, DARK);
    finish("DarkVictories", QuestConditionEnum::WIN_BATTLE, DARK);
    EXPECT_TRUE(isComplete("DarkSilver"));
}

}  // namespace
}  // namespace zarn::server

#include "client/app/config/ClientContext.h"
#include "client/app/data/account/MissionsProgressRepository.h"
#include "client/app/data/leagues/ArenaTutorialRepository.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/gui/testing/TestScreen.h"
#include "client/meta/arena/ArenaScreen.h"
#include "client/meta/testing/TestMainScene.h"
#include "server/game/GameServer.h"
#include "shared/protocol/account/AccountProgress.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn::arena {
namespace {

using testing::ElementsAre;
using testing::FloatEq;

TEST(RangedSliderTest, EachSectionStandsForAsManyPointsAsItsPrizeNeeds) {
    const std::vector<float> ranges{0, 0.25, 0.5}, values{0, 100, 200};
    const std::pair<float, float> cases[] = {{0, 0},       {50, 0.125}, {100, 0.25},
                                             {150, 0.375}, {500, 0.5},  {-5, 0}};
    for (const auto& [points, place] : cases)
        EXPECT_THAT(RangedSlider::ConvertPointsToSliderValue(points, ranges, values), FloatEq(place))
            << points;
    EXPECT_EQ(RangedSlider::ConvertPointsToSliderValue(100, ranges, {0, 100, 100}), 0.25f);
    EXPECT_EQ(RangedSlider::ConvertPointsToSliderValue(7, ranges, {0, 1}), 7);
}

class ArenaTest : public TestMainScene {
 protected:
    void Settle() { Client->Loop.RunFrames(15, Seconds(0.1)); }
    void GivePoints(int currency, int amount) {
        Servers->Within([&](server::GameServer& server) {
            server.PurseOf(ClientContext::AccountId())
                .Grant(currency, amount, fmt::format("test/{}", ++m_gifts));
        });
    }
    void FinishTutorial() {
        const auto& mission = Get<ArenaTutorialRepository>().ArenaLightTutorialMission();
        Servers->Within([&](server::GameServer& server) {
            const Account& account = server.Accounts.Edit(ClientContext::AccountId());
            account.Missions->PveMissionsResult.Set(server.Rules.Find<MissionDescription>(mission->Id), 1);
        });
        Get<PersistentMissionsProgressRepository>().SetMissionProgress(mission, 1);
    }
    std::vector<bool> Checks() {
        std::vector<bool> checks;
        for (const ArenaRewardView* prize : Get<ArenaView>().RewardsPanelView->Rewards())
            checks.push_back(prize->WinCheckmark->IsEnabled());
        return checks;
    }

 private:
    int m_gifts = 0;
};

TEST_F(ArenaTest, PointsFillTheBarAndBringPrizes) {
    StartAtMainScreen();
    OpenDarkArmy();
    Tap("Arena");
    Settle();
    LookAtScreen(*Client, "arena");
    EXPECT_THAT(Checks(), ElementsAre(false, false, false, false, false));
    // The screen names the points of the prizes by itself.
    const auto& steps = Get<ArenaCurrentFactionScaleRepository>().PrizeSteps();
    for (int i = 0; i < steps.Count(); ++i)
        EXPECT_THAT(Get<ArenaView>().RewardsPanelView->Rewards()[i]->RewardText->GetText(),
                    testing::StartsWith(std::to_string(steps[i]->PrizeStep->ConditionAmount) + " "));

    GivePoints(Currency::ID_ARENA_POINTS_LIGHT, 55);
    Expect("prizes", [this] { return Checks()[1] == true; });
    EXPECT_THAT(Checks(), ElementsAre(true, true, false, false, false));
    Tap("Switch");
    Settle();
    LookAtScreen(*Client, "arena-dark");
    EXPECT_THAT(Checks(), ElementsAre(false, false, false, false, false));
    Tap("Switch");
    Settle();
    EXPECT_THAT(Checks(), ElementsAre(true, true, false, false, false));
    LookAtScreen(*Client, "arena-points");
}

TEST_F(ArenaTest, WhoHasWonTheTutorialMeetsTwoOthers) {
    StartAtMainScreen();
    Tap("Arena");
    Settle();
    const TextLabel& caption = *Get<ArenaView>().ButtonGoToBattle->Caption();
    EXPECT_EQ(caption.GetText(), "Tutorial");
    FinishTutorial();
    EXPECT_EQ(caption.GetText(), "To battle!");
    Tap("GoToBattle");

    ExpectBattle();
    Surrender();
    ExpectMainScreen();
}

TEST_F(ArenaTest, TheTutorialIsABattleInTheArena) {
    StartAtMainScreen();
    Tap("Arena");
    Settle();
    Tap("GoToBattle");

    ExpectBattle();
    Settle();
    LookAtScreen(*Client, "arena-tutorial");
    Surrender();
    ExpectMainScreen();
}

}  // namespace
}  // namespace zarn::arena

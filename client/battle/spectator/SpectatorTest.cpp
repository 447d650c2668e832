#include <gmock/gmock.h>

#include "client/battle/spectator/CombatResults.h"
#include "client/battle/spectator/UIBattleReplayController.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn::view {
namespace {

using testing::ElementsAre;
using enum MissionPlayersConfigEnum;

/// Sides 1 and 2 against 3 and 4.
SpectatorModel TwoOnTwo(Point2I a, Point2I b, Point2I c, Point2I d) {
    return {{{1, {{1, a}, {2, b}}}, {2, {{3, c}, {4, d}}}}, None, {}};
}

std::vector<int> OrderOf(const SpectatorModel& model) {
    std::vector<int> ids;
    for (const SpectatorAllianceModel& alliance : model.Alliances) {
        for (const SpectatorSideModel& side : alliance.Sides) ids.push_back(side.SideId);
    }
    return ids;
}

TEST(SpectatorTest, SidesAreListedAsTheyLieOnTheMap) {
    EXPECT_THAT(OrderOf(TwoOnTwo({60, 10}, {20, 10}, {20, 70}, {60, 70})), ElementsAre(3, 4, 2, 1));
    EXPECT_THAT(OrderOf(TwoOnTwo({70, 20}, {70, 60}, {10, 60}, {10, 20})), ElementsAre(3, 4, 2, 1));
    const SpectatorModel duel({{1, {{1, Point2I(90, 50)}}}, {2, {{2, Point2I(80, 5)}}}}, None, {});
    EXPECT_EQ(duel.Config, C1x1);
    EXPECT_THAT(OrderOf(duel), ElementsAre(2, 1));
}

TEST(SpectatorTest, AChoiceByHandHoldsForAWhileAndThenTheRoundBeginsAnew) {
    SpectatorModel model = TwoOnTwo({}, {}, {}, {});
    const auto selectedAfter = [&](int seconds) {
        model.Pass(Seconds(seconds));
        return std::pair(model.Alliances[0].Selected, model.Alliances[1].Selected);
    };
    EXPECT_EQ(selectedAfter(14), std::pair(0uz, 0uz));
    EXPECT_EQ(selectedAfter(1), std::pair(1uz, 1uz));
    model.Pass(Seconds(10));
    model.ToggleArmyCycling(0, 0);
    EXPECT_EQ(selectedAfter(14), std::pair(0uz, 1uz));
    EXPECT_EQ(selectedAfter(1), std::pair(0uz, 0uz));
}

TEST(SpectatorTest, ACombatLastsFromADeathUntilNothingHasHappenedForAWhile) {
    SpectatorCombatResults combat(TwoOnTwo({}, {}, {}, {}), {});
    const auto skeleton = New<UnitType>();
    skeleton->Id = 20'000 + UnitType::SCELETON_ID;
    skeleton->Gold = 40;
    skeleton->Food = 2;
    const auto scroll = New<ScrollType>();
    scroll->ManaCost = 25;

    combat.OnUnitDamaged(1, 10);
    combat.OnUnitDied(7, *skeleton, 10);
    EXPECT_FALSE(combat.CurrentCombatResult());
    combat.OnScrollActivated(2, *scroll, 20);
    combat.OnTick(900);
    for (const int tick : {900, 1000}) combat.OnUnitDied(2, *skeleton, tick);
    combat.OnUnitDamaged(3, 1140);
    combat.OnTick(1239);

    const CombatResultSide losses = combat.CurrentCombatResult()->at(2);
    EXPECT_EQ(std::tuple(losses.FoodLost, losses.GoldLost, losses.ManaUsed), std::tuple(4, 0, 25));
    combat.OnTick(1240);
    EXPECT_FALSE(combat.CurrentCombatResult());
}

TEST(SpectatorTest, TheSpeedOfAReplayIsTheLengthOfItsTicks) {
    for (const auto& [speed, length] :
         {std::pair(1.f, 100), {8.f, 12}, {16.f, 6}, {20.f, 5}, {0.05f, 1000}, {0.f, 5}, {-1.f, 5}})
        EXPECT_EQ(UIBattleReplayController::TickLengthAt(speed), length) << speed;
}

}  // namespace
}  // namespace zarn::view

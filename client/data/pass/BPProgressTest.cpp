#include <gtest/gtest.h>

#include "client/data/pass/BPProgressRepository.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn {
namespace {

/// A season with these points on each track.
BattlePassRepository::Steps StepsAt(const std::vector<int>& points) {
    BattlePassRepository::Steps steps{Present};
    for (std::size_t i = 0; i < 2 * points.size(); ++i) {
        const auto& step = steps.Add(New<AccountPrizeStep>());
        step->PrizeStep = New<PrizeStepType>();
        step->PrizeStep->ConditionAmount = points[i % points.size()];
    }
    return steps;
}

TEST(BPProgressTest, PointsCountWithinTheLevelThatTheyHaveReached) {
    const auto steps = StepsAt({0, 100, 250, 400});
    const struct {
        int Points;
        BPLevelProgress Expected;
    } kCases[] = {
        {0, {0, 100, 1, 4}},     {99, {99, 100, 1, 4}},   {100, {0, 150, 2, 4}},
        {399, {149, 150, 3, 4}}, {400, {150, 150, 4, 4}}, {9999, {150, 150, 4, 4}},
    };
    for (const auto& [points, expected] : kCases) EXPECT_EQ(LevelProgress(steps, points), expected) << points;

    EXPECT_EQ(LevelProgress(StepsAt({50, 80}), 20), (BPLevelProgress{20, 50, 0, 2}))
        << "before the first level";
    EXPECT_EQ(LevelProgress(StepsAt({30}), 40), (BPLevelProgress{30, 30, 1, 1}));
    EXPECT_EQ(LevelProgress(StepsAt({}), 40), BPLevelProgress());
}

}  // namespace
}  // namespace zarn

/*
 * Checks how a generated quest's state follows from its amounts, what reward it carries, and that
 * quests are not shared between calls.
 */
#include "client/meta/pass/testing/AccountQuestGenerator.h"

#include <gtest/gtest.h>

namespace zarn::AccountQuestGenerator {
namespace {

TEST(AccountQuestGeneratorTest, QuestsAreAsFarAsTheirAmountsSay) {
    EXPECT_EQ(GetQuestState(5, 5, false), QuestStateEnum::STATE_COMPLETE);
    EXPECT_EQ(GetQuestState(5, 5, true), QuestStateEnum::STATE_REWARD_TAKEN);
    // The amount comes before the flag: with 4 of 5 done, a reward marked as taken changes
    // nothing.
    EXPECT_EQ(GetQuestState(4, 5, true), QuestStateEnum::STATE_IN_PROGRESS);
    const auto quest = CreateDailyAccountQuest({.ConditionAmount = 3, .CurrentAmount = 1, .Name = "Win"});
    EXPECT_EQ(quest->Quest->ProductsReward->ProductItems.Count(), 2);
}

TEST(AccountQuestGeneratorTest, EachCallMakesNewRecords) {
    const auto first = GetQuests(), second = GetQuests();
    ASSERT_EQ(first.Count(), 4);
    for (int i = 0; i < first.Count(); ++i) {
        // The pointers differ while the texts are equal, so changing one list's quests cannot
        // change the other's.
        EXPECT_NE(first[i], second[i]);
        EXPECT_EQ(first[i]->ToString(), second[i]->ToString());
    }
}

}  // namespace
}  // namespace zarn::AccountQuestGenerator

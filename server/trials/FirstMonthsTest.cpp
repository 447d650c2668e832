#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/testing/SettingOr.h"
#include "server/trials/testing/OrdinaryPlayer.h"

// What the game gives an ordinary player in his first months. After a change to prices, rewards or quests the
// whole table shows what it does:
//
//     ZARN_DAYS=120 ZARN_SEEDS=10 build/release/server_trials_tests --gtest_filter='*FirstMonths*'
namespace zarn::server {
namespace {

using testing::IsEmpty;

constexpr int kDaysOfMonth = 31, kStepsOfPass = 12;
constexpr int kNewDays = 14;  // each of which has something new

void Print(int day, const Evening& evening) {
    fmt::print("{:>3} {:>7} {:>5} {:>4} {:>4} {:>4} {:>6} {:>6} {:>4}  {}\n", day, evening.Crowns,
               evening.Gems, evening.CommonRunes, evening.RareRunes, evening.EpicRunes, evening.Levels,
               evening.Rating, evening.StepsOfPass, fmt::join(evening.News, " "));
    if (!evening.QuestsLeft.empty()) fmt::print("      not done: {}\n", fmt::join(evening.QuestsLeft, " "));
    if (!evening.TooDear.empty()) fmt::print("      too dear: {}\n", fmt::join(evening.TooDear, " "));
    if (!evening.TooRare.empty()) fmt::print("      too few cards: {}\n", fmt::join(evening.TooRare, " "));
}

class FirstMonths : public testing::TestWithParam<FactionEnum> {};

TEST_P(FirstMonths, BringSomethingNewEachDayAndNothingThatIsOutOfReach) {
    // Both armies earn alike, so one of them is enough for a whole month.
    const int days = SettingOr("ZARN_DAYS", GetParam() == FactionEnum::LIGHT ? kDaysOfMonth : kNewDays);
    for (int seed = 1; seed <= SettingOr("ZARN_SEEDS", 1); ++seed) {
        fmt::print("{}, player {}\nday  crowns  gems runes          levels rating pass  what is new\n",
                   GetParam(), seed);
        OrdinaryPlayer player(seed, GetParam());
        int lastStep = 0, daysWithQuestsLeft = 0, tooRare = 0;
        for (int day = 1; day <= days; ++day) {
            const Evening evening = player.SpendDay();
            Print(day, evening);
            if (day <= kNewDays) EXPECT_THAT(evening.News, testing::Not(IsEmpty())) << "day " << day;
            EXPECT_THAT(evening.TooDear, IsEmpty()) << "day " << day;
            daysWithQuestsLeft += !evening.QuestsLeft.empty();
            tooRare += static_cast<int>(evening.TooRare.size());
            if (lastStep == 0 && evening.StepsOfPass == kStepsOfPass) lastStep = day;
        }
        EXPECT_LE(daysWithQuestsLeft, days / 4) << "days on which a quest could not be done";
        EXPECT_LE(tooRare, days / 10) << "second levels whose cards have not come within a month";
        if (days < kDaysOfMonth) continue;
        EXPECT_GE(lastStep, 18);
        EXPECT_LE(lastStep, 26);
    }
}

INSTANTIATE_TEST_SUITE_P(Armies, FirstMonths, testing::Values(FactionEnum::LIGHT, FactionEnum::DARK),
                         [](const auto& army) { return EnumText(army.param); });

}  // namespace
}  // namespace zarn::server

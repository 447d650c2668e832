#include "client/data/daily/EntranceRewardsScales.h"

#include <gmock/gmock.h>

#include "client/app/sources/SessionDataSources.h"
#include "client/data/testing/TestAppWithData.h"
#include "shared/protocol/account/Account.h"

namespace zarn {
namespace {

using enum EntranceEnum;

Ref<AccountEntrance14> FirstDays(EntranceEnum calendar, int day) {
    const auto state = New<AccountEntrance14>();
    state->EntranceEnum = calendar;
    state->Day = day;
    return state;
}

TEST(EntranceRewardsScalesTest, OfTheFirstCalendarAllDaysBeforeTodayCountAsTaken) {
    const StarterEntranceRewardsData week(*FirstDays(ENTRANCE_7, 5)), twoWeeks(*FirstDays(ENTRANCE_14, 5));
    EXPECT_TRUE(week.IsRewardTaken(4));
    EXPECT_FALSE(week.IsRewardTaken(5));
    EXPECT_FALSE(twoWeeks.IsRewardTaken(13));
    EXPECT_THROW(week.IsRewardTaken(7), EntranceRewardInvalidDayException);
    EXPECT_THROW(twoWeeks.IsRewardTaken(14), EntranceRewardInvalidDayException);
    EXPECT_THROW(week.IsRewardTaken(-1), EntranceRewardInvalidDayException);
}

TEST(EntranceRewardsScalesTest, ABoxNeedsItsRewardsAndTheBoxesBeforeIt) {
    const std::vector<int> boxes{2, 3, 6};
    AccountEntrance30 state;
    state.ItemTaken = 0b01011;
    state.ItemBought = 0b00100;  // does not count
    const ReoccurringEntranceRewardsData closed(state);
    EXPECT_TRUE(closed.IsRewardTaken(2));
    EXPECT_TRUE(closed.IsChestScaleRewardAvailableToTake(2, boxes));
    EXPECT_FALSE(closed.IsChestScaleRewardAvailableToTake(3, boxes));

    state.BoxesTaken = 1 << 2;
    const ReoccurringEntranceRewardsData oneOpen(state);
    EXPECT_TRUE(oneOpen.IsChestScaleRewardAvailableToTake(3, boxes));
    EXPECT_TRUE(oneOpen.IsAnyChestScaleRewardAvailableToTake(boxes));

    state.BoxesTaken |= 1 << 3;
    EXPECT_FALSE(ReoccurringEntranceRewardsData(state).IsAnyChestScaleRewardAvailableToTake(boxes));
}

TEST(EntranceRewardsScalesTest, NewsCountMoreThanTheAccountUntilTheNextLogon) {
    TestAppWithData app;
    Ref<AccountEntrance>& ofAccount = app.Profile->Account->AccountEntrance;
    ofAccount = New<AccountEntrance>(FirstDays(ENTRANCE_7, 1), nullptr, DateTime());
    app.LogOn();
    auto& scales = app.Get<PersistentEntranceRewardsScalesRepository>();
    const auto day = [&] { return scales.StarterEntranceRewardsData().Value()->CurrentDay; };
    EXPECT_EQ(day(), 1);

    scales.OnEntranceRewardsChanged({FirstDays(ENTRANCE_7, 2), nullptr, DateTime()});
    EXPECT_THROW(scales.OnEntranceRewardsChanged({FirstDays(ENTRANCE_30, 3), nullptr, DateTime()}),
                 ArgumentOutOfRangeException);
    app.Get<AccountDataSource>().SetDataReady();
    EXPECT_EQ(day(), 2);

    ofAccount = nullptr;  // somebody else's
    app.LogOn();
    EXPECT_FALSE(scales.StarterEntranceRewardsData().Value());
}

}  // namespace
}  // namespace zarn

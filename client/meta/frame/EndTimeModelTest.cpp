#include "client/meta/frame/EndTimeModel.h"

#include <gtest/gtest.h>

#include "client/data/testing/TestAppWithData.h"
#include "shared/protocol/quests/AccountQuests.h"
#include "shared/protocol/quests/QuestTypes.h"

namespace zarn::frame {
namespace {

using std::chrono::days;

constexpr auto kFollowed = PrizeScaleTypeEnum{1}, kOther = PrizeScaleTypeEnum{2};
constexpr DateTime kStart = DateTime() + days(700'000);

struct Season : EndTimeModel {
    explicit Season(std::shared_ptr<ITimeSource> time) : EndTimeModel(kFollowed, std::move(time)) {}
};

Ref<AccountPrizeScale> Scale(PrizeScaleTypeEnum type, int lengthInDays) {
    const auto scale = New<AccountPrizeScale>();
    scale->ScaleType = New<PrizeScaleType>();
    scale->ScaleType->Type = type;
    scale->ScaleType->RefreshInterval = lengthInDays;
    scale->StartDate = kStart;
    return scale;
}

TEST(EndTimeModelTest, OnlyANewEndOfItsOwnKindIsNewsAndMakesItReady) {
    const auto clock = std::make_shared<TestAppWithData::Clock>();
    clock->Now = kStart + days(1);
    Season season(clock);
    std::vector<std::optional<DateTime>> ends;
    const Subscription following =
        season.EndDateTime().Subscribe([&](const auto& end) { ends.push_back(end); });

    season.SetEndTime(nullptr);
    season.SetEndTime(Scale(kOther, 7).get());
    season.OverrideCurrentEndTime(days(2));
    EXPECT_FALSE(season.IsReady());
    for (const int length : {30, 30, 31}) season.SetEndTime(Scale(kFollowed, length).get());
    EXPECT_TRUE(season.IsReady());
    EXPECT_EQ(ends, (decltype(ends){std::nullopt, kStart + days(3), kStart + days(30), kStart + days(31)}));
}

}  // namespace
}  // namespace zarn::frame

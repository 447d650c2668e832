/*
 * Checks when the followers of sources are called, with a source that holds nothing but its ready
 * flag.
 */
#include "client/app/sources/AsyncDataSource.h"

#include <gmock/gmock.h>

namespace zarn {
namespace {

struct Gold : IAsyncDataSource {
    TYPE_NAME("Shop.Gold")
};

TEST(AsyncDataSourceTest, FollowersRunWheneverAllAreReady) {
    Gold one, other;
    CancellationTokenSource end;
    int runs = 0;
    one.SetDataReady();
    SubscribeToAllDataReady([&] { ++runs; }, end.Token(), &one, &other, &one);
    EXPECT_EQ(runs, 0);
    EXPECT_THAT([&] { DataSourcesUtils::ThrowIfDataNotReady(&one, &other); },
                testing::ThrowsMessage<DataSourceNotReadyException>("Data source of type Gold is not ready"));
    // This gives the first run, and setting the ready source again gives the second; naming it
    // twice above adds none.
    other.SetDataReady();
    one.SetDataReady();
    EXPECT_EQ(runs, 2);
    other.Reset();
    one.SetDataReady();
    end.Cancel();
    other.SetDataReady();
    EXPECT_EQ(runs, 2);
}

TEST(AsyncDataSourceTest, AFollowerIsNeverCalledInsideItselfAndMayEndItself) {
    Gold gold;
    std::string calls;
    Subscription following;
    following = SubscribeToAllDataReady(
        [&] {
            calls += "(";
            // The first call sees length 1 and goes on, and its SetDataReady waits until the
            // bracket is closed. The second sees length 3 and ends the following, so its own is
            // not heard.
            if (calls.size() > 1) following.Dispose();
            gold.SetDataReady();
            calls += ")";
        },
        &gold);
    gold.SetDataReady();
    EXPECT_EQ(calls, "()()");
}

}  // namespace
}  // namespace zarn

#include <gtest/gtest.h>

#include "platform/memory/Heap.h"
#include "server/trials/testing/Crowd.h"
#include "server/trials/testing/RandomPlayers.h"
#include "server/trials/testing/RichBattles.h"

namespace zarn::server {
namespace {

using Heap::BytesInUse;

#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
constexpr int kKeptByAllocator = 0;
#else
constexpr int kKeptByAllocator = 32 * 1024;
#endif

/// A battle keeps a line of history for each unit that came and fell; the unit itself would be five times
/// that.
constexpr int kHistoryOfUnit = 300;
/// More or fewer shots, corpses and reservations are about at one moment than at another.
constexpr int kSlack = 50 * 1024;

/// An hour: ZARN_UNITS=1600 ZARN_TICKS=36000, in the release build.
TEST(Memory, StaysFlatWhileUnitsComeAndGo) {
    // By the middle the battle has surveyed its ground, which it does when somebody first asks, and keeps it.
    const int ticks = SettingOr("ZARN_TICKS", 2400);
    Crowd crowd(SettingOr("ZARN_UNITS", 48));
    struct Reading {
        std::int64_t Bytes;
        int Fallen;
    };
    const auto readAt = [&](int tick) {
        while (crowd.Field.Tick() < tick) crowd.Step();
        fmt::print("Tick {}: {} KB, {} fallen\n", tick, BytesInUse() / 1024, crowd.UnitsLost());
        return Reading{BytesInUse(), crowd.UnitsLost()};
    };
    const Reading middle = readAt(ticks / 2);
    const Reading end = readAt(ticks);

    ASSERT_GT(end.Fallen, middle.Fallen);
    EXPECT_LT(end.Bytes - middle.Bytes, kSlack + kHistoryOfUnit * (end.Fallen - middle.Fallen));
}

TEST(Memory, ABattleThatEndsFreesEverything) {
    const auto play = [] {
        Trial trial(RichBattle(Variant(0)));
        RandomPlayers players(1);
        while (!trial.HasEnded()) {
            players.MayLeave = trial.Tick() > 100;
            trial.Step(players.Act(*trial));
        }
    };
    play();  // reads the content, which stays
    const std::int64_t before = BytesInUse();
    play();
    EXPECT_LE(BytesInUse() - before, kKeptByAllocator);
}

}  // namespace
}  // namespace zarn::server

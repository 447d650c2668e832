#include "server/battle/RecentSight.h"

#include <gtest/gtest.h>

#include "server/content/Content.h"
#include "shared/battle/commands/SpecialCommands.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/testing/TestBattle.h"

namespace zarn::server {
namespace {

TEST(RecentSight, ScrollsGoWhereTheirPlayerSawSomethingAMomentAgo) {
    const auto idOf = [](const char* scroll) { return Content::Standard().IdOf<ScrollType>(scroll); };
    const int rain = idOf("FireRain"), lockdown = idOf("Lockdown"), farSight = idOf("FarSight"),
              secondLife = idOf("SecondLife");
    TestBattle battle({.Sides = {{.Scrolls = {{rain, 1}, {lockdown, 1}, {farSight, 1}, {secondLife, 1}}},
                                 {.Faction = FactionEnum::DARK}}});
    Unit& scout = battle.Place(1, "Footman", 6, 6);
    const Building& hidden = battle.Build(2, "Garrison", 24, 24);
    RecentSight sight;
    const auto run = [&](int ticks) {
        for (; ticks > 0; ticks -= 8) {
            battle.Run(8);
            sight.Remember(battle);
        }
    };
    const auto allows = [&](int scroll, int x, int y, int object = 0) {
        AICommScroll cast;
        cast.SideId = 1;
        cast.ScrollId = scroll;
        cast.X = x * 100;
        cast.Y = y * 100;
        cast.ObjId = object;
        return sight.Allows(battle, cast);
    };
    run(8);
    EXPECT_TRUE(allows(rain, 6, 6));
    EXPECT_FALSE(allows(rain, 24, 24));
    EXPECT_TRUE(allows(farSight, 24, 24));
    EXPECT_TRUE(allows(secondLife, 24, 24));
    EXPECT_FALSE(allows(lockdown, 6, 6, hidden.Id)) << "the building counts, not the point";

    scout.Life = -1;
    run(48);
    EXPECT_TRUE(allows(rain, 6, 6)) << "on a slow line he is still there";
    run(80);
    EXPECT_FALSE(allows(rain, 6, 6));
}

}  // namespace
}  // namespace zarn::server

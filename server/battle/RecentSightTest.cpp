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
              secondLife = idOf("SecondLife"), image = idOf("MirrorImage");
    TestBattle battle(
        {.Sides = {{.Scrolls = {{rain, 1}, {lockdown, 1}, {farSight, 1}, {secondLife, 1}, {image, 1}}},
                   {.Faction = FactionEnum::DARK}}});
    Unit& scout = battle.Place(1, "Footman", 6, 6);
    const Building& hidden = battle.Build(2, "Garrison", 24, 24);
    const Unit& guard = battle.Place(2, "Skeleton", 22, 22);
    RecentSight sight;
    const auto run = [&](int ticks) {
        for (; ticks > 0; ticks -= 8) {
            battle.Run(8);
            sight.Remember(battle);
        }
    };
    const auto castOf = [](int scroll, int x, int y, int object) {
        AICommScroll cast;
        cast.SideId = 1;
        cast.ScrollId = scroll;
        cast.X = x * 100;
        cast.Y = y * 100;
        cast.ObjId = object;
        return cast;
    };
    const auto allows = [&](int scroll, int x, int y, int object = 0) {
        return sight.Allows(battle, castOf(scroll, x, y, object));
    };
    run(8);
    EXPECT_TRUE(allows(rain, 6, 6));
    EXPECT_FALSE(allows(rain, 24, 24));
    EXPECT_TRUE(allows(farSight, 24, 24));
    EXPECT_TRUE(allows(secondLife, 24, 24));
    EXPECT_FALSE(allows(lockdown, 6, 6, hidden.Id)) << "the building counts, not the point";
    EXPECT_FALSE(allows(image, 6, 6, guard.Id)) << "the image would stand beside him";
    EXPECT_TRUE(allows(image, 6, 6, scout.Id));

    scout.Life = -1;
    run(48);
    EXPECT_TRUE(allows(rain, 6, 6)) << "on a slow line he is still there";
    run(80);
    EXPECT_FALSE(allows(rain, 6, 6));

    AICommScroll cast = castOf(image, 6, 6, battle.Place(1, "Footman", 6, 6).Id);
    battle.Side(1).Mana = 100;
    ASSERT_EQ(battle.Send(1, cast), AICommErrorCodes::SUCCESS);
    sight.Remember(battle);  // the image has not risen yet
}

}  // namespace
}  // namespace zarn::server

/*
 * Checks how MakeMapRows groups, orders and filters missions and scripts, with small missions
 * built by hand.
 */
#include "client/meta/lobby/testers/MapRows.h"

#include "client/gui/testing/TestScreen.h"
#include "shared/protocol/missions/MapDescription.h"

namespace zarn::lobby {
namespace {

using testing::ElementsAre;

class MapRowsTest : public GuiTest {
 protected:
    // Sets the map's id and file and the mission's type, by which rows are formed and scripts
    // matched; the map's name is left as it is created.
    static Ref<MissionDescription> Mission(int mapId, const char* file, MissionTypeEnum type) {
        const auto mission = New<MissionDescription>();
        mission->Map = New<MapDescription>();
        mission->Map->Id = mapId;
        mission->Map->File = file;
        mission->BattleType = New<BattleType>();
        mission->BattleType->MissionType = type;
        return mission;
    }
};

TEST_F(MapRowsTest, EachMapHasARowForEachKindWithTheScriptsThatFit) {
    using enum MissionTypeEnum;
    // Map 7 comes before 9 although it is given later, its two multiplayer missions share a row,
    // and the TEST_FPS one is dropped. The script "m1" has no hyphen and appears nowhere.
    const auto rows = MakeMapRows(
        {"m1-bot_pvp", "m1-bot_light", "m1-bot", "m1", "m2-x"},
        {Mission(9, "m2", SINGLE_PLAYER), Mission(7, "m1", MULTI_PLAYER), Mission(7, "m1", TEST_FPS),
         Mission(7, "m1", SINGLE_PLAYER), Mission(7, "m1", MULTI_PLAYER)});
    ASSERT_EQ(rows.size(), 3);
    EXPECT_EQ(rows[0].Missions.size(), 2);
    // The middle of the name is localized text, so only its ends are compared.
    EXPECT_THAT(rows[0].MapName, testing::AllOf(testing::StartsWith("7 "), testing::EndsWith(" PVP")));
    EXPECT_THAT(rows[0].GAIList, ElementsAre("m1-bot_pvp", "m1-bot"));
    EXPECT_THAT(rows[1].GAIList, ElementsAre("m1-bot_light", "m1-bot"));
    EXPECT_THAT(rows[2].GAIList, ElementsAre("m2-x"));
    EXPECT_EQ(TitleOfScript("m1-bot_pvp"), "bot_pvp");
}

}  // namespace
}  // namespace zarn::lobby

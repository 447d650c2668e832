#include "client/gui/sides/BattleSideColorQueue.h"

#include "client/gui/testing/TestScreen.h"
#include "shared/protocol/history/BattleHistory.h"

namespace zarn {
namespace {

using enum FactionEnum;
using BattleSideColorQueueTest = GuiTest;

TEST_F(BattleSideColorQueueTest, AlliancesGetTheirColoursByFactionAndThenByRoom) {
    const std::pair<std::vector<std::vector<FactionEnum>>, const char*> cases[] = {
        {{{DARK}, {LIGHT}}, "TeamRed1 TeamBlue1 "},
        {{{LIGHT}, {LIGHT}}, "TeamBlue1 TeamRed1 "},
        {{{DARK}, {DARK}}, "TeamRed1 TeamBlue1 "},
        {{{LIGHT}, {DARK}, {LIGHT}}, "TeamBlue1 TeamRed1 TeamGreen1 "},
        {{{DARK}, {LIGHT, DARK, DARK}}, "TeamRed1 TeamBlue1 TeamBlue2 TeamBlue3 "},
        {{{LIGHT}, {DARK}, {LIGHT}, {LIGHT}, {LIGHT}}, "TeamBlue1 TeamRed1 TeamBlue2 TeamBlue3 TeamRed2 "},
        {{{DARK, DARK, DARK, DARK}}, "TeamRed1 TeamRed2 TeamRed3 Neutral "}};
    for (const auto& [alliances, expected] : cases) {
        PublicBattleCard card;
        for (std::int8_t id = 0; id < std::ssize(alliances); ++id) {
            for (const FactionEnum faction : alliances[id]) {
                const auto side = New<PublicExtendedBattleSideHistory>();
                side->Alliance = id;
                side->Faction = faction;
                card.Sides.Add(side);
            }
        }
        BattleSideColorQueue queue(card);
        std::string colors;
        for (const auto& side : card.Sides)
            colors += EnumText(queue.GetByColor(BattleSideColor::Default, side->Alliance).ColorId) + " ";
        EXPECT_EQ(colors, expected);
    }
}

TEST_F(BattleSideColorQueueTest, AReservedColourGoesOnlyToWhoAsksForIt) {
    using enum BattleSideColor;
    const BattleSideColor reserved[] = {TeamRed1};
    BattleSideColorQueue queue({{0, {DARK, DARK}}}, reserved);
    EXPECT_EQ(queue.GetByColor(Default, 0).ColorId, TeamRed2);
    EXPECT_EQ(queue.GetByColor(TeamRed1, 0).ColorId, TeamRed1);
    EXPECT_EQ(queue.GetByColor(Default, 5).ColorId, Neutral);
    EXPECT_EQ(queue.GetByColor(BattleSideColor(99), 0).ColorId, Neutral);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("not found by colorId")));
}

}  // namespace
}  // namespace zarn

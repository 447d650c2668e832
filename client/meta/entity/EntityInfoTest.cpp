/*
 * Plays through the entity screen in an army scene and checks both what the player sees and what
 * the model holds. Show goes there with an EntityInfoDataToGo; after that the tests tap parts by
 * name or change the model directly, and wait where an animation or a delay has to pass before
 * they look. Units, buildings and scrolls are all tried, because their tabs differ.
 */
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/army/ArmyListRepository.h"
#include "client/meta/army/testing/ArmySceneTest.h"
#include "client/meta/entity/EntityInfoScreenModel.h"
#include "client/meta/entity/EntityInfoView.h"
#include "client/meta/entity/info/InfoTab.h"
#include "client/meta/entity/info/StatRows.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"

namespace zarn::entity {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::Not;
using enum EntityInfoTab;

class EntityInfoTest : public ArmySceneTest {
 protected:
    void Show(const Ref<Prototype>& prototype) {
        GoTo(LocationType::EntityInfo, std::make_shared<EntityInfoDataToGo>(prototype));
    }
    EntityInfoScreenModel& Model() { return Get<EntityInfoScreenModel>(); }

    /// Those that the player can press.
    static std::vector<EntityInfoTab> Tabs() {
        std::vector<EntityInfoTab> tabs;
        for (const char* name : {"Info", "Stats", "Equipment"}) {
            // The result keeps the order of the names above, so the tests can compare whole
            // vectors. Each name must also be an enumerator of EntityInfoTab, since the conversion
            // is dereferenced.
            if (Find(name)) tabs.push_back(*EnumFromName<EntityInfoTab>(name));
        }
        return tabs;
    }
};

TEST_F(EntityInfoTest, TheTabsFollowWhatIsShown) {
    Start();
    const Ref<UnitType> footman = Rule<UnitType>("Footman");
    Show(footman);
    EXPECT_EQ(Tabs(), (std::vector{Info, Stats, Equipment}));
    Tap("Equipment");
    EXPECT_EQ(Model().TabSelection().Value(), Equipment);
    LookAt("entity");
    // The maps are compared whole, so this also says that no item and no new level are named. The
    // 2 is the value of Equipment.
    EXPECT_EQ(*Get<ScreenDispatcher>().ActiveLocation().Value().second,
              (std::map<std::string, int>{
                  {"EntityType", footman->EntityType()}, {"EntityId", footman->Id}, {"EntityInfoTab", 2}}));

    Show(Rule<BuildingType>("Keep"));
    EXPECT_EQ(Tabs(), (std::vector{Info, Stats}));
    // Equipment was chosen for the Footman, but a Keep has no such tab, so the choice has to be
    // back at Info.
    EXPECT_EQ(Model().TabSelection().Value(), Info);
    EXPECT_EQ(Model().Selection().Value().Grade, GradeIndex::_1);
    Show(Rule<UnitType>("Champion"));
    EXPECT_TRUE(Tabs().empty()) << "it is still locked";
    Show(Rule<ScrollType>("Fury"));
    EXPECT_TRUE(Tabs().empty() && Find("InfoTab") && Find("SingleTab"));
    LookAt("entity-scroll");
}

TEST_F(EntityInfoTest, EveryMemberOfBothArmiesCanBeLookedAt) {
    Start();
    Show(Rule<UnitType>("Footman"));
    for (const FactionEnum faction : {FactionEnum::LIGHT, FactionEnum::DARK}) {
        for (const ArmyItemType group : army::kArmyGroups) {
            for (const Ref<Prototype>& member : Get<army::ArmyListRepository>().Of(faction, group)) {
                Model().SelectPrototype(member);
                // The tabs change 0.225 s after the prototype, so frames must pass before Tabs()
                // is asked.
                App.Platform.Loop.RunFrames(10, Seconds(0.1));
                for (const EntityInfoTab tab : Tabs()) Tap(EnumText(tab));
                EXPECT_THAT(TakeErrors(), testing::IsEmpty()) << member->ToString();
            }
        }
    }
}

TEST_F(EntityInfoTest, GroupsOfNumbersCanDoWithoutTheirTitles) {
    Start();
    Show(Rule<ScrollType>("Fury"));
    auto& facts = Get<EntityInfoView>().Element<ArmyEntityInfoScreenInfoTabView>();
    facts.Fill({{.Name = "Kept"}, {.Name = "Dropped"}});
    // Groups count from 0, so {1} takes the title from the second one, Dropped.
    facts.SetupDeltaFieldsGroupsTitles(false, {1});
    EXPECT_THAT(ShownTexts(), AllOf(Contains("Kept"), Not(Contains("Dropped"))));
}

TEST_F(EntityInfoTest, WhatThePlayerLooksAtIsNewNoLonger) {
    const Ref<UnitType> footman = Rule<UnitType>("Footman");
    // Put into the account before Start(), so that the unit is still new when the screen shows it.
    AtServer([&] { Player.Account().Units->NewUnits.Add(footman); });
    Start();
    Show(footman);
    EXPECT_TRUE(Kept().Units->NewUnits.IsEmpty());
}

TEST_F(EntityInfoTest, WhoComesBackFindsWhatWasShown) {
    const Ref<UnitType> footman = Rule<UnitType>("Footman");
    Start();
    Show(footman);
    GoTo(LocationType::Army);
    // Goes without data, so the section has only its remembered prototype to show.
    GoTo(LocationType::EntityInfo);
    ASSERT_TRUE(Model().Selection().Value().Prototype);
    EXPECT_EQ(Model().Selection().Value().Prototype->Id, footman->Id);
}

TEST_F(EntityInfoTest, AnotherLevelOfABuildingMakesRoomForItsNumbers) {
    Start();
    Show(Rule<BuildingType>("Keep"));
    Tap("Stats");
    Wait(1);
    for (const char* level : {"Grade1", "Grade2", "Grade1"}) {
        Tap(level);
        Wait(1);
        float lowest = std::numeric_limits<float>::max();
        for (const auto* group :
             Get<EntityInfoView>().Object().GetComponentsInChildren<EntityInfoDeltaFieldsGroupView>()) {
            const auto corners = RectOf(*group).WorldCorners();
            // A group's top may lie at most 0.01 above the bottom of the group before it. With
            // that bottom at 300, a top of 290 gives a minimum of 290 and passes, while 310 gives
            // 300 and fails by 10. The first group is measured against the largest float and
            // passes.
            EXPECT_NEAR(std::min(lowest, corners[1].y), corners[1].y, 0.01) << level;
            lowest = corners[0].y;
        }
    }
}

TEST_F(EntityInfoTest, TheNumbersOfEachUnitAreReadFromTheirBeginning) {
    Start();
    Show(Rule<UnitType>("Footman"));
    Tap("Stats");
    Wait(1);
    auto& list = *Find("StatsTab")->GetComponentInChildren<ScrollView>();
    // Without something to scroll, the zero at the end would prove nothing.
    ASSERT_GT(list.Range().y, 100);
    list.SetScrolled(list.Range());
    Model().SelectPrototype(Rule<UnitType>("Archer"));
    Wait(1);
    EXPECT_EQ(list.Scrolled().y, 0);
}

TEST_F(EntityInfoTest, ThePlayerReadsOfTheNewLevelBeforeLeaving) {
    Start();
    Show(Rule<UnitType>("Footman"));
    Model().SetUpgradeMajorLvlScreenVisibleStatus(true);
    Wait(1);
    EXPECT_FALSE(Find("RightPanel") || Find("Back"));
    // Back() returns early while the new level is shown, so the player stays here.
    PressBack();
    EXPECT_TRUE(IsAt(LocationType::EntityInfo));
    Model().SetUpgradeMajorLvlScreenVisibleStatus(false);
    Wait(1);
    EXPECT_TRUE(Find("RightPanel"));
    PressBack();
    Wait(1);
    EXPECT_TRUE(IsAt(LocationType::Army));
    EXPECT_FALSE(Model().Selection().Value().Prototype);
}

}  // namespace
}  // namespace zarn::entity

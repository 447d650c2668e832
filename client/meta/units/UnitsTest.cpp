/*
 * Follows an opening from the server's announcement to what the player sees and what the client
 * stores. The fixture starts an army scene with the reward queue and the entity window; a test
 * then announces something, lets time pass and looks at the screen, the states, the levels and the
 * list of news. The waits are part of each test, since an announcement has to travel through the
 * server and the queue before it has an effect.
 */
#include "client/app/config/FeatureToggles.h"
#include "client/data/army/PersistentArmyNewSystemRepository.h"
#include "client/data/army/PersistentEntitiesLevelModel.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/data/locations/DataToGo.h"
#include "client/gui/layers/ScreenDispatcher.h"
#include "client/meta/army/testing/ArmySceneTest.h"
#include "client/meta/preview/ArmyPreviewView.h"
#include "client/meta/queue/testing/TestQueue.h"
#include "client/meta/units/Installer.h"
#include "platform/scene/FindNearest.h"
#include "platform/ui/UiTree.h"
#include "server/game/Rewards.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/economy/UpgradeMessages.h"

namespace zarn::units {
namespace {

using enum EntityAvailabilityState;
using testing::Contains;
using testing::IsEmpty;
using testing::Not;

class UnitsTest : public ArmySceneTest {
 protected:
    // The bindings have to be complete before Start, which brings the scene to life with them.
    UnitsTest() {
        Scene.Bind<view::IGoToBattleConnector, queue::TestQueue::BattleConnector>();
        queue::UseReactiveRewards(Scene);
        UseEntityOpen(Scene);
        Start();
    }

    /// The server opens it at the level of that name.
    void Announce(const Ref<Prototype>& prototype, std::string_view level, bool isSilent = false) {
        const auto news = New<OpenEntityNotification>();
        news->EntityType = prototype->EntityType();
        news->EntityId = prototype->Id;
        // The name is that of an upgrade level such as "Pikeman1", not of the entity. Its number
        // is what the client stores as the current level.
        news->UpgradeLevel = Rule<UpgradeLevel>(level);
        news->SilentOpen = isSilent;
        // Promised as a reward and not told as a plain message, because the client handles
        // openings through its reward queue.
        AtServer([&] {
            server::Promise(Player.Server, Player.AccountId,
                            {.Type = ReactiveRewardTypes::OPEN_ENTITY, .Content = news});
        });
    }
    // The wait leaves time for the window to go, or for the next newcomer to take its place.
    void Continue() {
        Tap("Continue");
        Wait(3);
    }
    bool IsOpen() { return IsAt(LocationType::EntityOpen); }
    EntityAvailabilityState StateOf(const Entity& entity) {
        return Get<PersistentEntityStatesModel>().GetStoredEntityState(entity);
    }
    // Compares the id and not the type, so it is meant for units only.
    bool IsNew(int unitId) {
        const auto& news = Get<PersistentArmyNewSystemRepository>().NewUnitsScrollsAndBuildings();
        return std::ranges::any_of(news, [unitId](const Ref<Entity>& one) { return one->Id == unitId; });
    }
};

// The info screen and the window use the same stage. Footman has to stand there again once the
// window that showed Necromancer is gone.
TEST_F(UnitsTest, TheStageGoesBackToTheScreenBelow) {
    GoTo(LocationType::EntityInfo, std::make_shared<EntityInfoDataToGo>(Rule<UnitType>("Footman")));
    Wait(1);
    auto& stage = Get<preview::ArmyPreviewView>();
    // An inactive stage gives an empty name, so a stage that was switched off by mistake fails the
    // comparison instead of passing with an old model.
    const auto model = [&stage] {
        return stage.Object().IsActive()
                   ? stage.Object().GetComponentInChildren<preview::ArmyPreviewEntityView>()->Object().Name
                   : "";
    };
    EXPECT_EQ(model(), "Footman");
    Announce(Rule<UnitType>("Necromancer"), "Necromancer1");
    Wait(3.5);
    EXPECT_EQ(model(), "Necromancer");
    Continue();
    EXPECT_EQ(model(), "Footman");
    LookAt("after a new unit");
}

TEST_F(UnitsTest, AMasterComesWithWhatItRaises) {
    // Only Necromancer is announced. That Skeleton is open and new at the end comes from the
    // handler, which opens the related unit along with it.
    const auto necromancer = Rule<UnitType>("Necromancer"), skeleton = Rule<UnitType>("Skeleton");
    Announce(necromancer, "Necromancer1");
    Wait(3.5);
    LookAt("new unit");
    EXPECT_THAT(ShownTexts(), Contains("Necromancer"));
    EXPECT_EQ(UiRayCast({20, 300}).at(0)->Name, "Shade") << "a tap reaches what lies behind";
    const auto hasEffect = [this] {
        return FindNearest(Get<preview::ArmyPreviewView>().GetTransform(), [](const SceneObject& object) {
                   return object.Name == "BigVfx" && object.IsActive();
               }) != nullptr;
    };
    // The effect belongs to the arrival: after the wait it has ended, and switching to the other
    // unit must not start it again.
    EXPECT_FALSE(hasEffect()) << "it is over";
    Tap("SwitchPrototype");
    Wait(1);
    LookAt("new unit's puppet");
    EXPECT_THAT(ShownTexts(), Contains("Skeleton"));
    EXPECT_FALSE(hasEffect());
    Tap("SwitchPrototype");
    Wait(0.5);
    EXPECT_THAT(ShownTexts(), Contains("Necromancer"));
    Continue();
    EXPECT_FALSE(IsOpen());
    for (const Ref<UnitType>& unit : {necromancer, skeleton}) {
        EXPECT_EQ(StateOf(*unit), Open);
        EXPECT_TRUE(IsNew(unit->Id));
    }
    EXPECT_EQ(Get<PersistentEntitiesLevelModel>().GetLastAppliedUpgradeLevel(*necromancer), 1);
}

TEST_F(UnitsTest, NewcomersFollowEachOtherInOneWindow) {
    const auto level = Rule<BuildingType>("Keep")->Levels[1];
    // The handler skips what is Open, so the level is closed first. Otherwise its notice would
    // bring no window and the third round of the loop would fail.
    Get<PersistentEntityStatesModel>().SetEntityState(*level, Blocked);
    const std::tuple<Ref<Prototype>, const char*, const char*, const char*> newcomers[] = {
        {Rule<UnitType>("Pikeman"), "Pikeman1", "New unit unlocked!", "new soldier"},
        {Rule<UnitType>("StagRider"), "StagRider1", "New hero unlocked!", "new hero"},
        {level, "Keep1", "New building level unlocked!", "new building level"},
        {Rule<ScrollType>("Snowstorm"), "Snowstorm1", "New scroll unlocked!", "new scroll"}};
    // All four are announced before the first is dismissed, so three have to wait in the queue and
    // come up in the order of their announcement.
    for (const auto& [prototype, first, header, picture] : newcomers) Announce(prototype, first);
    Wait(3.5);
    for (const auto& [prototype, first, header, picture] : newcomers) {
        SCOPED_TRACE(header);
        EXPECT_TRUE(IsOpen());
        EXPECT_THAT(ShownTexts(), Contains(header));
        LookAt(picture);
        Tap("Continue");
        Wait(5);
    }
    EXPECT_FALSE(IsOpen());
}

TEST_F(UnitsTest, WhatIsOpenOrComesSilentlyIsNotShown) {
    // Two reasons for no window: Pikeman is closed but comes silently, so it becomes Open without
    // being new. Footman is announced aloud but is Open from the start, so its notice is dropped.
    const auto pikeman = Rule<UnitType>("Pikeman"), footman = Rule<UnitType>("Footman");
    Announce(pikeman, "Pikeman1", /*isSilent=*/true);
    Announce(footman, "Footman1");
    Wait(2);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(StateOf(*pikeman), Open);
    EXPECT_FALSE(IsNew(pikeman->Id));
    EXPECT_FALSE(IsNew(footman->Id));

    // The toggle is read at each opening, so it can be set while the scene runs. It takes away
    // only the window: Ranger still becomes Open and new.
    Get<PersistentClientFeatureToggleRepository>().OverrideClientFeatureTogglesByMagicWindow(
        {{ClientFeatureToggleTypes::DisableEntityOpenWindow, true}});
    const auto ranger = Rule<UnitType>("Ranger");
    Announce(ranger, "Ranger1");
    Wait(2);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(StateOf(*ranger), Open);
    EXPECT_TRUE(IsNew(ranger->Id));
}

TEST_F(UnitsTest, ABuildingCanBeImprovedAsSoonAsItIsOpen) {
    const auto shipyard = Rule<BuildingType>("Shipyard");
    // The notice names the first building level, and that is what becomes Open. The upgrade level
    // is looked up under the building as a whole, which must be at 1.
    Announce(shipyard->Levels[0], "Shipyard1", /*isSilent=*/true);
    Wait(2);
    EXPECT_EQ(StateOf(*shipyard->Levels[0]), Open);
    EXPECT_EQ(Get<PersistentEntitiesLevelModel>().GetLastAppliedUpgradeLevel(*shipyard), 1);
}

TEST_F(UnitsTest, WhoHearsOfAnOpeningFindsItsLevel) {
    const auto pikeman = Rule<UnitType>("Pikeman");
    std::optional<int> level;
    // Reads the level at the very moment the state changes. If the handler set the state before
    // the level, the listener would not find 1 yet. The subscription is kept in a variable so that
    // it lasts through the wait, and without any event the level stays empty and the test fails
    // too.
    const auto hearing =
        Get<PersistentEntityStatesModel>().EntityStateUpdated.Subscribe([&](const EntityKey&) {
            level = Get<PersistentEntitiesLevelModel>().GetLastAppliedUpgradeLevel(*pikeman);
        });
    Announce(pikeman, "Pikeman1", /*isSilent=*/true);
    Wait(2);
    EXPECT_EQ(level, 1);
}

TEST_F(UnitsTest, APreviewIsForWhatIsStillClosed) {
    // Told as a plain message, since previews do not pass through the reward queue.
    const auto tell = [this](const Prototype& prototype) {
        const auto news = New<OpenPreviewEntityNotification>();
        news->EntityType = prototype.EntityType();
        news->EntityId = prototype.Id;
        AtServer([&] { Player.Tell(news); });
        Wait(0.5);
    };
    const auto pikeman = Rule<UnitType>("Pikeman"), footman = Rule<UnitType>("Footman");
    tell(*pikeman);
    tell(*footman);
    // Pikeman starts out Blocked and moves to Preview, while Footman is Open and must not fall
    // back. The count of 1 shows that Footman was not listed either.
    EXPECT_EQ(StateOf(*pikeman), Preview);
    EXPECT_EQ(StateOf(*footman), Open);
    EXPECT_EQ(Get<PersistentArmyNewSystemRepository>().NewPreviewUnits().Count(), 1);
}

}  // namespace
}  // namespace zarn::units

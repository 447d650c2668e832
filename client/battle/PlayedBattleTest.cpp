// A whole battle, won with nothing but the mouse.
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/map/ClientTree.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/testing/PlayerTest.h"
#include "client/battle/units/ClientUnit.h"
#include "client/texts/Localization.h"

namespace zarn::view {
namespace {

using testing::Contains;

class PlayedBattleTest : public PlayerTest {
 protected:
    static constexpr int kSoldiers = 3;

    static ClientBattleSideOwn& Own() { return Entities().OwnSide(); }

    // They dig for gold by themselves. Whoever is in the mine cannot be selected, and one who goes in before
    // the click does not hear it: so the player may have to try again.
    void Gather() {
        constexpr int kTicksOfATry = 900;
        const auto hasLumber = [before = Own().Lumber.Value().Value] {
            return Own().Lumber.Value().Value > before;
        };
        Watch({10, 8});
        Client.RunUntil([&] {
            SpanRectangle(ScreenPointOf(Point2I{16, 5}), ScreenPointOf(Point2I{8, 11}));
            if (PlayerSelection().IsEmpty()) return false;
            EXPECT_THAT(PlayerSelection().SelectedUnits(), testing::IsSubsetOf(OwnUnits("Peasant")));
            Click(ScreenPointOf(NearestTree()));
            LookAt("workers");
            const int end = ClientBattleContext::CurrentTick() + kTicksOfATry;
            Client.RunUntil([&] { return hasLumber() || ClientBattleContext::CurrentTick() > end; });
            return hasLumber();
        });
    }

    static const ClientTree& NearestTree() {
        return *std::ranges::min(Entities().Trees, {}, [](const ClientTree* tree) {
            return glm::distance(tree->Position(), Headquarters().Position());
        });
    }

    void BuildGarrison() {
        constexpr Point2I kMiddle{19, 10};
        Watch(kMiddle);
        Tap("button_buildings");
        Tap("button_building_entity_4");
        Click(ScreenPointOf(kMiddle));
        LookAt("placing");
        Tap("PlaceOk");
        Client.RunUntil([] { return OwnBuilding("Garrison") && OwnBuilding("Garrison")->IsActive(); });
        EXPECT_EQ(OwnBuilding("Garrison")->Footprint().Center(), kMiddle);
    }

    void Train() {
        Click(ScreenPointOf(*OwnBuilding("Garrison")));
        ASSERT_EQ(PlayerSelection().SelectedBuilding(), OwnBuilding("Garrison"));
        for (int i = 0; i < kSoldiers; ++i) Tap("button_unit_entity_2");
        LookAt("training");
        Client.RunUntil([] { return OwnUnits("Footman").size() == kSoldiers; });
        Click(ScreenPointOf(Point2I{22, 15}));
    }

    void Attack() {
        Tap("button_select_army");
        ASSERT_EQ(PlayerSelection().SelectedUnits().size(), kSoldiers);
        const ClientBuilding& camp = *Entities().Side(2).Buildings().at(0);
        Watch(camp.Cell());
        Click(ScreenPointOf(camp.Cell() - Point2I{4, 0}));
        Client.RunUntil([&] { return camp.IsVisible(); });
        Click(ScreenPointOf(camp));
    }
};

TEST_F(PlayedBattleTest, ThePlayerGathersBuildsTrainsAttacksAndWins) {
    Play(
        R"([{"Do": "TroopDrop", "At": "Workers", "Units": [["Worker", 4]]}, {"Do": "Gold", "Gold": 500, "Lumber": 200}])");
    ASSERT_NO_FATAL_FAILURE(Gather());
    ASSERT_NO_FATAL_FAILURE(BuildGarrison());
    ASSERT_NO_FATAL_FAILURE(Train());
    ASSERT_NO_FATAL_FAILURE(Attack());
    Client.RunUntil([] { return Find("Result") != nullptr; });
    EXPECT_THAT(TextsOf("Result"), Contains(Localized(LocalizationStringIds::WIN_CAPS)));
}

}  // namespace
}  // namespace zarn::view

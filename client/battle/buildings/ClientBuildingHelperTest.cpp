#include "client/battle/buildings/ClientBuildingHelper.h"

#include "client/battle/testing/UnitViewTest.h"

namespace zarn::view {
namespace {

using ClientBuildingHelperTest = UnitViewTest;

TEST_F(ClientBuildingHelperTest, OnlyTheDeadRiseWithoutFood) {
    const UnitType& ghoul = *Find(&ClientBattleSide::UnitPrototypes, "Ghoul").second;
    for (const auto& [model, isLacking] : {std::pair("WarCamp", true), {"Graveyard", false}}) {
        const ClientBuilding& building = MakeBuilding(model);
        building.Side().Food = building.Side().FoodMax.Value();
        EXPECT_EQ(ClientBuildingHelper::IsFoodLackingFor(building, ghoul), isLacking) << model;
    }
}

}  // namespace
}  // namespace zarn::view

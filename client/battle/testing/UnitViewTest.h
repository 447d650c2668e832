#pragma once

#include <gtest/gtest.h>

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/stage/BattleStage.h"
#include "client/battle/stage/BattleTemplateHelper.h"
#include "client/battle/testing/TestBattleClient.h"
#include "client/battle/units/ClientUnit.h"

namespace zarn::view {

/// Views that the simulation knows nothing of, beside the heroes.
class UnitViewTest : public testing::Test {
 protected:
    UnitViewTest() {
        Client.StartOffline("heroes");
        Client.RunToTick(2);
    }

    ClientUnit& Make(ClientBattleSide& side, const UnitType& type) {
        constexpr Point2I kCell{18, 19};
        ClientUnit& unit = BattleTemplateHelper::CreateUnit(
            type, {&Stage().UnitsNode, Entities().Map.CenterCellWorldPoint(kCell)});
        unit.PreInitiate(side, 0, type, false);
        unit.Initiate({.Id = --m_lastId, .Health = 1, .MaxHealth = 1, .Cell = kCell});
        unit.Birth(nullptr);
        return unit;
    }

    ClientUnit& Make(std::string_view model) {
        for (const auto& [id, type] : Entities().OwnSide().UnitPrototypes) {
            if (type->ModelName == model) return Make(Entities().OwnSide(), *type);
        }
        throw ArgumentException(std::string(model));
    }

    TestBattleClient Client;

 private:
    int m_lastId = -10;
};

}  // namespace zarn::view

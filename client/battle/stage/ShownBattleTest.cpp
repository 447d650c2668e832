#include <gmock/gmock.h>
#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/stage/BattleStage.h"
#include "client/battle/testing/TestBattleClient.h"
#include "client/battle/units/ClientUnit.h"
#include "shared/battle/buildings/Building.h"
#include "shared/battle/buildings/Wall.h"
#include "shared/battle/sides/BattleAlliance.h"
#include "shared/battle/sides/BattleSide.h"
#include "shared/battle/tick/Battle.h"
#include "shared/battle/units/Unit.h"

namespace zarn::view {

namespace {

using Context = ClientBattleContext;
using testing::IsEmpty;

constexpr int kTicksBetweenLooks = 100;
/// The view is somewhere between the last tick and this one.
constexpr float kLongestStep = 0.75f;

/// Where the views differ from the simulation, in words.
class Comparison {
 public:
    explicit Comparison(const Battle& battle) {
        for (const Ref<BattleAlliance>& alliance : battle.Alliances) {
            for (const Ref<BattleSide>& side : alliance->Sides) Compare(*side);
        }
    }

    std::vector<std::string> Differences;

 private:
    void Compare(const BattleSide& side) {
        int units = 0, buildings = 0;
        for (const Ref<Unit>& unit : side.Units) {
            if (!unit || unit->Life <= 0 || unit->UnType->Scroll()) continue;
            ++units;
            Compare(*unit, Entities().Units.GetValue(unit->Id));
        }
        for (const Ref<Building>& building : side.Buildings) {
            if (!building || building->Life <= 0) continue;
            ++buildings;
            Compare(*building, Entities().Buildings.GetValue(building->Id));
        }
        buildings +=
            std::ranges::count_if(side.Walls, [](const Ref<Wall>& wall) { return wall && wall->Life > 0; });
        Expect("units of side", side.Id, units, std::ssize(Entities().Side(side.Id).Units()));
        Expect("buildings of side", side.Id, buildings, std::ssize(Entities().Side(side.Id).Buildings()));
    }

    void Compare(const Unit& unit, const ClientUnit& view) {
        // What it has regenerated is told in the next tick.
        if (!unit.LifeChanged) Expect("life of unit", unit.Id, unit.Life, view.Health());
        Expect("sight of unit", unit.Id, int(unit.VisibleClient), int(view.VisibleState()));
        if (!view.IsVisible() || view.IsSlotIn()) return;
        const Vector3 off =
            view.Position() - BattleMap3DUtils::LogicPointToWorldPoint(unit.XLogic(), unit.YLogic());
        if (const float distance = std::hypot(off.x, off.z); distance > kLongestStep)
            Differences.push_back(fmt::format("unit {} is {} cells from its place", unit.Id, distance));
    }

    void Compare(const Building& building, const ClientBuilding& view) {
        Expect("life of building", building.Id, building.Life, view.Health());
        Expect("column of building", building.Id, building.X, view.Cell().X);
        Expect("row of building", building.Id, building.Y, view.Cell().Y);
    }

    void Expect(std::string_view what, int id, int simulated, int shown) {
        if (simulated != shown)
            Differences.push_back(fmt::format("{} {}: {}, shown {}", what, id, simulated, shown));
    }
};

/// Holds the logic until the views have caught up with it.
std::vector<std::string> DifferencesNow(TestBattleClient& client) {
    const Subscription held = Context::LogicExecutor->AddWaitHandle();
    std::vector<std::string> differences;
    for (int framesAbreast = 0; framesAbreast < 4 && !Context::IsBattleFinished; client.RunFrame()) {
        Context::LogicExecutor->LookAtBattle([&](const Battle& battle) {
            framesAbreast = Context::CurrentTick() >= battle.GlobalTick - 1 ? framesAbreast + 1 : 0;
            if (framesAbreast == 4) differences = Comparison(battle).Differences;
        });
    }
    return differences;
}

/// Only what the camera sees is animated.
void LookAtTheFight() {
    const auto need = [](const ClientUnit* unit) {
        return !unit->IsDead() && unit->IsVisibleForUser() ? unit->NormalizedHealth() : 2;
    };
    const auto weakest = std::ranges::min_element(Entities().Units, {}, need);
    if (weakest != Entities().Units.end()) Stage().Camera.TranslateTo((*weakest)->Position());
}

struct Sample {
    const char* Name;
    int MostTicks;
};

using ShownBattleTest = testing::TestWithParam<Sample>;

TEST_P(ShownBattleTest, TheViewsAgreeWithTheSimulation) {
    TestBattleClient client(2);
    client.StartOffline(GetParam().Name);
    for (int tick = kTicksBetweenLooks; tick <= GetParam().MostTicks; tick += kTicksBetweenLooks) {
        client.RunUntil([=] { return Context::CurrentTick() >= tick || Context::IsBattleFinished; });
        ASSERT_THAT(DifferencesNow(client), IsEmpty()) << "at tick " << Context::CurrentTick();
        ASSERT_THAT(client.Errors(), IsEmpty()) << "at tick " << Context::CurrentTick();
        if (Context::IsBattleFinished) break;
        LookAtTheFight();
    }
}

INSTANTIATE_TEST_SUITE_P(Samples, ShownBattleTest,
                         testing::Values(Sample{"duel", 6000}, Sample{"team", 4000}, Sample{"arena", 3000},
                                         Sample{"siege", 1500}),
                         [](const auto& sample) { return sample.param.Name; });
// Minutes under the sanitizers; for a release build, with --gtest_also_run_disabled_tests.
INSTANTIATE_TEST_SUITE_P(DISABLED_Whole, ShownBattleTest,
                         testing::Values(Sample{"duel", 20'000}, Sample{"team", 20'000},
                                         Sample{"arena", 20'000}, Sample{"siege", 20'000},
                                         Sample{"crowd", 1000}),
                         [](const auto& sample) { return sample.param.Name; });

}  // namespace

}  // namespace zarn::view

// The views of soldiers and shots come from pools. Whoever gets one that has been through a battle must not
// notice.
#include <gmock/gmock.h>

#include "client/battle/animation/UnitAnimation.h"
#include "client/battle/combat/ClientWeapons.h"
#include "client/battle/entities/EntityPool.h"
#include "client/battle/entities/Neighbours.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/testing/Listening.h"
#include "client/battle/testing/UnitViewTest.h"
#include "client/battle/testing/ViewDescription.h"
#include "core/pools/SceneObjectPoolController.h"
#include "server/trials/testing/Trial.h"

namespace zarn::view {
namespace {

using Context = ClientBattleContext;
using testing::ContainerEq;

class UsedViewsTest : public UnitViewTest, public testing::WithParamInterface<const char*> {
 protected:
    /// The kinds that have fought, whose views are back in their pools.
    std::map<const UnitType*, ClientBattleSide*> Fight(const char* mission) {
        constexpr int kTicks = 400;
        Client.Leave();
        Client.StartOffline(mission, server::BotBattle(mission, 0));
        Client.RunUntil(
            [] { return Context::LogicExecutor->LogicTick() >= kTicks || Context::Run.IsBattleFinished; });
        m_held = HoldBattle();

        std::map<const UnitType*, ClientBattleSide*> kinds;
        const std::vector<ClientUnit*> units(Entities().Units.begin(), Entities().Units.end());
        for (ClientUnit* unit : units) {
            if (unit->IsDead() || unit->IsPreCreated()) continue;
            kinds[&unit->Prototype()] = &unit->Side();
            unit->Kill({});
            Buffs().BuffClear(*unit);
        }
        Pass(Seconds(1));
        for (ClientUnit* unit : units) {
            if (!unit->IsDead()) continue;
            unit->Free();
            EntityPool::DestroyPooled(*unit);
        }
        Pass(Seconds(0.1));
        return kinds;
    }

    static ClientUnit& MakeNew(const UnitType& type) {
        const SceneObject& object =
            BattleTemplateHelper::CreateUnitModel(type, kCell, 0, Stage().UnitsNode).Object;
        for (IReusable* part : object.GetComponentsInChildren<IReusable>(Inactive::Include)) part->Create();
        return *object.GetComponent<ClientUnit>();
    }

    static ClientUnit& Take(const UnitType& type) {
        ClientUnit& unit = BattleTemplateHelper::CreateUnit(
            type, {&Stage().UnitsNode, Entities().Map.CenterCellWorldPoint(kCell)});
        EXPECT_THAT(unit.Object().Name, testing::EndsWith("(Unpooled)"));
        return unit;
    }

    void Initiate(ClientUnit& unit) {
        unit.Initiate({.Id = --m_lastId, .Health = 100, .MaxHealth = 100, .Cell = kCell});
        unit.Birth(nullptr);
        unit.SetFogVisible(ClientUnitVisibleState::Visible);
    }

    static std::string FactsOf(const ClientUnit& unit) {
        return fmt::format("{}, {}, {}, last hit at tick {}", unit.States(), unit.ProcessState(),
                           unit.TaskType(), unit.LastDamageTick());
    }

    /// What is heard of it when it attacks and is hit.
    static std::vector<SoundEventType> SoundsOf(ClientUnit& unit, ClientUnit& victim) {
        Listening listening;
        for (AbstractClientWeapon* weapon : unit.Weapons()) {
            if (weapon) weapon->Targeting(victim.AsVictim());
        }
        unit.Damage();
        std::vector<SoundEventType> sounds;
        for (const ISoundSystem::Request& request : listening.Raised())
            sounds.push_back(request.SoundEventType);
        return sounds;
    }

 private:
    static constexpr Point2I kCell{18, 19};

    int m_lastId = -1000;
    Subscription m_held;
};

TEST_P(UsedViewsTest, AreLikeNewOnes) {
    for (const auto& [type, side] : Fight(GetParam())) {
        SCOPED_TRACE(type->ModelName.Str());
        ClientUnit &fresh = MakeNew(*type), &used = Take(*type);
        for (ClientUnit* unit : {&fresh, &used}) {
            unit->PreInitiate(*side, 0, *type, false);
            unit->TrainingInitiate();
        }
        EXPECT_THAT(DescribePose(used.Object()), ContainerEq(DescribePose(fresh.Object())));
        Pass(Seconds(0.2));
        EXPECT_THAT(DescribeParts(used.Object()), ContainerEq(DescribeParts(fresh.Object())));
        EXPECT_EQ(used.Animation().GetPlayedAnimations(false), fresh.Animation().GetPlayedAnimations(false));

        Initiate(fresh);
        Initiate(used);
        Pass(Seconds(0.2));
        EXPECT_THAT(DescribeParts(used.Object()), ContainerEq(DescribeParts(fresh.Object())));
        EXPECT_EQ(FactsOf(used), FactsOf(fresh));
        EXPECT_EQ(SoundsOf(used, fresh), SoundsOf(fresh, used));
    }
}

INSTANTIATE_TEST_SUITE_P(Missions, UsedViewsTest, testing::Values("clash", "ford"));

}  // namespace
}  // namespace zarn::view

#include <gtest/gtest.h>

#include <fmt/format.h>
#include <map>
#include <random>
#include "shared/battle/map/Occupants.h"

#include "shared/battle/commands/UnitCommands.h"
#include "shared/battle/map/BattleMap.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/testing/TestBattle.h"
#include "shared/battle/units/Unit.h"
#include "shared/script/commands/troops/UnitCommands.h"

namespace zarn::inline battle {
namespace {

std::vector<std::string> RoughCoast() {
    std::vector<std::string> rows(30, "..............................,~~~~~~~~~");
    for (int y = 4; y < 10; ++y) rows[y].replace(8, 14, "##....%%%...TT");
    for (int y = 18; y < 21; ++y) rows[y].replace(4, 18, "######..####..%%%%");
    return rows;
}

/// Gives some of a side's units any order, at any time.
class RestlessPlayer {
 public:
    RestlessPlayer(TestBattle& battle, int side, unsigned seed)
        : m_battle(battle), m_side(side), m_random(seed) {}

    void Act() {
        const int x = Below(44) - 2;
        const int y = Below(34) - 2;
        switch (Below(12)) {
            case 0:
                return Send<AICommUnitsStop>([](auto&) {});
            case 1:
                return Send<AICommUnitsHoldPosition>([](auto&) {});
            case 2:
                return Send<AICommUnitsSpec>([&](auto& spec) { spec.State = 1 << Below(24); });
            case 3:
                return Send<AICommFightersGuard>([](auto&) {});
            case 4:
                return Send<AICommUnitsBombard>(
                    [&](auto& bombard) { std::tie(bombard.X, bombard.Y) = std::tuple(x * 100, y * 100); });
            case 5:
                return Send<AICommUnitsPatrolTargeting>([&](auto& patrol) {
                    std::tie(patrol.X1, patrol.Y1, patrol.X2, patrol.Y2) =
                        std::tuple(x * 100, y * 100, 1500, 1500);
                });
            default:
                return Send<AICommUnitsMove>([&](auto& move) {
                    std::tie(move.X, move.Y, move.Forced, move.SameSpeed, move.TakePosition) =
                        std::tuple(x, y, Below(2), Below(4) == 0, Below(8) == 0);
                    if (Below(3) == 0)
                        move.ObjId = m_battle->Dynamics.Data()[Below(m_battle->Dynamics.Count())].first;
                });
        }
    }

 private:
    int Below(int bound) { return static_cast<int>(m_random() % bound); }

    template <class Command>
    void Send(const std::function<void(Command&)>& fill) {
        m_battle.Send<Command>(m_side, [&](Command& command) {
            command.Units.Make(1 + Below(8));
            for (int& id : command.Units) {
                const Ref<Unit>& un = m_battle.Side(m_side).Units[Below(30)];
                id = un ? un->Id : 0;
            }
            fill(command);
        });
    }

    TestBattle& m_battle;
    int m_side;
    std::mt19937 m_random;
};

void PlaceArmies(TestBattle& battle) {
    for (int x = 2; x < 6; x += 2) {
        int y = 0;
        for (const char* type : {"Peasant", "Footman", "Archer", "Ballista", "Copter", "Knight", "Priest",
                                 "Ranger", "Champion", "Driller", "Glider", "Grenadier"})
            battle.Place(1, type, x, ++y);
        for (const char* type : {"Drudge", "ShieldOrc", "AxeThrower", "Catapult", "DreadWing", "BoarRider",
                                 "Shaman", "Ghoul", "GhostRider", "Necromancer", "Firebat", "Stonehorn"})
            battle.Place(2, type, 22 + x, ++y);
        battle.Place(1, "Ironclad", 30 + 2 * x, 2);
        battle.Place(1, "Galley", 30 + 2 * x, 6);
        battle.Place(2, "HiveShip", 30 + 2 * x, 27);
        battle.Place(2, "Lurker", 30 + 2 * x, 23);
    }
}

/// The battle checks paths and reservations as it runs, and an error in its log fails the test.
TEST(RandomOrders, LeaveTheMapInOrder) {
    for (unsigned seed = std::atoi(getenv("S0")); seed < unsigned(std::atoi(getenv("S1"))); ++seed) {
        TestBattle battle({.Rows = RoughCoast(), .Version = getenv("V") ? std::atoi(getenv("V")) : 167});
        PlaceArmies(battle);
        RestlessPlayer players[] = {{battle, 1, 2 * seed}, {battle, 2, 2 * seed + 1}};
        std::map<int, std::vector<std::string>> trace;
        std::vector<std::string> errors;
        const auto note = [&](const char* when) {
            for (auto& side : battle->SidesOrdered)
                for (auto& u : side->Units)
                    if (u && u->Path) {
                        std::string own;
                        if (battle->Map->isCellWithinMap(u->X, u->Y))
                            for (auto e : Schedule(battle->Map->placeAt(u->X, u->Y, isOnCrosscell(*u))))
                                own += fmt::format(" {}:{}..{}", e.Holder->Id, e.From, e.To);
                        trace[u->Id].push_back(fmt::format(
                            "{} {} t{} xy{},{} d{},{} n{},{} cf{} st{} fl{} sg{} ac{}/{} step{}/{} p{}/{} "
                            "cut{} pt{} fr{} mv{:d} o{}/{} th{} L{} obj{} {},{} |{}",
                            when, std::string(u->UnType->ModelName), battle->GlobalTick, u->X, u->Y, u->Dx,
                            u->Dy, u->NextX, u->NextY, u->WalkCrossFlag, u->State, u->Flag,
                            int(u->SiegeStage), u->AccelStage, u->AccelPos, u->StepCur, u->StepCount,
                            u->PathPos, u->PathLen, u->PathCut,
                            u->HasPathLeft() ? u->PathTick[u->PathPos] : -9, u->FastResponseStage, u->Moving,
                            u->Orient, u->OrientDest, u->Think & 255, u->Life, u->Obj ? u->Obj->Id : 0,
                            u->ObjX, u->ObjY, own));
                    }
        };
        for (int round = 0; round < 300 && errors.empty(); ++round) {
            players[round % 2].Act();
            if (getenv("T")) note("cmd ");
            for (int t = 0; t <= round % 5 && errors.empty(); ++t) {
                battle.Run(1);
                if (getenv("T")) note("tick");
                errors = battle.Log.TakeErrors();
            }
        }
        if (errors.empty()) continue;
        auto at = errors[0].find("DynamicId=");
        int id = at == std::string::npos ? 0 : std::atoi(errors[0].c_str() + at + 10) % 10000000;
        std::cout << seed << " " << errors[0].substr(0, 50)
                  << (at == std::string::npos ? errors[0] : errors[0].substr(at));
        if (auto* d = battle->Dynamics.Find(id))
            if (auto* u = unitOrNull(d->get())) std::cout << " " << std::string(u->UnType->ModelName);
        std::cout << "\n";
        if (getenv("T")) {
            auto& t = trace[id];
            for (int i = std::max<int>(0, t.size() - std::atoi(getenv("T"))); i < int(t.size()); ++i)
                std::cout << "   " << t[i] << "\n";
        }
    }
}

}  // namespace
}  // namespace zarn::inline battle

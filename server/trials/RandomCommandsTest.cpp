#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <map>

#include "server/trials/testing/Laws.h"
#include "server/trials/testing/RandomPlayers.h"
#include "server/trials/testing/RichBattles.h"
#include "server/trials/testing/ScheduleQuirks.h"
#include "shared/battle/buildings/Destruction.h"
#include "shared/battle/commands/SpecialCommands.h"
#include "shared/battle/results/Victory.h"
#include "shared/battle/state/ViewEnums.h"
#include "shared/battle/state/sides/BattleAlliance.h"
#include "shared/battle/state/units/Unit.h"

namespace zarn::server {
namespace {

struct Tally {
    struct Outcomes {
        int Sent = 0;
        int Accepted = 0;
    };
    std::map<const RecordType*, Outcomes> ByClass;
    int Ticks = 0;
    int TicksWithWrongSchedules = 0;
    int TicksUnwatched = 0;
};

/// Keeps the battle's check of all cells running, and fails for a disagreement that does not pass.
class ScheduleWatch {
 public:
    /// After each tick. False while any cell disagrees with its schedule.
    bool Look(Trial& trial) {
        m_isSpoilt = m_isSpoilt || HasUnitInWrongLayer(*trial);
        std::map<std::string, int> open;
        for (const std::string& report : trial.TakeScheduleReports()) {
            if (m_isSpoilt) continue;
            if (report.starts_with("Stuck")) {
                EXPECT_TRUE(IsAboutCrampedImage(*trial, report) || IsAboutSharedLanding(*trial, report))
                    << report;
                continue;
            }
            const std::size_t tick = report.find(" Tick=");
            const std::string fault =
                std::string(report).erase(tick, report.find_first_of(",]", tick) - tick);
            const int age = open[fault] = m_ages[fault] + 1;
            EXPECT_TRUE(age != kLasting || IsAboutWorkerOffSchedule(*trial, report) ||
                        IsAboutTakenWorkplace(*trial, report) || IsAboutCrampedImage(*trial, report))
                << report;
        }
        m_ages = std::move(open);
        trial->PathSchedErrorWritten = false;
        return m_ages.empty();
    }

    bool IsSpoilt() const { return m_isSpoilt; }

 private:
    /// Longer than any step or stun.
    static constexpr int kLasting = 100;

    std::map<std::string, int> m_ages;
    bool m_isSpoilt = false;
};

/// The battle's check looks only into cells that it knows to be in use.
void ExpectAllUseIsNoted(BattleMap& map) {
    int known = 0;
    map.ForEachCellInUse([&](const BattleCell&, int, int) { ++known; });
    int inUse = 0;
    for (const Array<Ref<BattleCell>>& row : map.Cells) {
        inUse += static_cast<int>(std::ranges::count_if(
            row, [](const auto& cell) { return cell->IsInUse() || cell->Crosscell->IsInUse(); }));
    }
    EXPECT_EQ(known, inUse);
}

/// False once one is broken: what follows from that says nothing new.
bool ExpectLawsHold(Laws& laws, const Battle& battle) {
    const std::vector<std::string> broken = laws.Broken(battle);
    EXPECT_TRUE(broken.empty()) << "At " << battle.GlobalTick << ": "
                                << fmt::format("{}", fmt::join(broken, "\n"));
    return broken.empty();
}

/// What the other sides have, and what their soldiers have been told. Not their workers: a site that an
/// ally's worker leaves calls one of its own side, who may hand his work over to the next.
std::vector<int> ThingsOfOthers(const Battle& battle, int sideId) {
    std::vector<int> things;
    for (const Ref<BattleSide>& side : battle.SidesOrdered) {
        if (side->Id == sideId) continue;
        things.insert(things.end(), {side->Gold, side->Lumber, side->Mana});
        for (const Ref<Unit>& unit : side->Units) {
            if (unit && unit->Life > 0 && !unit->Peasant)
                things.insert(things.end(),
                              {unit->ObjX, unit->ObjY, unit->Forced, static_cast<int>(unit->Task)});
        }
        for (const Ref<Building>& building : side->Buildings) {
            if (building)
                things.insert(things.end(), {building->Queue.Count(), static_cast<int>(building->State)});
        }
    }
    return things;
}

/// Some are for that: a scroll strikes the enemy, and a chest is for all allies.
bool IsForItsOwnSide(const RecordType* type) {
    return !TakesASideOut(type) && type != &AICommScroll::Record && type != &AICommBonusChest::Record;
}

/// In its last tenth the players may leave, so the end of a battle is tried as well.
void Play(const Variant& variant, int ticks, Tally& tally) {
    Trial trial(RichBattle(variant));
    RandomPlayers players(variant.Number);
    ScheduleWatch schedules;
    Laws laws;
    bool isLawful = variant.Version == Battle::VERSION_CURR;  // the old ones had faults that peers repeat
    std::string doing;
    try {
        for (; trial.Tick() < ticks && !trial.HasEnded(); ++tally.Ticks) {
            players.MayLeave = trial.Tick() > ticks - ticks / 10;
            for (const Ref<AIComm>& command : players.Act(*trial)) {
                doing = command->ToString();
                Tally::Outcomes& outcomes = tally.ByClass[&command->recordType()];
                ++outcomes.Sent;
                const std::vector<int> before = ThingsOfOthers(*trial, command->SideId);
                outcomes.Accepted += trial.Perform(*command) == AICommErrorCodes::SUCCESS;
                EXPECT_TRUE(!IsForItsOwnSide(&command->recordType()) ||
                            ThingsOfOthers(*trial, command->SideId) == before)
                    << doing << " concerns others";
            }
            doing = "the tick";
            trial.Step();
            isLawful = isLawful && ExpectLawsHold(laws, *trial);
            tally.TicksWithWrongSchedules += !schedules.Look(trial);
            tally.TicksUnwatched += schedules.IsSpoilt();
            if (trial.Tick() % 50 == 0) ExpectAllUseIsNoted(*trial->Map);
        }
    } catch (const Exception& failure) {
        ADD_FAILURE() << fmt::format("{} in {} at {}\n{}", failure.Message(), doing, trial.Tick(),
                                     fmt::join(failure.Stack().Calls(), "\n"));
    }
}

/// A longer hunt: ZARN_FIRST=0 ZARN_BATTLES=600 ZARN_TICKS=2500, in the release build.
TEST(RandomCommands, HarmNoBattle) {
    const int first = SettingOr("ZARN_FIRST", 0);
    Tally tally;
    for (int number = first; number < first + SettingOr("ZARN_BATTLES", 4); ++number) {
        const Variant variant(number);
        SCOPED_TRACE(variant.ToString());
        Play(variant, SettingOr("ZARN_TICKS", 500), tally);
    }

    int sent = 0;
    for (const RecordType* type : CommandClasses()) {
        const Tally::Outcomes outcomes = tally.ByClass[type];
        EXPECT_TRUE(outcomes.Sent > 0 || TakesASideOut(type)) << type->Name;
        if (outcomes.Accepted == 0) fmt::print("Never accepted: {}\n", type->Name);
        sent += outcomes.Sent;
    }
    fmt::print("{} ticks, {} of them with a wrong schedule and {} unwatched; {} commands of {} classes\n",
               tally.Ticks, tally.TicksWithWrongSchedules, tally.TicksUnwatched, sent,
               CommandClasses().size());
}

/// Two bots and the army of a third, which has no headquarters any more but still stands at the banner.
TEST(RandomCommands, GiveNothingToAnArmyThatIsOutOfTheArena) {
    Trial trial(BotBattle("Trident-arena_pvp", 1));
    trial.RunTo(1200);
    BattleSide& fallen = *trial->Sides[2];
    for (const Ref<Building>& building : fallen.Buildings) {
        if (!building) continue;
        building->Life = -1;
        BuildingAct::destroyBuilding(*trial, *building, DestroyBuildingEnum::NORMAL, nullptr);
    }
    while (BattleAct::StillPlays(*trial->Alliances[fallen.Alliance])) trial.Step();
    const int lastId = trial->NextDynId;
    Laws laws;
    while (trial.Tick() < 3000 && !trial.HasEnded() && ExpectLawsHold(laws, *trial)) trial.Step();
    for (const Ref<BattleSide>& side : trial->Alliances[fallen.Alliance]->Sides) {
        for (const Ref<Unit>& unit : side->Units) EXPECT_TRUE(!unit || unit->Id <= lastId);
    }
    EXPECT_EQ(fallen.Position, 3);
}

}  // namespace
}  // namespace zarn::server

#pragma once
#include "platform/testing/SettingOr.h"
#include "server/battle/Simulation.h"
#include "shared/battle/testing/TestBattle.h"

namespace zarn::server {

using Commands = List<Ref<AIComm>>;

/// A whole battle that runs as a server's copy does. An error in its log fails the test.
class Trial {
 public:
    /// Takes the battle over, be it new or loaded.
    explicit Trial(Ref<Battle> battle, int ownSide = 1);
    explicit Trial(const Snapshot& snapshot, int ownSide = 1) : Trial(snapshot.Load(), ownSide) {}

    Battle& operator*() const { return m_simulation.State(); }
    Battle* operator->() const { return &m_simulation.State(); }
    int Tick() const { return m_simulation.Tick(); }
    bool HasEnded() const { return m_simulation.Ending().has_value(); }

    /// Gives one of AICommErrorCodes.
    int Perform(const AIComm& command);
    /// Performs the commands and runs one tick. Gives their results.
    std::vector<int> Step(const Commands& commands = {});
    /// It stops early where the battle ends.
    void RunTo(int tick);

    /// What has been reported about the cells' schedules since the last call. The rules let a unit come to
    /// a cell a little earlier or later than it has planned, so these alone do not fail a test.
    std::vector<std::string> TakeScheduleReports();

    TestLogger Log;

 private:
    void SetScheduleReportsAside();

    std::vector<std::string> m_scheduleReports;
    Simulation m_simulation;
};

/// One of the game's battles, with bots in the places of people.
Ref<Battle> BotBattle(std::string_view mission, int seed);

/// Lets the side's squads of that kind arrive around the cell.
void SetSquadZone(BattleSide& side, int kind, int x, int y);

}  // namespace zarn::server

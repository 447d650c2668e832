#pragma once
#include <map>

#include "server/battle/HostedBattle.h"

namespace zarn::server {

/// A battle of one player against a script. The client sets the pace, and may pause: it executes each command
/// first and says at which tick. The server's copy follows it.
class MissionBattle final : public HostedBattle {
 public:
    explicit MissionBattle(Setup setup) : HostedBattle(std::move(setup)) {}

 private:
    std::shared_ptr<const Snapshot> SnapshotToResume() override;
    void Admit(Seat& seat) override;
    void Take(Seat& seat, Ref<AIComm> command) override;
    void Withdraw(Seat& seat) override;
    void Run() override;

    void SendHistory(Seat& seat);
    std::unique_ptr<Simulation> Copy() const;
    bool EndsWithin(int ticks) const;
    void LookAhead();

    std::map<int, List<Ref<AIComm>>> m_executed;  // by tick
    int m_bytesAtTick = 0;                        // of the commands for the present one
    Milliseconds m_lastCommand = Now();
    std::unique_ptr<Simulation> m_ahead;  // looks for the end while the client is silent
    int m_ticksAhead = 0;
};

}  // namespace zarn::server

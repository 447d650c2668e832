#pragma once
#include "server/battle/HostedBattle.h"
#include "server/battle/RecentSight.h"

namespace zarn::server {

/// A battle among players, or of one and a bot. The server sets the pace: every few ticks it sends all of
/// them the commands that have come, and no client runs further than that.
class LockstepBattle final : public HostedBattle {
 public:
    explicit LockstepBattle(Setup setup) : HostedBattle(std::move(setup)) {}
    ~LockstepBattle() override;

 private:
    std::shared_ptr<const Snapshot> SnapshotToResume() override;
    void Admit(Seat& seat) override;
    void Take(Seat& seat, Ref<AIComm> command) override;
    void Withdraw(Seat& seat) override;
    void Run() override;

    List<Ref<AIComm>> TakeWaiting();
    void ReleaseInterval();

    RecentSight m_sight;
    List<Ref<AIComm>> m_waiting;
    std::vector<Ref<ComplexBattleMessage>> m_released;
    std::shared_ptr<const Snapshot> m_toResume;  // the latest
};

}  // namespace zarn::server

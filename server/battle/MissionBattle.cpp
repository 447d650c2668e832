#include "server/battle/MissionBattle.h"

#include "server/battle/OrderRights.h"
#include "server/net/Gateway.h"
#include "shared/battle/commands/ChecksumCommands.h"
#include "shared/protocol/battle/BattleFlowMessages.h"

namespace zarn::server {
namespace {

/// How far a client's clock may be ahead.
constexpr Milliseconds kLongestLead(5000);
/// How much later than the next checksums were due a client counts as silent.
constexpr Milliseconds kPatience(1500);
/// Looking ahead stops here until the next time, as the servers have others to answer.
constexpr Milliseconds kLongestLook(10);

/// These are for the server alone: the client sends them without executing them.
bool IsReport(AIComm& command) {
    return As<AICommCRC>(command) || As<AICommSyncTest>(command) || As<AICommVerify>(command) ||
           As<AICommExecutionLags>(command);
}

}  // namespace

/// The client plays by intervals below the tick at which the server then stands. No interval may end just
/// there, or the client would go on by itself before it has heard the rest.
std::shared_ptr<const Snapshot> MissionBattle::SnapshotToResume() {
    if (m_simulation.Tick() > 0) m_simulation.RunTo(m_simulation.Tick() + 1);
    return m_start;
}

void MissionBattle::Admit(Seat& seat) {
    AppointStartMessage start;
    m_timeOfTickZero = Now() - m_simulation.Tick() * m_tickLength;  // so that what was played is due
    start.Time = m_timeOfTickZero.count();
    seat.Client->Send(start);
    m_lastCommand = Now();
    if (m_simulation.Tick() > 0) SendHistory(seat);
}

/// Commands are executed at the first tick of an interval, so one begins wherever there were any. The last
/// one passes the present, by which the client knows that it has all.
void MissionBattle::SendHistory(Seat& seat) {
    m_simulation.RunTo(m_simulation.Tick() + 1);
    seat.LoadedTick = m_simulation.Tick();
    int from = 1;
    List<Ref<AIComm>> commands;
    for (const auto& [tick, executed] : m_executed) {
        if (tick > from) seat.Client->Send(Interval(from, tick, commands));
        from = std::max(from, tick);
        commands = executed;
    }
    seat.Client->Send(Interval(from, m_simulation.Tick(), commands));
}

void MissionBattle::Take(Seat&, Ref<AIComm> command) {
    // Once it is decided the server's copy runs ahead to the end.
    if (CurrentPhase() != Phase::Running || m_simulation.State().WinAlliance != Battle::WIN_ALLIANCE_UNKNOWN)
        return;
    const int tick = command->SenderTick;
    const bool isTooEarly = m_timeOfTickZero + tick * m_tickLength > Now() + kLongestLead;
    if (isTooEarly || (tick < m_simulation.Tick() && !IsReport(*command))) {
        throw ProtocolException(
            fmt::format("It sends a command of tick {} at tick {}", tick, m_simulation.Tick()));
    }
    m_bytesAtTick = (tick > m_simulation.Tick() ? 0 : m_bytesAtTick) + BytesOf(*command);
    if (m_bytesAtTick > kMostBytesAtOnce) throw ProtocolException("It sends too many commands");
    m_lastCommand = Now();
    m_ahead.reset();
    m_ticksAhead = 0;
    m_simulation.RunTo(tick);
    // Its client has executed it in this tick, and has to load the battle anew without it.
    if (!MayOrder(State(), *command))
        throw ProtocolException("It gives an order that nobody offers it: " + command->ToString());
    Perform(*command);
    if (!IsReport(*command)) m_executed[tick].Add(std::move(command));
}

void MissionBattle::Withdraw(Seat&) {
    const int unreported = m_simulation.State().CrcCalcInterval;
    if (EndsWithin(unreported)) m_simulation.RunTo(m_simulation.Tick() + unreported);
    Finish(ConfirmationMessage::STATUS_CONFIRMED);
}

void MissionBattle::Run() {
    const Battle& battle = m_simulation.State();
    const bool isSilent = Now() - m_lastCommand > battle.CrcCalcInterval * m_tickLength + kPatience;
    if (battle.WinAlliance != Battle::WIN_ALLIANCE_UNKNOWN) {
        m_simulation.RunTo(m_simulation.Tick() + std::max<int>(battle.WinTick, 1));
    } else if (isSilent && m_seats[0].IsReady) {
        LookAhead();
    }
    FinishIfEnded();
}

/// The battle itself must not run ahead of commands that may still come.
std::unique_ptr<Simulation> MissionBattle::Copy() const {
    return std::make_unique<Simulation>(Snapshot(m_simulation.State()).Load(), m_seats[0].SideId);
}

bool MissionBattle::EndsWithin(int ticks) const {
    const std::unique_ptr<Simulation> trial = Copy();
    trial->RunTo(trial->Tick() + ticks);
    return trial->Ending().has_value();
}

/// A client that has come to the end says nothing more, and neither does one that is paused.
void MissionBattle::LookAhead() {
    const int unreported = m_simulation.State().CrcCalcInterval;
    const Milliseconds began = Now();
    while (m_ticksAhead < unreported && Now() - began < kLongestLook) {
        if (!m_ahead) m_ahead = Copy();
        m_ahead->RunTo(m_ahead->Tick() + 1);
        ++m_ticksAhead;
        if (m_ahead->Ending()) return m_simulation.RunTo(m_simulation.Tick() + unreported);
    }
    if (m_ticksAhead == unreported) m_ahead.reset();
}

}  // namespace zarn::server

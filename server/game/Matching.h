#pragma once
#include <set>

#include "server/game/Player.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::server {

class HostedBattle;
struct Seat;

/// Those who come for a competition meet only each other, and not before that moment.
struct Appointment {
    int CompetitionId = 0;
    DateTime Moment = {};
};

/// Brings players to battles: those who wait for the same kind together, and bots for the places that stay
/// empty for a few seconds. Whoever may not come does not meet those who do (Attendance.h).
class Matching {
 public:
    explicit Matching(GameServer& server) : m_server(server) {}

    /// After that the places that are still empty get bots.
    Milliseconds WaitForOpponent{0};

    /// For one of those missions, which all have as many places. In a mission against the environment a
    /// player is alone, and the battle begins at once. NONE takes the faction that it comes with.
    void Join(Player& player, std::vector<Ref<MissionDescription>> missions, FactionEnum faction,
              Appointment appointment = {});
    /// Says whether the player was waiting.
    bool Cancel(const Player& player);
    bool IsWaiting(const Player& player) const;
    /// A battle never began. Who had come for nothing will be the next.
    void TakeCalledOff(const HostedBattle& battle, const Seat& seat, bool hasCome);
    void Advance();

 private:
    struct Waiting {
        Player* Who;
        std::vector<Ref<MissionDescription>> Missions;
        FactionEnum Faction;
        Milliseconds Since;
        Appointment Waits;
    };

    bool CanCome(const Waiting& player) const;
    /// With those whom the player can meet now, up to a full battle. Whoever has waited long enough meets
    /// regulars and newcomers alike.
    std::vector<Waiting> PartyOf(const Waiting& first) const;
    void Begin(const std::vector<Waiting>& players);

    GameServer& m_server;
    std::vector<Waiting> m_waiting;  // the longest first
    std::set<int> m_cameForNothing;  // accounts that have not joined again
};

}  // namespace zarn::server

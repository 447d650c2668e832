#pragma once
#include <deque>
#include <functional>
#include <list>

#include "server/battle/HostedBattle.h"
#include "server/battle/Outcome.h"
#include "server/battle/ReplayShelf.h"
#include "server/content/Content.h"
#include "server/net/Gateway.h"
#include "shared/protocol/account/Account.h"

namespace zarn {
struct BattleSessionRestoreRequest;
}

namespace zarn::server {

/// A player who is brought to a battle.
struct Entrant {
    Ref<PublicAccount> Account;               // as the others see it
    FactionEnum Faction = FactionEnum::NONE;  // NONE leaves it to the mission
    int SideId = 0;                           // 0 takes the first side that is free
    int Alliance = 0;                         // 0 leaves it to the mission
    /// What it takes along. Only the battle's rules see it.
    Ref<zarn::Account> Loadout = nullptr;
    /// Of the rules that its client knows: a battle goes by the oldest. 0 stands for the newest.
    int Version = 0;
    /// Nobody is called: a bot plays in this name.
    bool IsBot = false;
    /// How well the bots play whom he meets, as the battle's league; 0 leaves it to the mission.
    int League = 0;
    /// Has no side, and sees what all others see. Only in battles among players.
    bool OnlyWatches = false;
};

/// The battle server: it has the battles, and brings each message to its own.
class BattleServer : public Service {
 public:
    BattleServer(const Content& content, WebHost& web, ReplayShelf& replays, Milliseconds tickLength)
        : m_content(content), m_web(web), m_replays(replays), m_tickLength(tickLength) {}

    /// Of its gateway.
    int Port = 0;
    /// Testers can watch all replays. Players never see one of a mission, and those would push out duels.
    bool KeepsReplaysOfMissions = false;
    /// Called once for each player whose part in a battle has ended, before the player is told. What never
    /// began has no outcome.
    std::function<void(const Outcome&)> OnOutcome;
    /// Called once for each player of a battle that was called off before it began, unless it was a training.
    std::function<void(const HostedBattle&, const Seat&, bool hasCome)> OnCalledOff;

    /// Bots take the sides that are left. Throws ArgumentException for a side that the mission has not, or
    /// that is taken.
    const HostedBattle& Host(const Ref<MissionDescription>& mission, const std::vector<Entrant>& entrants,
                             bool isTraining = false);
    /// What the main server calls a player with.
    Ref<Message> CallTo(const HostedBattle& battle, int accountId) const;
    /// What it tells a player who has left a battle unfinished; absent where there is none. The version is
    /// that of the rules that his client knows, as an entrant has it.
    Ref<Message> ProposalFor(int accountId, int version);
    /// Whether a player is in a battle, on the way there, or just on the way back.
    bool HasPlayer(int accountId);
    /// The player goes back to no battle.
    void GiveUp(int accountId);
    Text ReplayOf(const std::string& battleId) const { return m_replays.AddressOf(battleId); }
    /// To be called many times a second.
    void Advance();

    void Open(Connection& connection, Message& request) override;
    void Handle(Session& session, Message& message) override;

 private:
    struct Place {
        HostedBattle* Battle = nullptr;
        server::Seat* Seat = nullptr;
    };

    /// A client that has lost its battle, and comes back only when the battle is no more, is told why.
    struct PastSession {
        std::string Id;
        int Status;  // see BattleSessionRestoreAnswer
        Milliseconds Since;
    };

    Place PlaceOfSession(std::string_view sessionId);
    void ForgetPastBattles();
    void LogIn(Connection& connection, const LoginToBattleRequest& request);
    void Restore(Connection& connection, const BattleSessionRestoreRequest& request);
    /// Does that to a battle, and if it ends by it, keeps its replay.
    void Step(HostedBattle& battle, const std::function<void()>& action) const;

    const Content& m_content;
    WebHost& m_web;
    ReplayShelf& m_replays;
    const Milliseconds m_tickLength;
    std::list<std::unique_ptr<HostedBattle>> m_battles;
    std::deque<PastSession> m_pastSessions;  // the oldest first
};

}  // namespace zarn::server

#pragma once
#include <map>

#include "server/game/Library.h"
#include "server/game/Matching.h"
#include "server/game/Player.h"
#include "server/net/Gateway.h"

namespace zarn {
struct GreetingMessage;
struct LoginRequest;
struct ReturnFromBattleRequest;
struct SessionRestoreRequest;
}  // namespace zarn

namespace zarn::server {

class BattleServer;

/// The main server. It opens and restores sessions itself; all else is the features' answers (Player.h).
class GameServer : public Service {
 public:
    GameServer(const Content& content, const Library& library, server::Accounts& accounts,
               BattleServer& battles);

    const Content& Rules;
    server::Accounts& Accounts;
    BattleServer& Battles;
    server::Matching Matching;
    Milliseconds PingInterval{0};

    /// A session for a client that is about to connect; its port is the caller's to fill in.
    Ticket IssueTicket();
    /// Pings, matches and forgets old sessions; to be called a few times a second.
    void Advance();

    void Open(Connection& connection, Message& request) override;
    void Handle(Session& session, Message& message) override;

 private:
    void Greet(Connection& connection, const GreetingMessage& greeting);
    void Register(Connection& connection);
    void LogIn(Connection& connection, Player& player, const LoginRequest& request);
    void Restore(Connection& connection, Player& player, const SessionRestoreRequest& request);
    void TakeBack(Connection& connection, Player& player, const ReturnFromBattleRequest& request);
    void LeaveAccount(Player& player);
    void End(Player& player);

    const Library& m_library;
    std::map<std::string, std::shared_ptr<Player>, std::less<>> m_players;  // by the id of the session
    Milliseconds m_lastPing = Now();
};

}  // namespace zarn::server

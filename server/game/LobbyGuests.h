#pragma once

// Those who are asked into a lobby, and residents who come to it.

namespace zarn::server {

class GameServer;

/// Residents come when they are asked, and for a player who has gone or does not answer the servers decline.
void AnswerInvitations(GameServer& server);
/// So that whoever is alone can practise, residents take free seats of lobbies that are open to all.
void JoinOpenLobbies(GameServer& server);

}  // namespace zarn::server

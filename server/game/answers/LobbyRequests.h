#pragma once
#include "server/game/Lobbies.h"

// What the answers to the requests of lobbies and teams have in common.

namespace zarn::server {

/// Whether that is played in lobbies, or by teams.
bool IsPlayedIn(const Content& rules, LobbyTypeEnum lobby, MultiplayerMissionTypeEnum mode,
                MissionPlayersConfigEnum players);
/// Throws ArgumentException where the player may not lead it.
void CheckArmy(Player& player, FactionEnum army);
/// As OpenLobby::MakeRoomFor. But of the invited the first who comes gets the seat, and in a lobby the others
/// can watch.
bool MakeRoomForInvited(OpenLobby& lobby, int accountId);
/// The lobby with that id, if the player is in it.
std::optional<OpenLobby> LobbyOf(const Player& player, int lobbyId);

/// The status of a request that was carried out.
inline constexpr int kDone = 0;

/// Answers a request that changes a lobby: only who is in it may ask, and for some things only its leader.
template <class Request, bool kOnlyByLeader>
struct LobbyChange {
    using Answer = typename Request::Answer;
    static_assert(
        !kOnlyByLeader || requires { Answer::NOT_ENOUGH_RIGHTS; },
        "Its answer cannot refuse whoever is not the leader");

    /// The function gives the status of the answer, or nothing where that comes later.
    explicit LobbyChange(std::function<std::optional<int>(Player&, OpenLobby&, Request&)> change)
        : m_answer([=](Player& player, Request& request) -> Ref<Message> {
              std::optional<OpenLobby> lobby = LobbyOf(player, request.LobbyId);
              if (!lobby) return Refusal<Answer>(Answer::LOBBY_NOT_FOUND);
              if constexpr (kOnlyByLeader) {
                  if (!lobby->IsLedBy(player.AccountId)) return Refusal<Answer>(Answer::NOT_ENOUGH_RIGHTS);
              }
              const std::optional<int> status = change(player, *lobby, request);
              return status ? Refusal<Answer>(*status) : nullptr;
          }) {}

 private:
    const AnswerTo<Request> m_answer;
};
template <class Request>
using ChangeByAnybody = LobbyChange<Request, false>;
template <class Request>
using ChangeByLeader = LobbyChange<Request, true>;

}  // namespace zarn::server

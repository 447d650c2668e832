#include "server/game/TeamMatching.h"
#include "server/game/answers/LobbyRequests.h"
#include "shared/protocol/lobby/LobbyMessages.h"
#include "shared/protocol/matching/MatchingMessages.h"

// How a lobby goes into battle, and a team looks for opponents.

namespace zarn::server {
namespace {

/// Whether the client sees the same players on the same seats.
bool IsAsSeen(const Lobby& room, const List<Ref<LobbySlot>>& seen) {
    const auto inSeat = [](const LobbySlot& slot) {
        return std::tuple(slot.TeamIndex, slot.SlotIndex,
                          slot.LobbyPlayerSlotInfo ? slot.LobbyPlayerSlotInfo->AccountId : 0);
    };
    std::set<std::tuple<int, int, int>> ours, theirs;
    for (const Ref<LobbySlot>& slot : room.LobbySlots) ours.insert(inSeat(*slot));
    for (const Ref<LobbySlot>& slot : seen) theirs.insert(inSeat(*slot));
    return ours == theirs;
}

/// Residents take the free places of a team. Those of a lobby stay free, and it cannot start.
bool HasEnoughPlayers(const OpenLobby& lobby) {
    return lobby.Room().LobbyType == LobbyTypeEnum::TEAM ? lobby.CountSeated() > 0 : !lobby.HasFreeSeat();
}

const ChangeByLeader<LobbyJoinToBattleRequest> kStart(
    [](Player& player, OpenLobby& lobby, LobbyJoinToBattleRequest& request) -> std::optional<int> {
        using Answer = LobbyJoinToBattleAnswer;
        if (!IsAsSeen(lobby.Room(), request.LobbySlots) || !HasEnoughPlayers(lobby))
            return Answer::LOBBY_SLOTS_INCONSISTENCY;
        if (lobby.Room().LobbyType == LobbyTypeEnum::TEAM) {
            // Who presses twice wants it once.
            if (!lobby.IsQueued()) lobby.Queue(NextMatching(player.Server));
            return kDone;
        }
        if (IsAnybodyAway(player.Server, lobby.Room())) return Answer::PLAYER_IS_AWAY;
        // Only the battle itself can tell whether it begins.
        lobby.Fight([leader = player.shared_from_this()](bool hasBegun) {
            leader->Tell(Refusal<Answer>(hasBegun ? kDone : int{Answer::STATUS_EXCEPTION}));
        });
        return std::nullopt;
    });

const ChangeByLeader<CancelLobbyJoinToBattleRequest> kCancel([](Player&, OpenLobby& lobby,
                                                                CancelLobbyJoinToBattleRequest&) {
    if (lobby.IsQueued()) lobby.LeaveQueue(MatchingCancellationNotification::CANCEL_BY_LEADER);
    return kDone;
});

}  // namespace
}  // namespace zarn::server

#include "server/game/answers/LobbyRequests.h"
#include "shared/protocol/lobby/LobbySlotMessages.h"

// Who sits where, and who only watches.

namespace zarn::server {
namespace {

const ChangeByAnybody<ChangeLobbySlotRequest> kSit([](Player& player, OpenLobby& lobby,
                                                      ChangeLobbySlotRequest& request) -> int {
    using Answer = ChangeLobbySlotAnswer;
    LobbySlot* const seat = lobby.SeatAt(request.TeamIndex, request.SlotIndex);
    if (request.AccountId != player.AccountId && !lobby.IsLedBy(player.AccountId))
        return Answer::NOT_ENOUGH_RIGHTS;
    if (lobby.IsQueued()) return Answer::MATCHING_STARTED;
    if (!seat || !lobby.Has(request.AccountId)) throw ArgumentException("There is no such seat");
    if (seat->LobbyPlayerSlotInfo) return Answer::SLOT_IS_TAKEN;
    lobby.Sit(request.AccountId, *seat);
    return kDone;
});

/// What leaves a seat, or takes a place among those who watch: for oneself, or as the leader.
template <class Request>
struct ChangeOfPlace {
    explicit ChangeOfPlace(void (*change)(OpenLobby&, int accountId))
        : m_change([=](Player& player, OpenLobby& lobby, Request& request) {
              using Answer = typename Request::Answer;
              if (request.AccountId != player.AccountId && !lobby.IsLedBy(player.AccountId))
                  return int{Answer::NOT_ENOUGH_RIGHTS};
              if (lobby.IsQueued()) return int{Answer::MATCHING_STARTED};
              if (!lobby.Has(request.AccountId)) throw ArgumentException("That player is not in the lobby");
              change(lobby, request.AccountId);
              return kDone;
          }) {}

 private:
    const ChangeByAnybody<Request> m_change;
};

const ChangeOfPlace<RemoveFromLobbySlotRequest> kStandUp([](OpenLobby& lobby, int accountId) {
    lobby.StandUp(accountId);
});
const ChangeOfPlace<AddLobbySpectatorRequest> kWatch([](OpenLobby& lobby, int accountId) {
    lobby.Watch(accountId, true);
    lobby.TellSeats();
});
const ChangeOfPlace<RemoveLobbySpectatorRequest> kWatchNoMore([](OpenLobby& lobby, int accountId) {
    lobby.WatchNoMore(accountId);
});

}  // namespace
}  // namespace zarn::server

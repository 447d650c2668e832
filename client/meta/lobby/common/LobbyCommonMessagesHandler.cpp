/*
 * Builds the requests about lobbies and teams, sends them and waits until their effect is known.
 * The public Send methods fill a request and hand it to Send, or to Enter where the player is to
 * come into a lobby; Enter goes through Send as well. After a confirmed answer Send also waits for
 * the notifications named at the call. The public methods are plain functions that return the task
 * of Send or Enter, so a request is filled at the call, before anything is awaited.
 */
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"

#include "client/data/account/SelectedFactionRepository.h"
#include "client/net/messages/RequestRejects.h"
#include "platform/tasks/Waits.h"
#include "shared/protocol/lobby/LobbyNotifications.h"
#include "shared/protocol/missions/MissionDescription.h"
#include "shared/wire/records/RecordGraph.h"

namespace zarn::lobby {
namespace {

template <class Request>
Ref<Request> RequestFor(int lobbyId) {
    const Ref<Request> request = New<Request>();
    request->LobbyId = lobbyId;
    return request;
}

/// About one player of the lobby.
template <class Request>
Ref<Request> RequestFor(int lobbyId, int accountId) {
    const Ref<Request> request = RequestFor<Request>(lobbyId);
    request->AccountId = accountId;
    return request;
}

/// Its content is for those who have subscribed to it.
template <class Notification>
Task<> Arrival(const LobbyCommonMessagesHandler& messages, CancellationToken token) {
    // Dropping the content gives the waits for different notifications one task type, so that Send
    // can gather them in one vector.
    co_await messages.WaitFor<Notification>(std::move(token));
}

}  // namespace

// The types written at a call all go to News, and Request is deduced from the argument. With none
// written, as for quitting, the list of waits stays empty and the answer alone ends the step.
template <class... News, class Request>
LobbyCommonMessagesHandler::AnswerTo<Request> LobbyCommonMessagesHandler::Send(
    Ref<Request> request, Refusal refusal, CancellationToken token) const {
    // Held until the coroutine ends, so input stays blocked during the wait for the news too, and
    // is freed when something throws.
    const Subscription block = m.BlockUI->BlockUI();
    const Ref<typename Request::Answer> answer = co_await m.Messages->Ask(std::move(request), token);
    // Only a confirmed request has news to wait for. After a refusal the wait could last until the
    // token is cancelled, with input still blocked.
    if (answer->Confirm()) {
        std::vector<Task<>> news;
        (news.push_back(Arrival<News>(*this, token)), ...);
        co_await WhenAll(std::move(news));
    }
    if (refusal == Refusal::Throws) MessageHelper::ThrowIfNotConfirmed(*answer);
    co_return answer;
}

// If the token is cancelled while the request is under way and the server then confirms lobby 7, a
// quit for 7 is sent and the caller gets the cancellation, not the answer. A refusal with Throws
// leaves from within Send, before any of this.
template <class Request>
LobbyCommonMessagesHandler::AnswerTo<Request> LobbyCommonMessagesHandler::Enter(
    Ref<Request> request, Refusal refusal, CancellationToken token) const {
    // Cancelled before the start, nothing is sent and there is nothing to undo.
    token.ThrowIfCancellationRequested();
    // The empty token is never cancelled. With the caller's own, a cancelled wait would lose the
    // answer, and with it the id of the lobby to leave.
    const Ref<typename Request::Answer> answer = co_await Send(std::move(request), refusal, {});
    // The lobby is read only from a confirmed answer. A refused quit is not thrown, so that the
    // caller still gets the cancellation; the quit also runs without the caller's token, which is
    // cancelled by now.
    if (token.IsCancellationRequested() && answer->Confirm())
        co_await Send(RequestFor<LobbyQuitRequest>(answer->Lobby->LobbyId), Refusal::Returns, {});
    token.ThrowIfCancellationRequested();
    co_return answer;
}

auto LobbyCommonMessagesHandler::SendCreateLobbyRequestAsyncStrict(
    LobbyTypeEnum lobbyType, MultiplayerMissionTypeEnum multiplayerMissionType,
    MissionPlayersConfigEnum missionPlayersConfig, CancellationToken token) const
    -> AnswerTo<CreateLobbyRequest> {
    const Ref<CreateLobbyRequest> request = New<CreateLobbyRequest>();
    request->LobbyType = lobbyType;
    request->MultiplayerMissionType = multiplayerMissionType;
    request->PlayersConfig = missionPlayersConfig;
    // Read at the call: a faction selected while the request is under way does not change it.
    request->SelectedFaction = m.Factions->SelectedFaction().Value();
    return Enter(request, Refusal::Throws, std::move(token));
}

// The caller names the faction here, not the repository. A refusal comes back as an answer, so its
// status has to be read before its lobby is used.
auto LobbyCommonMessagesHandler::SendJoinToLobbyRequestAsync(int lobbyId, FactionEnum selectedFaction,
                                                             CancellationToken token) const
    -> AnswerTo<JoinToLobbyRequest> {
    const auto request = RequestFor<JoinToLobbyRequest>(lobbyId);
    request->SelectedFaction = selectedFaction;
    return Enter(request, Refusal::Returns, std::move(token));
}

// LobbyQuitUIService relies on the throw: it tells from the status in the exception whether the
// lobby is still the player's.
auto LobbyCommonMessagesHandler::SendLobbyQuitRequestAsyncStrict(int lobbyId, CancellationToken token) const
    -> AnswerTo<LobbyQuitRequest> {
    return Send(RequestFor<LobbyQuitRequest>(lobbyId), Refusal::Throws, std::move(token));
}

auto LobbyCommonMessagesHandler::SendInviteToLobbyRequestAsync(int lobbyId, int accountId,
                                                               CancellationToken token) const
    -> AnswerTo<InviteToLobbyRequest> {
    return Send<ChangeLobbyInviteSlotsNotification>(RequestFor<InviteToLobbyRequest>(lobbyId, accountId),
                                                    Refusal::Returns, std::move(token));
}

auto LobbyCommonMessagesHandler::SendExcludeFromLobbyRequestAsyncStrict(int lobbyId, int accountId,
                                                                        CancellationToken token) const
    -> AnswerTo<ExcludeFromLobbyRequest> {
    return Send<ChangeLobbyInviteSlotsNotification>(RequestFor<ExcludeFromLobbyRequest>(lobbyId, accountId),
                                                    Refusal::Throws, std::move(token));
}

auto LobbyCommonMessagesHandler::SendChangeFactionRequestAsync(int lobbyId, FactionEnum faction,
                                                               CancellationToken token) const
    -> AnswerTo<SetFactionRequest> {
    const auto request = RequestFor<SetFactionRequest>(lobbyId);
    request->Faction = faction;
    return Send<ChangeLobbyPlayerFactionNotification>(request, Refusal::Returns, std::move(token));
}

// One change brings three notifications, and the step ends when the last of them is there, in
// whatever order they come.
auto LobbyCommonMessagesHandler::SendChangeBattleTypeRequestAsyncStrict(
    int lobbyId, MultiplayerMissionTypeEnum multiplayerMissionType, MissionPlayersConfigEnum playersConfig,
    CancellationToken token) const -> AnswerTo<ChangeBattleTypeRequest> {
    const auto request = RequestFor<ChangeBattleTypeRequest>(lobbyId);
    request->MultiplayerMissionType = multiplayerMissionType;
    request->PlayersConfig = playersConfig;
    return Send<ChangeLobbyBattleTypeNotification, ChangeLobbyMissionNotification,
                ChangeLobbySlotsNotification>(request, Refusal::Throws, std::move(token));
}

// The description is not copied, unlike the slots in SendLobbyJoinToBattleRequestAsyncStrict: the
// request shares the object with whoever still holds it.
auto LobbyCommonMessagesHandler::SendChangeMissionRequestAsyncStrict(
    int lobbyId, Ref<MissionDescription> missionDescription, CancellationToken token, Text gaiName) const
    -> AnswerTo<ChangeLobbyMissionRequest> {
    const auto request = RequestFor<ChangeLobbyMissionRequest>(lobbyId);
    request->Description = std::move(missionDescription);
    request->GaiName = std::move(gaiName);
    return Send<ChangeLobbyMissionNotification>(request, Refusal::Throws, std::move(token));
}

auto LobbyCommonMessagesHandler::SendSetLobbyPrivacyRequestAsyncStrict(int lobbyId, LobbyPrivacyEnum privacy,
                                                                       CancellationToken token) const
    -> AnswerTo<SetLobbyPrivacyRequest> {
    const auto request = RequestFor<SetLobbyPrivacyRequest>(lobbyId);
    request->LobbyPrivacy = privacy;
    return Send<ChangeLobbyPrivacyNotification>(request, Refusal::Throws, std::move(token));
}

auto LobbyCommonMessagesHandler::SendChangeLobbySlotRequestAsync(int lobbyId, int teamIndex, int slotIndex,
                                                                 int accountId, CancellationToken token) const
    -> AnswerTo<ChangeLobbySlotRequest> {
    const auto request = RequestFor<ChangeLobbySlotRequest>(lobbyId, accountId);
    request->TeamIndex = teamIndex;
    request->SlotIndex = slotIndex;
    return Send<ChangeLobbySlotsNotification>(request, Refusal::Returns, std::move(token));
}

// Both kinds of news must arrive, that of the slots and that of the invite slots, before input is
// free again.
auto LobbyCommonMessagesHandler::SendRemoveFromLobbySlotRequestAsync(int lobbyId, int accountId,
                                                                     CancellationToken token) const
    -> AnswerTo<RemoveFromLobbySlotRequest> {
    return Send<ChangeLobbySlotsNotification, ChangeLobbyInviteSlotsNotification>(
        RequestFor<RemoveFromLobbySlotRequest>(lobbyId, accountId), Refusal::Returns, std::move(token));
}

auto LobbyCommonMessagesHandler::SendAddLobbySpectatorRequestAsync(int lobbyId, int accountId,
                                                                   CancellationToken token) const
    -> AnswerTo<AddLobbySpectatorRequest> {
    return Send<ChangeLobbySlotsNotification>(RequestFor<AddLobbySpectatorRequest>(lobbyId, accountId),
                                              Refusal::Returns, std::move(token));
}

auto LobbyCommonMessagesHandler::SendRemoveLobbySpectatorRequestAsync(int lobbyId, int accountId,
                                                                      CancellationToken token) const
    -> AnswerTo<RemoveLobbySpectatorRequest> {
    return Send<ChangeLobbySlotsNotification>(RequestFor<RemoveLobbySpectatorRequest>(lobbyId, accountId),
                                              Refusal::Returns, std::move(token));
}

// The slots are copied before the method returns, so the caller's list need live no longer than
// the call.
auto LobbyCommonMessagesHandler::SendLobbyJoinToBattleRequestAsyncStrict(
    int currentLobbyId, const List<Ref<LobbySlot>>& lobbySlots, CancellationToken token) const
    -> AnswerTo<LobbyJoinToBattleRequest> {
    const auto request = RequestFor<LobbyJoinToBattleRequest>(currentLobbyId);
    // The request ends up with exactly the given slots, in their order; an empty list is sent as
    // such.
    request->LobbySlots.Clear();
    // Who has joined may still change his faction, and the request is the sender's by then.
    for (const Ref<LobbySlot>& slot : lobbySlots) request->LobbySlots.Add(DeepCopy(slot));
    return Send(request, Refusal::Throws, std::move(token));
}

auto LobbyCommonMessagesHandler::SendCancelLobbyJoinToBattleRequestAsyncStrict(int lobbyId,
                                                                               CancellationToken token) const
    -> AnswerTo<CancelLobbyJoinToBattleRequest> {
    return Send(RequestFor<CancelLobbyJoinToBattleRequest>(lobbyId), Refusal::Throws, std::move(token));
}

}  // namespace zarn::lobby

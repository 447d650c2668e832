#pragma once
#include "client/gui/windows/BlockUIService.h"
#include "client/net/messages/IServerMessagesService.h"
#include "shared/protocol/lobby/LobbyInviteMessages.h"
#include "shared/protocol/lobby/LobbyMessages.h"
#include "shared/protocol/lobby/LobbySettingMessages.h"
#include "shared/protocol/lobby/LobbySlotMessages.h"

namespace zarn {
class PersistentSelectedFactionRepository;
}

namespace zarn::lobby {

/// Through this all features of lobbies and teams talk to the main server. For the player each request is one
/// step: input is blocked until the answer is there and, where the server has agreed, also what it tells all
/// members of the lobby.
///
/// Those that end in `Strict` throw ServerNotConfirmedException for a refusal; of the others the caller reads
/// the status.
class LobbyCommonMessagesHandler final {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<IBlockUIService> BlockUI;
        std::shared_ptr<PersistentSelectedFactionRepository> Factions;
    };
    template <class Request>
    using AnswerTo = Task<Ref<typename Request::Answer>>;

    explicit LobbyCommonMessagesHandler(Needs needs) : m(std::move(needs)) {}

    /// The server's news of whatever lobby the player is in, until the token is cancelled.
    template <class Notification>
    void SubscribeTo(std::function<void(Notification&)> handler, CancellationToken token) const {
        m.Messages->Subscribe<Notification>(std::move(handler), std::move(token));
    }
    /// The next one, such as MatchingFinishedNotification.
    template <class Notification>
    Task<Ref<Notification>> WaitFor(CancellationToken token) const {
        return m.Messages->ReceiveAsync<Notification>(std::move(token));
    }

    /// With the faction that is selected now.
    AnswerTo<CreateLobbyRequest> SendCreateLobbyRequestAsyncStrict(
        LobbyTypeEnum lobbyType, MultiplayerMissionTypeEnum multiplayerMissionType,
        MissionPlayersConfigEnum missionPlayersConfig, CancellationToken token) const;
    AnswerTo<JoinToLobbyRequest> SendJoinToLobbyRequestAsync(int lobbyId, FactionEnum selectedFaction,
                                                             CancellationToken token) const;
    AnswerTo<LobbyQuitRequest> SendLobbyQuitRequestAsyncStrict(int lobbyId, CancellationToken token) const;

    AnswerTo<InviteToLobbyRequest> SendInviteToLobbyRequestAsync(int lobbyId, int accountId,
                                                                 CancellationToken token) const;
    AnswerTo<ExcludeFromLobbyRequest> SendExcludeFromLobbyRequestAsyncStrict(int lobbyId, int accountId,
                                                                             CancellationToken token) const;

    AnswerTo<SetFactionRequest> SendChangeFactionRequestAsync(int lobbyId, FactionEnum faction,
                                                              CancellationToken token) const;
    AnswerTo<ChangeBattleTypeRequest> SendChangeBattleTypeRequestAsyncStrict(
        int lobbyId, MultiplayerMissionTypeEnum multiplayerMissionType,
        MissionPlayersConfigEnum playersConfig, CancellationToken token) const;
    /// The name is that of a script, for testers.
    AnswerTo<ChangeLobbyMissionRequest> SendChangeMissionRequestAsyncStrict(
        int lobbyId, Ref<MissionDescription> missionDescription, CancellationToken token,
        Text gaiName = {}) const;
    AnswerTo<SetLobbyPrivacyRequest> SendSetLobbyPrivacyRequestAsyncStrict(int lobbyId,
                                                                           LobbyPrivacyEnum privacy,
                                                                           CancellationToken token) const;

    AnswerTo<ChangeLobbySlotRequest> SendChangeLobbySlotRequestAsync(int lobbyId, int teamIndex,
                                                                     int slotIndex, int accountId,
                                                                     CancellationToken token) const;
    AnswerTo<RemoveFromLobbySlotRequest> SendRemoveFromLobbySlotRequestAsync(int lobbyId, int accountId,
                                                                             CancellationToken token) const;
    AnswerTo<AddLobbySpectatorRequest> SendAddLobbySpectatorRequestAsync(int lobbyId, int accountId,
                                                                         CancellationToken token) const;
    AnswerTo<RemoveLobbySpectatorRequest> SendRemoveLobbySpectatorRequestAsync(int lobbyId, int accountId,
                                                                               CancellationToken token) const;

    /// The slots are those that the player sees: the server starts nothing else.
    AnswerTo<LobbyJoinToBattleRequest> SendLobbyJoinToBattleRequestAsyncStrict(
        int currentLobbyId, const List<Ref<LobbySlot>>& lobbySlots, CancellationToken token) const;
    AnswerTo<CancelLobbyJoinToBattleRequest> SendCancelLobbyJoinToBattleRequestAsyncStrict(
        int lobbyId, CancellationToken token) const;

 private:
    enum class Refusal { Returns, Throws };

    template <class... News, class Request>
    AnswerTo<Request> Send(Ref<Request> request, Refusal refusal, CancellationToken token) const;
    /// For a request that brings the player into a lobby. The server may have done that when the token is
    /// cancelled, so the answer is awaited all the same, and the player leaves again.
    template <class Request>
    AnswerTo<Request> Enter(Ref<Request> request, Refusal refusal, CancellationToken token) const;

    const Needs m;
};

}  // namespace zarn::lobby

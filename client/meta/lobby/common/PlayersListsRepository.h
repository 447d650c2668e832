/*
 * Shares the lists of invited, seated and befriended players with those who observe them. The
 * invited ones are kept twice, as ordered ids and as data by account, and SetInviteSlots writes
 * both together. Those with a seat are set separately, and the friends are passed through from the
 * account relations.
 */
#pragma once
#include "client/app/sources/AsyncDataSource.h"
#include "core/tasks/Disposable.h"
#include "platform/reactive/ReactiveCollection.h"
#include "shared/protocol/lobby/Lobby.h"

namespace zarn {
class PersistentAccountRelationsRepository;
}

namespace zarn::lobby {

class LobbyCommonMessagesHandler;

/// What an invited player has made of it.
struct PlayersListsLobbyTabPlayerData {
    FactionEnum SelectedFaction{};
    LobbyPlayerInviteStatusEnum InviteStatus{};

    // Comparing two PlayersData maps with == needs this for their values.
    friend bool operator==(const PlayersListsLobbyTabPlayerData&,
                           const PlayersListsLobbyTabPlayerData&) = default;
};

/// Whom the present lobby has invited, and who has a seat.
class PlayersListsRepository final : public IAsyncDataSource,
                                     public IInitializable,
                                     public DisposableWithCts {
 public:
    using PlayersData = std::map<int, PlayersListsLobbyTabPlayerData>;
    struct Needs {
        std::shared_ptr<PersistentAccountRelationsRepository> Relations;
        std::shared_ptr<LobbyCommonMessagesHandler> Messages;
    };

    explicit PlayersListsRepository(Needs needs);
    void Initialize() override;

    // SetInitialData writes these two before it sets the invite slots.
    LobbyTypeEnum LobbyType{};
    bool IsInLeaderMode = false;

    /// All three are for reading and observing only.
    ReactiveCollection<int>& LobbyAccountsIds() { return m_lobbyAccountsIds; }  // in the order of invitation
    // Sorted by account id, as std::map is; take the order of display from LobbyAccountsIds.
    ReactiveProperty<PlayersData>& PlayersDataByAccountId() { return m_playersDataByAccountId; }
    ReactiveProperty<std::vector<int>>& PlayersInLobbySlots() { return m_playersInLobbySlots; }
    // This collection belongs to Relations, so Clear does not empty it.
    ReactiveCollection<int>& FriendsAccountsIds() const;

    void SetInitialData(LobbyTypeEnum lobbyType, const List<Ref<InviteSlot>>& inviteSlots,
                        bool isInLeaderMode);
    // Replaces all earlier invitations. Throws ArgumentException where an account occurs twice.
    void SetInviteSlots(const List<Ref<InviteSlot>>& inviteSlots);
    // Replaces the whole list, and does not compare it with the invitations.
    void SetLobbySlotsPlayers(std::vector<int> ids) { m_playersInLobbySlots = std::move(ids); }
    void Clear();

 private:
    const Needs m;
    ReactiveCollection<int> m_lobbyAccountsIds;
    ReactiveProperty<PlayersData> m_playersDataByAccountId;
    ReactiveProperty<std::vector<int>> m_playersInLobbySlots;
};

}  // namespace zarn::lobby

/*
 * Holds the invitations of the present lobby as a map by account and as a list of ids, and keeps
 * them up to date from the server's notifications. Each change of the invited players replaces the
 * whole list through SetInviteSlots, while a change of faction touches one entry of the map.
 */
#include "client/meta/lobby/common/PlayersListsRepository.h"

#include "client/data/people/AccountRelationsRepository.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "shared/protocol/lobby/LobbyNotifications.h"

namespace zarn::lobby {

PlayersListsRepository::PlayersListsRepository(Needs needs)
    : IAsyncDataSource({.Resettable = false}), m(std::move(needs)) {}

void PlayersListsRepository::Initialize() {
    m.Messages->SubscribeTo<ChangeLobbyInviteSlotsNotification>(
        [this](ChangeLobbyInviteSlotsNotification& news) { SetInviteSlots(news.InviteSlots); }, Cts.Token());
    m.Messages->SubscribeTo<ChangeLobbyPlayerFactionNotification>(
        [this](ChangeLobbyPlayerFactionNotification& news) {
            // The map is copied, changed and assigned back so that the change passes through the
            // reactive property.
            PlayersData players = m_playersDataByAccountId.Value();
            const auto found = players.find(news.AccountId);
            // News of a player who is not invited is dropped.
            if (found == players.end()) return;
            found->second.SelectedFaction = news.Faction;
            m_playersDataByAccountId = std::move(players);
        },
        Cts.Token());
    SetDataReady();
}

ReactiveCollection<int>& PlayersListsRepository::FriendsAccountsIds() const {
    return m.Relations->AllFriendsIds();
}

void PlayersListsRepository::SetInitialData(LobbyTypeEnum lobbyType, const List<Ref<InviteSlot>>& inviteSlots,
                                            bool isInLeaderMode) {
    LobbyType = lobbyType;
    IsInLeaderMode = isInLeaderMode;
    SetInviteSlots(inviteSlots);
}

// Both lists are built aside first. With accounts 7, 9, 7 the third one throws, and what observers
// see stays as it was. Each slot must carry its player's info, which is read without a check.
void PlayersListsRepository::SetInviteSlots(const List<Ref<InviteSlot>>& inviteSlots) {
    PlayersData players;
    std::vector<int> ids;
    for (const Ref<InviteSlot>& slot : inviteSlots) {
        const LobbyPlayerInfo& player = *slot->LobbyPlayerSlotInfo;
        if (!players.try_emplace(player.AccountId, player.SelectedFaction, slot->PlayerInviteStatus).second)
            throw ArgumentException(fmt::format("Player {} is invited twice", player.AccountId));
        ids.push_back(player.AccountId);
    }
    // The map goes first, so whoever hears of an added id finds its data there.
    m_playersDataByAccountId = std::move(players);
    m_lobbyAccountsIds.Clear();
    for (const int id : ids) m_lobbyAccountsIds.Add(id);
}

// LobbyType and IsInLeaderMode keep their last values.
void PlayersListsRepository::Clear() {
    m_playersDataByAccountId = PlayersData();
    m_playersInLobbySlots = std::vector<int>();
    m_lobbyAccountsIds.Clear();
}

}  // namespace zarn::lobby

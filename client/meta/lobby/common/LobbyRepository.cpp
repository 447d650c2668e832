/*
 * Holds what the client knows of the player's lobby, for the other lobby classes to read.
 * LobbyEntered copies it from the lobby entered, a notification keeps the battle type and players
 * config up to date, and LobbyLeft resets part of it.
 */
#include "client/meta/lobby/common/LobbyRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/battle/entry/matching/MatchingService.h"
#include "client/meta/lobby/common/LobbyCommonMessagesHandler.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/lobby/LobbyNotifications.h"

namespace zarn::lobby {

void LobbyRepository::Initialize() {
    SubscribeToAllDataReady(
        [this] {
            RatingDeltaMax = m.Configuration->LobbyConfiguration()->RatingDeltaMax;
            SetDataReady();
        },
        Cts.Token(), m.PlayersLists, m.Slots, m.Configuration);
    m.Messages->SubscribeTo<ChangeLobbyBattleTypeNotification>(
        [this](ChangeLobbyBattleTypeNotification& news) {
            MultiplayerMissionType = news.NewBattleType;
            PlayersConfig = news.PlayersConfig;
        },
        Cts.Token());
}

void LobbyRepository::LobbyEntered(const LobbyScreenData& data) {
    // Checked before any change, so that without the account's data the state stays as it was.
    m.Account->ThrowIfDataNotReady();
    m.Matching->CancelMatchingIfActive();

    const Lobby& lobby = *data.Lobby;
    CurrentLobbyId = lobby.LobbyId;
    LastLobbyType = lobby.LobbyType;
    IsInLeaderMode = lobby.LeaderAccountId == m.Account->Account()->Id;
    MultiplayerMissionType = lobby.MultiplayerMissionType;
    PlayersConfig = lobby.PlayersConfig;
    Privacy = lobby.LobbyPrivacy;
    // Set after the fields, so that whoever is told by it reads those of the new lobby.
    m_isInLobbyNow = true;
    OnLobbyEntered.OnNext(data);
    m_seats = m.Slots->LobbySlots().Subscribe([this](const auto& teams) {
        if (teams) m.PlayersLists->SetLobbySlotsPlayers(m.Slots->GetAllAccountsIds());
    });
}

void LobbyRepository::LobbyLeft() {
    // Raised first, so that its handlers still see the state of the lobby being left.
    OnLobbyLeft.Raise();
    IsInLeaderMode = false;
    Privacy = LobbyPrivacyEnum::PRIVATE;
    m_seats = {};
    m_isInLobbyNow = false;
    IsGoingToBattle = false;
}

}  // namespace zarn::lobby

/*
 * Splits the state of a lobby into parts that change separately, with one struct for each: battle
 * type, mission, privacy, one player's faction and three lists of slots. The structs derive from
 * OutgoingMessage and name no Answer. They declare no lobby id, so the receiver has to know
 * already which lobby is meant. Two more mark steps in its life, the start of matching and the end
 * of the lobby.
 */
#pragma once
#include "shared/protocol/lobby/Lobby.h"
#include "shared/wire/records/Message.h"

// What every member of a lobby hears when it changes. A list that comes is the whole new list.

namespace zarn {

// The two values travel together, so a change of one sends the other again as well.
struct ChangeLobbyBattleTypeNotification : OutgoingMessage {
    RECORD_CLASS(ChangeLobbyBattleTypeNotification)
    MultiplayerMissionTypeEnum NewBattleType{};
    MissionPlayersConfigEnum PlayersConfig{};

    // The constructor with arguments suppresses the implicit default one, so it is declared again
    // here and in the structs below; the enum fields then start from their {} initialisers.
    ChangeLobbyBattleTypeNotification() = default;
    ChangeLobbyBattleTypeNotification(MultiplayerMissionTypeEnum newBattleType,
                                      MissionPlayersConfigEnum playersConfig)
        : NewBattleType(newBattleType), PlayersConfig(playersConfig) {}
};

struct ChangeLobbyMissionNotification : OutgoingMessage {
    RECORD_CLASS(ChangeLobbyMissionNotification)
    Ref<zarn::MissionDescription> MissionDescription;

    ChangeLobbyMissionNotification() = default;
    // Takes the Ref by value and moves it into the field, which saves a second copy of the Ref.
    // The constructors that take a list do the same.
    explicit ChangeLobbyMissionNotification(Ref<zarn::MissionDescription> missionDescription)
        : MissionDescription(std::move(missionDescription)) {}
};

struct ChangeLobbyPrivacyNotification : OutgoingMessage {
    RECORD_CLASS(ChangeLobbyPrivacyNotification)
    LobbyPrivacyEnum LobbyPrivacy{};

    ChangeLobbyPrivacyNotification() = default;
    explicit ChangeLobbyPrivacyNotification(LobbyPrivacyEnum lobbyPrivacy) : LobbyPrivacy(lobbyPrivacy) {}
};

// Changes one player, found by AccountId, and not a whole list as the slot notifications do.
struct ChangeLobbyPlayerFactionNotification : OutgoingMessage {
    RECORD_CLASS(ChangeLobbyPlayerFactionNotification)
    int AccountId{};
    FactionEnum Faction{};

    ChangeLobbyPlayerFactionNotification() = default;
    ChangeLobbyPlayerFactionNotification(int accountId, FactionEnum faction)
        : AccountId(accountId), Faction(faction) {}
};

struct ChangeLobbySlotsNotification : OutgoingMessage {
    RECORD_CLASS(ChangeLobbySlotsNotification)
    List<Ref<LobbySlot>> LobbySlots;

    ChangeLobbySlotsNotification() = default;
    explicit ChangeLobbySlotsNotification(List<Ref<LobbySlot>> lobbySlots)
        : LobbySlots(std::move(lobbySlots)) {}
};

struct ChangeLobbyInviteSlotsNotification : OutgoingMessage {
    RECORD_CLASS(ChangeLobbyInviteSlotsNotification)
    List<Ref<InviteSlot>> InviteSlots;

    ChangeLobbyInviteSlotsNotification() = default;
    explicit ChangeLobbyInviteSlotsNotification(List<Ref<InviteSlot>> inviteSlots)
        : InviteSlots(std::move(inviteSlots)) {}
};

struct ChangeLobbySpectatorSlotsNotification : OutgoingMessage {
    RECORD_CLASS(ChangeLobbySpectatorSlotsNotification)
    List<Ref<SpectatorSlot>> SpectatorSlots;

    ChangeLobbySpectatorSlotsNotification() = default;
    explicit ChangeLobbySpectatorSlotsNotification(List<Ref<SpectatorSlot>> spectatorSlots)
        : SpectatorSlots(std::move(spectatorSlots)) {}
};

/// A team has begun to look for opponents.
struct LobbyMatchingStartedNotification : OutgoingMessage {
    RECORD_CLASS(LobbyMatchingStartedNotification)
};

// LEADER_BECAME_OFFLINE is zero, so a notification made by the default constructor has that reason
// until Reason is set.
ENUM(LobbyDisposeReasonEnum, LEADER_BECAME_OFFLINE = 0, LEADER_QUIT = 1, EXCLUDED = 2, BATTLE_STARTED = 3,
     MATCHING_ENDED = 4, ERROR = 5, STATUS_SERVICE_UNAVAILABLE = 6, NO_FREE_SPACE_ON_BS_INSTANCE = 7)

/// The lobby has ended for this player.
struct LobbyDisposedNotification : OutgoingMessage {
    RECORD_CLASS(LobbyDisposedNotification)
    LobbyDisposeReasonEnum Reason{};

    LobbyDisposedNotification() = default;
    explicit LobbyDisposedNotification(LobbyDisposeReasonEnum reason) : Reason(reason) {}
};

}  // namespace zarn

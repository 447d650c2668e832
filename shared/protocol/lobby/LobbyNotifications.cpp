/*
 * Describes the lobby notifications as records: each entry ties a struct to a package string, a
 * message number, its numbered fields and the pattern of its text. The structs themselves do not
 * declare ClientSequenceNumber and ServerSequenceNumber; these are inherited, yet each entry has
 * to list them with a number of its own. The entries do not depend on each other.
 * LobbyMatchingStartedNotification has nothing but the two inherited fields, and it alone names a
 * domain, MATCHING.
 */
#include "shared/protocol/lobby/LobbyNotifications.h"

#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {

// Field numbers belong to one record and cannot be carried over to another: ServerSequenceNumber
// is 3 here, 2 in ChangeLobbySlotsNotification and 4 in ChangeLobbyPlayerFactionNotification. They
// may have gaps, as LobbyDisposedNotification goes from 2 to 4, and closing the gap would renumber
// a field. Message numbers do not follow the order of the entries either: 1913 is followed by 1938
// and then 1914. A pattern refers to fields by name, so its order is free of the numbers.
RECORD(ChangeLobbyBattleTypeNotification, PlayerMessages, "com.holmvik.zarn.messages.lobby.state", 1911,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, NewBattleType),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, PlayersConfig),
           TEXT("ChangeLobbyBattleTypeNotification{newBattleType=<NewBattleType:enum>, "
                "playersConfig=<PlayersConfig:enum>} <Message>"),
       })

RECORD(ChangeLobbyMissionNotification, PlayerMessages, "com.holmvik.zarn.messages.lobby.state", 1913,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, MissionDescription),
           FIELD(3, ServerSequenceNumber),
           TEXT("ChangeLobbyMissionNotification{missionDescription=<MissionDescription>} <Message>"),
       })

RECORD(ChangeLobbyPrivacyNotification, PlayerMessages, "com.holmvik.zarn.messages.lobby.state", 1938,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, LobbyPrivacy),
           FIELD(3, ServerSequenceNumber),
           TEXT("ChangeLobbyPrivacyNotification{lobbyPrivacy=<LobbyPrivacy:enum>} <Message>"),
       })

RECORD(ChangeLobbyPlayerFactionNotification, PlayerMessages, "com.holmvik.zarn.messages.lobby.state", 1914,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, Faction),
           FIELD(4, ServerSequenceNumber),
           TEXT("ChangeLobbyPlayerFactionNotification{accountId=<AccountId>, faction=<Faction:enum>} "
                "<Message>"),
       })

RECORD(ChangeLobbySlotsNotification, PlayerMessages, "com.holmvik.zarn.messages.lobby.state", 1915,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, LobbySlots),
           TEXT("ChangeLobbySlotsNotification{lobbySlots=<LobbySlots>} <Message>"),
       })

RECORD(ChangeLobbyInviteSlotsNotification, PlayerMessages, "com.holmvik.zarn.messages.lobby.state", 1912,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, InviteSlots),
           FIELD(3, ServerSequenceNumber),
           TEXT("ChangeLobbyInviteSlotsNotification{inviteSlots=<InviteSlots>} <Message>"),
       })

RECORD(ChangeLobbySpectatorSlotsNotification, PlayerMessages, "com.holmvik.zarn.messages.lobby.state", 1939,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, SpectatorSlots),
           TEXT("ChangeLobbySpectatorSlotsNotification{spectatorSlots=<SpectatorSlots>} <Message>"),
       })

RECORD(LobbyMatchingStartedNotification, PlayerMessages, "com.holmvik.zarn.messages.lobby.state", 1935,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           DOMAINS(DomainEnum::MATCHING),
           TEXT("LobbyMatchingStartedNotification{} <Message>"),
       })

RECORD(LobbyDisposedNotification, PlayerMessages, "com.holmvik.zarn.messages.lobby.state", 1916,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Reason),
           FIELD(4, ServerSequenceNumber),
           TEXT("LobbyDisposedNotification{reason=<Reason:enum>} <Message>"),
       })

}  // namespace zarn

/*
 * Describes the lobby types as records, built up in layers. LobbyPlayerInfo is the player's part,
 * which LobbySlot, InviteSlot and SpectatorSlot wrap with their own data, and Lobby holds a list
 * of each of these three slots. LobbyInfo is the short form: it gives PlayersCount and
 * PlayersCountMax in place of the slots, and leaves out privacy and the chat room. Both refer to a
 * MissionDescription, whose header is included for that. LobbyConfiguration stands apart and holds
 * the limits and battle types on offer.
 */
#include "shared/protocol/lobby/Lobby.h"

#include "shared/protocol/missions/MissionDescription.h"

namespace zarn {

// Field numbers have gaps and differ between related records: Lobby does not use 1, 3 and 8,
// LobbyConfiguration starts at 3, and LobbyId is 9 in Lobby but 3 in LobbyInfo. Keep them as they
// are when members are added or moved. In TEXT, the word before the equals sign is only a label
// and may differ from the member: the slots show LobbyPlayerSlotInfo as lobbyPlayerInfo. Members
// of an enum type are marked with :enum after the name here, so a new one should follow suit.
RECORD(LobbyPlayerInfo, PlayerMessages, "com.holmvik.zarn.entities.lobby", 8032,
       {
           FIELD(1, AccountId),
           FIELD(2, PingLevel),
           FIELD(3, SelectedFaction),
           TEXT("LobbyPlayerSlotInfo{accountId=<AccountId>, selectedFaction=<SelectedFaction:enum>, "
                "pingLevel=<PingLevel:enum>}"),
       })

RECORD(LobbySlot, PlayerMessages, "com.holmvik.zarn.entities.lobby", 8033,
       {
           FIELD(1, LobbyPlayerSlotInfo),
           FIELD(2, SlotIndex),
           FIELD(3, TeamIndex),
           TEXT("LobbySlot{lobbyPlayerInfo=<LobbyPlayerSlotInfo>, teamIndex=<TeamIndex>, "
                "slotIndex=<SlotIndex>}"),
       })

RECORD(InviteSlot, PlayerMessages, "com.holmvik.zarn.entities.lobby", 8028,
       {
           FIELD(1, PlayerInviteStatus),
           FIELD(2, LobbyPlayerSlotInfo),
           TEXT("InviteSlot{lobbyPlayerInfo=<LobbyPlayerSlotInfo>, "
                "playerInviteStatus=<PlayerInviteStatus:enum>}"),
       })

RECORD(SpectatorSlot, PlayerMessages, "com.holmvik.zarn.entities.lobby", 8034,
       {
           FIELD(1, LobbyPlayerSlotInfo),
           TEXT("SpectatorSlot{lobbyPlayerInfo=<LobbyPlayerSlotInfo>}"),
       })

RECORD(Lobby, PlayerMessages, "com.holmvik.zarn.entities.lobby", 8029,
       {
           FIELD(2, InviteSlots),
           FIELD(4, LobbyPrivacy),
           FIELD(5, LobbySlots),
           FIELD(6, LobbyType),
           FIELD(7, MissionDescription),
           FIELD(9, LobbyId),
           FIELD(10, PlayersConfig),
           FIELD(11, LeaderAccountId),
           FIELD(12, MultiplayerMissionType),
           FIELD(13, LobbyChatRoomId),
           FIELD(14, SpectatorSlots),
           TEXT("Lobby{lobbyId=<LobbyId>, leaderAccountId=<LeaderAccountId>, "
                "lobbyType=<LobbyType:enum>, lobbyPrivacy=<LobbyPrivacy:enum>, "
                "lobbySlots=<LobbySlots>, inviteSlots=<InviteSlots>, "
                "spectatorSlots=<SpectatorSlots>, "
                "multiplayerMissionType=<MultiplayerMissionType:enum>, "
                "playersConfig=<PlayersConfig:enum>, missionDescription=<MissionDescription>, "
                "lobbyChatRoomId=<LobbyChatRoomId>}"),
       })

RECORD(LobbyInfo, PlayerMessages, "com.holmvik.zarn.entities.lobby", 8031,
       {
           FIELD(3, LobbyId),
           FIELD(4, MissionDescription),
           FIELD(7, PlayersCount),
           FIELD(8, PlayersCountMax),
           FIELD(10, PlayersConfig),
           FIELD(11, LobbyType),
           FIELD(12, LeaderAccountId),
           FIELD(13, PingLevel),
           FIELD(14, MultiplayerMissionType),
           TEXT("LobbyInfo{lobbyId=<LobbyId>, leaderAccountId=<LeaderAccountId>, "
                "lobbyType=<LobbyType:enum>, multiplayerMissionType=<MultiplayerMissionType:enum>, "
                "playersCount=<PlayersCount>, playersCountMax=<PlayersCountMax>, "
                "missionDescription=<MissionDescription>, playersConfig=<PlayersConfig:enum>, "
                "pingLevel=<PingLevel:enum>}"),
       })

RECORD(LobbyConfiguration, PlayerMessages, "com.holmvik.zarn.entities.lobby", 8030,
       {
           FIELD(3, RatingDeltaMax),
           FIELD(4, AvailableLobbyBattleTypes),
           FIELD(5, AvailableTeamBattleTypes),
           TEXT("LobbyConfiguration{ratingDeltaMax=<RatingDeltaMax>, "
                "availableTeamBattleTypes=<AvailableTeamBattleTypes>, "
                "availableLobbyBattleTypes=<AvailableLobbyBattleTypes>}"),
       })

}  // namespace zarn

#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

// A lobby is a group of players that gathers before a battle.

namespace zarn {

struct MissionDescription;

/// A lobby that others can find and join, or a team that looks for opponents together.
ENUM(LobbyTypeEnum, LOBBY = 0, TEAM = 1)
ENUM(LobbyPrivacyEnum, PUBLIC = 0, PRIVATE = 1)
ENUM(LobbyPlayerInviteStatusEnum, ACCEPTED = 1, PENDING = 2, DECLINED = 3, LEFT = 4, EXCLUDED = 5)

struct LobbyPlayerInfo : IObject {
    RECORD_CLASS(LobbyPlayerInfo)
    int AccountId{};
    FactionEnum SelectedFaction{};
    PingLevelEnum PingLevel{};

    LobbyPlayerInfo() = default;
    LobbyPlayerInfo(int accountId, FactionEnum selectedFaction, PingLevelEnum pingLevel)
        : AccountId(accountId), SelectedFaction(selectedFaction), PingLevel(pingLevel) {}
};

/// A place in a team, empty while it has no player.
struct LobbySlot : IObject {
    RECORD_CLASS(LobbySlot)
    Ref<LobbyPlayerInfo> LobbyPlayerSlotInfo;
    int TeamIndex{};
    int SlotIndex{};

    LobbySlot() = default;
    LobbySlot(int teamIndex, int slotIndex) : TeamIndex(teamIndex), SlotIndex(slotIndex) {}
    LobbySlot(Ref<LobbyPlayerInfo> player, int teamIndex, int slotIndex)
        : LobbyPlayerSlotInfo(std::move(player)), TeamIndex(teamIndex), SlotIndex(slotIndex) {}
};

struct InviteSlot : IObject {
    RECORD_CLASS(InviteSlot)
    Ref<LobbyPlayerInfo> LobbyPlayerSlotInfo;
    LobbyPlayerInviteStatusEnum PlayerInviteStatus{};

    InviteSlot() = default;
    InviteSlot(Ref<LobbyPlayerInfo> player, LobbyPlayerInviteStatusEnum status)
        : LobbyPlayerSlotInfo(std::move(player)), PlayerInviteStatus(status) {}
};

struct SpectatorSlot : IObject {
    RECORD_CLASS(SpectatorSlot)
    Ref<LobbyPlayerInfo> LobbyPlayerSlotInfo;

    SpectatorSlot() = default;
    explicit SpectatorSlot(Ref<LobbyPlayerInfo> player) : LobbyPlayerSlotInfo(std::move(player)) {}
};

/// A lobby as its members see it.
struct Lobby : IObject {
    RECORD_CLASS(Lobby)
    int LobbyId{};
    int LeaderAccountId{};
    LobbyTypeEnum LobbyType{};
    LobbyPrivacyEnum LobbyPrivacy{};
    Text LobbyChatRoomId;

    List<Ref<LobbySlot>> LobbySlots;
    List<Ref<InviteSlot>> InviteSlots;
    List<Ref<SpectatorSlot>> SpectatorSlots;

    // What will be played
    MultiplayerMissionTypeEnum MultiplayerMissionType{};
    MissionPlayersConfigEnum PlayersConfig{};
    Ref<zarn::MissionDescription> MissionDescription;
};

/// A lobby as it stands in the list of lobbies and in an invitation.
struct LobbyInfo : IObject {
    RECORD_CLASS(LobbyInfo)
    int LobbyId{};
    int LeaderAccountId{};
    LobbyTypeEnum LobbyType{};
    int PlayersCount{};
    int PlayersCountMax{};
    PingLevelEnum PingLevel{};

    MultiplayerMissionTypeEnum MultiplayerMissionType{};
    MissionPlayersConfigEnum PlayersConfig{};
    Ref<zarn::MissionDescription> MissionDescription;
};

struct LobbyConfiguration : IObject {
    RECORD_CLASS(LobbyConfiguration)
    using BattleTypes = Map<MultiplayerMissionTypeEnum, List<MissionPlayersConfigEnum>>;

    int RatingDeltaMax{};  // between the leader of a team and its members
    BattleTypes AvailableTeamBattleTypes;
    BattleTypes AvailableLobbyBattleTypes;

    LobbyConfiguration() = default;
    LobbyConfiguration(int ratingDeltaMax, BattleTypes teamBattleTypes, BattleTypes lobbyBattleTypes)
        : RatingDeltaMax(ratingDeltaMax),
          AvailableTeamBattleTypes(std::move(teamBattleTypes)),
          AvailableLobbyBattleTypes(std::move(lobbyBattleTypes)) {}
};

}  // namespace zarn

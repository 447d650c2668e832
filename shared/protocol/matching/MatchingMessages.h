#pragma once
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

// How a player comes to a battle: the client asks for one, the server looks for opponents and then calls the
// player to the server that runs it.

namespace zarn {

struct BattleMissionDescription;
struct HostAddress;
struct MissionDescription;

/// Asks for a mission against the environment.
struct JoinToPveRequest : Message {
    RECORD_CLASS(JoinToPveRequest)
    using Answer = struct JoinToPveAnswer;
    Ref<MissionDescription> Mission;
    std::int8_t Difficulty{};
    Text GaiName;  // of the script to play it with, if the player chose one
};

struct JoinToPveAnswer : ConfirmationMessage {
    RECORD_CLASS(JoinToPveAnswer)
    STATUSES(STATUS_BATTLE_LOGIC_TOO_OLD = 1, STATUS_NOT_AVAILABLE_MISSION = 2, STATUS_CHEATER = 3,
             STATUS_BATTLE_LOGIC_TOO_NEW = 4, STATUS_ARENA_TUTORIAL_ALREADY_COMPLETE = 5,
             STATUS_ATTEMPT_TO_START_PVE_WITHOUT_TAKING_REWARD = 6)
};

/// Asks for opponents: players, a bot, an arena or a competition.
struct JoinToPvpRequest : Message {
    RECORD_CLASS(JoinToPvpRequest)
    using Answer = struct JoinToPvpAnswer;
    FactionEnum FactionId{};
    MultiplayerMissionTypeEnum MissionType{};
    MissionPlayersConfigEnum Players{};
    int CompetitionId{};

    // For a battle against a bot
    Ref<MissionDescription> Mission;
    Text GaiName;
    std::int8_t DebugState{};
};

struct JoinToPvpAnswer : ConfirmationMessage {
    RECORD_CLASS(JoinToPvpAnswer)
    STATUSES(STATUS_BATTLE_LOGIC_TOO_OLD = 1, STATUS_BATTLE_LOGIC_TOO_NEW = 2, STATUS_FORBIDDEN_OPERATION = 3,
             STATUS_NOT_ENOUGH_ARENA_TICKETS = 4, STATUS_ARENA_TUTORIAL_NOT_COMPLETE = 5)
};

struct CancelJoinToPvpRequest : Message {
    RECORD_CLASS(CancelJoinToPvpRequest)
    using Answer = struct CancelJoinToPvpAnswer;
};

struct CancelJoinToPvpAnswer : ConfirmationMessage {
    RECORD_CLASS(CancelJoinToPvpAnswer)
    STATUSES(STATUS_ALREADY_MATCHED = 1)
};

/// The opponents are found.
struct MatchingFinishedNotification : OutgoingMessage {
    RECORD_CLASS(MatchingFinishedNotification)
    DateTime Start;  // of the battle

    MatchingFinishedNotification() = default;
    explicit MatchingFinishedNotification(DateTime start) : Start(start) {}
};

/// The matching ends without a battle.
struct MatchingCancellationNotification : OutgoingMessage {
    RECORD_CLASS(MatchingCancellationNotification)
    CONSTANTS(CANCEL_UNKNOWN = 0, CANCEL_PVE_MATCHING = 1, CANCEL_PVP_MATCHING = 2, CANCEL_CLIENT_PAUSE = 3,
              CANCEL_LOBBY_EXCEPTION = 4, CANCEL_GROUP_EXCEPTION = 5, CANCEL_BY_LEADER = 6,
              CANCEL_ENEMY_NOT_FOUND = 7, CANCEL_LOBBY_SLOT_IS_EMPTY = 8, CANCEL_LOBBY_DISPOSED = 9,
              NOT_FOUND_AVAILABLE_BS_BY_BATTLE_LOGIC = 10, NO_FREE_SPACE_ON_BS_INSTANCE = 11,
              STATUS_SERVICE_UNAVAILABLE = 12, CANCEL_PVE_EXCEPTION = 13, CANCEL_PVP_EXCEPTION = 14)

    std::int8_t Cause{};

    MatchingCancellationNotification() = default;
    explicit MatchingCancellationNotification(std::int8_t cause) : Cause(cause) {}

    std::string ToString() const override;
};

/// Calls the player to the server that runs the battle.
struct GoToBattleNotification : OutgoingMessage {
    RECORD_CLASS(GoToBattleNotification)
    List<Ref<HostAddress>> HostAddresses;  // the first is used
    Ref<BattleMissionDescription> Description;
    Text PlayerSessionId;   // for the login there
    List<Text> BattleUrls;  // of the battle's saved state, tried one after the other
    int MinimapId = -1;     // to show meanwhile; -1 for none
};

/// A battle that the player has left unfinished.
struct GoToBattleProposal : OutgoingMessage {
    RECORD_CLASS(GoToBattleProposal)
    List<Ref<HostAddress>> HostAddresses;  // the first is used
    Ref<BattleMissionDescription> Description;
    Text PlayerSessionId;
    bool Started{};
    bool Incompatible{};  // it runs with other rules than the client's
};

/// Whether the player goes to the proposed battle.
struct GoToBattleConfirmation : Message {
    RECORD_CLASS(GoToBattleConfirmation)
    bool Confirm{};
};

}  // namespace zarn

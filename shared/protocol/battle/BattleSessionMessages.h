#pragma once
#include "shared/protocol/session/SessionMessages.h"
#include "shared/wire/records/Message.h"
#include "shared/wire/types/CommonEnums.h"

// What opens, takes over and closes a client's session on the server that runs its battle.

namespace zarn::inline battle {
struct ResumptionInfo;
}

namespace zarn {

struct BattleScreenInfo;
struct ServerInfo;

/// Each side names the ways of serializing that it can speak.
struct BattleHandshakeRequest : Message {
    RECORD_CLASS(BattleHandshakeRequest)
    Set<std::int8_t> EnabledFeatures;
};

struct BattleHandshakeAnswer : OutgoingMessage {
    RECORD_CLASS(BattleHandshakeAnswer)
    Set<std::int8_t> EnabledFeatures;
};

struct LoginToBattleRequest : Message {
    RECORD_CLASS(LoginToBattleRequest)
    using Answer = struct LoginToBattleAnswer;
    Text BattleId;
    Text PlayerSessionId;  // came with the call to the battle
    Text GameSessionId;
    Map<Text, int> SerializationVersionMap;  // by full class name
    BuildTypeEnum BuildType{};
};

struct LoginToBattleAnswer : ConfirmationMessage {
    RECORD_CLASS(LoginToBattleAnswer)
    STATUSES(STATUS_NOT_VALID_SESSION_ID = 1, STATUS_NOT_POSSIBLE_POSITION = 2,
             STATUS_NOT_VALID_BATTLE_ID = 3, STATUS_BATTLE_IDLE_TOO_LONG = 4,
             STATUS_SNAPSHOT_COULD_NOT_BE_DONE = 5, STATUS_BATTLE_IS_FINISHED = 6,
             STATUS_BATTLE_EXCEPTION = 7)

    Text SessionId;  // for a later restore
    int SideId{};
    int Credits{};
    int Gold{};
    Ref<zarn::ResumptionInfo> ResumptionInfo;  // where the battle stands, if it is already under way
    Ref<zarn::ServerInfo> ServerInfo;

    bool Terminal() const override { return Status != 0; }
};

/// All players are there.
struct StartBattleNotification : ConfirmationMessage {
    RECORD_CLASS(StartBattleNotification)
    Ref<zarn::BattleScreenInfo> BattleScreenInfo;
};

/// The battle will not start.
struct BattleCancellationNotification : ConfirmationMessage {
    RECORD_CLASS(BattleCancellationNotification)
    STATUSES(STATUS_ALL_NOT_LOGIN = 1, STATUS_ALL_NOT_READY = 2)

    bool Terminal() const override { return true; }
};

/// Takes a battle session over on a new connection.
struct BattleSessionRestoreRequest : Message {
    RECORD_CLASS(BattleSessionRestoreRequest)
    using Answer = struct BattleSessionRestoreAnswer;
    SessionRestoreReason Reason{};
    Text SessionId;
    Text GameSessionId;
};

struct BattleSessionRestoreAnswer : ConfirmationMessage {
    RECORD_CLASS(BattleSessionRestoreAnswer)
    STATUSES(STATUS_CLIENT_SESSION_WAS_NOT_FOUND = 1, STATUS_BATTLE_SESSION_WAS_NOT_FOUND = 2,
             STATUS_BATTLE_NOT_STARTED = 3, STATUS_BATTLE_IDLE = 4, STATUS_BATTLE_TOO_LONG = 5,
             STATUS_BATTLE_EXCEPTION = 6, STATUS_CLIENT_RELOGINED = 7, STATUS_BATTLE_FINISHED = 8,
             STATUS_PROTOCOL_ERROR = 9, STATUS_NETSESSION_TIMEOUT = 10)
};

/// Gets no answer.
struct BattleLogoutRequest : Message {
    RECORD_CLASS(BattleLogoutRequest)
    LogoutReason Reason{};
};

}  // namespace zarn

#pragma once
#include "shared/wire/records/Message.h"

// What keeps a player's session with the main server alive, and what ends it.

namespace zarn {

ENUM(SessionRestoreReason, ConnectionBroken = -1, ApplicationEventResume = -3, SocketIsIdle = -4,
     MessageWasNotReceivedTooLong = -6, MessageHasNotBeenSentTooLong = -7, ReturnFromBattleReplay = -8,
     ServerNotSendAICommandTooLong = -9, Unknown = 0, SocketError = 1, SerializationError = 2,
     SocketIsDisposed = 3)

ENUM(LogoutReason, None = -1, Pause = -2, Quit = -3, UserQuit = -4, RedirectToMainServer = -5,
     ChangeProfile = -6, SocialSignOut = -7, BattleIsFinished = -8, ResetAccount = -9, Unknown = 0,
     ConnectionTroubles = 1, Error = 2, Exception = 3, AuthFailed = 4, Failed = 5, TimeDiscrepancy = 6,
     BattleLogicDesync = 7, LoadingResourceTroubles = 8)

ENUM(GoToReloginReason, Unknown = 0, ShutdownService = 1, ClientResourcesTooOld = 2, ClientBuildBanned = 3,
     ClientCvTooOld = 4, Prevention = 5)

/// Takes a session over on a new connection.
struct SessionRestoreRequest : Message {
    RECORD_CLASS(SessionRestoreRequest)
    using Answer = struct SessionRestoreAnswer;
    SessionRestoreReason Reason{};
    Text SessionId;
    Text GameSessionId;
};

struct SessionRestoreAnswer : ConfirmationMessage {
    RECORD_CLASS(SessionRestoreAnswer)
    STATUSES(STATUS_SESSION_WAS_NOT_FOUND = 1, STATUS_EXCEPTION = 2, STATUS_NETSESSION_TIMEOUT = 3,
             STATUS_SERVER_REBOOT = 4, STATUS_PAUSE_TIMEOUT = 5, STATUS_GAMESESSION_TIMEOUT = 6,
             STATUS_CLIENT_RELOGINED = 7, STATUS_GOTO_BATTLE = 8, STATUS_DISCONNECTED = 9,
             STATUS_PROTOCOL_ERROR = 10, STATUS_FEATURE_UPDATED = 11, STATUS_CLIENT_BUILD_BANNED = 12)

    bool Terminal() const override { return Status > 0; }
};

/// The application went into the background. The client sends it, as well as the two messages that follow.
struct ClientPausedNotification : OutgoingMessage {
    RECORD_CLASS(ClientPausedNotification)
};

struct ClientResumeNotification : OutgoingMessage {
    RECORD_CLASS(ClientResumeNotification)
};

struct ReturnFromBattleRequest : OutgoingMessage {
    RECORD_CLASS(ReturnFromBattleRequest)
    using Answer = struct ReturnFromBattleAnswer;
    Text BattleId;
    Text SessionId;
    Text GameSessionId;
};

/// A status below 0 is a success that tells how the battle ended on the server.
struct ReturnFromBattleAnswer : ConfirmationMessage {
    RECORD_CLASS(ReturnFromBattleAnswer)
    STATUSES(STATUS_CONFIRMED = 0, STATUS_NO_VALID_BATTLE_SESSION = 1, STATUS_NO_VALID_CLIENT_SESSION = 2,
             STATUS_BATTLE_IS_RUNNING = 3, STATUS_CLIENT_SESSION_EXPIRED = 4, STATUS_IS_SHUTDOWN = 5,
             STATUS_FEATURE_UPDATED = 6, STATUS_EXCEPTION_IN_A_BATTLE = -1, STATUS_HUNG_ON_BATTLE = -2,
             STATUS_TOO_LONG_BATTLE = -3, STATUS_PVP_SIDE_LOSS = -4, STATUS_CLIENT_BUILD_BANNED = -5,
             STATUS_CLIENT_CV_TOO_OLD = -6)

    ReturnFromBattleAnswer() = default;
    explicit ReturnFromBattleAnswer(int status) { Status = status; }
};

/// Gets no answer.
struct LogoutRequest : Message {
    RECORD_CLASS(LogoutRequest)
    LogoutReason Reason{};
};

/// The server asks the client to log in again.
struct GoToRelogin : OutgoingMessage {
    RECORD_CLASS(GoToRelogin)
    GoToReloginReason Reason{};

    GoToRelogin() = default;
    explicit GoToRelogin(GoToReloginReason reason) : Reason(reason) {}
};

}  // namespace zarn

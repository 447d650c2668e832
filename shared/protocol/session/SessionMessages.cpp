/*
 * Describes the messages that restore, pause, resume and end a session, with their fields and
 * texts. The requests for a restore and for the return from a battle both carry SessionId and
 * GameSessionId, and each has an answer bound to it by ANSWERS. The two answers read Status
 * differently: above 0 a restore is terminal, while the return from a battle also uses numbers
 * below 0 for successes. LogoutRequest and GoToRelogin carry just a reason besides the sequence
 * numbers.
 */
#include "shared/protocol/session/SessionMessages.h"

namespace zarn {

// The :secret suffix prints a filled SessionId as '***', because whoever reads the id could take
// the session over; GameSessionId stays readable. The :enum suffix prints name and number, so a
// Reason of 0 reads Unknown (0). Field numbers belong to one record only: Reason is 3 here and 2
// in LogoutRequest, and ReturnFromBattleRequest begins at 2.
RECORD(SessionRestoreRequest, PlayerMessages, "com.holmvik.zarn.messages.session", 60,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, GameSessionId),
           FIELD(3, Reason),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, SessionId),
           TEXT("SessionRestoreRequest{reason=<Reason:enum>, sessionId='<SessionId:secret>', "
                "gameSessionId='<GameSessionId>'} <Message>"),
       })

RECORD(SessionRestoreAnswer, PlayerMessages, "com.holmvik.zarn.messages.session", 61,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(SessionRestoreRequest),
           TEXT("SessionRestoreAnswer{} <ConfirmationMessage>"),
       })

RECORD(ClientPausedNotification, Utils, "com.holmvik.zarn.messages.session", 62,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("ClientPausedNotification{} <Message>"),
       })

RECORD(ClientResumeNotification, Utils, "com.holmvik.zarn.messages.session", 63,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           TEXT("ClientResumeNotification{} <Message>"),
       })

RECORD(ReturnFromBattleRequest, PlayerMessages, "com.holmvik.zarn.messages.session", 64,
       {
           FIELD(2, ClientSequenceNumber),
           FIELD(3, GameSessionId),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, SessionId),
           FIELD(6, BattleId),
           TEXT("ReturnFromBattleRequest{sessionId='<SessionId:secret>', "
                "gameSessionId='<GameSessionId>', battleId='<BattleId>'} <Message>"),
       })

RECORD(ReturnFromBattleAnswer, PlayerMessages, "com.holmvik.zarn.messages.session", 65,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(ReturnFromBattleRequest),
           TEXT("ReturnFromBattleAnswer{} <ConfirmationMessage>"),
       })

RECORD(LogoutRequest, PlayerMessages, "com.holmvik.zarn.messages.session", 90,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Reason),
           FIELD(3, ServerSequenceNumber),
           TEXT("LogoutRequest{reason=<Reason:enum>} <Message>"),
       })

RECORD(GoToRelogin, PlayerMessages, "com.holmvik.zarn.messages.session", 182,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Reason),
           TEXT("GoToRelogin{reason=<Reason>} <Message>"),
       })

}  // namespace zarn

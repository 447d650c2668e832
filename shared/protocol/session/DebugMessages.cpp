/*
 * Registers the debug command and its answer, whose ANSWERS line ties it to the request.
 */
#include "shared/protocol/session/DebugMessages.h"

namespace zarn {

// The request has no field called Message, so that placeholder means its base type; in the answer
// it is the answer's own text.
RECORD(UniversalDebugRequest, PlayerMessages, "com.holmvik.zarn.messages.command", 6001,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Command),
           FIELD(3, ServerSequenceNumber),
           TEXT("UniversalDebugRequest{command='<Command>'} <Message>"),
       })

RECORD(UniversalDebugAnswer, PlayerMessages, "com.holmvik.zarn.messages.command", 6002,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Message),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(UniversalDebugRequest),
           TEXT("UniversalDebugAnswer{message='<Message>'} <ConfirmationMessage>"),
       })

}  // namespace zarn

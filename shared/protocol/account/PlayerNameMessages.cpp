#include "shared/protocol/account/PlayerNameMessages.h"

namespace zarn {

RECORD(PlayerNameChangeRequest, PlayerMessages, "com.holmvik.zarn.messages.friends", 1602,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Name),
           FIELD(3, ServerSequenceNumber),
           TEXT("PlayerNameChangeRequest{name=<Name>} <Message>"),
       })

RECORD(PlayerNameChangeAnswer, PlayerMessages, "com.holmvik.zarn.messages.friends", 1603,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(4, PriceNameChange),
           FIELD(5, Status),
           ANSWERS(PlayerNameChangeRequest),
           TEXT("PlayerNameChangeAnswer{priceNameChange=<PriceNameChange>} <ConfirmationMessage>"),
       })

}  // namespace zarn

#include "shared/protocol/economy/BatteryMessages.h"

#include "shared/battle/rules/Battery.h"

namespace zarn {

RECORD(BatteryActivateRequest, PlayerMessages, "com.holmvik.zarn.messages.heroes", 1502,
       {
           FIELD(1, Battery),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           TEXT("BatteryActivateRequest{battery=<Battery>} <Message>"),
       })

RECORD(BatteryActivateAnswer, PlayerMessages, "com.holmvik.zarn.messages.heroes", 1503,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(BatteryActivateRequest),
           TEXT("BatteryActivateAnswer{} <ConfirmationMessage>"),
       })

}  // namespace zarn

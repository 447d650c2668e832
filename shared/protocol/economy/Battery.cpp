#include "shared/protocol/economy/Battery.h"

namespace zarn {

RECORD(Battery, Battle, "com.holmvik.zarn.entities.heroes", 192,
       {
           FIELD(1, Capacity),
           FIELD(2, Desc),
           FIELD(3, Icon),
           FIELD(5, Name),
           FIELD(6, Price),
           TEXT("Battery{capacity=<Capacity>, price=<Price>, name='<Name>', desc='<Desc>', "
                "icon='<Icon>'} <Entity>"),
       })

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
           ANSWERS(1502),
           TEXT("BatteryActivateAnswer{} <ConfirmationMessage>"),
       })

}  // namespace zarn

#include "shared/protocol/friends/NewFriendsUpdateEvent.h"

#include "shared/protocol/account/UserConfiguration.h"

namespace zarn {

RECORD(NewFriendsUpdateEvent, PlayerMessages, "com.holmvik.zarn.messages.reward", 1604,
       {
           FIELD(1, AccountMap),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           TEXT("NewFriendsUpdateEvent{accountMap=<AccountMap>} <Message>"),
       })

}  // namespace zarn

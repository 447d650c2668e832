#include "shared/protocol/friends/FriendMessages.h"

#include "shared/protocol/account/UserConfiguration.h"

namespace zarn {

RECORD(FriendRelationRequest, PlayerMessages, "com.holmvik.zarn.messages.friends", 1600,
       {
           FIELD(1, AccountId),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, FriendsRequestType),
           FIELD(4, ServerSequenceNumber),
           TEXT("FriendRelationRequest{accountId=<AccountId>, "
                "friendsRequestType=<FriendsRequestType>} <Message>"),
       })

RECORD(FriendRelationsAnswer, PlayerMessages, "com.holmvik.zarn.messages.friends", 1601,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(FriendRelationRequest),
           TEXT("FriendRelationsAnswer{} <ConfirmationMessage>"),
       })

RECORD(AllFriendsInfoNotification, PlayerMessages, "com.holmvik.zarn.messages.friends", 1612,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, FriendsConfiguration),
           FIELD(3, ServerSequenceNumber),
           TEXT("AllFriendsInfoNotification{friendsConfiguration=<FriendsConfiguration>} <Message>"),
       })

}  // namespace zarn

#include "shared/protocol/friends/AccountLookupMessages.h"

#include "shared/protocol/account/PublicAccount.h"

namespace zarn {

RECORD(FindAccountsRequest, PlayerMessages, "com.holmvik.zarn.messages.friends", 1605,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Name),
           FIELD(3, ServerSequenceNumber),
           TEXT("FindAccountsRequest{name=<Name>} <Message>"),
       })

RECORD(FindAccountsAnswer, PlayerMessages, "com.holmvik.zarn.messages.friends", 1606,
       {
           FIELD(1, Accounts),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           ANSWERS(FindAccountsRequest),
           TEXT("FindAccountsAnswer{accounts=<Accounts>} <ConfirmationMessage>"),
       })

RECORD(AccountsOnlineRequest, PlayerMessages, "com.holmvik.zarn.messages.friends", 1607,
       {
           FIELD(1, Accounts),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, RequestId),
           TEXT("AccountsOnlineRequest{requestId=<RequestId>, accounts=<Accounts>} <Message>"),
       })

RECORD(AccountsOnlineAnswer, PlayerMessages, "com.holmvik.zarn.messages.friends", 1608,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, OnlineFriendsAccounts),
           FIELD(3, ServerSequenceNumber),
           FIELD(5, RequestId),
           FIELD(6, Status),
           ANSWERS(AccountsOnlineRequest),
           TEXT("AccountsOnlineAnswer{requestId=<RequestId>, "
                "onlineFriendsAccounts=<OnlineFriendsAccounts>} <ConfirmationMessage>"),
       })

RECORD(GetPublicAccountsRequest, PlayerMessages, "com.holmvik.zarn.messages.friends", 1609,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, PublicAccountIds),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, RequestId),
           TEXT("GetPublicAccountsRequest{requestId=<RequestId>, "
                "publicAccountIds=<PublicAccountIds>} <Message>"),
       })

RECORD(GetPublicAccountsAnswer, PlayerMessages, "com.holmvik.zarn.messages.friends", 1610,
       {
           FIELD(1, Accounts),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(5, RequestId),
           FIELD(6, Status),
           ANSWERS(GetPublicAccountsRequest),
           TEXT("GetPublicAccountsAnswer{requestId=<RequestId>, accounts=<Accounts>} "
                "<ConfirmationMessage>"),
       })

}  // namespace zarn

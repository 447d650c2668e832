#pragma once
#include "shared/wire/records/Message.h"

// What a player can learn of others. Answers that have a RequestId repeat that of their request.

namespace zarn {

struct PublicAccount;

ENUM(OnlineFriendsEnum, NONE = 0, ONLINE = 1, OFFLINE = 2)

/// Looks for players by name.
struct FindAccountsRequest : Message {
    RECORD_CLASS(FindAccountsRequest)
    using Answer = struct FindAccountsAnswer;
    Text Name;

    FindAccountsRequest() = default;
    explicit FindAccountsRequest(Text name) : Name(std::move(name)) {}
};

struct FindAccountsAnswer : ConfirmationMessage {
    RECORD_CLASS(FindAccountsAnswer)
    STATUSES(STATUS_EXCEPTION = 1)

    List<int> Accounts;

    FindAccountsAnswer() = default;
    explicit FindAccountsAnswer(List<int> accounts) : Accounts(std::move(accounts)) {}
};

/// Asks who of these is online.
struct AccountsOnlineRequest : Message {
    RECORD_CLASS(AccountsOnlineRequest)
    using Answer = struct AccountsOnlineAnswer;
    int RequestId{};
    Set<int> Accounts;
};

struct AccountsOnlineAnswer : ConfirmationMessage {
    RECORD_CLASS(AccountsOnlineAnswer)
    int RequestId{};
    Map<int, OnlineFriendsEnum> OnlineFriendsAccounts;
};

struct GetPublicAccountsRequest : Message {
    RECORD_CLASS(GetPublicAccountsRequest)
    using Answer = struct GetPublicAccountsAnswer;
    int RequestId{};
    List<int> PublicAccountIds;
};

struct GetPublicAccountsAnswer : ConfirmationMessage {
    RECORD_CLASS(GetPublicAccountsAnswer)
    int RequestId{};
    List<Ref<PublicAccount>> Accounts;
};

}  // namespace zarn

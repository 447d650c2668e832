#pragma once
#include "shared/wire/records/Message.h"

namespace zarn {

struct FriendsConfiguration;

ENUM(FriendsRequestTypeEnum, ACCEPT_FRIENDS_REQUEST = 0, REJECT_FRIENDS_REQUEST = 1, ADD_TO_FRIENDS_LIST = 2,
     REMOVE_FROM_FRIENDS = 3, ADD_TO_BLACK_LIST = 4, REMOVE_FROM_BLACK_LIST = 5)

/// Changes what another player is to this one.
struct FriendRelationRequest : Message {
    RECORD_CLASS(FriendRelationRequest)
    using Answer = struct FriendRelationsAnswer;
    int AccountId{};
    FriendsRequestTypeEnum FriendsRequestType{};
};

struct FriendRelationsAnswer : ConfirmationMessage {
    RECORD_CLASS(FriendRelationsAnswer)
    STATUSES(STATUS_ERROR = 1, STATUS_FRIENDS_LIST_FULL = 2, STATUS_BLACK_LIST_FULL = 3,
             STATUS_PLAYER_NOT_FOUND_IN_BLACK_LIST = 4, STATUS_PLAYER_NOT_FOUND_IN_FRIENDS_LIST = 5,
             STATUS_ADD_FRIENDS_REJECT = 6, STATUS_CONTAINS_IN_BLACK_LIST = 7,
             STATUS_ACCEPT_ACCOUNT_LIST_FULL = 8, STATUS_COUNT_LIMIT_OUTGOING_REQUEST = 9)

    FriendRelationsAnswer() = default;
    explicit FriendRelationsAnswer(int status) { Status = status; }
};

/// Everything about the player's friends anew.
struct AllFriendsInfoNotification : OutgoingMessage {
    RECORD_CLASS(AllFriendsInfoNotification)
    Ref<zarn::FriendsConfiguration> FriendsConfiguration;

    AllFriendsInfoNotification() = default;
    explicit AllFriendsInfoNotification(Ref<zarn::FriendsConfiguration> friendsConfiguration)
        : FriendsConfiguration(std::move(friendsConfiguration)) {}
};

}  // namespace zarn

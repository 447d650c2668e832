#pragma once
#include "shared/wire/records/Message.h"

namespace zarn {

enum class FriendRelationEnum : int;

/// Other players have become something else to this one: the id of one account for each relation.
struct NewFriendsUpdateEvent : OutgoingMessage {
    RECORD_CLASS(NewFriendsUpdateEvent)
    Map<FriendRelationEnum, int> AccountMap;

    NewFriendsUpdateEvent() = default;
    explicit NewFriendsUpdateEvent(Map<FriendRelationEnum, int> accountMap)
        : AccountMap(std::move(accountMap)) {}
};

}  // namespace zarn

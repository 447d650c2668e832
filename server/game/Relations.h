#pragma once
#include "platform/values/Ref.h"

namespace zarn {
struct FriendsConfiguration;
enum class FriendRelationEnum : int;
enum class FriendsRequestTypeEnum : int;
}  // namespace zarn

// What players are to each other. Both sides of a relation change in the same step.

namespace zarn::server {

class GameServer;

FriendRelationEnum RelationOf(GameServer& server, int accountId, int otherId);
Ref<FriendsConfiguration> FriendsOf(GameServer& server, int accountId);

/// Does what the account asks for and tells the other player; what the account's own client does not expect
/// comes behind the answer. Gives a status of FriendRelationsAnswer.
int ChangeRelation(GameServer& server, int accountId, int otherId, FriendsRequestTypeEnum request);

/// For an account that is no more: it is nothing to anybody.
void ForgetRelations(GameServer& server, int accountId);

/// Residents accept requests after some seconds.
void AnswerForResidents(GameServer& server);

}  // namespace zarn::server

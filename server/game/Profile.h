#pragma once
#include "server/content/Content.h"
#include "server/game/Accounts.h"

namespace zarn {
struct MissionDescription;
struct PublicAccount;
struct UserConfiguration;
}  // namespace zarn

// A stored account in the records that a client expects.

namespace zarn::server {

/// Whether it is a mission for one player, who has won those before it.
bool IsOpenTo(const StoredAccount& stored, const MissionDescription& mission);

/// What other players see.
Ref<PublicAccount> PublicAccountOf(const StoredAccount& stored, const Content& content);
Ref<UserConfiguration> ConfigurationOf(const StoredAccount& stored, const Content& content);

}  // namespace zarn::server

#pragma once
#include "server/content/Content.h"
#include "server/game/Accounts.h"

namespace zarn {
struct PublicAccount;
struct UserConfiguration;
}  // namespace zarn

// A stored account in the records that a client expects.

namespace zarn::server {

/// What other players see.
Ref<PublicAccount> PublicAccountOf(const StoredAccount& stored, const Content& content);
Ref<UserConfiguration> ConfigurationOf(const StoredAccount& stored, const Content& content);

}  // namespace zarn::server

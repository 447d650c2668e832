#pragma once
#include <string>

#include "platform/values/Ref.h"

namespace zarn {
struct Account;
struct PublicAccount;
struct UserConfiguration;
}  // namespace zarn

// An account as its own client and others are told of it.

namespace zarn::server {

class Content;
class GameServer;

/// An account that has done nothing yet.
Ref<Account> NewAccount(int id, std::string name, const Content& rules);
/// Gives a new account its face and its place at the foot of the ladders, and an old one whatever it has lost
/// by a change of the rules.
void Complete(Account& account, const Content& rules);

/// What other players see.
Ref<PublicAccount> PublicAccountOf(GameServer& server, int accountId);
/// What it takes into a battle: the account as it is now.
Ref<Account> LoadoutOf(const Account& account);
/// What a client is told at the logon.
Ref<UserConfiguration> ConfigurationOf(GameServer& server, int accountId);

}  // namespace zarn::server

#pragma once
#include "server/content/Content.h"

namespace zarn {
struct Account;
enum class FactionEnum : int;
enum class FeaturePackEffectEnum : int;
enum class LocaleEngineEnum : int;
struct FeaturePackData;
struct MissionDescription;
struct PublicAccount;
struct SetAccountFeatures;
struct UserConfiguration;
}  // namespace zarn

// An account as its own client and others are told of it.

namespace zarn::server {

class GameServer;

/// Whether it is a mission for one player, who has won those before it.
bool IsOpenTo(const Account& account, const MissionDescription& mission);
bool HasWon(const Account& account, const MissionDescription& mission);

/// The arena begins with a battle against the computer, which is no mission of the campaign.
bool IsArenaTutorial(const MissionDescription& mission);
/// Also where the rules have no such battle.
bool HasFinishedArenaTutorial(const Account& account, const Content& rules);

/// An account that has done nothing yet.
Ref<Account> NewAccount(int id, std::string name, const Content& rules);
/// Gives a new account its face and its place at the foot of the ladders, and an old one whatever it has lost
/// by a change of the rules.
void Complete(Account& account, const Content& rules);

/// What other players see.
Ref<PublicAccount> PublicAccountOf(GameServer& server, int accountId);
/// The packs of all accounts, as far as this one has come, and its own.
Ref<SetAccountFeatures> PacksOf(GameServer& server, const Account& account);
/// In which the player reads the game.
LocaleEngineEnum LanguageOf(GameServer& server, int accountId);
/// One that the account has been given; null for none, and for one that has expired.
const FeaturePackData* PackOf(const GameServer& server, const Account& account, FeaturePackEffectEnum effect);
/// Whether the account may fight for that army. The Dark follows only who has its banners.
bool MayLead(const GameServer& server, const Account& account, FactionEnum army);
/// What it takes into a battle: the account as it is now.
Ref<Account> LoadoutOf(const Account& account);
/// Clients say at each login which language they speak.
void RememberLanguage(GameServer& server, int accountId, LocaleEngineEnum language);
/// What a client is told at the logon.
Ref<UserConfiguration> ConfigurationOf(GameServer& server, int accountId);

}  // namespace zarn::server

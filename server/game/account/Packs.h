#pragma once
#include "platform/values/Ref.h"

namespace zarn {
struct Account;
enum class FactionEnum : int;
enum class FeaturePackEffectEnum : int;
struct FeaturePackData;
struct SetAccountFeatures;
}  // namespace zarn

// Packs open parts of the game, for ever or for some days.

namespace zarn::server {

class GameServer;

/// The packs of all accounts, as far as this one has come, and its own.
Ref<SetAccountFeatures> PacksOf(GameServer& server, const Account& account);
/// One that the account has been given; null for none, and for one that has expired.
const FeaturePackData* PackOf(const GameServer& server, const Account& account, FeaturePackEffectEnum effect);
/// Whether the account may fight for that army. The Dark follows only who has its banners.
bool MayLead(const GameServer& server, const Account& account, FactionEnum army);

}  // namespace zarn::server

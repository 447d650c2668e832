#pragma once
#include <string>
#include <vector>

#include "platform/values/Ref.h"

namespace zarn {
struct Account;
struct ChestItem;
struct ChestRewardNotification;
struct ChestType;
}  // namespace zarn

namespace zarn::server {

class GameServer;

/// What can be in that chest for that player, and how likely each thing is.
std::vector<Ref<ChestItem>> LinesOfChest(GameServer& server, const Account& account, const ChestType& chest);
/// What chance puts into it.
Ref<ChestRewardNotification> OpenChest(GameServer& server, const Account& account, const ChestType& chest);
/// Gives the player a chest. What is in it is settled now, and theirs once they have seen it (Rewards.h):
/// when the line breaks while a chest is being opened, it waits with the same content in the next main scene.
void PromiseChest(GameServer& server, int accountId, const ChestType& chest, std::string reason);

}  // namespace zarn::server

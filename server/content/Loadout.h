#pragma once
#include "shared/protocol/economy/DiffConverter.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
struct Account;
}

namespace zarn::inline battle {
struct QuestInBattle;
}  // namespace zarn::inline battle

// What an account takes into a battle, in the terms of the rules. Whatever of it the rules no longer know is
// left out, with an entry in the log.

namespace zarn::server {

class Content;
struct BattleSetup;

/// What its levels, worn items and complete sets add to the numbers of the rules.
FieldDifferences BonusesOf(const Account& account, const Content& content);
/// Adds what is for this record.
void Improve(Entity& rule, const FieldDifferences& bonuses);

/// The effects of all of TalentTypes. Only those cells count whose part of the tree the faction has reached.
Map<int, int> TalentsOf(const Account& account, FactionEnum faction, const Content& content);
/// Whether the player has opened that unit, building level or scroll.
bool HasOpened(const Account& account, const Entity& rule);
/// Those that such a battle can bring further.
List<Ref<QuestInBattle>> QuestsOf(const Account& account, FactionEnum faction, const BattleSetup& battle);

}  // namespace zarn::server

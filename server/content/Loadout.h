#pragma once
#include "shared/protocol/economy/DiffConverter.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {
struct Account;
struct Milestone;
enum class UpgradeTypeEnum : int;
}  // namespace zarn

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

/// Whether that part of the tree of talents is open to the faction.
bool HasReachedMilestone(const Account& account, FactionEnum faction, const Milestone& milestone);
/// What the talent does, of those cells that the faction has reached; 0 for one that the player lacks.
/// Without a faction it is the larger effect of the two.
int TalentEffect(const Account& account, int talentTypeId, FactionEnum faction, const Content& content);
/// The effects of all of TalentTypes.
Map<int, int> TalentsOf(const Account& account, FactionEnum faction, const Content& content);
/// The highest level that the account has of a unit, a building or a scroll. All begin with the first one
/// when they are opened; 0 is for the others.
int ReachedLevel(const Account& account, UpgradeTypeEnum type, int ownerId);
/// Brings the soldiers and buildings of an opponent, whichever army he has, to the levels of their like in
/// that army of the player's.
void LevelUp(Account& opponent, const Account& player, FactionEnum army, const Content& content);
/// Whether the player has opened that unit, building level or scroll.
bool HasOpened(const Account& account, const Entity& rule);
/// Those that such a battle can bring further.
List<Ref<QuestInBattle>> QuestsOf(const Account& account, FactionEnum faction, const BattleSetup& battle);

}  // namespace zarn::server

#pragma once
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

namespace zarn::inline battle {

enum class StateEnum : int;
struct Battle;
struct BattleAlliance;
struct BattleSide;
struct Evacuation;
struct GatherArea;
struct Quest;
struct QuestDynamics;

namespace BattleAct {

/// Judges a quest in progress and does what follows from its end. `al` is absent for a side's own quest.
void checkQuest(Battle& battle, BattleAlliance* al, BattleSide& side, Quest& q);
/// Judges the kinds of QuestCondition that quests and losses have in common; any other stays in progress.
StateEnum checkQuestCondition(Battle& battle, const BattleAlliance* al, int condition, int amount,
                              const QuestDynamics* objects, GatherArea* gather, int x, int y,
                              const Evacuation* evacuation);
/// Judges a quest of any kind by what it asks for, without regard to its deadlines and its time to hold.
StateEnum CheckQuestMission(Battle& battle, const BattleAlliance* al, BattleSide& side, Quest& q);

/// Drops the quests that are over, but not those that decide the battle.
void cleanQuests(Battle& battle);
void cleanQuests(List<Ref<Quest>>& quests);
/// Takes down the progress bar of the quest's counter.
void removeProgress(Battle& battle, const Quest& q);

/// Evacuates the units that have reached their zone.
void checkEvacuation(Battle& battle);

}  // namespace BattleAct

}  // namespace zarn::inline battle

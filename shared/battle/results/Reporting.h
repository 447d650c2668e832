#pragma once
#include "platform/values/Ref.h"

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct ExtendedBattleResult;
struct HistorySideStatistics;
struct ProfileStatHistory;
struct PveBattleResult;
struct PvpBattleResult;

namespace BattleAct {

// Fill in what the simulation knows of a result. The server adds the rest.
void setBattleResults(Battle& battle, ExtendedBattleResult& result);
void setPvPBattleResults(Battle& battle, PvpBattleResult& result);
void setPvEBattleResults(Battle& battle, PveBattleResult& result);
void putFlagPointsToStatisticsForSide(const Battle& battle, const BattleSide& side,
                                      HistorySideStatistics& historySideStatistics);

/// What the side has now, for an entry in one of the battle's histories.
Ref<ProfileStatHistory> ProfileStatOf(const Battle& battle, const BattleSide& side);

}  // namespace BattleAct

}  // namespace zarn::inline battle

#pragma once
#include "server/Clock.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::inline battle {
struct Battle;
struct ExtendedBattleResult;
struct ExtendedSideStatistics;
}  // namespace zarn::inline battle

namespace zarn::server {

class Content;
class HostedBattle;
struct Seat;

/// What a player's part in a battle has come to. Its records belong to whoever gets it.
struct Outcome {
    // Whose it is. The battle's id and the seat together never come again.
    std::string BattleId;
    Ref<MissionDescription> Mission;
    int Seat = 0;  // from 0
    int AccountId = 0;
    int SideId = 0;
    FactionEnum Faction{};
    int Alliance = 0;  // from 0, as in the lines of the result

    // How it ended
    bool HasWon = false;
    bool WasAway = false;     // at its end, for longer than others would wait
    bool IsVoid = false;      // the battle has failed: nobody has won or lost
    bool IsTraining = false;  // it counts for nothing, and is only shown and remembered
    int Place = 0;            // from 1
    int Ticks = 0;            // until the player was out
    Milliseconds Age{0};      // since the battle's players were called
    float Worth = 1;          // how much of the usual reward it brings (server/game/Worth.h)

    // What was reached in a mission
    List<Ref<Goal>> Goals{Present};
    int PointsMultiplierPercent = 100;  // for the main goal
    int Points = 0;
    int Stars = 0;  // none without a victory

    /// A PveBattleResult or a PvpBattleResult, with the accounts, the date and the mission filled in.
    Ref<ExtendedBattleResult> Result;
    /// The player's part of it: the scrolls that were played, the achievements and the totals.
    Ref<ExtendedSideStatistics> Statistics;
    /// How many of the player's own scrolls were played, by their ids.
    Map<int, int> OwnScrollsSpent{Present};
    /// How far the quests have come that the player took into the battle, by their ids.
    Map<int, int> QuestAmounts{Present};

    bool IsOfArena() const {
        return Mission->MultiplayerMissionType == MultiplayerMissionTypeEnum::ADVENTURE;
    }
};

/// Before the first tick: lets the server's copy count what the outcome needs. None of it travels, and no
/// rule goes by it.
void KeepStatistics(Battle& battle);
Outcome OutcomeOf(const HostedBattle& battle, const Seat& seat, const Content& content);

}  // namespace zarn::server

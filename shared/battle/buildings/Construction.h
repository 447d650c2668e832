#pragma once

// How a site becomes a building and a building reaches its next level. Both need a worker.

namespace zarn::inline battle {

enum class BuildingStateEnum : int;
struct Battle;
struct Building;
struct Wall;

namespace BuildingAct {

/// Building::TickConstr when all is done.
inline constexpr int kWorkDone = 1000;

/// Ticks that the construction or the next upgrade takes by the rules.
int calcFullConstructionTime(const Building& bu);
int calcFullConstructionTime(const Wall& wall);
/// As calcFullConstructionTime, with what the script takes off.
int calcConstructionTime(const Building& bu);
int calcConstructionTime(const Wall& wall);
/// When work of that duration would have begun if it had never paused.
int calcUpgradeStartTick(const Battle& battle, const Building& bu, int duration);
/// Ticks of work that are left.
int calcTimeToUpgrade(const Battle& battle, const Building& bu);

/// Pauses or resumes the work, by whether a worker is at it.
void updateConstructionParams(Battle& battle, Building& bu);
/// False while the work pauses.
bool constructionNextTick(Battle& battle, Building& bu);
void processConstruction(Battle& battle, Building& bu);

/// The caller has checked and paid it.
void startUpgrade(Battle& battle, Building& bu);
void processUpgrade(Battle& battle, Building& bu);
/// Gives nothing back.
void cancelUpgrade(Battle& battle, Building& bu);

/// `state` says what happened: ACTIVE for built, UPGRADE, or BROKEN for lost.
void LogBuildingToHistory(Battle& battle, const Building& bu, BuildingStateEnum state);

}  // namespace BuildingAct
}  // namespace zarn::inline battle

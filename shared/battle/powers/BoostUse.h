#pragma once

// A side has one boost at a time, which changes its rule types for a while.

namespace zarn::inline battle {

struct Battle;
struct BattleSide;
struct BoostType;
struct Building;

namespace SideAct {

/// Starts the boost in place of the running one. Gives one of AICommErrorCodes and takes nothing from a
/// stack.
int performBoost(Battle& battle, BattleSide& side, BoostType& type);
/// One of AICommBoost's constants.
int validateBoost(Battle& battle, BattleSide& side, const BoostType& type);
void activateBoost(Battle& battle, BattleSide& side, BoostType& type);
/// Ends the running boost.
void deactivateBoost(Battle& battle, BattleSide& side);
/// Notes the use for the result.
void spendBoost(BattleSide& side, BoostType& type);
/// Reminds the player of boosts when that is due.
void validateBoostBlink(Battle& battle, BattleSide* side);

}  // namespace SideAct
}  // namespace zarn::inline battle

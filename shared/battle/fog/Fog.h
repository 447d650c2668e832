#pragma once
#include "platform/values/Containers.h"

// What each group of sides sees. All grids are drawn anew every fourth tick; planes add to them in between.

namespace zarn::inline battle {

struct Battle;
struct BattleMap;
struct BattleSide;
struct Dynamic;
struct FogInfo;
struct FogOpener;
struct ScrollActive;
struct Unit;

namespace FogAct {

/// Whether a cell of the map is open in a grid of fog or dark.
inline bool IsOpen(const Grid<int>& fog, int x, int y) { return (fog[x >> 5][y] >> (x & 31) & 1) != 0; }

/// Draws what every group sees.
void clearFog(Battle& battle);
/// Adds what moving planes see.
void clearFogAir(Battle& battle);
/// Shows a unit that shoots to the group of its target.
void clearFogShooting(Battle& battle, const Unit& unCurr, const Dynamic* obj);
/// Tells the view whether a scroll's unit is within the player's sight, `fog`.
void setScrollVisible(Battle& battle, const ScrollActive& active, const Grid<int>& fog);

// Openers

/// Removes those whose time is over.
void processFogOpeners(Battle& battle);
void hideMapUnderFogOpener(Battle& battle, FogInfo& fogInfo, const FogOpener& fo);
/// Opens the whole map for the side's group.
void clearAllianceFogCompletely(Battle& battle, BattleSide& side);

// Shapes. With `isClearing` they open the cells that can be seen from that height, or from under water;
// without it they close all.

/// Makes the table of circles.
void initFogLines(Battle& battle);
/// A radius above Battle::FOG_LINES_MAX counts as that.
void clearFogArea(const Battle& battle, Grid<int>& fog, int height, int initX, int initY, int radius,
                  bool subwater, bool isClearing);
void clearFogRect(const Battle& battle, Grid<int>& fog, int height, int x, int y, int w, int h,
                  bool isClearing);
/// The row has to be one of the map.
void clearFogLine(const BattleMap& map, Grid<int>& fog, int height, int initX, int initY, int length,
                  bool subwater, bool isClearing);

}  // namespace FogAct
}  // namespace zarn::inline battle

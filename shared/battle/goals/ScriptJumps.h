#pragma once

namespace zarn::inline script {
struct GAIMarkupInfo;
}

namespace zarn::inline battle {

struct Battle;
struct Coordinate;

namespace BattleAct {

/// Whether the script may jump to a markup: not while an earlier jump to it is under way.
bool gotoSequenceCheck(const Battle& battle, int id);
void gotoSequenceAdd(Battle& battle, int id);
void gotoSequenceRemove(Battle& battle, int id);

/// The innermost jump under way; absent when there is none.
GAIMarkupInfo* getMarkupInfoCurr(const Battle& battle);
/// The place that this jump was given; absent when there is none.
Coordinate* getLastMarkupCoord(const Battle& battle);
/// The place that the script saved under a number, or the innermost jump's for a number below 0. May be
/// absent.
Coordinate* getCoordSaved(const Battle& battle, int coordCurr);

/// Jumps to a markup, if that is allowed, and gives it the cell where something happened.
void GoToWithPlace(Battle& battle, int markup, int x, int y);

}  // namespace BattleAct

}  // namespace zarn::inline battle

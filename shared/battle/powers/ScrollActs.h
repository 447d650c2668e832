#pragma once

// What a scroll does when it is cast and while it lasts.

namespace zarn::inline battle {

enum class ScrollActEnum : int;
struct AuraType;
struct Battle;
struct BattleSide;
struct ScrollActive;
struct ScrollType;

namespace SideAct {

void activateScroll(Battle& battle, BattleSide& side, ScrollType& scrollType, int x, int y, int objId);
/// False when the act has put the scroll's aura on its targets, so that none is to lie on the map.
bool activateScrollAct(Battle& battle, BattleSide& side, ScrollActEnum act, int effect, ScrollActive& active);
/// (x, y) is the point and (xc, yc) its cell.
void activateScrollLumber(Battle& battle, int x, int y, int xc, int yc, int tickActive, AuraType& auraType,
                          int radius);
void findUnitsToEnsnare(Battle& battle, BattleSide& side, AuraType& auraType, int xAbs, int yAbs, int xc,
                        int yc, int tickActive, int radius);

void processScrollsActive(Battle& battle, BattleSide& side);

}  // namespace SideAct
}  // namespace zarn::inline battle

#pragma once
#include <vector>

// What a scroll does when it is cast and while it lasts. Points and radii are logic units.

namespace zarn::inline battle {

enum class ScrollActEnum : int;
struct Battle;
struct BattleSide;
struct Building;
struct ScrollActive;
struct ScrollType;
struct Tree;

namespace SideAct {

void activateScroll(Battle& battle, BattleSide& side, ScrollType& scrollType, int x, int y, int objId);
/// False when the act has put the scroll's aura on its targets, so that none is to lie on the map.
bool activateScrollAct(Battle& battle, BattleSide& side, ScrollActEnum act, int effect, ScrollActive& active);
void processScrollsActive(Battle& battle, BattleSide& side);

// What scrolls can be cast on

bool CanBeLockedDown(const Building* bu, const BattleSide& caster);
/// Those with lumber left.
std::vector<Tree*> FindTreesAround(const Battle& battle, int x, int y, int radius);

}  // namespace SideAct
}  // namespace zarn::inline battle

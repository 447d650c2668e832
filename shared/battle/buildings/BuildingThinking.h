#pragma once

namespace zarn::inline battle {

struct Battle;
struct Dynamic;

// What happens in a tick to the things that stand still. What buildings do is said in buildings/.

namespace BattleAct {

void buildingsThink(Battle& battle);
void wallsThink(Battle& battle);
/// Ends the buffs whose time is over.
void processGoldMinesAndTreesBuffed(Battle& battle);
/// Notes where each side's first building stands, and how far the farthest two are apart.
void calcBaseDistance(Battle& battle);
/// Tells the view of the health of a building or wall, if the own side sees it.
void addCommandBuildingHealthChanged(Battle& battle, const Dynamic& building, int health);

}  // namespace BattleAct

}  // namespace zarn::inline battle

#pragma once

namespace zarn::inline battle {

struct Battle;

// The shots in flight lie in Battle::Shots from ShotsFrom up to ShotsTo, with gaps where one has ended.

namespace BattleAct {

/// Lets each shot hit or go on, also those that are fired meanwhile.
void shotsAct(Battle& battle);
void shotsFly(Battle& battle);
/// For a ring whose end has just reached its start: closes the gaps, or makes it longer if there are none.
void shotsPress(Battle& battle);

}  // namespace BattleAct

}  // namespace zarn::inline battle

#pragma once

namespace zarn::inline battle {

struct AIComm;
struct Battle;

namespace BattleAct {

/// One tick of everything but the arena. Whoever runs a battle calls IBattleProcessor::process instead.
void process(Battle& battle);

/// Executes a command, between two ticks, and books it for the checksum. Gives one of AICommErrorCodes.
int performCommand(Battle& battle, AIComm& comm);

}  // namespace BattleAct

}  // namespace zarn::inline battle

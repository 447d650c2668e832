#pragma once

namespace zarn::inline battle {

struct Battle;

/// Makes what a snapshot does not carry, for new and loaded battles alike: the result, the pool of shots and
/// the room that rules work in. The map's share is BattleInitSystem's.
void InitUnsaved(Battle& battle);

}  // namespace zarn::inline battle

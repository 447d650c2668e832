#pragma once

namespace zarn::inline battle {

struct Battle;

/// Reads from the script who is whose friend or enemy and who shares their sight. Sides that are alike in
/// that get one Hash, or one FogInfo, between them. The spectator has a fog of its own, which is all open.
void initFogAndHash(Battle& battle);
/// Somebody will watch the battle, from a side with the id 0. To be said before its init.
void AddSpectatorSideTo(Battle& battle);

}  // namespace zarn::inline battle

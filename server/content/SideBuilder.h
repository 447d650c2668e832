#pragma once
#include "shared/wire/records/Record.h"

namespace zarn {
struct BattleDictionary;
}

namespace zarn::inline battle {
struct Battle;
struct BattleSide;
}  // namespace zarn::inline battle

namespace zarn::server {

struct SideSetup;

/// A side with the constants of its faction and with types of its own, whose ids say whose they are. What no
/// rule changes it shares with `rules`, and its scrolls and boosts are of the battle's types.
Ref<BattleSide> BuildSide(int id, const SideSetup& setup, const Battle& battle,
                          const BattleDictionary& rules);

}  // namespace zarn::server

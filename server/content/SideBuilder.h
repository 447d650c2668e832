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

class Content;
struct BattleSetup;

/// A side with the constants of its faction and with types of its own, whose ids say whose they are. What no
/// rule changes it shares with `rules`, and its boosts and most of its scrolls are of the battle's types.
Ref<BattleSide> BuildSide(int id, const BattleSetup& setup, const Battle& battle,
                          const BattleDictionary& rules, const Content& content);

}  // namespace zarn::server

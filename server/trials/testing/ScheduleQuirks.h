#pragma once
#include <string_view>

// Where the rules themselves let a cell disagree with its schedule. Peers do the same, so it stays.

namespace zarn::inline battle {
struct Battle;
}

namespace zarn::server {

/// Whether the report is about a worker who walks through others. He reserves only the end of his way, from
/// the tick he expects to be there, and does not keep to that tick.
bool IsAboutWorkerOffSchedule(const Battle& battle, std::string_view report);

/// Before version 158 a firebat that is called away from its ability walks on as if it flew, and frees none
/// of the cells that it leaves. They stay wrong for the rest of the battle.
bool HasFirebatThatWalksAloft(const Battle& battle);

}  // namespace zarn::server

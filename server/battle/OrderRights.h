#pragma once

namespace zarn::inline battle {
struct AIComm;
struct Battle;
}  // namespace zarn::inline battle

namespace zarn::server {

/// Whether any player gives such orders.
bool IsForPlayers(const AIComm& order);

/// Whether the game offers the side that order in this tick. A client may be anybody's program, without the
/// menus that keep it back.
bool MayOrder(const Battle& battle, const AIComm& order);

}  // namespace zarn::server

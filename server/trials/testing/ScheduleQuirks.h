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

/// Whether the report is about the end of such a worker's way, at which somebody else stands and stays. He
/// looks for another place once he is there.
bool IsAboutTakenWorkplace(const Battle& battle, std::string_view report);

/// Whether the report is about the skirt of a large mirror image, or a unit beside it. An image is given one
/// free cell, whatever its size, so its skirt can cover a neighbour who has no path to give up.
bool IsAboutCrampedImage(const Battle& battle, std::string_view report);

/// Whether the report is about a wild creature on its way back to its post. It takes no step out of the
/// ground around that, not even on a way home that leads there: it stops, and looks for another one.
bool IsAboutCreatureOnItsWayBack(const Battle& battle, std::string_view report);

/// Whether two stonehorns have spurted to one place in the same tick, which they could before 168.
bool IsAboutSharedLanding(const Battle& battle, std::string_view report);

/// Old versions tell the layer that a unit walks in from its occupation. Before 158 a firebat that is called
/// away from its ability walks on as if it flew, and before 151 a helicopter that is held down takes the cell
/// that it flies to. Neither frees its cells, which stay wrong for the rest of the battle.
bool HasUnitInWrongLayer(const Battle& battle);

}  // namespace zarn::server

#pragma once
#include "shared/script/GAIAct.h"

namespace zarn::inline battle {
struct Building;
}  // namespace zarn::inline battle

namespace zarn::inline script {

// What a bot sends through the air. Where a plane, a missile or a target is missing, nothing happens.
namespace GAIAct {

/// The base's fighters fly one of its routes or, without any, strike a building.
void fighterAttack(Battle& battle, const GAIInfoBase& base, BattleSide& side);
void sendFightersToRoute(Battle& battle, const Array<Ref<Unit>>& units, int base,
                         const GAICommandRoute& route);
/// The base's bombers fly abreast over a building.
void bomberAttack(Battle& battle, BattleSide& side, int base);
void nuclearAttack(Battle& battle, BattleSide& side);

/// Draws one of the side's most valuable buildings.
Building* getBuildingForAttack(Battle& battle, const BattleSide& side);

}  // namespace GAIAct
}  // namespace zarn::inline script

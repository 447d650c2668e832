#pragma once

// The order to a hero to use its active ability. Results are AICommErrorCodes.

namespace zarn::inline battle {

struct Battle;

namespace ValidationActivateHeroAbilitySystem {
int process(const Battle& battle, int unitId, int sideId);
}

namespace ActivateHeroAbilitySystem {
/// The point is in logic units. Whether the ability is ready is the caller's business.
int process(Battle& battle, int x, int y, int unitId, int sideId);
}  // namespace ActivateHeroAbilitySystem

}  // namespace zarn::inline battle

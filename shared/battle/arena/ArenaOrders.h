#pragma once

// A player's orders about cards. They book the price and raise a marker, on which the arena acts later in the
// tick. Results are AICommErrorCodes; a refusal changes nothing.

namespace zarn::inline battle {

struct Battle;

namespace ArenaOrderUnitDropSystem {
int process(Battle& battle, int sideId, int deckPos, int x, int y);
}

namespace ArenaOrderDiscardUnitSystem {
int process(Battle& battle, int sideId, int deckPos);
/// In portal energy.
constexpr int getEnergyCost(int deckPos) { return deckPos == 0 ? 2 : 1; }
}  // namespace ArenaOrderDiscardUnitSystem

}  // namespace zarn::inline battle

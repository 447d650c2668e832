#pragma once

// Whom a unit can get at: it pursues only whom it strikes from where it stands, or from a free place that it
// can walk to.

namespace zarn::inline battle {

struct Battle;
struct Dynamic;
struct Unit;

/// On hold or in a net.
bool StaysPut(const Unit& un);
/// Squared: how near it has to come to strike that target in that cell. An unseen one has to be touched.
int ReachTo(const Battle& battle, const Unit& un, const Dynamic& target, int cellX, int cellY);
/// Whether it sees whoever is in that cell only from the surface, and so comes up as soon as its guns reach
/// that far.
bool ComesUpToSee(const Battle& battle, const Unit& un, int cellX, int cellY);
/// Whether it strikes that target from where it stands.
bool IsInReach(const Battle& battle, const Unit& un, const Dynamic& target);
/// Whether it is a plane in the air, after which only a plane can go.
bool FliesAwayFrom(const Unit& un, const Dynamic& target);
/// Whether it can never walk to where the target is. False for what flies.
bool IsBeyondItsGround(const Battle& battle, const Unit& un, const Dynamic& target);
/// Whether it strikes that target from where it stands, or from a free place on its own ground. In older
/// battles it does not know, and tries.
bool CanGetAt(Battle& battle, Unit& un, Dynamic& target);

}  // namespace zarn::inline battle

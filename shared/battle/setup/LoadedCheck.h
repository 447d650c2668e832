#pragma once

namespace zarn::inline battle {

struct Battle;

/// To be called for a battle that has just been loaded, before anything else is done with it. Throws
/// HolmvikRunTimeException where its records contradict each other or a value would lead out of bounds.
void CheckLoaded(const Battle& battle);

}  // namespace zarn::inline battle

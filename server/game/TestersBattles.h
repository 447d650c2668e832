#pragma once
#include "server/game/Player.h"
#include "shared/protocol/missions/MissionDescription.h"

namespace zarn::server {

class Content;

/// Whether a tester can play the mission with that script: it has to be of the content and for the same map,
/// with a place for everybody.
bool CanBePlayedWith(const Content& rules, const MissionDescription& mission, const Text& script);
/// The mission as it is played with that script.
Ref<MissionDescription> WithScript(const Ref<MissionDescription>& mission, const Text& script);

/// Only for testers: the battle begins at once, with bots in all other places. Without a script the mission's
/// own is played; with another one the battle counts for nothing. Says no where that cannot be.
bool BeginForTester(Player& player, const Ref<MissionDescription>& mission, FactionEnum faction,
                    const Text& script);

}  // namespace zarn::server

#pragma once

namespace zarn {
class Container;
}

namespace zarn::tutorial {

// What UseTutorial consists of.

void UseProgress(Container& scene);
void UsePointers(Container& scene);
void UseTalkingHead(Container& scene);
/// What completes tasks.
void UseTerminators(Container& scene);
/// What begins chains.
void UseStarters(Container& scene);
void UseChainControllers(Container& scene);
/// Also without testers, as the servers can ask for the same.
void UseTutorialCheats(Container& scene);

/// Leads a new player through what there is between battles, one step at a time.
inline void UseTutorial(Container& scene) {
    UseProgress(scene);
    UsePointers(scene);
    UseTalkingHead(scene);
    UseTerminators(scene);
    UseStarters(scene);
    UseChainControllers(scene);
    UseTutorialCheats(scene);
}

}  // namespace zarn::tutorial

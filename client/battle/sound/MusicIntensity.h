#pragma once
#include <optional>

#include "platform/values/Enum.h"

namespace zarn {
class DataFields;
}

namespace zarn::view {

ENUM(MusicState, Exploration, Suspense, Combat)

/// Judges how hot the battle is for the player. Durations are in ticks; "Sounds/Intensity" has the settings.
struct MusicIntensity {
    /// What a fight must come to.
    struct Condition {
        int ConcentrationRadius = 0;  // cells
        int EntitiesThreshold = 0, OwnBuildingsThreshold = 0;
    };

    int ExplorationStateCheckFrequency = 100, ExplorationStateEnterDuration = 20,
        ExplorationStateExitDuration = 20;
    int SuspenseStateCheckFrequency = 7, SuspenseStateEnterDuration = 70;
    int SuspenseStateExitToExplorationDuration = 70, SuspenseStateExitToCombatDuration = 70;
    int CombatStateCheckFrequency = 5, CombatStateEnterDuration = 60, CombatStateExitDuration = 60;
    Condition Suspense{12, 1, 1}, Combat{8, 5, 3};
    /// For so long after its last shot or wound an entity is in battle.
    int EntityInBattleStateDuration = 80;
    bool SkipSuspenseIfCombatExist = false;
    bool ManualModeEnabled = false;  // the state stays as it is

    int CheckFrequency(MusicState state) const;
    /// The state that the battle on the screen calls for next; none while this one suits it.
    std::optional<MusicState> DueTransition(MusicState from) const;
    /// How long a change must have been due.
    int TransitionDelay(MusicState from, MusicState to) const;

    void DataParts(DataFields& data);

 private:
    bool Holds(const Condition& condition) const;
};

}  // namespace zarn::view

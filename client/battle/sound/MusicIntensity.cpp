#include "client/battle/sound/MusicIntensity.h"

#include "client/battle/buildings/ClientBuilding.h"
#include "client/battle/combat/BattleFightDetector.h"
#include "client/battle/combat/ClientWeapons.h"
#include "client/battle/entities/BattleEntityUtils.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/units/ClientUnit.h"
#include "platform/scene/DataFields.h"

namespace zarn::view {
namespace {

using Cells = std::vector<Point2I>;

/// Nobody hears others fight in the fog, where not even his own can see them.
bool ConcernsUser(const auto& entity) {
    return ClientBattleContext::Session.IsSpectator || BattleEntityUtils::IsOwnSide(entity.Side()) ||
           entity.IsVisibleForUser();
}

/// Where those of one kind stand who are in battle.
struct Fighters {
    Fighters(const auto& entities, int inBattleDuration) {
        for (const auto* entity : entities) {
            if (entity->IsDead() || !ConcernsUser(*entity)) continue;
            const bool hasTarget = std::ranges::any_of(
                entity->Weapons(),
                [](const AbstractClientWeapon* weapon) { return weapon && weapon->Target(); });
            if (!hasTarget && !HasFoughtWithin(*entity, inBattleDuration)) continue;
            All.push_back(entity->Cell());
            if (hasTarget) Aiming.push_back(entity->Cell());
            if (BattleEntityUtils::IsOwnSide(entity->Side())) Own.push_back(entity->Cell());
        }
    }

    Cells All, Own, Aiming;
};

/// The most of the others that are around one of the centres.
int Concentration(const Cells& centres, const Cells& others, int radius) {
    int most = 0;
    for (const Point2I centre : centres) {
        const auto isNear = [=](Point2I cell) {
            return Point2I::DistanceSqr(cell, centre) < radius * radius;
        };
        most = std::max<int>(most, std::ranges::count_if(others, isNear));
    }
    return most;
}

}  // namespace

bool MusicIntensity::Holds(const Condition& condition) const {
    const Fighters units(Entities().Units, EntityInBattleStateDuration),
        buildings(Entities().Buildings, EntityInBattleStateDuration);
    const auto [radius, threshold, ownBuildingsThreshold] = condition;
    const int aroundOwn =
        Concentration(units.Own, units.All, radius) + Concentration(units.Own, buildings.All, radius);
    return aroundOwn >= threshold || std::ssize(buildings.Own) >= ownBuildingsThreshold ||
           Concentration(units.Aiming, units.All, radius) >= threshold;
}

std::optional<MusicState> MusicIntensity::DueTransition(MusicState from) const {
    if (from == MusicState::Combat) return Holds(Combat) ? std::nullopt : std::optional(MusicState::Suspense);
    if ((from == MusicState::Suspense || SkipSuspenseIfCombatExist) && Holds(Combat))
        return MusicState::Combat;
    const MusicState due = Holds(Suspense) ? MusicState::Suspense : MusicState::Exploration;
    return due == from ? std::nullopt : std::optional(due);
}

int MusicIntensity::CheckFrequency(MusicState state) const {
    return std::array{ExplorationStateCheckFrequency, SuspenseStateCheckFrequency,
                      CombatStateCheckFrequency}[std::to_underlying(state)];
}

int MusicIntensity::TransitionDelay(MusicState from, MusicState to) const {
    const int suspenseExit =
        to == MusicState::Combat ? SuspenseStateExitToCombatDuration : SuspenseStateExitToExplorationDuration;
    const std::array exits{ExplorationStateExitDuration, suspenseExit, CombatStateExitDuration},
        entries{ExplorationStateEnterDuration, SuspenseStateEnterDuration, CombatStateEnterDuration};
    return exits[std::to_underlying(from)] + entries[std::to_underlying(to)];
}

void MusicIntensity::DataParts(DataFields& data) {
    data("ExplorationStateCheckFrequency", ExplorationStateCheckFrequency);
    data("ExplorationStateEnterDuration", ExplorationStateEnterDuration);
    data("ExplorationStateExitDuration", ExplorationStateExitDuration);
    data("SuspenseStateCheckFrequency", SuspenseStateCheckFrequency);
    data("SuspenseStateEnterDuration", SuspenseStateEnterDuration);
    data("SuspenseStateExitToExplorationDuration", SuspenseStateExitToExplorationDuration);
    data("SuspenseStateExitToCombatDuration", SuspenseStateExitToCombatDuration);
    data("SuspenseStateConcentrationRadius", Suspense.ConcentrationRadius);
    data("EntitiesInBattleSuspenseThreshold", Suspense.EntitiesThreshold);
    data("OwnBuildingsInBattleThresholdSuspense", Suspense.OwnBuildingsThreshold);
    data("CombatStateCheckFrequency", CombatStateCheckFrequency);
    data("CombatStateEnterDuration", CombatStateEnterDuration);
    data("CombatStateExitDuration", CombatStateExitDuration);
    data("CombatStateConcentrationRadius", Combat.ConcentrationRadius);
    data("EntitiesInBattleCombatThreshold", Combat.EntitiesThreshold);
    data("OwnBuildingsInBattleThresholdCombat", Combat.OwnBuildingsThreshold);
    data("EntityInBattleStateDuration", EntityInBattleStateDuration);
    data("SkipSuspenseIfCombatExist", SkipSuspenseIfCombatExist);
    data("ManualModeEnabled", ManualModeEnabled);
}

}  // namespace zarn::view

#pragma once

#include <map>

#include "core/geometry/Points.h"
#include "platform/scene/SceneObject.h"

namespace zarn {
class DataFields;
}

namespace zarn::view {

/// The circles in which the sides' units appear in the arena. They blink before a stage begins, and flare up
/// when it does. Template "Battle/Arena/SpawnZones".
class SpawnZonesController final : public Component {
 public:
    static constexpr int kBlinkTicks = 40;

    /// That of the battle, which gets one when it is first asked.
    static SpawnZonesController& Current();

    /// The radius is in cells. A side has one zone; a second one takes its place.
    void OnSpawnZoneInitialized(int sideId, Point2I cell, int radius);
    void SetNextStageTick(int tick);

    void DataParts(DataFields& data);

 private:
    Routine PlayStageStart(int tick);
    /// Switches the part of that name in all zones, and gives those parts.
    std::vector<SceneObject*> SetEffectsActive(std::string_view name, bool active) const;

    std::string m_spawnZone;  // a template that is two across, with the parts "LoopSpawn" and "FinalSpawn"
    Seconds m_finalSpawnLifetime{0};
    std::map<int, Live<SceneObject>> m_spawnZonesBySides;
};

}  // namespace zarn::view

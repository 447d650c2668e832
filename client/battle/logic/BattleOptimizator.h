#pragma once
#include <memory>

namespace zarn {
class PersistentDeviceQualityRepository;
class PersistentDeviceSoundRepository;
}  // namespace zarn

namespace zarn::view {

/// How much the player has of an entity.
struct EntitySight {
    bool IsVisible = false;         // not hidden by the fog
    bool IsCameraVisible = false;   // within the camera's cells
    bool IsInVisibleState = false;  // its view is shown
};

/// Which effects are worth showing at one level of graphics, or while the logic hurries.
struct AbstractEffectOptimizator {
    const char* Name;
    bool HasEffects;
    bool HasRemains;  // debris and funnels
    int MaxEffectsOfCell;
    int ScreenPartOfMargin;

    /// By how many pixels the screen is widened when it is asked what is on it.
    int InflateScreenRect() const;
    int MaxCellEffectExplosionCount() const { return MaxEffectsOfCell; }
    int MaxCellEffectFunnelCount() const { return MaxEffectsOfCell; }

    bool IsUnitFlareEnabled(EntitySight unit) const { return HasEffects && IsOnScreen(unit); }
    bool IsUnitDeathExplosionEnabled(EntitySight unit) const { return HasEffects && unit.IsVisible; }
    bool IsUnitDeathDebrisEnabled(EntitySight unit) const { return HasRemains && unit.IsVisible; }
    bool IsBuildingFlareEnabled(EntitySight building) const { return HasEffects && building.IsVisible; }
    bool IsBuildingDeathExplosionEnabled(EntitySight building) const {
        return HasEffects && IsOnScreen(building);
    }
    bool IsBuildingDeathDebrisEnabled(EntitySight building) const {
        return HasRemains && IsOnScreen(building);
    }
    bool IsBulletExplodeEnabled(EntitySight bullet) const { return HasEffects && bullet.IsVisible; }
    bool IsMineExplodeEnabled(EntitySight mine) const { return HasEffects && mine.IsCameraVisible; }
    bool IsMineFunnelEnabled(EntitySight mine) const { return HasRemains && mine.IsCameraVisible; }
    bool IsCustomExplodeEnabled() const { return HasEffects; }
    bool IsCustomFunnelEnabled() const { return HasRemains; }
    /// Of units and their weapons.
    bool IsSoundEffectEnabled() const;
    bool IsUIEventEnabled() const { return HasEffects; }

    static bool IsOnScreen(EntitySight entity) { return entity.IsCameraVisible && entity.IsInVisibleState; }
};

/// Has the one that is in force. Main thread only.
namespace BattleOptimizator {

// These two throw ArgumentOutOfRangeException for a level of graphics that does not exist.
void Initialize(std::shared_ptr<PersistentDeviceSoundRepository> sound,
                std::shared_ptr<PersistentDeviceQualityRepository> quality);
void SetFastExecution(bool value);

const AbstractEffectOptimizator& EffectOptimizator();

}  // namespace BattleOptimizator

}  // namespace zarn::view

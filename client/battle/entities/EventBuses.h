#pragma once

#include "client/battle/entities/ComponentEvents.h"
#include "platform/reactive/Event.h"

// What happens to any entity, for the features that follow all of them: sound, music, bars, statistics.

namespace zarn::inline battle {
struct ScrollType;
struct WeaponType;
}  // namespace zarn::inline battle

namespace zarn::view {

class IEntityLivingWeaponOwner;
struct UnitTrainingQueueItem;
enum class ClientBuildingIndicators : int;

struct UnitEventBus {
    Event<ClientUnit&> UnitPreInitiated;
    Event<ClientUnit&, ClientBuilding*> UnitBorn;  // with its trainer
    Event<ClientUnit&, int> UnitShot;              // with the index of the weapon
    Event<ClientUnit&, ShellCategoryEnum> UnitDied;
    Event<ClientUnit&> UnitStartJump, UnitEndJump;
    Event<ClientUnit&> UnitDetected;  // an enemy comes into sight
    Event<ClientUnit&> UnitDamaged;   // a friend is hit
};

/// The queues of enemies are not told.
struct BuildingEventBus {
    Event<ClientBuilding&> BuildingSpawned;  // it is going to be built
    Event<ClientBuilding&, DestroyBuildingEnum> BuildingDestroyed;
    Event<ClientBuilding&> BuildingDetected;  // an enemy's comes into sight
    Event<ClientBuilding&, bool> BuildingFullVisibleChanged;
    Event<ClientBuilding&, ClientBuildingIndicators> IndicatorsChanged;
    Event<ClientBuilding&> BuildingInfoUpdated, BuildingHealthChanged, BuildingBonusHealthChanged,
        BuildingProcessStateChanged, BuffsUpdated;
    Event<ClientBuilding&, bool, UnitTrainEnum> BuildingTrainingProcessStateChanged;  // true at the start
    Event<ClientBuilding&, const UnitTrainingQueueItem&> TrainingQueueItemAdded, TrainingQueueItemRemoved;
    Event<const UnitTrainingQueueItem&, ClientBattleSide&> TrainingQueueItemUpdated;
};

struct ImpactEventBus {
    Event<IEntityLivingWeaponOwner&, bool, const WeaponType*> EntityDamaged;  // true for a critical hit
};

struct CommonEventBus {
    Event<> CameraPositionUpdated;
    Event<ClientBonusBox&> ChestSpawned, ChestTaken;
    Event<ClientBonusBox&> ResourcesDetected, ChestFounded;  // only those of the usual type
    Event<ClientBonusBox&> ChestHided;                       // it was taken out of sight
    Event<> ResourcesReceived;
    Event<ClientFlag&> FlagCaptured;  // by the player's alliance, or before a spectator
};

struct ScrollEventBus {
    Event<int, const ScrollType&> ScrollActivated;  // by the side with that id
};

struct ArenaEventsBus {
    Event<SceneObject&> ArenaSpawnZoneInitialized;
    /// With the effects of all sides' zones.
    Event<const std::vector<SceneObject*>&> ArenaSpawnZoneStartBlinking, ArenaUnitsSpawned;
};

/// They outlive the battles; whoever listens stops when it ends.
namespace Buses {
inline UnitEventBus Unit;
inline BuildingEventBus Building;
inline ImpactEventBus Impact;
inline CommonEventBus Common;
inline ScrollEventBus Scroll;
inline ArenaEventsBus Arena;
}  // namespace Buses

}  // namespace zarn::view

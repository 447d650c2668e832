#pragma once
#include <memory>
#include <span>

#include "client/data/ScreenLocationData.h"
#include "core/logging/HVException.h"
#include "platform/injection/Constructor.h"
#include "platform/values/Containers.h"
#include "platform/values/Ref.h"

namespace zarn {

class EntityResolver;
struct MissionDescription;
class MissionDictionaryDataSource;
class PersistentEntityStatesModel;
class PersistentEquipmentData;
class PersistentFeatureToggleRepository;
struct Prototype;
struct EquipmentLevelType;

HV_EXCEPTION(HVLocationConverterException, HVException, "HVLocationConverterException");

/// What the converter needs of the academy, which stands above it.
class IAcademyMissionsRepository {
 public:
    virtual ~IAcademyMissionsRepository() = default;
    virtual List<Ref<MissionDescription>> AcademyMissions() const = 0;
};

/// Reads the places that the server names in quests, letters and chat messages, such as {"Mission", "12"},
/// and makes sure that the player can go there. It belongs to the main scene.
class LocationConverter {
 public:
    using Location = std::span<const Text>;

    struct Needs {
        std::shared_ptr<MissionDictionaryDataSource> Missions;
        Optional<IAcademyMissionsRepository> Academy;
        std::shared_ptr<PersistentFeatureToggleRepository> Features;
        std::shared_ptr<EntityResolver> Entities;
        Optional<PersistentEquipmentData> Equipment;
        std::shared_ptr<PersistentEntityStatesModel> States;
    };

    explicit LocationConverter(Needs needs) : m(std::move(needs)) {}

    /// The first item is a type of location, by name in any case or by number; the rest are its arguments.
    /// Throws HVLocationConverterException.
    ScreenLocationData GetScreenLocationData(Location location) const;

 private:
    using Arguments = std::shared_ptr<const IDataToGo>;

    Arguments GetArguments(LocationType type, Location arguments) const;
    Arguments ToMission(std::string_view validator, const List<Ref<MissionDescription>>& missions,
                        Location arguments) const;
    Arguments ToEntityInfo(Location arguments) const;
    Ref<Prototype> GetPrototype(const Text& itemType, const Text& id) const;
    Ref<EquipmentLevelType> GetEquipment(const Prototype& prototype, const Text& id) const;

    const Needs m;
};

}  // namespace zarn

#include "shared/protocol/dictionaries/EntityUtils.h"

#include "core/logging/HVLogger.h"
#include "shared/protocol/dictionaries/ChangeEntity.h"
#include "shared/wire/records/RecordAccess.h"

namespace zarn::EntityUtils {
namespace {

/// Properties that follow from others and so have no row, by their class and by what they hold.
struct ComputedProperties {
    std::string_view Class;
    std::vector<std::string_view> Numbers;
    std::vector<std::string_view> Enums = {};
};

const ComputedProperties kComputed[] = {
    {"AuraType", {"AuraBuApplicable", "AuraUnApplicable"}},
    {"BuildingType",
     {"Airport", "AltarForList", "AntiAir", "MostPriorForAttack", "Shipyard", "Superweapon", "Wall"}},
    {"Fraction", {}, {"Type"}},
    {"ScrollType", {"Random", "SummonedUnit", "Trap", "TrapShooting"}},
    {"UnitType",
     {"Amphibian",
      "AntiAir",
      "Artillery",
      "Bomber",
      "Carrier",
      "ChildUnitIfExist",
      "DrillOrGhostRider",
      "Fighter",
      "Helicopter",
      "Hero",
      "Interceptor",
      "MineDetector",
      "MineDetectorLand",
      "MineDetectorWater",
      "Miner",
      "MinerLand",
      "MinerWater",
      "ParentUnitIfExist",
      "Plane",
      "Scroll",
      "Skirted",
      "Superweapon"}},
    {"WeaponType", {"BulletTrajectoryType", "ConeFire"}},
};

bool IsComputed(const RecordType& type, std::string_view name, auto ComputedProperties::* names) {
    return std::ranges::any_of(kComputed, [&](const ComputedProperties& computed) {
        return computed.Class == type.Name && std::ranges::count(computed.*names, name) > 0;
    });
}

template <class Whole>
Whole Narrow(int value) {
    if (!std::in_range<Whole>(value)) throw OverflowException(fmt::format("{} does not fit", value));
    return static_cast<Whole>(value);
}

void Assign(Wire form, void* place, int value) {
    switch (form) {
        case Wire::Boolean:
            As<bool>(place) = value != 0;
            return;
        case Wire::Byte:
            As<std::int8_t>(place) = Narrow<std::int8_t>(value);
            return;
        case Wire::Char:
            As<char16_t>(place) = Narrow<std::uint16_t>(value);
            return;
        case Wire::Short:
            As<std::int16_t>(place) = Narrow<std::int16_t>(value);
            return;
        case Wire::Int:
            As<int>(place) = value;
            return;
        case Wire::Long:
            As<std::int64_t>(place) = value;
            return;
        case Wire::Float:
            As<float>(place) = static_cast<float>(value);
            return;
        case Wire::Double:
            As<double>(place) = value;
            return;
        case Wire::String:
            As<Text>(place) = std::to_string(value);
            return;
        default:
            throw InvalidCastException("The property does not hold a number");
    }
}

void AssignOrLog(Wire form, void* place, int value) {
    try {
        Assign(form, place, value);
    } catch (const Exception&) {
        HVLogger::Exception("ChangeEntity::Exception while changing type of property value",
                            std::current_exception());
    }
}

void ChangeProperty(Entity& entity, std::string_view name, int value) {
    const RecordType& type = entity.recordType();
    if (name == "Id") return AssignOrLog(Wire::Int, &entity.Id, value);
    for (const Row& row : type.Rows) {
        if (row.IsMember() && row.Name == name)
            return AssignOrLog(row.Type->Form, PlaceOf(entity, row), value);
    }
    if (IsComputed(type, name, &ComputedProperties::Enums)) return AssignOrLog(Wire::Enum, nullptr, value);
    if (name == "EntityType" || IsComputed(type, name, &ComputedProperties::Numbers)) {
        throw ArgumentException(fmt::format("The property {} of {} cannot be set", name, type.Name));
    }
    HVLogger::Error(
        fmt::format(
            "ChangeEntity::Unknown property (entityClass='{}', propertyName='{}', propertyValue='{}')",
            type.Name, name, value),
        std::string_view("ChangeEntity::Unknown property"));
}

}  // namespace

void ChangeEntities(const ChangeEntityNotification& notification) {
    if (!notification.Entities) return HVLogger::Error("ChangeEntities::Entities is null");
    for (const Ref<zarn::ChangeEntity>& patch : notification.Entities) {
        if (patch && patch->Entity) ChangeEntity(*patch->Entity, patch->ValuesMap);
    }
}

void ChangeEntity(Entity& entity, const Map<Text, int>& valuesMap) {
    for (const auto& [name, value] : valuesMap) ChangeProperty(entity, name, value);
}

}  // namespace zarn::EntityUtils

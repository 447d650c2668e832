#pragma once
#include <span>
#include <string_view>

#include "core/logging/HVException.h"
#include "platform/values/Letters.h"
#include "shared/wire/records/Record.h"

namespace zarn {

struct EquipmentLevelType;
struct FunctionDescriptor;
struct UpgradeLevel;

/// Names a rule record. An entity passes for its key.
struct EntityKey {
    EntityKey(int entityType, int entityId) : EntityType(entityType), EntityId(entityId) {}
    EntityKey(const Entity& entity) : EntityKey(entity.EntityType(), entity.Id) {}

    int EntityType;
    int EntityId;

    std::string ToString() const { return fmt::format("{}({})", EntityType, EntityId); }
    friend bool operator==(const EntityKey&, const EntityKey&) = default;
};

/// Names one number of one rule record. How the field's name is written, "Life" or "life", makes no
/// difference.
struct EntityField {
    int EntityType{};
    int EntityId{};
    Text FieldName;

    friend bool operator==(const EntityField& one, const EntityField& other) {
        return one.EntityType == other.EntityType && one.EntityId == other.EntityId &&
               EqualsIgnoringCase(one.FieldName, other.FieldName);
    }
};

}  // namespace zarn

template <>
struct std::hash<zarn::EntityKey> {
    std::size_t operator()(const zarn::EntityKey& key) const {
        return std::hash<std::int64_t>()(std::int64_t{key.EntityType} << 32 ^ key.EntityId);
    }
};
template <>
struct std::hash<zarn::EntityField> {
    std::size_t operator()(const zarn::EntityField& field) const {
        return std::hash<zarn::EntityKey>()({field.EntityType, field.EntityId}) * 31 +
               std::hash<std::string>()(zarn::ToLower(field.FieldName));
    }
};

namespace zarn {

/// How much is added to each number.
using FieldDifferences = Map<EntityField, int>;

HV_EXCEPTION(DiffConverterException, HVException, "DiffConverterException");

/// Says what upgrades and equipment change, without changing it. One after the other, "add" raises the
/// difference of its field and "set" replaces it; any other function throws DiffConverterException.
struct DiffConverter {
    static FieldDifferences Convert(const Array<Ref<FunctionDescriptor>>& functionDescriptors);
    static FieldDifferences Convert(std::span<const Ref<UpgradeLevel>> upgradeLevels);
    /// What the item does for one of those that can wear it; any other throws HVKeyNotFoundException.
    static FieldDifferences Convert(const EquipmentLevelType& item, int wearerId);
};

}  // namespace zarn

#pragma once
#include <memory>
#include <vector>

#include "shared/protocol/equipment/EquipmentSets.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

class EntityResolver;

/// Which item fits whom, and where.
class ClientEquipmentUtils {
 public:
    explicit ClientEquipmentUtils(std::shared_ptr<EntityResolver> entityResolver)
        : m_entityResolver(std::move(entityResolver)) {}

    /// Of a unit, a hero, a building or a scroll; others throw ArgumentException.
    static CardTypeEnum GetCardTypeEnumByEntityId(const Entity& entity);
    static bool CanEquipItem(const Entity& entity, const EquipmentLevelType& item);
    /// The slot with an item of the same category; -1 where there is none.
    static int GetSlotWithTheSameCategory(const EquipmentSlots& slots, const EquipmentLevelType& item);
    /// The slot with an item of the same category, or else the first empty one; -1 where there is neither.
    static int FindAvailableSlotForItem(const EquipmentSlots& slots, const EquipmentLevelType& item);

    std::vector<Ref<Entity>> GetPrototypesByItem(const EquipmentLevelType& item) const;

 private:
    const std::shared_ptr<EntityResolver> m_entityResolver;
};

/// Throws HVException for an item that no player can own.
void ThrowIfInvalid(const EquipmentLevelType& item);

}  // namespace zarn

#pragma once
#include <memory>
#include <vector>

#include "shared/wire/records/Record.h"

namespace zarn {

class EntityResolver;
struct EquipmentLevelType;

class ClientEquipmentUtils {
 public:
    explicit ClientEquipmentUtils(std::shared_ptr<EntityResolver> entityResolver)
        : m_entityResolver(std::move(entityResolver)) {}

    /// Everybody who can wear the item.
    std::vector<Ref<Entity>> GetPrototypesByItem(const EquipmentLevelType& item) const;
    /// Throws HVException for an item that no player can own.
    static void ThrowIfInvalid(const EquipmentLevelType& item);

 private:
    const std::shared_ptr<EntityResolver> m_entityResolver;
};

}  // namespace zarn

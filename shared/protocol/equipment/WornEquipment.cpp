#include "shared/protocol/equipment/WornEquipment.h"

#include "core/collections/ListUtils.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn::WornEquipment {

int GetSlotsCount(CardTypeEnum wearers) {
    return wearers == CardTypeEnum::HERO   ? HERO_SLOTS_COUNT
           : wearers == CardTypeEnum::UNIT ? UNIT_SLOTS_COUNT
                                           : 0;
}

CardTypeEnum GetCardTypeEnumByEntityId(const Entity& entity) {
    if (const auto* unit = dynamic_cast<const UnitType*>(&entity))
        return unit->Hero() ? CardTypeEnum::HERO : CardTypeEnum::UNIT;
    if (dynamic_cast<const BuildingType*>(&entity)) return CardTypeEnum::BUILDING;
    if (dynamic_cast<const ScrollType*>(&entity)) return CardTypeEnum::SCROLL;
    throw ArgumentException("Invalid entity!");
}

bool CanEquipItem(const Entity& entity, const EquipmentLevelType& item) {
    return item.Type == GetCardTypeEnumByEntityId(entity) && item.ActionsByTypeId.Contains(entity.Id);
}

int GetSlotWithTheSameCategory(const EquipmentSlots& slots, const EquipmentLevelType& item) {
    return FindIndex(slots,
                     [&](const auto& worn) { return worn && worn->Category->Id == item.Category->Id; });
}

int FindAvailableSlotForItem(const EquipmentSlots& slots, const EquipmentLevelType& item) {
    const int taken = GetSlotWithTheSameCategory(slots, item);
    return taken >= 0 ? taken : slots.IndexOf(nullptr);
}

}  // namespace zarn::WornEquipment

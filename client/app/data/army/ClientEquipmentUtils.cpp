/*
 * Decides which entities may wear an item and which slot it goes into. An item names its wearers
 * by a card type and by the ids that are the keys of ActionsByTypeId, and both are needed to find
 * or match an entity. ThrowIfInvalid stands apart and refuses items that a player cannot have.
 */
#include "client/app/data/army/ClientEquipmentUtils.h"

#include "client/app/data/army/EntityResolver.h"
#include "client/app/utils/EntityUtils.h"
#include "core/collections/ListUtils.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn {

using Utils = ClientEquipmentUtils;

// The class of the entity decides, and only units divide further, into heroes and the rest. A new
// kind of entity needs a line here, or it ends in the exception.
CardTypeEnum Utils::GetCardTypeEnumByEntityId(const Entity& entity) {
    if (const auto* unit = dynamic_cast<const UnitType*>(&entity))
        return unit->Hero() ? CardTypeEnum::HERO : CardTypeEnum::UNIT;
    if (dynamic_cast<const BuildingType*>(&entity)) return CardTypeEnum::BUILDING;
    if (dynamic_cast<const ScrollType*>(&entity)) return CardTypeEnum::SCROLL;
    throw ArgumentException("Invalid entity!");
}

bool Utils::CanEquipItem(const Entity& entity, const EquipmentLevelType& item) {
    // The type is compared as well because the ids belong to that type alone: a building with id 5
    // must not pass for the unit with id 5.
    return item.Type == GetCardTypeEnumByEntityId(entity) && item.ActionsByTypeId.Contains(entity.Id);
}

int Utils::GetSlotWithTheSameCategory(const EquipmentSlots& slots, const EquipmentLevelType& item) {
    return FindIndex(slots, [&](const auto& worn) {
        // Empty slots are null and have no category, so they are skipped.
        return worn && EntityUtils::EntityEquals(worn->Category, item.Category);
    });
}

int Utils::FindAvailableSlotForItem(const EquipmentSlots& slots, const EquipmentLevelType& item) {
    const int taken = GetSlotWithTheSameCategory(slots, item);
    // A worn item of the same category gives up its slot even when another is empty, so a category
    // does not fill two slots.
    return taken >= 0 ? taken : slots.IndexOf(nullptr);
}

std::vector<Ref<Entity>> Utils::GetPrototypesByItem(const EquipmentLevelType& item) const {
    std::vector<Ref<Entity>> wearers;
    // An id that the resolver does not know leaves an empty Ref in the list.
    for (const auto& [id, actions] : item.ActionsByTypeId)
        wearers.push_back(m_entityResolver->GetEntity(EntityUtils::GetEntityTypeByCardType(item.Type), id));
    return wearers;
}

void ThrowIfInvalid(const EquipmentLevelType& item) {
    const ParamsPairList parameters{{CEParamNameS::EquipmentLevelType, item.ToString()},
                                    {CEParamNameI::EquipmentId, item.Id}};
    if (item.Random())
        throw HVException("EquipmentLevelType is random. Player can not have random items!", parameters);
    // Without actions the item names no wearer, and CanEquipItem would refuse it for every entity.
    if (item.ActionsByTypeId.IsEmpty())
        throw HVException("EquipmentLevelType does not contain actions!", parameters);
}

}  // namespace zarn

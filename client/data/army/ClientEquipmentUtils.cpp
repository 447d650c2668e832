/*
 * Turns an item's actions into the entities that can wear it, and refuses items that a player
 * cannot own. The lookup does not run the check itself.
 */
#include "client/data/army/ClientEquipmentUtils.h"

#include "client/app/utils/EntityUtils.h"
#include "client/data/ParamNames.h"
#include "client/data/army/EntityResolver.h"
#include "core/logging/HVException.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn {

std::vector<Ref<Entity>> ClientEquipmentUtils::GetPrototypesByItem(const EquipmentLevelType& item) const {
    std::vector<Ref<Entity>> wearers;
    // The keys are bare entity ids; their type comes from the item's card type and is the same for
    // all of them.
    for (const auto& [id, actions] : item.ActionsByTypeId)
        wearers.push_back(m_entityResolver->GetEntity(EntityUtils::GetEntityTypeByCardType(item.Type), id));
    return wearers;
}

void ClientEquipmentUtils::ThrowIfInvalid(const EquipmentLevelType& item) {
    const ParamsPairList parameters{{CEParamNameS::EquipmentLevelType, item.ToString()},
                                    {CEParamNameI::EquipmentId, item.Id}};
    if (item.Random())
        throw HVException("EquipmentLevelType is random. Player can not have random items!", parameters);
    // Without actions GetPrototypesByItem would give an empty list.
    if (item.ActionsByTypeId.IsEmpty())
        throw HVException("EquipmentLevelType does not contain actions!", parameters);
}

}  // namespace zarn

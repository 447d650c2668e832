/*
 * Answers questions about one entity by joining what the account has reached with the chain of
 * upgrades that exists for that entity. The account's level comes from one model and the chain
 * from another repository, so most level questions first find the reached level in the chain and
 * then step from there. Nothing is stored or changed here. A missing chain or level usually comes
 * back as null, but GetAllUpgradesToCurrentLevel and GetMasterPrototype throw.
 */
#include "client/data/army/ClientUpgradesUtils.h"

#include "client/app/utils/EntityUtils.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/army/PersistentEntitiesLevelModel.h"
#include "client/data/army/PersistentEntityStatesModel.h"
#include "client/texts/Localization.h"
#include "core/collections/ListUtils.h"
#include "core/logging/HVLogger.h"
#include "core/parameters/ParamNames.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/Currency.h"
#include "shared/utils/ParamNames.h"

namespace zarn {

EntityAvailabilityState ClientUpgradesUtils::GetPrototypeAvailabilityState(const Entity& prototype) const {
    return m.States->GetEntityState(prototype);
}

EntityAvailabilityState ClientUpgradesUtils::GetStoredAvailabilityState(const EntityKey& prototype) const {
    return m.States->GetStoredEntityState(prototype);
}

std::optional<int> ClientUpgradesUtils::GetLastAppliedUpgradeLevel(const EntityKey& prototype) const {
    return m.Levels->GetLastAppliedUpgradeLevel(prototype);
}

Ref<UpgradeLevel> ClientUpgradesUtils::GetFirstUpgrade(const EntityKey& prototype) const {
    const Levels* chain = GetUpgradesChainForOwnerId(prototype);
    // Only a missing chain gives null: a chain that exists must hold at least one level.
    return chain ? (*chain)[0] : nullptr;
}

Ref<UpgradeLevel> ClientUpgradesUtils::GetUpgrade(const EntityKey& prototype,
                                                  std::optional<int> level) const {
    const Levels* chain = GetUpgradesChainForOwnerId(prototype);
    if (!chain) return nullptr;
    // The search goes by the Level value and not by the position in the chain; without a match the
    // result is null.
    return GetValueExSafe(*chain, FindIndex(*chain, [&](const auto& one) { return one->Level == level; }),
                          nullptr);
}

Ref<UpgradeLevel> ClientUpgradesUtils::GetNextUpgrade(const EntityKey& prototype) const {
    const std::optional<int> level = GetLastAppliedUpgradeLevel(prototype);
    // An entity without a reached level has its whole chain ahead, so the first entry is its next
    // one.
    return level ? GetNextUpgrade(prototype, *level) : GetFirstUpgrade(prototype);
}

Ref<UpgradeLevel> ClientUpgradesUtils::GetNextUpgrade(const EntityKey& prototype, int level) const {
    const Ref<UpgradeLevel> current = GetUpgrade(prototype, level);
    if (!current) return nullptr;
    // The level found above came from this chain, so the pointer cannot be null here.
    const Levels& chain = *GetUpgradesChainForOwnerId(prototype);
    // After the last entry the index is one past the end, such as 3 in a chain of three, and the
    // fallback gives null.
    return GetValueExSafe(chain, chain.IndexOf(current) + 1, nullptr);
}

Ref<CardType> ClientUpgradesUtils::GetCardTypeByEntity(const EntityKey& prototype) const {
    // The card is read from the first level, so it is found even while the account has no level of
    // the entity.
    const Ref<UpgradeLevel> first = GetFirstUpgrade(prototype);
    return first ? first->Card : nullptr;
}

auto ClientUpgradesUtils::GetAllUpgradesToCurrentLevel(const EntityKey& prototype) const -> Levels {
    const std::optional<int> level = GetLastAppliedUpgradeLevel(prototype);
    // GetAllUpgradesToLevel also accepts an empty level, so the missing one has to be caught
    // before the call.
    if (!level) throw InvalidOperationException("The entity has no applied level");
    return GetAllUpgradesToLevel(prototype, level);
}

// ScrollXp is the total at which a level begins, so both results are differences from the current
// one. With 70 in all, the current level at 50 and the next at 120, this gives 20 gained of a span
// of 70.
auto ClientUpgradesUtils::GetScrollExperience(const ScrollType& scroll) const -> Experience {
    const int all = m.Scrolls->ScrollsExperience().GetOr(scroll.Id, 0);
    const Ref<UpgradeLevel> current = GetUpgrade(scroll, GetLastAppliedUpgradeLevel(scroll));
    // No level means no threshold to subtract. A scroll without experience gives {0, 0}, so
    // whoever divides by the span must allow for zero.
    if (!current) return {all, all};
    const int gained = all - current->ScrollXp;
    const Ref<UpgradeLevel> next = GetNextUpgrade(scroll);
    return {gained, next ? next->ScrollXp - current->ScrollXp : gained};
}

std::pair<std::string, std::string> ClientUpgradesUtils::GetPrototypeNameAndDescription(
    const Entity& prototype) const {
    Localization& texts = Localization::Instance();
    if (const auto* unit = dynamic_cast<const UnitType*>(&prototype))
        return {texts.GetString(unit->Name), texts.GetString(unit->Description)};
    if (const auto* building = dynamic_cast<const BuildingType*>(&prototype))
        return {texts.GetString(building->Name), texts.GetString(building->Description)};
    // Scroll texts are parsed while units and buildings use GetString, so this branch cannot be
    // merged with those above.
    if (const auto* scroll = dynamic_cast<const ScrollType*>(&prototype))
        return {texts.ParseLocalizationString(scroll->Name), texts.ParseLocalizationString(scroll->Desc)};
    HVLogger::Error("GetPrototypeNameAndDescription: Invalid prototype!",
                    {{CEParamNameS::Entity, prototype.ToString()}});
    return {"Invalid prototype", "Prototype description"};
}

Text ClientUpgradesUtils::GetSpriteName(const Entity& prototype) const {
    if (const auto* unit = dynamic_cast<const UnitType*>(&prototype))
        return GUIUtils::ModelNameToSpriteName(unit->ModelName);
    if (const auto* building = dynamic_cast<const BuildingType*>(&prototype))
        return GUIUtils::ModelNameToSpriteName(building->ModelName);
    if (const auto* scroll = dynamic_cast<const ScrollType*>(&prototype)) return scroll->Icon;
    HVLogger::Error("Invalid prototype!");
    return nullptr;
}

Ref<Entity> ClientUpgradesUtils::GetMasterPrototype(const Ref<Entity>& prototype) const {
    // The map leads from master to puppet, so the master is the key found by its value. It holds
    // bare unit ids, and without the type check a building or scroll with the same number would
    // match.
    const int* master = prototype->EntityType() == UnitType::Record.Id
                            ? m.Upgrades->MastersAndPuppets().TryGetKey(prototype->Id)
                            : nullptr;
    if (!master) return prototype;
    if (const Ref<Entity> found = GetPrototypeById(UnitType::Record.Id, *master)) return found;
    // A master that is listed but cannot be resolved is an error here, whereas GetSlavePrototype
    // passes on the null.
    const HVException failure("Prototype must be not null", {{CEParamNameS::MethodName, "GetMasterPrototype"},
                                                             {CEParamNameS::Class, "ClientUpgradesUtils"}});
    HVLogger::Exception(failure);
    throw failure;
}

Ref<Entity> ClientUpgradesUtils::GetSlavePrototype(const EntityKey& prototype) const {
    if (prototype.EntityType != UnitType::Record.Id) return nullptr;
    // Here the id is the key: with the pair 5 to 9, unit 5 gives 9, and unit 9 gives null unless
    // it is a master too.
    const int* puppet = m.Upgrades->MastersAndPuppets().TryGetValue(prototype.EntityId);
    return puppet ? GetPrototypeById(UnitType::Record.Id, *puppet) : nullptr;
}

Ref<Entity> ClientUpgradesUtils::GetRelatedPrototype(const EntityKey& prototype) const {
    if (const Ref<Entity> puppet = GetSlavePrototype(prototype)) return puppet;
    // The null from above may also mean that this is no unit, so the type is checked again before
    // the ids are compared.
    if (prototype.EntityType != UnitType::Record.Id) return nullptr;
    const int* master = m.Upgrades->MastersAndPuppets().TryGetKey(prototype.EntityId);
    return master ? GetPrototypeById(UnitType::Record.Id, *master) : nullptr;
}

Ref<Entity> ClientUpgradesUtils::GetPrototypeById(int entityType, int entityId) const {
    return m.Resolver->GetEntity(entityType, entityId);
}

Ref<Entity> ClientUpgradesUtils::GetEntityByCard(const CardType& card) const {
    // Cards without a definite entity must leave before GetPrototypeById, which would log them as
    // unknown.
    const int type = EntityUtils::GetEntityTypeByCardType(card.Type);
    // -2, -1 and 0 stand for a random one.
    if (type == EntityUtils::NULL_ID || (card.EntityId >= -2 && card.EntityId <= 0)) return nullptr;
    return GetPrototypeById(type, card.EntityId);
}

}  // namespace zarn

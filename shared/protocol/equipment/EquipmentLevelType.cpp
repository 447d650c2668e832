#include "shared/protocol/equipment/EquipmentLevelType.h"

#include "shared/protocol/economy/FunctionDescriptor.h"

namespace zarn {

RECORD(EquipmentCategory, Equipment, "com.holmvik.zarn.entities.equipment", 173,
       {
           FIELD(2, Name),
           FIELD(3, Type),
           TEXT("EquipmentLevelCategory{type=<Type>, name=<Name>} <Entity>"),
       })

RECORD(EquipmentActions, Equipment, "com.holmvik.zarn.entities.equipment", 172,
       {
           FIELD(1, Actions),
           FIELD(2, EquipmentId),
           FIELD(4, SetId),
           FIELD(5, TypeId),
           TEXT("EquipmentActions{equipmentId=<EquipmentId>, typeId=<TypeId>, setId=<SetId>, "
                "actions=<Actions>} <Entity>"),
       })

RECORD(EquipmentLevelType, Equipment, "com.holmvik.zarn.entities.equipment", 170,
       {
           FIELD(1, ActionsByTypeId),
           FIELD(2, Category),
           FIELD(3, Hint),
           FIELD(4, Icon),
           FIELD(6, Level),
           FIELD(7, Name),
           FIELD(8, Rarity),
           FIELD(9, SellCost),
           FIELD(10, Type),
           FIELD(11, UpgradeCost),
           FIELD(12, UpgradeRequirement),
           FIELD(13, Desc),
           FIELD(14, ItemName),
           FIELD(15, RefundPrice),
           TEXT("EquipmentLevelType{type=<Type>, category=<Category>, rarity=<Rarity>, "
                "level=<Level>, actionsByTypeId=<ActionsByTypeId>, upgradeCost=<UpgradeCost>, "
                "upgradeRequirement=<UpgradeRequirement>, sellCost=<SellCost>, "
                "refundPrice=<RefundPrice>, name=<Name>, hint=<Hint>, itemName='<ItemName>', "
                "desc='<Desc>', icon='<Icon>'} <Entity>"),
       })

RECORD(EquipmentLevelSet, Equipment, "com.holmvik.zarn.entities.equipment", 171,
       {
           FIELD(1, Actions),
           FIELD(3, Level),
           FIELD(4, Name),
           FIELD(5, SetId),
           FIELD(6, ItemName),
           TEXT("EquipmentLevelSet{setId=<SetId>, level=<Level>, actions=<Actions>, name=<Name>, "
                "itemName='<ItemName>'} <Entity>"),
       })

RECORD(EquipmentFieldValue, Equipment, "com.holmvik.zarn.entities.equipment", 7002,
       {
           FIELD(1, EntityId),
           FIELD(2, FieldName),
           FIELD(3, TemplateId),
           FIELD(4, EntityType),
           FIELD(5, Id),
           TEXT("EquipmentFieldValue{id=<Id>, fieldName='<FieldName>', entityId=<EntityId>, "
                "entityType=<EntityType>, templateId=<TemplateId>}"),
       })

RECORD(TemplateByFieldName, Equipment, "com.holmvik.zarn.entities.equipment", 7003,
       {
           FIELD(3, FieldName),
           FIELD(4, TemplateId),
           FIELD(5, Id),
           FIELD(6, Entity),
           FIELD(7, Arguments),
           FIELD(8, EntityType),
           TEXT("TemplateByFieldName{fieldName='<FieldName>', templateId=<TemplateId>, id=<Id>, "
                "entity=<Entity>, entityType=<EntityType>, arguments=<Arguments:count>}"),
       })

}  // namespace zarn

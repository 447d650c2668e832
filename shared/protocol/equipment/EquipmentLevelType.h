#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

// Equipment that units, buildings, heroes and scrolls wear between battles.

namespace zarn {

struct FunctionDescriptor;

/// A wearer has one place for each category.
struct EquipmentCategory : Entity {
    RECORD_CLASS(EquipmentCategory)
    CONSTANTS(ID_RANDOM_LIGHT = 1001, ID_RANDOM_DARK = 1002)
    static constexpr int RANDOM = 9;  // what Type is for equipment that is still to be drawn

    int Type{};
    int Name{};  // id of a text
};

/// What a piece of equipment changes for one wearer.
struct EquipmentActions : Entity {
    RECORD_CLASS(EquipmentActions)
    int EquipmentId{};
    int TypeId{};  // the wearer
    int SetId{};   // the set that the piece belongs to there
    Array<Ref<FunctionDescriptor>> Actions;
};

/// A piece of equipment at one of its levels.
struct EquipmentLevelType : Entity {
    RECORD_CLASS(EquipmentLevelType)
    CardTypeEnum Type{};  // of its wearers
    Ref<EquipmentCategory> Category;
    RarityEnum Rarity{};
    int Level{};                                      // from 1
    Map<int, Ref<EquipmentActions>> ActionsByTypeId;  // by the wearer's id

    int UpgradeCost{};         // soft currency
    int UpgradeRequirement{};  // the id of the level below
    int SellCost{};            // soft currency that the player gets
    int RefundPrice{};

    int Name{};  // id of a text, like Hint
    int Hint{};
    Text ItemName;
    Text Desc;
    Text Icon;

    /// Whether it stands for equipment that is still to be drawn.
    bool Random() const { return Category && Category->Type == EquipmentCategory::RANDOM; }
};

/// The bonus for wearing several pieces of one set.
struct EquipmentLevelSet : Entity {
    RECORD_CLASS(EquipmentLevelSet)
    int SetId{};
    int Level{};
    Array<Ref<FunctionDescriptor>> Actions;
    int Name{};  // id of a text
    Text ItemName;
};

/// A field of an entity and the template that shows it.
struct EquipmentFieldValue : IObject {
    RECORD_CLASS(EquipmentFieldValue)
    int Id{};
    Text FieldName;
    int EntityId{};
    int EntityType{};
    int TemplateId{};
};

struct TemplateByFieldName : IObject {
    RECORD_CLASS(TemplateByFieldName)
    int Id{};
    Text FieldName;
    int TemplateId{};
    Ref<zarn::Entity> Entity;
    int EntityType{};
    Array<Text> Arguments;
};

}  // namespace zarn

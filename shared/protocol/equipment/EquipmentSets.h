#pragma once
#include "shared/protocol/economy/DiffConverter.h"
#include "shared/protocol/equipment/WornEquipment.h"

namespace zarn {

struct EquipmentLevelSet;

/// The levels of each set, the lowest first, by the id of the set.
using EquipmentSetLevels = Map<int, List<Ref<EquipmentLevelSet>>>;

/// How far a wearer has the set of one of its items.
struct EntitySetInfoByItem {
    List<Ref<EquipmentLevelSet>> SetLevels;
    Ref<EquipmentLevelSet> CurrentLevelSet;  // that the lowest of the worn pieces reaches; at least the first
    int EquippedCount{};
    int NeedToEquip{};

    bool IsComplete() const { return EquippedCount >= NeedToEquip; }
};

/// The sets that a wearer has pieces of.
struct EntitySetInfo {
    Map<int, EntitySetInfoByItem> SetInfosByItems{Present};  // by the id of the worn item
    Map<int, EquipmentSlots> EquippedItemsBySet{Present};  // by the id of the set, in the order of the slots
};

// An item can belong to another set on each wearer. A set is complete when it fills all slots, and gives
// nothing before.

namespace EquipmentSets {

EquipmentSetLevels GetLevels(std::span<const Ref<EquipmentLevelSet>> all);
/// Throws HVKeyNotFoundException for an item that the wearer cannot have.
Map<int, EquipmentSlots> GetEquippedItemsBySetId(int wearerId, const EquipmentSlots& slots);
/// Throws for items and sets that the rules do not know.
EntitySetInfo GetSetInfo(int wearerId, const EquipmentSlots& slots, const EquipmentSetLevels& sets);
/// The bonus of all levels that are reached. Where two levels change the same number, the lower one counts.
FieldDifferences GetBonus(const EntitySetInfoByItem& set);

}  // namespace EquipmentSets
}  // namespace zarn

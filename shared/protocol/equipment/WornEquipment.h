#pragma once
#include "shared/wire/records/Record.h"
#include "shared/wire/types/CommonEnums.h"

namespace zarn {

struct EquipmentLevelType;

/// What somebody wears: a place for each slot; an empty one has none.
using EquipmentSlots = List<Ref<EquipmentLevelType>>;

/// Which item fits whom, and where. The client offers what the server then allows.
namespace WornEquipment {

inline constexpr int HERO_SLOTS_COUNT = 4;
inline constexpr int UNIT_SLOTS_COUNT = 3;
/// Buildings and scrolls have none.
int GetSlotsCount(CardTypeEnum wearers);

/// Of a unit, a hero, a building or a scroll; others throw ArgumentException.
CardTypeEnum GetCardTypeEnumByEntityId(const Entity& entity);
bool CanEquipItem(const Entity& entity, const EquipmentLevelType& item);
/// The slot with an item of the same category; -1 where there is none.
int GetSlotWithTheSameCategory(const EquipmentSlots& slots, const EquipmentLevelType& item);
/// The slot with an item of the same category, or else the first empty one; -1 where there is neither.
int FindAvailableSlotForItem(const EquipmentSlots& slots, const EquipmentLevelType& item);

}  // namespace WornEquipment
}  // namespace zarn

#include "shared/protocol/equipment/EquipmentSets.h"

#include <ranges>

#include "core/collections/DictionaryUtils.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn::EquipmentSets {
namespace {

EntitySetInfoByItem GetProgress(const EquipmentSlots& worn, const List<Ref<EquipmentLevelSet>>& levels) {
    const int lowest =
        std::ranges::min(worn | std::views::transform([](const auto& item) { return item->Level; }));
    EntitySetInfoByItem progress{
        .SetLevels = levels, .CurrentLevelSet = levels[0], .EquippedCount = worn.Count()};
    for (const Ref<EquipmentLevelSet>& level : levels) {
        if (level->Level <= lowest) progress.CurrentLevelSet = level;
    }
    return progress;
}

}  // namespace

EquipmentSetLevels GetLevels(std::span<const Ref<EquipmentLevelSet>> all) {
    EquipmentSetLevels sets{Present};
    for (const Ref<EquipmentLevelSet>& level : all)
        DictionaryUtils::AddToInnerList(sets, level->SetId, level);
    for (auto [id, levels] : sets) {
        std::ranges::stable_sort(std::span(levels.data(), levels.Count()), {},
                                 [](const auto& level) { return level->Level; });
    }
    return sets;
}

Map<int, EquipmentSlots> GetEquippedItemsBySetId(int wearerId, const EquipmentSlots& slots) {
    Map<int, EquipmentSlots> items{Present};
    for (const Ref<EquipmentLevelType>& item : slots) {
        if (item)
            DictionaryUtils::AddToInnerList(items, GetValueEx(item->ActionsByTypeId, wearerId)->SetId, item);
    }
    return items;
}

EntitySetInfo GetSetInfo(int wearerId, const EquipmentSlots& slots, const EquipmentSetLevels& sets) {
    EntitySetInfo info{.EquippedItemsBySet = GetEquippedItemsBySetId(wearerId, slots)};
    for (const auto& [setId, worn] : info.EquippedItemsBySet) {
        EntitySetInfoByItem progress = GetProgress(worn, GetValueEx(sets, setId));
        progress.NeedToEquip = slots.Count();
        for (const Ref<EquipmentLevelType>& item : worn) info.SetInfosByItems.Add(item->Id, progress);
    }
    return info;
}

FieldDifferences GetBonus(const EntitySetInfoByItem& set) {
    FieldDifferences bonus{Present};
    if (!set.IsComplete()) return bonus;
    for (const Ref<EquipmentLevelSet>& level : set.SetLevels) {
        if (level->Level > set.CurrentLevelSet->Level) continue;
        for (const auto& [field, difference] : DiffConverter::Convert(level->Actions)) {
            if (!bonus.Contains(field)) bonus.Add(field, difference);
        }
    }
    return bonus;
}

}  // namespace zarn::EquipmentSets

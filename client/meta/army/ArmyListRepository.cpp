/*
 * Sorts the game's improvable entities into lists by faction and group, and keeps each list in
 * display order. Once the upgrades and feature toggles are ready, the lists are built, filtered
 * and sorted, and only then does the repository report itself ready. Afterwards callers sort a
 * list again when they need it fresh, read it with Of, or step through it with
 * GetNextScrolledPrototype.
 */
#include "client/meta/army/ArmyListRepository.h"

#include "client/app/config/FeatureToggles.h"
#include "client/app/sources/UpgradesDataSource.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "core/tasks/SafeInvoke.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/Fraction.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"

namespace zarn::army {
namespace {

int GetOrder(const Entity& prototype) {
    if (const auto* unit = dynamic_cast<const UnitType*>(&prototype)) return unit->Order;
    if (const auto* building = dynamic_cast<const BuildingType*>(&prototype)) return building->Order;
    // The cast to a reference throws std::bad_cast for anything but a scroll, so no other kind
    // gets a made-up order.
    return dynamic_cast<const ScrollType&>(prototype).Order;
}

}  // namespace

void ArmyListRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m.Improvable, m.Features);
}

void ArmyListRepository::OnDataReady() {
    Army empty;
    // Each faction has all four groups from the start, so a group that stays empty can still be
    // looked up.
    for (const ArmyItemType group : kArmyGroups) empty.Add(group, Prototypes(Present));
    Map<FactionEnum, Army> lists{{FactionEnum::LIGHT, empty}, {FactionEnum::DARK, empty}};
    AddAll(lists, m.Upgrades->UpgradeUnits());
    AddAll(lists, m.Upgrades->UpgradeBuildings());
    AddAll(lists, m.Upgrades->UpgradeScrolls());
    // The lists are put in place as a whole, so an exception while adding leaves the former ones
    // as they were.
    m_lists = std::move(lists);
    for (const auto& [faction, army] : m_lists) {
        for (const auto& [group, _] : army) SortItems(faction, group);
    }
    SetDataReady();
}

void ArmyListRepository::AddAll(Map<FactionEnum, Army>& lists, const auto& upgrades) const {
    for (const auto& [owner, _] : upgrades) {
        // An entity must pass all three tests: it is available in the game, its feature is
        // enabled, and it has upgrades.
        if (owner->AvailableEnum == EntityAvailableEnum::NOT_AVAILABLE_AT_ALL ||
            !m.Features->IsFeatureEnabled(static_cast<CommonFeature>(owner->FeatureToggle)) ||
            !m.Improvable->EntityHasUpgrades(*owner))
            continue;
        const auto [faction, group] = GetArmyItemType(*owner);
        if (group != ArmyItemType::Scroll) {
            // Whatever is not LIGHT goes to the dark army, NONE included, as there are only two
            // lists.
            lists[faction == FactionEnum::LIGHT ? FactionEnum::LIGHT : FactionEnum::DARK][group].Add(owner);
            continue;
        }
        // With the toggle off, a DARK scroll enters both armies; with it on, only the dark one.
        const bool isForOne = m.Features->IsFeatureEnabled(CommonFeature::FACTION_DIVIDED_SCROLLS);
        for (auto&& [side, army] : lists) {
            if (!isForOne || side == faction) army[group].Add(owner);
        }
    }
}

void ArmyListRepository::SortItems(FactionEnum faction, ArmyItemType group) {
    HVSafeInvoke([&] {
        std::vector<std::tuple<int, int, Ref<Prototype>>> order;
        Prototypes& items = m_lists[faction][group];
        for (const Ref<Prototype>& item : items) {
            const EntityAvailabilityState state = m.Utils->GetPrototypeAvailabilityState(*item);
            // The negated state puts higher states first, and the order number decides among
            // equals. State 2 with order 5 gives (-2, 5) and comes before state 1 with order 1,
            // which gives (-1, 1). The list is written only after all keys are known, so a failed
            // lookup leaves it unchanged.
            order.emplace_back(-static_cast<int>(state), GetOrder(*item), item);
        }
        std::ranges::stable_sort(
            order, {}, [](const auto& item) { return std::pair(std::get<0>(item), std::get<1>(item)); });
        for (int place = 0; auto& [state, number, item] : order) items[place++] = std::move(item);
    });
}

Ref<Prototype> ArmyListRepository::GetNextScrolledPrototype(FactionEnum faction,
                                                            const Ref<Prototype>& prototype,
                                                            int direction) const {
    HVLogger::Assert(direction == 1 || direction == -1);
    const Prototypes& items = Of(faction, GetArmyItemType(*prototype).second);
    const auto found = std::ranges::find(items, prototype);
    HVLogger::Assert(found != items.end());
    const int count = items.Count(), start = static_cast<int>(found - items.begin());
    for (int step = 1; step < count; ++step) {
        // Adding count keeps the index from going negative. In a list of 5, going back from place
        // 0 gives (0 - 1 + 5) % 5 = 4. Steps stop at count - 1, so the search never comes back to
        // its start.
        const Ref<Prototype>& next = items[(start + direction * step + count) % count];
        if (m.Utils->IsEntityNotBlocked(*next)) return next;
    }
    return prototype;
}

std::pair<FactionEnum, ArmyItemType> ArmyListRepository::GetArmyItemType(const Entity& prototype) {
    if (const auto* unit = dynamic_cast<const UnitType*>(&prototype))
        return {unit->Fraction->Type(), unit->Hero() ? ArmyItemType::Hero : ArmyItemType::Unit};
    if (const auto* building = dynamic_cast<const BuildingType*>(&prototype))
        return {building->Fraction->Type(), ArmyItemType::Building};
    if (const auto* scroll = dynamic_cast<const ScrollType*>(&prototype))
        return {scroll->Faction, ArmyItemType::Scroll};
    throw ArgumentOutOfRangeException("prototype");
}

}  // namespace zarn::army

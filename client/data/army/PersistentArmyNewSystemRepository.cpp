/*
 * Tracks which parts of the army the player has not seen yet, and derives from them the prototypes
 * that show a mark and one flag for the whole army. Each kind of news has its own collection; Mark
 * and UnmarkUnlessNew keep the derived set in step, and a prototype leaves it only when no
 * collection gives a reason to stay. The model is rebuilt from the account when the sources are
 * ready. After that, items follow the events of the equipment data, and other news arrives through
 * the public methods.
 */
#include "client/data/army/PersistentArmyNewSystemRepository.h"

#include "client/app/sources/SessionDataSources.h"
#include "client/app/utils/EntityUtils.h"
#include "client/data/army/ClientEquipmentUtils.h"
#include "client/data/army/ClientUpgradesUtils.h"
#include "client/data/army/EntityResolver.h"
#include "client/data/army/PersistentAccountScrollsRepository.h"
#include "client/data/shop/FeaturePacksRepository.h"
#include "core/reactive/HVReactiveExtensions.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/BuildingType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/account/Account.h"
#include "shared/protocol/account/AccountArmy.h"

namespace zarn {

PersistentArmyNewSystemRepository::PersistentArmyNewSystemRepository(Needs needs)
    : IAsyncDataSource({.OnPostReset = [this] { m_equipmentNews.End(); }}), m(std::move(needs)) {}

void PersistentArmyNewSystemRepository::Initialize() {
    SubscribeToAllDataReady([this] { OnDataReady(); }, Cts.Token(), m.Equipment, m.Account, m.Scrolls,
                            m.Entities);
    // The packs decide whether the dark army counts, so the flag is computed again when they
    // arrive. The model itself does not wait for them.
    SubscribeToAllDataReady([this] { UpdateHasArmySomethingNew(); }, Cts.Token(), m.Packs);
}

void PersistentArmyNewSystemRepository::OnDataReady() {
    Clear();
    try {
        ConstructNewModel(*m.Account->Account());
    } catch (...) {
        // A half-built model would have counts that do not match its marks, so a failure leaves it
        // empty. The source still becomes ready.
        Clear();
        HVLogger::Exception(
            "PersistentArmyNewSystemRepository.OnDataReady::Exception during "
            "PersistentArmyNewSystemRepository construction",
            std::current_exception());
    }
    // Subscribed after the build, with the earlier subscriptions already ended by Clear, so a
    // rebuild does not handle an event twice.
    m_equipmentNews.BeginAnew({Cts.Token()});
    // An item that leaves the storage can no longer be looked at, so its news ends too.
    m_equipmentNews += m.Equipment->EquipmentStorage().ObserveRemove().Subscribe(
        [this](const auto& removed) { MarkItemAsOld(removed.Key); });
    m_equipmentNews +=
        m.Equipment->OnNewItemAdded.Subscribe(this, &PersistentArmyNewSystemRepository::AddItem);
    SetDataReady();
}

void PersistentArmyNewSystemRepository::ConstructNewModel(const Account& account) {
    for (const Ref<UnitType>& unit : account.Units->NewUnits) AddEntity(unit);
    for (const Ref<ScrollType>& scroll : account.Scrolls->NewScroll) AddEntity(scroll);
    for (const Ref<BuildingLevelType>& level : account.Buildings->NewBuildings) AddLevel(level);
    for (const Ref<UnitType>& unit : account.Units->NewUnits) {
        // The related prototype of a new unit counts as new as well, where there is one.
        if (const Ref<Entity> related = m.UpgradesUtils->GetRelatedPrototype(*unit)) AddEntity(related);
    }
    for (const Item& item : account.Equipment->NewEquipments) AddItem(item);
    // Added without Mark, so such a preview puts no mark on its type, yet it keeps an existing one
    // alive in UnmarkUnlessNew.
    for (const Ref<UnitType>& unit : account.Units->NewPreviewUnits) m_newPreviewUnits.Add(unit);
}

void PersistentArmyNewSystemRepository::Clear() {
    m_equipmentNews.End();
    m_newEquipment.Clear();
    m_newBuildingLevels.Clear();
    m_newLevelsCountByBuildings.Clear();
    m_newItemsCountByPrototypes.Clear();
    m_newUnitsScrollsAndBuildings.Clear();
    m_newPreviewUnits.Clear();
    m_prototypesWithSomethingNew.Clear();
    m_hasArmySomethingNew = false;
}

void PersistentArmyNewSystemRepository::AddNewPrototype(const Entity& prototype) {
    // Works on the session's own record. An unknown one comes back as null, fails the casts below
    // and is passed over.
    const Ref<Entity> entity = m.Resolver->GetEntity(prototype.EntityType(), prototype.Id);
    if (const auto level = boost::dynamic_pointer_cast<BuildingLevelType>(entity)) return AddLevel(level);
    if (dynamic_cast<UnitType*>(entity.get()) || dynamic_cast<ScrollType*>(entity.get())) AddEntity(entity);
}

void PersistentArmyNewSystemRepository::AddNewPreviewUnit(const Entity& prototype) {
    const Ref<Entity> unit = m.Resolver->GetEntity(prototype.EntityType(), prototype.Id);
    if (!unit) return;
    m_newPreviewUnits.Add(unit);
    Mark(unit);
}

void PersistentArmyNewSystemRepository::AddItem(const Item& item) {
    // Counting an item twice would leave its wearers with a number that a single removal cannot
    // bring back to zero.
    if (m_newEquipment.Contains(item)) return;
    m_newEquipment.Add(item);
    for (const Ref<Entity>& wearer : m.EquipmentUtils->GetPrototypesByItem(*item)) {
        DictionaryUtils::IncrementSafe(m_newItemsCountByPrototypes, wearer);
        Mark(wearer);
    }
}

void PersistentArmyNewSystemRepository::MarkItemAsOld(const Item& equipment) {
    // Removals are also reported for items seen long ago; without this return they would lower the
    // counts of other items. A wearer with two new items goes from 2 to 1 and stays marked, and
    // the second removal deletes the entry.
    if (!m_newEquipment.Remove(equipment)) return;
    for (const Ref<Entity>& wearer : m.EquipmentUtils->GetPrototypesByItem(*equipment)) {
        DictionaryUtils::DecrementAndDeleteIfLessThanOne(m_newItemsCountByPrototypes, wearer);
        UnmarkUnlessNew(wearer);
    }
}

void PersistentArmyNewSystemRepository::AddLevel(const Ref<BuildingLevelType>& level) {
    const Ref<BuildingType> building = m.Entities->BuildingsByBuildingLevelsDictionary()[level];
    m_newBuildingLevels.Add(level);
    DictionaryUtils::IncrementSafe(m_newLevelsCountByBuildings, building);
    // Puts the building itself among the new things, which is what keeps its mark.
    AddEntity(building);
}

void PersistentArmyNewSystemRepository::MarkBuildingLevelTypeAsOld(const Ref<BuildingLevelType>& level) {
    if (!m_newBuildingLevels.Remove(level)) return;
    const Ref<BuildingType> building = m.Entities->BuildingsByBuildingLevelsDictionary()[level];
    DictionaryUtils::DecrementAndDeleteIfLessThanOne(m_newLevelsCountByBuildings, building);
    // With two new levels, looking at the first leaves a count of 1 and the building stays new;
    // the second deletes the entry and lets the building go.
    if (!m_newLevelsCountByBuildings.Contains(building)) MarkUnitOrScrollAsOld(building);
}

void PersistentArmyNewSystemRepository::AddEntity(const Ref<Entity>& entity) {
    AddIfNotContains(m_newUnitsScrollsAndBuildings, entity);
    Mark(entity);
}

void PersistentArmyNewSystemRepository::MarkUnitOrScrollAsOld(const Ref<Entity>& prototype) {
    // Something that was not new changes nothing, so repeated calls do no harm.
    if (m_newUnitsScrollsAndBuildings.Remove(prototype)) UnmarkUnlessNew(prototype);
}

void PersistentArmyNewSystemRepository::MarkPreviewUnitAsOld(const Ref<Entity>& prototype) {
    if (m_newPreviewUnits.Remove(prototype)) UnmarkUnlessNew(prototype);
}

void PersistentArmyNewSystemRepository::Mark(const Ref<Entity>& entity) {
    AddIfNotContains(m_prototypesWithSomethingNew, entity);
    UpdateHasArmySomethingNew();
}

void PersistentArmyNewSystemRepository::UnmarkUnlessNew(const Ref<Entity>& entity) {
    // Any one of these reasons keeps the mark. Building levels need no test of their own, since a
    // building with a new level is in the first collection.
    if (m_newUnitsScrollsAndBuildings.Contains(entity) || m_newItemsCountByPrototypes.Contains(entity) ||
        m_newPreviewUnits.Contains(entity)) {
        return;
    }
    m_prototypesWithSomethingNew.Remove(entity);
    UpdateHasArmySomethingNew();
}

void PersistentArmyNewSystemRepository::UpdateHasArmySomethingNew() {
    // Computed over the whole set, because a mark alone is not enough: if only dark units are
    // marked and the faction cannot be changed yet, the flag is false.
    m_hasArmySomethingNew =
        std::ranges::any_of(m_prototypesWithSomethingNew.Items(),
                            [this](const Ref<Entity>& entity) { return CanBeLookedAt(*entity); });
}

bool PersistentArmyNewSystemRepository::CanBeLookedAt(const Entity& prototype) const {
    // Casting to a reference throws std::bad_cast for an entity that is not a Prototype, so only
    // prototypes may be marked. Light and factionless ones pass at once; for dark ones readiness
    // is tested first, so the packs are not asked before they have loaded.
    return EntityUtils::GetFactionByPrototype(dynamic_cast<const Prototype&>(prototype)) !=
               FactionEnum::DARK ||
           (m.Packs->IsReady() && m.Packs->IsFeaturePackEnabled(FeaturePackEffectEnum::ChangeFaction));
}

}  // namespace zarn

#pragma once
#include "client/data/army/PersistentEquipmentData.h"
#include "core/tasks/Period.h"
#include "platform/reactive/ReactiveCollection.h"

namespace zarn {

struct Account;
class ClientEquipmentUtils;
class ClientUpgradesUtils;
class EntityResolver;
class PersistentAccountScrollsRepository;
class PersistentFeaturePacksRepository;

/// What the player has not looked at yet in the army: single things, and the types that show a mark for them.
/// The screens tell the server by themselves.
class PersistentArmyNewSystemRepository : public IAsyncDataSource,
                                          public IInitializable,
                                          public DisposableWithCts {
 public:
    using Item = Ref<EquipmentLevelType>;

    struct Needs {
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<BattleDictionaryDataSource> Entities;
        std::shared_ptr<PersistentAccountScrollsRepository> Scrolls;
        std::shared_ptr<EntityResolver> Resolver;
        std::shared_ptr<ClientEquipmentUtils> EquipmentUtils;
        std::shared_ptr<ClientUpgradesUtils> UpgradesUtils;
        std::shared_ptr<PersistentFeaturePacksRepository> Packs;
    };

    explicit PersistentArmyNewSystemRepository(Needs needs);

    void Initialize() override;

    // For reading and observing only.

    auto& NewEquipment() { return m_newEquipment; }
    auto& NewBuildingLevels() { return m_newBuildingLevels; }
    auto& NewLevelsCountByBuildings() { return m_newLevelsCountByBuildings; }
    /// How many of the new items fit each unit or hero.
    auto& NewItemsCountByPrototypes() { return m_newItemsCountByPrototypes; }
    /// A building is new while one of its levels is.
    auto& NewUnitsScrollsAndBuildings() { return m_newUnitsScrollsAndBuildings; }
    auto& NewPreviewUnits() { return m_newPreviewUnits; }
    /// All of the above, but for the previews that were new before this session.
    auto& PrototypesWithSomethingNew() { return m_prototypesWithSomethingNew; }
    /// That the player can look at now.
    IReadOnlyReactiveProperty<bool>& HasArmySomethingNew() const { return m_hasArmySomethingNew; }
    /// The army of the dark is filled long before the player may switch to it.
    bool CanBeLookedAt(const Entity& prototype) const;

    /// A unit, a scroll or the level of a building; anything else is passed over.
    void AddNewPrototype(const Entity& prototype);
    void AddNewPreviewUnit(const Entity& prototype);

    void MarkItemAsOld(const Item& equipment);
    void MarkUnitOrScrollAsOld(const Ref<Entity>& prototype);
    void MarkPreviewUnitAsOld(const Ref<Entity>& prototype);
    void MarkBuildingLevelTypeAsOld(const Ref<BuildingLevelType>& level);

 private:
    void OnDataReady();
    void ConstructNewModel(const Account& account);
    void Clear();

    void AddItem(const Item& item);
    void AddLevel(const Ref<BuildingLevelType>& level);
    void AddEntity(const Ref<Entity>& entity);
    void Mark(const Ref<Entity>& entity);
    void UnmarkUnlessNew(const Ref<Entity>& entity);
    void UpdateHasArmySomethingNew();

    const Needs m;
    ReactiveCollection<Item> m_newEquipment;
    ReactiveCollection<Ref<BuildingLevelType>> m_newBuildingLevels;
    ReactiveDictionary<Ref<BuildingType>, int> m_newLevelsCountByBuildings;
    ReactiveDictionary<Ref<Entity>, int> m_newItemsCountByPrototypes;
    ReactiveCollection<Ref<Entity>> m_newUnitsScrollsAndBuildings, m_newPreviewUnits,
        m_prototypesWithSomethingNew;
    ReactiveProperty<bool> m_hasArmySomethingNew;
    Period m_equipmentNews;
};

}  // namespace zarn

#pragma once
#include <optional>

#include "client/data/army/PersistentEquipmentData.h"

namespace zarn {

struct AccountEquipment;
class EntityResolver;
class PersistentEntitiesLevelModel;
class PersistentEntityStatesModel;
class PersistentEquipmentSetsData;
class PersistentUpgradesRepository;

/// The levels of an entity could not be applied.
class FunctionsApplierException : public HVException {
 public:
    TYPE_NAME("FunctionsApplierException")
    FunctionsApplierException(const std::string& message, ParamsPairList parameters,
                              std::vector<std::exception_ptr> innerExceptions)
        : HVException(message, std::move(parameters)), InnerExceptions(std::move(innerExceptions)) {}

    const std::vector<std::exception_ptr> InnerExceptions;
};

struct UpgradeChangedData {
    Ref<zarn::Entity> Entity;
    std::optional<int> OldUpgradeLvl, NewUpgradeLvl;  // none at the start
};

/// Carries out what the server has agreed to, or told by itself: new levels and every move of an item. It
/// keeps the levels, the equipment and their bonuses in step, and then tells the screens.
class PersistentEntitiesManipulator : public IInitializable, public DisposableWithCts {
 public:
    using Item = Ref<EquipmentLevelType>;
    struct Needs {
        std::shared_ptr<PersistentUpgradesRepository> Upgrades;
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<BattleDictionaryDataSource> Entities;
        std::shared_ptr<EntityResolver> Resolver;
        std::shared_ptr<PersistentEntitiesLevelModel> Levels;
        std::shared_ptr<PersistentEquipmentSetsData> Sets;
        std::shared_ptr<AccountDataSource> Account;
        std::shared_ptr<PersistentEntityStatesModel> States;
    };

    explicit PersistentEntitiesManipulator(Needs needs) : m(std::move(needs)) {}

    void Initialize() override;

    Event<const EquipmentItemEventArgs&> OnItemsChanged;
    /// Also when the level is the same as before.
    Event<const UpgradeChangedData&> OnUpgradeChanged;

    // What cannot be done throws, and changes nothing.

    /// Takes off what the slot holds.
    void ItemPutOn(const Ref<Entity>& wearer, const Item& item, int slotIndex);
    void ItemPutOff(const Ref<Entity>& wearer, const Item& item, int slotIndex);
    void UpgradeItemInSlot(const Ref<Entity>& wearer, const Item& item, const Item& next, int slotIndex);
    void UpgradeItemInStorage(const Ref<Entity>& entity, const Item& item, const Item& next);
    /// From a slot, or from the storage: EquipmentItemEventArgs::kStorage.
    void RemoveItem(const Ref<Entity>& entity, const Item& item, int slotIndex);
    /// Tells nobody but the marks of new items.
    void AddNewEquipmentItemToStorage(const Item& item);
    void AddAppliedUpgrade(const Ref<Entity>& prototype, std::optional<int> newLevel);

 private:
    void RebuildAll();
    void SetEquippedItems(const AccountEquipment& equipment);
    void ApplyUpgrade(const Ref<Entity>& entity, std::optional<int> oldLevel, std::optional<int> newLevel);
    void ApplyUpgradesForEntity(const Entity& entity, std::optional<int> oldLevel,
                                std::optional<int> newLevel);
    void RecalculateOnItemsChanged(const EquipmentItemEventArgs& change);

    const Needs m;
};

}  // namespace zarn

#pragma once
#include "client/data/army/PersistentEquipmentData.h"

namespace zarn {

/// How far each unit and building has the sets of what it wears.
class PersistentEquipmentSetsData : public IAsyncDataSource, public IInitializable, public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<BattleDictionaryDataSource> Entities;
        std::shared_ptr<EquipDictionaryDataSource> Rules;
    };

    explicit PersistentEquipmentSetsData(Needs needs) : m(std::move(needs)) {}

    void Initialize() override;

    const EquipmentSetLevels& AllSetsDictionary() const { return m.Rules->EquipmentSetsDictionary(); }
    /// An entry is replaced as a whole whenever its wearer changes an item; for reading and observing only.
    ReactiveDictionary<EntityKey, EntitySetInfo>& SetsDictionary() { return m_sets; }

    /// Computes all anew.
    void SetInitialData();
    /// What cannot be computed is logged, and stays as it was.
    void UpdateSetInfo(const EntityKey& wearer);

    static int GetItemsCountNeedToEquipFromSetForEntity(const Entity& prototype) {
        return PersistentEquipmentData::GetSlotsCountByPrototype(prototype);
    }
    /// What the prototype wears, and what it could besides.
    EquipmentSlots GetAllItemsForPrototype(const Entity& prototype) const;
    /// For each unit, the items of those sets that it could complete with what the player owns, by the set's
    /// id.
    Map<EntityKey, Map<int, EquipmentSlots>> GetFullSetsData() const;

 private:
    const Needs m;
    ReactiveDictionary<EntityKey, EntitySetInfo> m_sets;
};

}  // namespace zarn

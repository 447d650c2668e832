#pragma once
#include "client/data/army/PersistentEquipmentData.h"
#include "platform/tasks/Task.h"

namespace zarn {

class EntityInfoUtils;
class PersistentCurrencyRepository;
class PersistentEntitiesManipulator;
namespace net {
class IServerMessagesService;
}

/// Buys levels. It belongs to the main scene. Nothing changes until the server has agreed; what it refuses
/// throws HVUpgradeException or HVEquipmentUpgradeException.
class EntityInfoUpgradeRepository final : public DisposableWithCts {
 public:
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<PersistentCurrencyRepository> Currencies;
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<PersistentEntitiesManipulator> Manipulator;
        std::shared_ptr<EntityInfoUtils> Utils;
    };

    explicit EntityInfoUpgradeRepository(Needs needs) : m(std::move(needs)) {}

    Task<> UpgradeEntityAsync(Ref<Prototype> prototype, Ref<UpgradeLevel> next);
    /// `slotIndex` is none for an item in the storage, which costs what it costs for that wearer.
    Task<> UpgradeEquipmentAsync(Ref<Prototype> wearer, Ref<EquipmentLevelType> item,
                                 std::optional<int> slotIndex);

 private:
    const Needs m;
};

}  // namespace zarn

#pragma once
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "platform/tasks/Task.h"

namespace zarn {
class HVException;
class IDialogWindowUIService;
namespace net {
class IServerMessagesService;
}
}  // namespace zarn

namespace zarn::entity {

/// Puts items on and takes them off. Nothing changes until the server has agreed; where it refuses, the
/// player is told.
class EntityInfoEquipmentDressUtil {
 public:
    using Item = Ref<EquipmentLevelType>;
    struct Needs {
        std::shared_ptr<net::IServerMessagesService> Messages;
        std::shared_ptr<PersistentEntitiesManipulator> Manipulator;
        std::shared_ptr<PersistentEquipmentData> Equipment;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
    };

    explicit EntityInfoEquipmentDressUtil(Needs needs) : m(std::move(needs)) {}

    /// What the slot held goes to the storage.
    Task<> ItemPutOnAsync(Ref<Prototype> wearer, Item item, int slotIndex, CancellationToken token);
    Task<> ItemPutOffAsync(Ref<Prototype> wearer, Item item, int slotIndex, CancellationToken token);

 private:
    void ReportFailure(std::string_view message, const Prototype& wearer, const EquipmentLevelType& item,
                       int slotIndex, const HVException& failure) const;

    const Needs m;
};

}  // namespace zarn::entity

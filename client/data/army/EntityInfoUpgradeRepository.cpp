/*
 * Asks the server for an upgrade and changes the local army only after a confirmed answer. A
 * refusal or a failed request therefore leaves the army as it was. Both methods follow this order,
 * and the one for equipment also checks the successor and the price before it sends anything.
 */
#include "client/data/army/EntityInfoUpgradeRepository.h"

#include "client/data/account/PersistentCurrencyRepository.h"
#include "client/data/army/EntityInfoUtils.h"
#include "client/data/army/PersistentEntitiesManipulator.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/economy/UpgradeMessages.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/equipment/EquipmentMessages.h"

namespace zarn {

Task<> EntityInfoUpgradeRepository::UpgradeEntityAsync(Ref<Prototype> prototype, Ref<UpgradeLevel> next) {
    const Ref<UpgradeRequest> request = New<UpgradeRequest>();
    request->Level = next;
    const auto answer = co_await m.Messages->Ask(request, Cts.Token());
    // Throws on a refusal, so it has to stay ahead of the change below.
    MessageHelper::ThrowIfNotConfirmed<HVUpgradeException>(*answer);
    m.Manipulator->AddAppliedUpgrade(prototype, next->Level);
}

Task<> EntityInfoUpgradeRepository::UpgradeEquipmentAsync(Ref<Prototype> wearer, Ref<EquipmentLevelType> item,
                                                          std::optional<int> slotIndex) {
    const Ref<EquipmentLevelType> next = item ? m.Equipment->GetNextEquipment(*item) : nullptr;
    // Kept as a lambda because next may be null: the condition below calls it only once next is
    // known to exist.
    const auto cost = [&] {
        return m.Utils->CalculateDiscountedGoldCostForEquipment(next->UpgradeCost,
                                                                m.Utils->GetPrototypeFaction(*wearer));
    };
    if (!next || m.Currencies->SoftCurrency().Value() < cost())
        throw InvalidOperationException("Button should be disabled in this case");

    const Ref<EquipmentUpgradeRequest> request = New<EquipmentUpgradeRequest>();
    // Entity is set only for a worn item; the same slot index later decides whether slot or
    // storage changes.
    if (slotIndex) request->Entity = wearer;
    request->Equipment = item;
    const auto answer = co_await m.Messages->Ask(request, Cts.Token());
    MessageHelper::ThrowIfNotConfirmed<HVEquipmentUpgradeException>(*answer);
    if (slotIndex) {
        m.Manipulator->UpgradeItemInSlot(wearer, item, next, *slotIndex);
    } else {
        m.Manipulator->UpgradeItemInStorage(wearer, item, next);
    }
}

}  // namespace zarn

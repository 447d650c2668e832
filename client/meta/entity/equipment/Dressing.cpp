/*
 * Asks the server to put an item on or take it off, and applies the change to the client's data
 * once the answer is confirmed. Both methods take the same path: fill the request, wait for the
 * answer, then call the manipulator. A failure of type HVException leaves the manipulator
 * untouched and goes to the common report, which logs it and shows an error dialog. Other
 * exceptions leave the coroutine to whoever started it.
 */
#include "client/meta/entity/equipment/Dressing.h"

#include "client/data/ParamNames.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/ParamNames.h"
#include "client/net/messages/IServerMessagesService.h"
#include "client/net/messages/RequestRejects.h"
#include "client/sound/ParamNames.h"
#include "client/texts/LocalizationStringIds.h"
#include "core/collections/ClientArrayUtils.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"
#include "shared/protocol/equipment/EquipmentMessages.h"
#include "shared/wire/records/Domain.h"

namespace zarn::entity {

// Is passed to the error dialog along with the domain. The sale and the upgrade of items use 2 and
// 3 in the same domain, so the numbers have to stay distinct.
constexpr std::uint16_t kDressingError = 1;

Task<> EntityInfoEquipmentDressUtil::ItemPutOnAsync(Ref<Prototype> wearer, Item item, int slotIndex,
                                                    CancellationToken token) {
    const auto request = New<EquipmentPutOnRequest>();
    request->Entity = wearer;
    request->Equipment = item;
    request->SlotIndex = slotIndex;
    try {
        const auto answer = co_await m.Messages->Ask(request, token);
        // Turns an answer that is not a confirmation into an exception, so that a refusal and a
        // failed request end in the same handler.
        MessageHelper::ThrowIfNotConfirmed<HVEquipmentPuOnException>(*answer);
    } catch (const HVException& failure) {
        ReportFailure(fmt::format("EntityInfoEquipmentPutOnButtonController.HandleItemPutOnClickAsync::"
                                  "Failed to equip item (Id={}) on entity (Id={})",
                                  item->Id, wearer->Id),
                      *wearer, *item, slotIndex, failure);
        // Leaves before the manipulator is called; without this the client would show an item as
        // worn that the server has not accepted.
        co_return;
    }
    m.Manipulator->ItemPutOn(wearer, item, slotIndex);
}

Task<> EntityInfoEquipmentDressUtil::ItemPutOffAsync(Ref<Prototype> wearer, Item item, int slotIndex,
                                                     CancellationToken token) {
    // The request names the entity and the item but no slot. The slot index serves the manipulator
    // and the failure report.
    const auto request = New<EquipmentPutOffRequest>();
    request->Entity = wearer;
    request->Equipment = item;
    try {
        const auto answer = co_await m.Messages->Ask(request, token);
        MessageHelper::ThrowIfNotConfirmed<HVEquipmentPutOffException>(*answer);
    } catch (const HVException& failure) {
        ReportFailure("EntityInfoEquipmentPutOnButtonController.OnClickHandlerAsync", *wearer, *item,
                      slotIndex, failure);
        co_return;
    }
    m.Manipulator->ItemPutOff(wearer, item, slotIndex);
}

void EntityInfoEquipmentDressUtil::ReportFailure(std::string_view message, const Prototype& wearer,
                                                 const EquipmentLevelType& item, int slotIndex,
                                                 const HVException& failure) const {
    // The slots are read when the failure is reported and not when the request was made. If there
    // are none for the wearer, the log gets an empty string.
    const EquipmentSlots* const slots = m.Equipment->GetSlots(wearer);
    HVLogger::Exception(
        message,
        {{CEParamNameS::EquipmentLevelType, item.ToString()},
         {CEParamNameI::EntityId, wearer.Id},
         {CEParamNameI::SlotIndex, slotIndex},
         {CEParamNameS::EquippedSlots, slots ? ClientArrayUtils::ToStringObjects(*slots) : std::string()}},
        failure);
    m.Dialogs->ShowError(LocalizationStringIds::FAILED_TO_CHANGE_EQUIPMENT, DomainEnum::ARMY, kDressingError);
}

}  // namespace zarn::entity

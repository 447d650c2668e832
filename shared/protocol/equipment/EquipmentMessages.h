#pragma once
#include "shared/wire/records/Message.h"

// "Entity" is the wearer: a unit, a building, a hero or a scroll. It is absent for equipment that lies in the
// storage.

namespace zarn {

struct EquipmentLevelType;

struct EquipmentPutOnRequest : Message {
    RECORD_CLASS(EquipmentPutOnRequest)
    using Answer = struct EquipmentPutOnAnswer;
    Ref<zarn::Entity> Entity;
    Ref<EquipmentLevelType> Equipment;
    int SlotIndex{};
};

struct EquipmentPutOnAnswer : ConfirmationMessage {
    RECORD_CLASS(EquipmentPutOnAnswer)
    STATUSES(STATUS_ERROR = 1)
};

struct EquipmentPutOffRequest : Message {
    RECORD_CLASS(EquipmentPutOffRequest)
    using Answer = struct EquipmentPutOffAnswer;
    Ref<zarn::Entity> Entity;
    Ref<EquipmentLevelType> Equipment;
};

struct EquipmentPutOffAnswer : ConfirmationMessage {
    RECORD_CLASS(EquipmentPutOffAnswer)
    STATUSES(STATUS_ERROR = 1)
};

struct EquipmentUpgradeRequest : Message {
    RECORD_CLASS(EquipmentUpgradeRequest)
    using Answer = struct EquipmentUpgradeAnswer;
    Ref<zarn::Entity> Entity;
    Ref<EquipmentLevelType> Equipment;
};

struct EquipmentUpgradeAnswer : ConfirmationMessage {
    RECORD_CLASS(EquipmentUpgradeAnswer)
    STATUSES(STATUS_ERROR = 1, EQUIPMENT_UPGRADE_LOCKED = 2)
};

struct EquipmentSellRequest : Message {
    RECORD_CLASS(EquipmentSellRequest)
    using Answer = struct EquipmentSellAnswer;
    Ref<zarn::Entity> Entity;
    Ref<EquipmentLevelType> Equipment;
};

struct EquipmentSellAnswer : ConfirmationMessage {
    RECORD_CLASS(EquipmentSellAnswer)
    STATUSES(STATUS_ERROR = 1)
};

/// The player has looked at new equipment.
struct EquipmentCheckNewRequest : Message {
    RECORD_CLASS(EquipmentCheckNewRequest)
    using Answer = struct EquipmentCheckNewAnswer;
    List<Ref<EquipmentLevelType>> EquipmentLevelTypes;
};

struct EquipmentCheckNewAnswer : ConfirmationMessage {
    RECORD_CLASS(EquipmentCheckNewAnswer)
};

/// The player gets each member of the list once more.
struct GiveEquipmentNotification : OutgoingMessage {
    RECORD_CLASS(GiveEquipmentNotification)
    Ref<EquipmentLevelType> Equipment;  // clients take the list
    List<Ref<EquipmentLevelType>> Equipments;

    GiveEquipmentNotification() = default;
    explicit GiveEquipmentNotification(Ref<EquipmentLevelType> equipment) : Equipment(std::move(equipment)) {}
    explicit GiveEquipmentNotification(List<Ref<EquipmentLevelType>> equipments)
        : Equipments(std::move(equipments)) {}
};

}  // namespace zarn

#include "shared/protocol/equipment/EquipmentMessages.h"

#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn {

RECORD(EquipmentPutOnRequest, PlayerMessages, "com.holmvik.zarn.messages.equipment", 1180,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Entity),
           FIELD(3, Equipment),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, SlotIndex),
           TEXT("EquipmentPutOnRequest{entity=<Entity>, equipment=<Equipment>, "
                "slotIndex=<SlotIndex>} <Message>"),
       })

RECORD(EquipmentPutOnAnswer, PlayerMessages, "com.holmvik.zarn.messages.equipment", 1181,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(EquipmentPutOnRequest),
           TEXT("EquipmentPutOnAnswer{} <ConfirmationMessage>"),
       })

RECORD(EquipmentPutOffRequest, PlayerMessages, "com.holmvik.zarn.messages.equipment", 1182,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Entity),
           FIELD(3, Equipment),
           FIELD(4, ServerSequenceNumber),
           TEXT("EquipmentPutOffRequest{entity=<Entity>, equipment=<Equipment>} <Message>"),
       })

RECORD(EquipmentPutOffAnswer, PlayerMessages, "com.holmvik.zarn.messages.equipment", 1183,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(EquipmentPutOffRequest),
           TEXT("EquipmentPutOffAnswer{} <ConfirmationMessage>"),
       })

RECORD(EquipmentUpgradeRequest, PlayerMessages, "com.holmvik.zarn.messages.equipment", 1184,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Entity),
           FIELD(3, Equipment),
           FIELD(4, ServerSequenceNumber),
           TEXT("EquipmentUpgradeRequest{entity=<Entity>, equipment=<Equipment>} <Message>"),
       })

RECORD(EquipmentUpgradeAnswer, PlayerMessages, "com.holmvik.zarn.messages.equipment", 1185,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(EquipmentUpgradeRequest),
           TEXT("EquipmentUpgradeAnswer{} <ConfirmationMessage>"),
       })

RECORD(EquipmentSellRequest, PlayerMessages, "com.holmvik.zarn.messages.equipment", 1186,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Entity),
           FIELD(3, Equipment),
           FIELD(4, ServerSequenceNumber),
           TEXT("EquipmentSellRequest{entity=<Entity>, equipment=<Equipment>} <Message>"),
       })

RECORD(EquipmentSellAnswer, PlayerMessages, "com.holmvik.zarn.messages.equipment", 1187,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(EquipmentSellRequest),
           TEXT("EquipmentSellAnswer{} <ConfirmationMessage>"),
       })

RECORD(EquipmentCheckNewRequest, PlayerMessages, "com.holmvik.zarn.messages.equipment", 1189,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, EquipmentLevelTypes),
           FIELD(3, ServerSequenceNumber),
           TEXT("EquipmentCheckNewRequest{equipmentLevelTypes=<EquipmentLevelTypes>} <Message>"),
       })

RECORD(EquipmentCheckNewAnswer, PlayerMessages, "com.holmvik.zarn.messages.equipment", 1191,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(EquipmentCheckNewRequest),
           TEXT("EquipmentCheckNewAnswer{} <ConfirmationMessage>"),
       })

RECORD(GiveEquipmentNotification, PlayerMessages, "com.holmvik.zarn.messages.equipment", 1188,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Equipment),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Equipments),
           TEXT("GiveEquipmentNotification{equipment=<Equipment>equipments=<Equipments>} <Message>"),
       })

}  // namespace zarn

#include "shared/protocol/economy/UpgradeMessages.h"

#include "shared/protocol/economy/Upgrade.h"

namespace zarn {

RECORD(UpgradeRequest, PlayerMessages, "com.holmvik.zarn.messages.upgrade", 1132,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, Level),
           FIELD(3, ServerSequenceNumber),
           TEXT("UpgradeRequest{level=<Level>} <Message>"),
       })

RECORD(UpgradeAnswer, PlayerMessages, "com.holmvik.zarn.messages.upgrade", 1131,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, ServerSequenceNumber),
           FIELD(3, Status),
           ANSWERS(UpgradeRequest),
           TEXT("UpgradeAnswer{}<ConfirmationMessage>"),
       })

RECORD(UpgradesChangedNotification, PlayerMessages, "com.holmvik.zarn.messages.upgrade", 6000,
       {
           FIELD(1, ChangedUpgrades),
           FIELD(2, ClientSequenceNumber),
           FIELD(3, ServerSequenceNumber),
           FIELD(4, Status),
           TEXT("UpgradesChangedNotification{changedUpgrades=<ChangedUpgrades>} <ConfirmationMessage>"),
       })

RECORD(OpenEntityNotification, PlayerMessages, "com.holmvik.zarn.messages.upgrade", 1160,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, EntityId),
           FIELD(3, EntityType),
           FIELD(4, ServerSequenceNumber),
           FIELD(5, UpgradeLevel),
           FIELD(6, SilentOpen),
           TEXT("OpenEntityNotification{entityId=<EntityId>, entityType=<EntityType>, "
                "upgradeLevel=<UpgradeLevel>, silentOpen=<SilentOpen>} <Message>"),
       })

RECORD(OpenPreviewEntityNotification, PlayerMessages, "com.holmvik.zarn.messages.upgrade", 1192,
       {
           FIELD(1, ClientSequenceNumber),
           FIELD(2, EntityId),
           FIELD(3, EntityType),
           FIELD(4, ServerSequenceNumber),
           TEXT("OpenPreviewEntityNotification{entityType=<EntityType>, entityId=<EntityId>} "
                "<Message>"),
       })

}  // namespace zarn

/*
 * Binds what the equipment part of the entity screen needs into the scene's container: first the
 * two helpers, one that fills an item's cell and one that dresses the wearer, then the slots, the
 * storage, the panel, its buttons and the default selection.
 */
#include "client/meta/entity/equipment/Installer.h"

#include "client/gui/sprites/MainSpritesCollection.h"
#include "client/gui/windows/DialogWindowUIService.h"
#include "client/meta/entity/equipment/DefaultItem.h"
#include "client/meta/entity/equipment/Dressing.h"
#include "client/meta/entity/equipment/ItemButtons.h"
#include "client/meta/entity/equipment/ItemCell.h"
#include "client/meta/entity/equipment/ItemPanel.h"
#include "client/meta/entity/equipment/Slots.h"
#include "client/meta/entity/equipment/Storage.h"
#include "client/net/messages/IServerMessagesService.h"

namespace zarn::entity {

void UseEquipment(Container& scene) {
    scene.Bind<EntityInfoEquipmentItemCustomizerUtil>();
    scene.Bind<EntityInfoEquipmentDressUtil>();

    UseEquipmentSlots(scene);
    UseEquipmentStorage(scene);
    UseItemPanel(scene);
    UseItemButtons(scene);
    UseDefaultItem(scene);
}

}  // namespace zarn::entity

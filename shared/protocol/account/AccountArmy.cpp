#include "shared/protocol/account/AccountArmy.h"

#include "shared/battle/rules/Battery.h"
#include "shared/battle/rules/BuildingLevelType.h"
#include "shared/battle/rules/ScrollType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/protocol/economy/Upgrade.h"
#include "shared/protocol/equipment/EquipmentLevelType.h"

namespace zarn {

RECORD(AccountUnits, PlayerMessages, "com.holmvik.zarn.entities.account", 8010,
       {
           FIELD(1, Units),
           FIELD(2, NewUnits),
           FIELD(3, OpenUnits),
           FIELD(4, PreviewUnits),
           FIELD(5, NewPreviewUnits),
           TEXT("AccountUnits{units=<Units:id>, newUnits=<NewUnits:id>, "
                "previewUnits=<PreviewUnits:id>, newPreviewUnits=<NewPreviewUnits:id>, "
                "openUnits=<OpenUnits:id>}"),
       })

RECORD(AccountBuildings, PlayerMessages, "com.holmvik.zarn.entities.account", 8002,
       {
           FIELD(1, Buildings),
           FIELD(2, NewBuildings),
           FIELD(3, OpenBuildings),
           TEXT("AccountBuildings{buildings.size=<Buildings:size>, "
                "newBuildings.size=<NewBuildings:size>, openBuildings.size=<OpenBuildings:size>}"),
       })

RECORD(AccountScrolls, PlayerMessages, "com.holmvik.zarn.entities.account", 8009,
       {
           FIELD(1, Scrolls),
           FIELD(2, ScrollAmount),
           FIELD(3, ScrollXp),
           FIELD(4, NewScroll),
           FIELD(5, OpenScrolls),
           TEXT("AccountScrolls{scrolls.size=<Scrolls:size>, scrollAmount.size=<ScrollAmount:size>, "
                "scrollXp.size=<ScrollXp:size>, newScroll.size=<NewScroll:size>, "
                "openScrolls.size=<OpenScrolls:size>}"),
       })

RECORD(AccountHeroes, PlayerMessages, "com.holmvik.zarn.entities.account", 8004,
       {
           FIELD(2, Energy),
           FIELD(3, EnergyMax),
           FIELD(4, EnergyRegen),
           FIELD(5, RegenDt),
           FIELD(6, Batteries),
           TEXT("AccountHeroes{energy=<Energy>, regenDt=<RegenDt>, energyMax=<EnergyMax>, "
                "energyRegen=<EnergyRegen>, batteries=<Batteries>}"),
       })

RECORD(AccountTalents, PlayerMessages, "com.holmvik.zarn.entities.account", 8052,
       {
           FIELD(1, FinishedElements),
           TEXT("AccountTalents{finishedElements=<FinishedElements>}"),
       })

RECORD(AccountEquipment, PlayerMessages, "com.holmvik.zarn.entities.account", 8003,
       {
           FIELD(1, Equipments),
           FIELD(2, EquipmentsOnByTypeAndEntityId),
           FIELD(3, NewEquipments),
           TEXT("AccountEquipment{equipments.size=<Equipments:size>, "
                "newEquipments.size=<NewEquipments:size>, "
                "equipmentsOnByTypeAndEntityId.size=<EquipmentsOnByTypeAndEntityId:size>}"),
       })

}  // namespace zarn

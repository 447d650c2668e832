#pragma once
// Until every user has moved to the new places.
#include "shared/script/commands/bots/ConstructionCommands.h"
#include "shared/script/commands/economy/AvailabilityCommands.h"
#include "shared/script/commands/economy/PurchaseCommands.h"
#include "shared/script/commands/map/BuildingCommands.h"

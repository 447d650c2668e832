#pragma once
// Until every user has moved to the new places.
#include "shared/script/commands/economy/AvailabilityCommands.h"
#include "shared/script/commands/economy/HealthCommands.h"
#include "shared/script/commands/economy/PowerCommands.h"
#include "shared/script/commands/economy/PurchaseCommands.h"
#include "shared/script/commands/view/ScreenCommands.h"

#pragma once
// Until every user has moved to the new places.
#include "shared/script/commands/economy/PurchaseCommands.h"
#include "shared/script/commands/troops/AbilityCommands.h"
#include "shared/script/commands/troops/UnitCommands.h"
#include "shared/script/commands/view/ScreenCommands.h"

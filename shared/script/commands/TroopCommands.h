#pragma once
// Until every user has moved to the new places.
#include "shared/script/commands/goals/AreaCommands.h"
#include "shared/script/commands/troops/DropCommands.h"
#include "shared/script/commands/troops/PassCommands.h"
#include "shared/script/commands/troops/TroopCommands.h"

#pragma once
// Until every user has moved to the new places.
#include "shared/script/commands/bots/BotCommands.h"
#include "shared/script/commands/bots/RouteCommands.h"
#include "shared/script/commands/flow/JumpCommands.h"
#include "shared/script/commands/goals/AreaCommands.h"
#include "shared/script/commands/troops/DropCommands.h"

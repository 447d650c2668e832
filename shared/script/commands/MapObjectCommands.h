#pragma once
// Until every user has moved to the new places.
#include "shared/script/commands/map/ChestCommands.h"
#include "shared/script/commands/map/FlagCommands.h"
#include "shared/script/commands/map/MineCommands.h"

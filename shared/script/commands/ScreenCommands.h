#pragma once
// Until every user has moved to the new places.
#include "shared/script/commands/goals/ProgressBarCommands.h"
#include "shared/script/commands/view/DarkenCommands.h"
#include "shared/script/commands/view/MarkCommands.h"
#include "shared/script/commands/view/ScreenCommands.h"

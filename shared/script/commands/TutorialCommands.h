#pragma once
// Until every user has moved to the new places.
#include "shared/script/commands/tutorial/TutorialChecks.h"
#include "shared/script/commands/tutorial/TutorialCommands.h"

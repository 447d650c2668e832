#pragma once
// Until every user has moved to the new places.
#include "shared/script/commands/tutorial/BuildingConditions.h"
#include "shared/script/commands/tutorial/TutorialConditions.h"
#include "shared/script/commands/tutorial/UnitConditions.h"

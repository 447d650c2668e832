#pragma once
// Until every user has moved to the new places.
#include "shared/script/commands/flow/SelectionCommands.h"

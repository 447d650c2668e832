#pragma once
// The headers that most files of core/ use, compiled once. A file still includes what it names itself.

#include "platform/Common.h"
#include "platform/tasks/Task.h"

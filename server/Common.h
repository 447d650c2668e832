#pragma once
// The headers that most files of server/ use, compiled once. A file still includes what it names itself.

#include "core/logging/HVLogger.h"
#include "shared/Common.h"

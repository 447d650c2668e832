#pragma once
// The headers that most files of shared/ use, compiled once. A file still includes what it names itself.

#include "platform/Common.h"
#include "shared/wire/records/Message.h"

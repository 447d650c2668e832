#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters of a scene's connection.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameB,
    IsMandatory)
PARAM_NAMES(CEParamNameD,
    SystemTime, ServerSyncTime)
PARAM_NAMES(CEParamNameI,
    ApplicationStatus, SessionStatus, UtcOffset, UtcOffsetPrev, UtcOffsetDiff, PauseCount, PingPrev,
    PingNew, DiffTimePrev, DiffTimeNew, MsecDiscrepancy, CurrentTick, LastReceivedMessageTick)
PARAM_NAMES(CEParamNameS,
    DownloadingResult, Response, ServerType, EngineTime, Magnitude, APN, ConnType, ConnMobileType)
// clang-format on

}  // namespace zarn

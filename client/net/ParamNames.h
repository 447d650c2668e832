#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters of connections and messages.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameB,
    IsTimeSynced)
PARAM_NAMES(CEParamNameI,
    MsgTypePrev, MsgTypeNew, SequenceNumberLast, SequenceNumberNew, Port)
PARAM_NAMES(CEParamNameS,
    UnhandledMessages, Result, State, HostNameOrAddress, SocketError, ExpectedThread, Listener,
    MsgTypes, Contents)
// clang-format on

}  // namespace zarn

#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters that client and servers have.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameI,
    Length, AvailableLength, EncryptedLength, DecryptedLength, Position, MsgType, LogicVersion)
PARAM_NAMES(CEParamNameS,
    MessageClass, Args, FieldName, Sku, Entity, FunctionName, EntityTypeName, ArgumentName,
    ArgumentValue)
// clang-format on

}  // namespace zarn

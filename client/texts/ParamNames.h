#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters of languages and texts.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameI,
    CurrentLocale, StringId, RefStringId)
PARAM_NAMES(CEParamNameS,
    CurrentLocaleRaw, IdStack, SceneObjectPath, Locale)
// clang-format on

}  // namespace zarn

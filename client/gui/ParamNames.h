#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters of widgets, windows and pictures.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameI,
    FlagId, IconId, FlagColorId)
PARAM_NAMES(CEParamNameS,
    WindowName, WindowState, StackWindows, Identifier, CurrencyType, VisibleState, VisibleType,
    SpriteName, Panel, SceneObjectRootName, WidgetNames, IconName, AtlasName, Filter, Date)
// clang-format on

}  // namespace zarn

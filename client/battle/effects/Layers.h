#pragma once

#include "client/battle/map/BattleMap3DUtils.h"

// The layers that only effects ask about.

namespace zarn::view::LayerManager {

inline constexpr int LAYER_UI = 5, LAYER_UI_3D = 8, LAYER_WATER_RIVER = 24, LAYER_ACTIONS = 26;

}

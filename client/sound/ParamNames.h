#pragma once
#include "core/parameters/ParamName.h"

// The names of parameters of sounds.

namespace zarn {

// clang-format off
PARAM_NAMES(CEParamNameI,
    EntityId, SoundEntityId)
PARAM_NAMES(CEParamNameS,
    SoundName, AudioMixerName, SoundEventReference, SoundEventType, SoundGroupType)
// clang-format on

}  // namespace zarn

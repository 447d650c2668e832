#pragma once

#include "client/battle/effects/AnimationHelper.h"
#include "client/battle/effects/Layers.h"
#include "core/parameters/ParamNames.h"
#include "core/scene/ComponentLookup.h"

// What the two halves of AnimationHelper share.

namespace zarn::view::AnimationHelper {

/// Null where the pool has no more.
SceneObject* TakeEffect(const SceneObject& original, const Place& place, std::optional<int> ownerId);
void Recolor(const SceneObject& effect, Color color);

/// A template that lacks them is logged, with what `about` says of its user, and the effect gets plain ones.
template <class Settings>
Settings& SettingsOf(SceneObject& effect, const SceneObject& original, auto... about) {
    const auto [settings, error] =
        EngineUtils::GetComponentOnce<Settings>(effect, GetterComponentOption::StrictlyRequired);
    if (!error.empty()) {
        HVLogger::Error(error, {{CEParamNameS::TemplateName, original.Name},
                                {CEParamNameS::SceneObjectName, effect.Name},
                                about...});
    }
    return *settings;
}

}  // namespace zarn::view::AnimationHelper

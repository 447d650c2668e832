// Ready, but the game does not use it yet.
#pragma once
#include <string>
#include <vector>

#include "core/json/Json.h"
#include "platform/motion/Ease.h"
#include "platform/scene/Component.h"

// A motion as data: named stretches of a time, each with its ease. Templates carry it; nothing here plays it.

namespace zarn {

struct AnimationData {
    std::string Name;
    float StartTime = 0, EndTime = 0;
    zarn::Ease Ease = kDefaultEase;

    JSON ToJson() const {
        return {{"Name", Name}, {"StartTime", StartTime}, {"EndTime", EndTime}, {"Ease", Ease}};
    }
};

struct EaseAnimatorData {
    float Duration = 0;
    std::vector<AnimationData> Animations;

    JSON ToJson() const {
        JSON animations = JSON::array();
        for (const AnimationData& animation : Animations) animations.push_back(animation.ToJson());
        return {{"Duration", Duration}, {"Animations", animations}};
    }
};

class EaseAnimatorComponent final : public Component {
 public:
    EaseAnimatorData Data;
};

}  // namespace zarn

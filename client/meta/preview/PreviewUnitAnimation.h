#pragma once
#include <set>
#include <string>
#include <vector>

#include "platform/animation/AnimationClip.h"
#include "platform/scene/SceneObject.h"

namespace zarn {
class DataFields;
}  // namespace zarn

namespace zarn::preview {

/// Keeps a unit alive while the player looks at it: a few rounds of its idle, then one of its other gestures.
/// The clips are those of the Animation on its object; one that is not there is logged once and left out.
class PreviewUnitAnimation final : public Component, public AnimationEventReceiver {
 public:
    struct SubIdle {
        std::string Value;  // the name of the clip
        float Probability = 1;

        void DataParts(DataFields& data);
    };

    std::string Idle = "Idle";
    std::vector<SubIdle> SubIdles;
    /// From the first up to, and without, the second.
    int LeastIdleLoops = 2, IdleLoopsLimit = 4;
    float FadeLength = 0.25f;

    /// What clips call is there in a battle only.
    bool OnAnimationEvent(const AnimationEvent&) override { return true; }
    void DataParts(DataFields& data);

 private:
    void OnEnabled() override { PlayIdle(); }
    void OnLateUpdate() override;
    void PlayIdle();
    void PlaySubIdle();
    void Play(const std::string& clip, int loops);

    bool m_isIdling = false;
    float m_secondsLeft = 0;
    std::set<std::string> m_missing;
};

}  // namespace zarn::preview

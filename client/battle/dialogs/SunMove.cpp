#include "client/battle/dialogs/SunMove.h"

#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "platform/motion/Ease.h"
#include "platform/render/Atmosphere.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn::view {
namespace {

/// After the linear one come ten families in the order of the alphabet, three times: in, out, and both.
EaseFunction EaseOf(int number) {
    constexpr Ease kFamilies[] = {Ease::InBack, Ease::InBounce, Ease::InCirc,  Ease::InCubic, Ease::InElastic,
                                  Ease::InExpo, Ease::InQuad,   Ease::InQuart, Ease::InQuint, Ease::InSine};
    constexpr int kCount = std::size(kFamilies);
    if (number < 1 || number > 3 * kCount) return Ease::Linear;
    return static_cast<Ease>(std::to_underlying(kFamilies[(number - 1) % kCount]) + (number - 1) / kCount);
}

struct SunState {
    Quaternion Rotation;
    float Intensity, ShadowStrength;
    zarn::Color Color;
};

void Blend(Light& sun, const SunState& from, const SunState& to, float progress) {
    sun.GetTransform().SetRotation(glm::slerp(from.Rotation, to.Rotation, progress));
    sun.Intensity = Mix(from.Intensity, to.Intensity, progress);
    sun.ShadowStrength = Mix(from.ShadowStrength, to.ShadowStrength, progress);
    sun.Color = Mix(from.Color, to.Color, progress);
}

}  // namespace

Subscription MoveSun(const SunSet& target) {
    if (target.MoveDuration < 0) return {};
    const Live<Light> sun = &ClientBattleContext::Screen->Terrain().Sun;
    const SunState from{sun->GetTransform().Rotation(), sun->Intensity, sun->ShadowStrength, sun->Color};
    const SunState to{FromEuler({target.RotationX, target.RotationY, sun->GetTransform().EulerAngles().z}),
                      target.LightIntensity, target.ShadowsStrength,
                      ParseColor(target.ColorCode).value_or(sun->Color)};
    // It goes on after its end, or the weather would change the light back.
    return FrameLoop::Current().Add(
        FramePoint::AfterLateUpdate, FrameOrder::Last,
        [=, ease = EaseOf(target.Ease), duration = target.MoveDuration,
         start = ClientBattleContext::CurrentTick()] {
            if (!sun) return;
            const int elapsed = ClientBattleContext::CurrentTick() - start;
            Blend(*sun, from, to,
                  elapsed >= duration ? 1 : std::clamp<float>(ease(double(elapsed) / duration), 0, 1));
        });
}

}  // namespace zarn::view

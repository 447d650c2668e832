/*
 * Makes tweens out of a function that reads a value of an object's transform, one that writes it,
 * and an end, an offset or a path. The parts go to TweenValue, TweenCoordinate, TweenBy or
 * TweenAlong. Turns, jumps, punches and shakes use a path, which computes the value from the start
 * value and the progress alone, so nothing is carried over from frame to frame.
 */
#include "platform/motion/TransformTweens.h"

#include <cmath>

namespace zarn {
namespace {

// Each getter goes with the setter of the same space. A local value written as a world one, or the
// reverse, would shift an object under a moved parent.
Vector3 LocalScaleOf(SceneObject& object) { return object.GetTransform().LocalScale(); }
void SetLocalScale(SceneObject& object, Vector3 scale) { object.GetTransform().SetLocalScale(scale); }
Vector3 LocalPositionOf(SceneObject& object) { return object.GetTransform().LocalPosition(); }
void SetLocalPosition(SceneObject& object, Vector3 place) { object.GetTransform().SetLocalPosition(place); }
Vector3 PositionOf(SceneObject& object) { return object.GetTransform().Position(); }
void SetPosition(SceneObject& object, Vector3 position) { object.GetTransform().SetPosition(position); }

/// A path that swings or jumps has its own rhythm.
TweenSettings Even(TweenSettings settings) {
    // An ease that the caller chose stays. With a linear one, swings of equal progress also take
    // equal time.
    if (settings.Ease.IsDefault()) settings.Ease = Ease::Linear;
    return settings;
}

/// A direction that differs for every swing, the same in every play.
float Stray(int swing) {
    // The fraction of a large sine product serves as noise, stretched from 0..1 to -1..1. Using
    // floor keeps the fraction positive for a negative sine. Swing 0 gives fraction 0 and so -1.
    const float value = std::sin(static_cast<float>(swing) * 12.9898f) * 43758.547f;
    return (value - std::floor(value)) * 2 - 1;
}

}  // namespace

Ref<Tween> ScaleTo(Transform& transform, Vector3 end, Seconds duration, TweenSettings settings) {
    return TweenValue(transform.Object(), LocalScaleOf, SetLocalScale, end, duration, std::move(settings));
}

Ref<Tween> MoveTo(Transform& transform, Vector3 end, Seconds duration, TweenSettings settings) {
    return TweenValue(transform.Object(), PositionOf, SetPosition, end, duration, std::move(settings));
}

Ref<Tween> MoveLocalTo(Transform& transform, Vector3 end, Seconds duration, TweenSettings settings) {
    return TweenValue(transform.Object(), LocalPositionOf, SetLocalPosition, end, duration,
                      std::move(settings));
}

Ref<Tween> MoveTo(Transform& transform, Axis axis, float end, Seconds duration, TweenSettings settings) {
    return TweenCoordinate(transform.Object(), PositionOf, SetPosition, axis, end, duration,
                           std::move(settings));
}

Ref<Tween> MoveLocalTo(Transform& transform, Axis axis, float end, Seconds duration, TweenSettings settings) {
    return TweenCoordinate(transform.Object(), LocalPositionOf, SetLocalPosition, axis, end, duration,
                           std::move(settings));
}

Ref<Tween> MoveBy(Transform& transform, Vector3 offset, Seconds duration, TweenSettings settings) {
    return TweenBy(transform.Object(), PositionOf, SetPosition, offset, duration, std::move(settings));
}

Ref<Tween> RotateBy(Transform& transform, Vector3 degrees, Seconds duration, TweenSettings settings) {
    // The angles are scaled, not two rotations blended, so a turn of 360 degrees really goes
    // round: at half progress it stands at 180.
    return TweenAlong(
        transform.Object(), [](SceneObject& object) { return object.GetTransform().LocalRotation(); },
        [](SceneObject& object, Quaternion rotation) { object.GetTransform().SetLocalRotation(rotation); },
        [degrees](Quaternion start, float progress) { return start * FromEuler(degrees * progress); },
        duration, std::move(settings));
}

Ref<Tween> JumpTo(Transform& transform, Vector3 end, float height, int jumps, Seconds duration,
                  TweenSettings settings) {
    return TweenAlong(
        transform.Object(), PositionOf, SetPosition,
        [=](Vector3 start, float progress) {
            // Fewer than one jump counts as one. With 2 jumps, progress 0.25 gives part 0.5, the
            // top of the first; progress 1 gives part 0, back on the line.
            const float jump = progress * static_cast<float>(std::max(jumps, 1)),
                        part = jump - std::floor(jump);
            // 4 * part * (1 - part) is 0 at both ends of a jump and 1 in its middle, so `height`
            // is the peak above the straight line.
            return Mix(start, end, progress) + kUp * (4 * height * part * (1 - part));
        },
        duration, Even(std::move(settings)));
}

Ref<Tween> PunchScale(Transform& transform, Vector3 punch, Seconds duration, int vibrations, float elasticity,
                      TweenSettings settings) {
    return TweenAlong(
        transform.Object(), LocalScaleOf, SetLocalScale,
        [=](Vector3 start, float progress) {
            return start + PunchOffset(punch, vibrations, elasticity, progress);
        },
        duration, Even(std::move(settings)));
}

Ref<Tween> ShakeLocalPosition(Transform& transform, Vector3 strength, Seconds duration, int vibrations,
                              float randomness, TweenSettings settings) {
    return TweenAlong(
        transform.Object(), LocalPositionOf, SetLocalPosition,
        [=](Vector3 start, float progress) {
            return start + ShakeOffset(strength, vibrations, randomness, progress);
        },
        duration, Even(std::move(settings)));
}

Vector3 PunchOffset(Vector3 punch, int vibrations, float elasticity, float progress) {
    // Exactly zero at the end, so the value returns to its start. Beyond 1 the fading factor would
    // turn negative.
    if (progress >= 1) return Vector3(0);
    // `vibrations` counts half waves. With 3 of them and elasticity 0.25, progress 1/6 gives 5/6
    // of the punch, and progress 1/2 gives an eighth of it to the other side.
    const float swing =
        std::sin(progress * static_cast<float>(std::max(vibrations, 1)) * std::numbers::pi_v<float>);
    return punch * ((1 - progress) * (swing > 0 ? swing : swing * elasticity));
}

Vector3 ShakeOffset(Vector3 strength, int vibrations, float randomness, float progress) {
    if (progress >= 1) return Vector3(0);
    const float swings = progress * static_cast<float>(std::max(vibrations, 1));
    const int swing = static_cast<int>(swings);
    // Goes from 0 to 1 and back within each swing, so the direction changes while the offset is
    // zero and the value does not leap.
    const float out = std::sin((swings - static_cast<float>(swing)) * std::numbers::pi_v<float>);
    // Each swing goes the other way than the last one, more or less.
    const float angle =
        (static_cast<float>(swing) * 180 + 45 + randomness * Stray(swing)) * kDegreesToRadians;
    // Adding 1000 gives the depth other stray values than the angle has. With randomness 90, swing
    // 0 strays by -1 and points to 45 - 90 = -45 degrees.
    const Vector3 direction{std::cos(angle), std::sin(angle), Stray(swing + 1000)};
    return strength * direction * (out * (1 - progress));
}

}  // namespace zarn

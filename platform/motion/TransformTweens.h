#pragma once
#include "platform/motion/Sequence.h"
#include "platform/motion/Tweens.h"
#include "platform/motion/ValueTween.h"

// The ready-made tweens of places, sizes and rotations. Each plays from the value that the object has when
// the tween starts.

namespace zarn {

Ref<Tween> ScaleTo(Transform& transform, Vector3 end, Seconds duration, TweenSettings settings = {});
Ref<Tween> MoveTo(Transform& transform, Vector3 end, Seconds duration, TweenSettings settings = {});
Ref<Tween> MoveLocalTo(Transform& transform, Vector3 end, Seconds duration, TweenSettings settings = {});
/// Move along one axis and leave the others to whoever moves them.
Ref<Tween> MoveTo(Transform& transform, Axis axis, float end, Seconds duration, TweenSettings settings = {});
Ref<Tween> MoveLocalTo(Transform& transform, Axis axis, float end, Seconds duration,
                       TweenSettings settings = {});
/// Moves by an offset in the world, on top of whatever else moves the object meanwhile.
Ref<Tween> MoveBy(Transform& transform, Vector3 offset, Seconds duration, TweenSettings settings = {});
/// Turns by degrees about the object's own axes.
Ref<Tween> RotateBy(Transform& transform, Vector3 degrees, Seconds duration, TweenSettings settings = {});

/// Moves to a point in the world in one or more equally high jumps.
Ref<Tween> JumpTo(Transform& transform, Vector3 end, float height, int jumps, Seconds duration,
                  TweenSettings settings = {});
/// Swings the scale out by `punch` and back, ever weaker. `elasticity` says how far it swings to the other
/// side, from 0 to 1.
Ref<Tween> PunchScale(Transform& transform, Vector3 punch, Seconds duration, int vibrations = 10,
                      float elasticity = 1, TweenSettings settings = {});
/// Shakes the local position, ever weaker. `randomness` is by how many degrees the directions stray.
Ref<Tween> ShakeLocalPosition(Transform& transform, Vector3 strength, Seconds duration, int vibrations = 10,
                              float randomness = 90, TweenSettings settings = {});

/// The paths of the swinging tweens, for other values than those of a transform: offsets from the start.
Vector3 PunchOffset(Vector3 punch, int vibrations, float elasticity, float progress);
Vector3 ShakeOffset(Vector3 strength, int vibrations, float randomness, float progress);

}  // namespace zarn

#pragma once
#include <memory>
#include <string>
#include <vector>

#include "platform/math/Curve.h"
#include "platform/scene/SceneObject.h"

namespace zarn {

/// What happens at the end of a clip. `Default` leaves it to the clip, and there means `Once`.
enum class WrapMode { Default, Once, Loop, PingPong, ClampForever };

/// Calls a function of a component beside the one that plays the clip; see AnimationEventReceiver.
struct AnimationEvent {
    float Time = 0;
    std::string Function;
    float Number = 0;
    std::string Text;
    Live<Component> Argument;
};

/// A component that answers the events of the clips that are played on its object.
class AnimationEventReceiver {
 public:
    /// False when it has no such function.
    virtual bool OnAnimationEvent(const AnimationEvent& event) = 0;

 protected:
    ~AnimationEventReceiver() = default;
};

/// How one part of an object moves: its local place, its rotation in degrees, or its scale.
struct AnimationTrack {
    enum class Property { Position, Rotation, Scale };

    std::string Path;  // names from the animated object down, joined by "/"; empty for the object itself
    Property Moves = Property::Position;
    AnimationCurve X, Y, Z;

    Vector3 Evaluate(float time) const { return {X.Evaluate(time), Y.Evaluate(time), Z.Evaluate(time)}; }
};

/// A recorded movement. Its length counts even where there is nothing to move.
struct AnimationClip {
    std::string Name;
    float Length = 0;  // seconds
    WrapMode Wrap = WrapMode::Default;
    std::vector<AnimationTrack> Tracks;
    std::vector<AnimationEvent> Events;

    /// The time within the clip after that much playing.
    float Locate(float time, WrapMode wrap) const;
    /// Calls what lies after `from`, up to `to`, on the components of the object; both may lie in later
    /// rounds.
    void RaiseEvents(SceneObject& object, float from, float to, WrapMode wrap) const;
};

using ClipRef = std::shared_ptr<const AnimationClip>;

}  // namespace zarn

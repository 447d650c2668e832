#pragma once
#include <random>
#include <string>
#include <vector>

#include "platform/math/Math.h"

namespace zarn {

class SceneObject;

// For players with random hands, and with large ones.

/// Something that takes presses, unless it is covered.
struct Pressable {
    /// From the canvas down; " #2" is the second of that name.
    std::string Name;
    SceneObject* Object;

    Vector2 Middle() const;
    bool IsHitAt(Vector2 point) const;
    bool IsReachable() const { return IsHitAt(Middle()); }
};

/// Whether it is as wide and high at its middle as a thumb needs, in units of the canvas. Where it ends at
/// another one of `all`, a list or the edge of the screen, there is no more to have.
bool HasRoomFor(float thumb, const Pressable& one, const std::vector<Pressable>& all);

/// Whether it still feels the press that lasts: a button forgets it when it changes meanwhile.
bool IsHeld(const SceneObject& object);

/// All that are shown; none between two scenes.
std::vector<Pressable> AllPressable();
/// Any of them that is reachable; null for none.
const Pressable* AnyReachable(std::vector<Pressable>& all, std::mt19937& chance);

}  // namespace zarn

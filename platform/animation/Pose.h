#pragma once
#include <vector>

#include "platform/animation/AnimationClip.h"

namespace zarn {

/// Puts together what several clips say of the parts of an object. Parts that no clip moves are left alone.
class Pose {
 public:
    /// Adds a clip at a time of it. Blended clips share a part by their weights; additive ones come on top,
    /// by how far they are from their own beginning.
    void Add(SceneObject& root, const ClipRef& clip, float time, float weight, bool isAdditive);
    /// Moves the parts, and begins anew.
    void Apply();

 private:
    /// One property of one part.
    struct Joint {
        Live<SceneObject> Object;
        AnimationTrack::Property Property;
        Vector4 Rest;  // as it was before anything moved it; rotations as quaternions
        Vector4 Sum{0};
        float Weight = 0;
        Vector4 Added;
        bool IsMoved = false;
    };
    struct Binding {
        ClipRef Clip;
        std::vector<int> Joints;
    };

    const std::vector<int>& Bind(SceneObject& root, const ClipRef& clip);
    int JointOf(SceneObject* object, AnimationTrack::Property property);

    std::vector<Joint> m_joints;
    std::vector<Binding> m_bindings;
};

}  // namespace zarn

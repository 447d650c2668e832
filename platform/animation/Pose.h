#pragma once
#include <vector>

#include "platform/animation/AnimationClip.h"

namespace zarn {

class Figure;

/// Puts together what several clips say of the parts of an object. Parts that no clip moves are left alone.
class Pose {
 public:
    /// Adds a clip at a time of it. Blended clips share a part by their weights; additive ones come on top,
    /// by how far they are from their own beginning.
    void Add(SceneObject& root, const ClipRef& clip, float time, float weight, bool isAdditive);
    /// Moves the parts, and begins anew.
    void Apply();
    /// Puts all that it has moved back as it was before.
    void Rest() const;

 private:
    /// A scene object, or a joint of its figure.
    struct Part {
        Live<SceneObject> Object;
        Figure* Owner = nullptr;  // lives as long as the object
        int Joint = -1;

        static Part Find(SceneObject& root, std::string_view path);
        const LocalPlace& Place() const;
        void SetPlace(const LocalPlace& place) const;
        friend bool operator==(const Part&, const Part&) = default;
    };
    /// One property of one part.
    struct Motion {
        Part Of;
        AnimationTrack::Property Property;
        Vector4 Rest;  // as it was before anything moved it; rotations as quaternions
        Vector4 Sum{0};
        float Weight = 0;
        Vector4 Added{0};
        bool IsUsed = false, IsAddedTo = false;
    };
    struct Binding {
        ClipRef Clip;
        std::vector<int> Motions;  // one for each track
    };

    const std::vector<int>& Bind(SceneObject& root, const ClipRef& clip);
    int MotionOf(const Part& part, AnimationTrack::Property property);

    std::vector<Motion> m_motions;
    std::vector<Binding> m_bindings;
};

}  // namespace zarn

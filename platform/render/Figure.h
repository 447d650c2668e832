#pragma once
#include <boost/container/small_vector.hpp>

#include "platform/render/Renderer.h"
#include "platform/scene/FindNearest.h"

namespace zarn {

/// A model of stiff parts that move at joints, such as a soldier, drawn as one mesh. A joint has a path of
/// names from the figure's object down, by which clips move it as if it were a scene object; it becomes one
/// as soon as somebody asks for it.
class Figure final : public MeshRenderer, public PartsOnDemand {
 public:
    struct Joint {
        std::string Name;
        int Parent = -1;  // an earlier one; none: the figure's object
        LocalPlace Rest;
    };
    static constexpr std::size_t kMostJoints = 256;  // a vertex names its own in one byte
    /// What all copies of a figure share.
    struct Build {
        std::vector<Joint> Joints;
        std::shared_ptr<Mesh> Shape;  // each vertex as its joint sees it
        Bounds Reach;                 // around the figure, whatever its clips do, as its object sees it

        /// By its path; -1 when there is none.
        int FindJoint(std::string_view path) const;
        /// Around the figure at rest, as its object sees it.
        Bounds Box() const;
        /// Those of the shape, while the joints stand at these places.
        std::vector<Vector3> VerticesAt(std::span<const Matrix> places) const;
    };

    void SetBuild(std::shared_ptr<const Build> build);
    const Build& GetBuild() const { return *m_build; }

    /// How a joint stands to the one above it.
    const LocalPlace& PlaceOf(int joint) const;
    void SetPlace(int joint, const LocalPlace& place);

    /// Joints by their own names. Who hides the object of one hides the shapes of all below it.
    SceneObject* FindPart(std::string_view name) override;

    /// Where the joints stand in the world; those that are hidden have no size.
    using Places = boost::container::small_vector<Matrix, 16>;
    Places JointsInWorld() const;
    std::vector<Vector3> VerticesInWorld() const { return m_build->VerticesAt(JointsInWorld()); }

    Bounds WorldBounds() const override;
    void Draw(const Camera& camera, DrawList& list) override;

 private:
    void OnCopied(const CopyMap& copies) override;
    /// Makes it if need be, and those above it.
    SceneObject& ObjectOf(int joint);

    std::shared_ptr<const Build> m_build = std::make_shared<Build>();
    std::vector<LocalPlace> m_places;          // of those that are no scene objects
    std::vector<Live<SceneObject>> m_objects;  // absent for the others
};

}  // namespace zarn

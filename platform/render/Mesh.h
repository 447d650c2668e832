#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "platform/math/Geometry.h"
#include "platform/scene/Component.h"

namespace zarn {

/// Triangles over shared vertices. Their corners run clockwise as seen from the front.
struct Mesh {
    std::string Name;
    std::vector<Vector3> Vertices, Normals;
    std::vector<Vector2> Uvs;
    std::vector<Color> Colors;  // none: white
    /// For each vertex, from 0 to 1: how far it takes the colour of its side, and how far it shines by
    /// itself.
    std::vector<float> SideShares, GlowShares;
    /// For each vertex the joint of a Figure that it moves with; none: the first.
    std::vector<std::uint8_t> Joints;
    std::vector<std::uint16_t> Triangles;
    Bounds Box;
    bool IsReadable = true;

    /// To be called after any change: it also lets the cameras see the new vertices.
    void RecalculateBounds() {
        Box = Bounds::Around(Vertices);
        ++m_stamp;
    }
    unsigned Stamp() const { return m_stamp; }

    /// A box around the origin.
    static Mesh MakeBox(Vector3 size);
    /// A square of size 1 around the origin that lies on the ground.
    static Mesh MakeGroundQuad();
    /// A circle of size 1 on the ground: a sharp line that fades out towards the middle.
    static Mesh MakeGroundRing();

 private:
    unsigned m_stamp = 0;
};

/// Gives the renderer of its object a mesh.
class MeshFilter final : public Component {
 public:
    std::shared_ptr<zarn::Mesh> Mesh;
};

}  // namespace zarn

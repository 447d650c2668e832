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
    std::vector<std::uint16_t> Triangles;
    Bounds Box;
    bool IsReadable = true;

    void RecalculateBounds() { Box = Bounds::Around(Vertices); }

    /// A box around the origin.
    static Mesh MakeBox(Vector3 size);
};

/// Gives the renderer of its object a mesh.
class MeshFilter final : public Component {
 public:
    TYPE_NAME("MeshFilter")
    std::shared_ptr<zarn::Mesh> Mesh;
};

}  // namespace zarn

/*
 * Builds simple meshes from formulas. Each function fills the vertex lists, adds triangles over
 * them and ends with RecalculateBounds. Without that call the box would not fit the vertices and
 * the stamp would not change.
 */
#include "platform/render/Mesh.h"

namespace zarn {

Mesh Mesh::MakeBox(Vector3 size) {
    Mesh mesh;
    mesh.Name = "Box";
    // Each side has four vertices of its own, 24 in all, since a corner shared between sides could
    // hold only one normal.
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {-1.0f, 1.0f}) {
            Vector3 normal(0), up(0);
            normal[axis] = side;
            up[(axis + 1) % 3] = 1;
            const Vector3 right = glm::cross(up, normal);
            const auto first = static_cast<std::uint16_t>(mesh.Vertices.size());
            for (const Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
                const Vector2 place = corner * 2.0f - 1.0f;
                // The minus makes the corners run clockwise as seen from outside. A size of 2 puts
                // them at 1 from the middle on each axis.
                mesh.Vertices.push_back((normal - right * place.x + up * place.y) * size * 0.5f);
                mesh.Normals.push_back(normal);
                mesh.Uvs.push_back(corner);
            }
            for (const int corner : {0, 1, 2, 0, 2, 3}) {
                mesh.Triangles.push_back(static_cast<std::uint16_t>(first + corner));
            }
        }
    }
    mesh.RecalculateBounds();
    return mesh;
}

Mesh Mesh::MakeGroundQuad() {
    Mesh mesh;
    mesh.Name = "Quad";
    mesh.Uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (const Vector2 corner : mesh.Uvs) mesh.Vertices.emplace_back(corner.x - 0.5f, 0, corner.y - 0.5f);
    mesh.Triangles = {0, 1, 2, 0, 2, 3};
    mesh.RecalculateBounds();
    return mesh;
}

Mesh Mesh::MakeGroundRing() {
    constexpr int kSides = 48;
    constexpr std::pair<float, float> kRadiusAndAlpha[] = {
        {0.5f, 1}, {0.488f, 1}, {0.484f, 0.3f}, {0.42f, 0}};
    constexpr int kBands = std::size(kRadiusAndAlpha);
    Mesh mesh;
    mesh.Name = "Ring";
    // Runs to kSides inclusive: the last row repeats the place of the first, so the ring closes
    // without wrapping an index.
    for (int side = 0; side <= kSides; ++side) {
        const float angle = side * 360 * kDegreesToRadians / kSides;
        for (const auto& [radius, alpha] : kRadiusAndAlpha) {
            mesh.Vertices.push_back(Vector3(std::sin(angle), 0, std::cos(angle)) * radius);
            mesh.Colors.push_back(Color().WithAlpha(alpha));
        }
        for (int band = 1; side > 0 && band < kBands; ++band) {
            // For side 1 and band 1 these are 5 and 4; taking off kBands gives 1 and 0, the same
            // circles one row back.
            const int inner = side * kBands + band, outer = inner - 1;
            for (const int corner : {inner - kBands, outer - kBands, outer, inner - kBands, outer, inner})
                mesh.Triangles.push_back(static_cast<std::uint16_t>(corner));
        }
    }
    mesh.RecalculateBounds();
    return mesh;
}

}  // namespace zarn

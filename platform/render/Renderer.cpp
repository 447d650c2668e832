#include "platform/render/Renderer.h"

#include "platform/render/Atmosphere.h"

namespace zarn {
namespace {

std::vector<Renderer*> g_renderers;

/// Grows a triangle by a pixel, so that nothing shines through between it and its neighbours.
void CloseSeams(std::vector<Vector2>& points) {
    Vector2 center(0);
    for (const Vector2 point : points) center += point / static_cast<float>(points.size());
    for (Vector2& point : points) {
        const float distance = glm::distance(point, center);
        if (distance > 0.1f) point += (point - center) * (1.5f / distance);
    }
}

}  // namespace

Atmosphere& Atmosphere::Current() {
    static Atmosphere atmosphere;
    return atmosphere;
}

void Renderer::OnEnabled() { g_renderers.push_back(this); }
void Renderer::OnDisabled() { std::erase(g_renderers, this); }
const std::vector<Renderer*>& Renderer::All() { return g_renderers; }

Materials& Renderer::OwnMaterials() {
    if (SharedMaterials != m_own) {
        for (auto& material : SharedMaterials) {
            if (material) material = std::make_shared<Material>(*material);
        }
        m_own = Materials(SharedMaterials);
    }
    return SharedMaterials;
}

Color Renderer::MainColor() const {
    static const ShaderProperty color("_Color");
    if (PropertyBlock.Has(color)) return PropertyBlock.GetColor(color);
    return SharedMaterials.empty() || !SharedMaterials.front() ? Color{}
                                                               : SharedMaterials.front()->MainColor();
}

Mesh Mesh::MakeBox(Vector3 size) {
    Mesh mesh;
    mesh.Name = "Box";
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {-1.0f, 1.0f}) {
            Vector3 normal(0), up(0);
            normal[axis] = side;
            up[(axis + 1) % 3] = 1;
            const Vector3 right = glm::cross(up, normal);
            const auto first = static_cast<std::uint16_t>(mesh.Vertices.size());
            for (const Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
                const Vector2 place = corner * 2.0f - 1.0f;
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

Bounds MeshRenderer::WorldBounds() const {
    const MeshFilter* filter = Object().GetComponent<MeshFilter>();
    if (!filter || !filter->Mesh) return Renderer::WorldBounds();
    return filter->Mesh->Box.Transformed(GetTransform().WorldMatrix());
}

void MeshRenderer::Draw(const Camera& camera, Painter& painter) {
    const MeshFilter* filter = Object().GetComponent<MeshFilter>();
    if (!filter || !filter->Mesh) return;
    const Mesh& mesh = *filter->Mesh;
    std::vector<Vector3> places;
    for (const Vector3& vertex : mesh.Vertices) places.push_back(GetTransform().TransformPoint(vertex));

    struct Face {
        std::array<Vector3, 3> Corners;
        float Distance, Light;
    };
    std::vector<Face> faces;
    const Vector3 eye = camera.GetTransform().Position(), ahead = camera.GetTransform().Forward();
    static const Vector3 kSun = glm::normalize(Vector3(-0.4f, 1, -0.6f));
    for (std::size_t i = 0; i + 2 < mesh.Triangles.size(); i += 3) {
        const std::array corners{places.at(mesh.Triangles[i]), places.at(mesh.Triangles[i + 1]),
                                 places.at(mesh.Triangles[i + 2])};
        const Vector3 normal = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
        if (glm::dot(normal, camera.IsOrthographic ? ahead : corners[0] - eye) >= 0) continue;
        const Vector3 center = (corners[0] + corners[1] + corners[2]) / 3.0f;
        const float light = 0.7f + 0.3f * glm::dot(glm::normalize(normal), kSun);
        faces.push_back({corners, glm::dot(center - eye, ahead), light});
    }
    std::ranges::sort(faces, std::greater(), &Face::Distance);
    const Color color = MainColor();
    for (const Face& face : faces) {
        const Color lit{color.R * face.Light, color.G * face.Light, color.B * face.Light, color.A};
        std::vector<Vector2> points = camera.ProjectPolygon(face.Corners);
        CloseSeams(points);
        painter.FillPolygon(points, lit);
    }
}

}  // namespace zarn

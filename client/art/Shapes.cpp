/*
 * Builds flat-shaded faces and simple solids into a mesh. AddShape stacks copies of an outline at
 * several heights, joins each ring of corners to the next with faces and closes both ends; these
 * faces and those of AddFace go through AddShadedFace, which drops collapsed corners and appends
 * the vertices. Faces share no vertices, so each keeps its own normal. Corners must run clockwise
 * as seen from the front, and all vertex arrays of a mesh must grow together.
 */
#include "client/art/Shapes.h"

namespace zarn::art {
namespace {

/// Every shape is a little darker at its foot, which sets it off from what it stands on.
constexpr float kShadeAtFoot = 0.84f;

/// A cut through a shape: its height, and its width along x and z, all as parts of the whole.
struct Cut {
    float Height;
    Vector2 Width;
};

std::vector<Cut> CutsOf(const Shape& shape) {
    if (shape.Kind == ShapeKind::ball) {
        // Four cuts from foot to top, narrow at both ends and widest at 0.3 of the height; a ball
        // ignores Top.
        return {{0, Vector2(0.45f)}, {0.3f, Vector2(1)}, {0.72f, Vector2(0.95f)}, {1, Vector2(0.4f)}};
    }
    // A roof closes to nothing along z but keeps its Top along x, which leaves the ridge.
    const Vector2 top = shape.Kind == ShapeKind::roof ? Vector2(shape.Top, 0) : Vector2(shape.Top);
    return {{0, Vector2(1)}, {1, top}};
}

/// Clockwise as seen from above.
std::vector<Vector2> OutlineOf(const Shape& shape) {
    if (shape.Kind == ShapeKind::box || shape.Kind == ShapeKind::roof) {
        return {{-0.5f, -0.5f}, {-0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}};
    }
    std::vector<Vector2> outline;
    for (int side = 0; side < shape.Sides; ++side) {
        // The minus sign makes the corners run clockwise, like those of the box. The half step
        // puts flat sides where corners would be: with 4 sides the first corner is at -45 degrees,
        // in line with a box.
        const float angle = -2 * std::numbers::pi_v<float> * (static_cast<float>(side) + 0.5f) /
                            static_cast<float>(shape.Sides);
        outline.push_back(Vector2(std::cos(angle), std::sin(angle)) * 0.5f);
    }
    return outline;
}

struct Corner {
    Vector3 Place;
    float Brightness = 1;
};

/// Where the next vertices of the mesh begin.
std::size_t FirstOfNew(const Mesh& mesh, std::size_t count) {
    // Triangles hold 16-bit indices, which would wrap around in a larger mesh. Callers ask before
    // they append, so nothing of the face or piece has been added when this throws.
    if (mesh.Vertices.size() + count > std::numeric_limits<std::uint16_t>::max()) {
        throw InvalidOperationException("The mesh " + mesh.Name + " has too many vertices");
    }
    return mesh.Vertices.size();
}

void AddShadedFace(Mesh& mesh, std::vector<Corner> corners, const Paint& paint) {
    // Where a shape runs to a point or a ridge, corners fall together.
    const auto isSame = [](const Corner& one, const Corner& other) { return one.Place == other.Place; };
    // Only neighbours are compared, so the last and the first are checked apart. The side of a
    // pyramid comes with four corners, of which the upper two are equal, and becomes a triangle;
    // the top of a cone shrinks to one corner and is dropped.
    corners.erase(std::unique(corners.begin(), corners.end(), isSame), corners.end());
    if (corners.size() > 1 && isSame(corners.front(), corners.back())) corners.pop_back();
    if (corners.size() < 3) return;
    const Vector3 normal =
        glm::cross(corners[1].Place - corners[0].Place, corners[2].Place - corners[0].Place);
    // Three corners in a line have no normal, and normalizing zero would give no usable numbers.
    if (normal == Vector3(0)) return;

    const std::size_t first = FirstOfNew(mesh, corners.size());
    for (const auto& [place, brightness] : corners) {
        mesh.Vertices.push_back(place);
        mesh.Normals.push_back(glm::normalize(normal));
        mesh.Colors.push_back(paint.Color * Color{brightness, brightness, brightness});
        mesh.SideShares.push_back(paint.TakesSideColor);
        mesh.GlowShares.push_back(paint.Glows);
    }
    // A fan from the first corner: four corners give 0 1 2 and 0 2 3. It fills the face properly
    // only if the outline is convex.
    for (std::size_t i = 2; i < corners.size(); ++i) {
        for (const std::size_t corner : {first, first + i - 1, first + i}) {
            mesh.Triangles.push_back(static_cast<std::uint16_t>(corner));
        }
    }
}

}  // namespace

void AddCopy(Mesh& mesh, const Mesh& piece, const Matrix& place) {
    const std::size_t first = FirstOfNew(mesh, piece.Vertices.size());
    for (const Vector3& vertex : piece.Vertices) mesh.Vertices.push_back(place * Vector4(vertex, 1));
    // With 0 as the fourth part the normal is turned but not moved. Scale goes out by normalizing,
    // which is right only for a scale equal in all directions.
    for (const Vector3& normal : piece.Normals)
        mesh.Normals.push_back(glm::normalize(Vector3(place * Vector4(normal, 0))));
    mesh.Colors.insert(mesh.Colors.end(), piece.Colors.begin(), piece.Colors.end());
    mesh.SideShares.insert(mesh.SideShares.end(), piece.SideShares.begin(), piece.SideShares.end());
    mesh.GlowShares.insert(mesh.GlowShares.end(), piece.GlowShares.begin(), piece.GlowShares.end());
    for (const std::size_t corner : piece.Triangles)
        mesh.Triangles.push_back(static_cast<std::uint16_t>(first + corner));
}

void AddFace(Mesh& mesh, std::span<const Vector3> corners, const Paint& paint) {
    std::vector<Corner> shaded;
    for (const Vector3& corner : corners) shaded.push_back({corner});
    AddShadedFace(mesh, std::move(shaded), paint);
}

void AddShape(Mesh& mesh, const Shape& shape, const Matrix& place, const Paint& paint) {
    const std::vector<Vector2> outline = OutlineOf(shape);
    std::vector<std::vector<Corner>> rings;
    for (const Cut& cut : CutsOf(shape)) {
        std::vector<Corner>& ring = rings.emplace_back();
        for (const Vector2 point : outline) {
            const Vector3 local =
                Vector3(point.x * cut.Width.x, cut.Height, point.y * cut.Width.y) * shape.Size;
            // Brightness follows the height within the shape, not in the world: a cut at 0.3 gets
            // 0.84 + 0.16 * 0.3 = 0.888.
            ring.push_back({place * Vector4(local, 1), Mix(kShadeAtFoot, 1, cut.Height)});
        }
    }

    // A mirroring place turns clockwise corners anticlockwise, so they are reversed to keep the
    // normals pointing out.
    const bool isMirrored = glm::determinant(place) < 0;
    const auto add = [&](std::vector<Corner> corners) {
        if (isMirrored) std::ranges::reverse(corners);
        AddShadedFace(mesh, std::move(corners), paint);
    };
    // The foot is seen from below, where the outline runs the other way.
    add({rings.front().rbegin(), rings.front().rend()});
    for (std::size_t level = 1; level < rings.size(); ++level) {
        const std::vector<Corner>&below = rings[level - 1], &above = rings[level];
        for (std::size_t here = 0; here < outline.size(); ++here) {
            // The last side joins up with the first corner again.
            const std::size_t next = (here + 1) % outline.size();
            add({below[here], below[next], above[next], above[here]});
        }
    }
    add(rings.back());
}

}  // namespace zarn::art

/*
 * Stores a triangle mesh in a grid of squares seen from above and casts rays against it.
 * SetTriangles checks the indices and builds a Surface, whose constructor files each triangle
 * under the squares that its box covers. HitLocally then walks the ray over the grid in short
 * stretches, tries the triangles filed there and stops once no nearer hit can follow. Everything
 * is in the collider's local space.
 */
#include "platform/physics/Collider.h"

namespace zarn {
namespace {

/// A ray along the edge between two triangles must not slip through by rounding.
constexpr float kSlack = 1e-4f;

Vector2 FromAbove(Vector3 point) { return {point.x, point.z}; }

}  // namespace

// Nothing changes it after construction, so colliders can share one.
class MeshCollider::Surface {
 public:
    Surface(std::vector<Vector3> vertices, std::vector<int> corners)
        : m_vertices(std::move(vertices)),
          m_corners(std::move(corners)),
          m_bounds(Bounds::Around(m_vertices)) {
        const Vector2 size = FromAbove(m_bounds.Size());
        // Aims at two triangles a square. A land of 40 by 40 cells has 9600 corners, so across =
        // 40 and a square is 1 wide. The lower limits here and below keep the size above zero for
        // an empty or upright mesh.
        const float across = std::ceil(std::sqrt(static_cast<float>(m_corners.size()) / kCornersInSquare));
        m_squareSize = std::max({size.x, size.y, kSlack}) / std::max(across, 1.0f);
        // One more than the division gives, so that points on the far edge have a square too.
        m_counts = Square(size / m_squareSize) + 1;
        m_squares.resize(m_counts.x * m_counts.y);
        for (int first = 0; first < std::ssize(m_corners); first += 3) {
            const Vector3 triangle[] = {Corner(first), Corner(first + 1), Corner(first + 2)};
            const Bounds box = Bounds::Around(triangle);
            ForEachSquare(box.Min(), box.Max(), [&](int square) { m_squares[square].push_back(first); });
        }
    }

    const Bounds& Box() const { return m_bounds; }

    /// Follows the ray through the box, a square's length at a time.
    std::optional<LocalHit> Hit(const Ray& ray) const {
        // A flat mesh has a box without thickness; the slack gives the ray something to enter.
        const std::optional<float> entry = Bounds{m_bounds.Center, m_bounds.Extents + kSlack}.Intersect(ray);
        if (!entry) return std::nullopt;
        // The box's diagonal is the longest way through it. The direction must not be zero, which
        // Collider::CastRay has ruled out.
        const float exit = *entry + (glm::length(m_bounds.Size()) + 1) / glm::length(ray.Direction);
        const float pace = glm::length(FromAbove(ray.Direction));
        // A vertical ray stays over one place, so a single stretch covers it.
        const float step = pace > 0 ? std::min(m_squareSize / pace, exit - *entry) : exit - *entry;

        std::optional<LocalHit> nearest;
        const int steps = step > 0 ? static_cast<int>(std::ceil((exit - *entry) / step)) : 1;
        for (int i = 0; i < steps; ++i) {
            const float from = *entry + step * static_cast<float>(i), to = from + step;
            ForEachSquare(ray.At(from), ray.At(to), [&](int square) {
                for (const int first : m_squares[square]) Try(first, ray, nearest);
            });
            // A hit beyond this stretch may come from a triangle that reaches in from farther on,
            // and the next squares may hold a nearer one.
            if (nearest && nearest->Distance <= to) break;
        }
        return nearest;
    }

 private:
    using Square = glm::ivec2;
    static constexpr float kCornersInSquare = 6;

    Vector3 Corner(int index) const { return m_vertices[m_corners[index]]; }

    Square SquareAt(Vector2 place) const {
        const Vector2 square = (place - FromAbove(m_bounds.Min())) / m_squareSize;
        // Clamped before it is cut to whole numbers, so places off the grid fall to its edge
        // squares.
        return glm::clamp(square, Vector2(0), Vector2(m_counts - 1));
    }

    template <class Action>
    void ForEachSquare(Vector3 one, Vector3 other, const Action& action) const {
        const Square low = SquareAt(FromAbove(glm::min(one, other))),
                     high = SquareAt(FromAbove(glm::max(one, other)));
        for (int y = low.y; y <= high.y; ++y) {
            for (int x = low.x; x <= high.x; ++x) action(y * m_counts.x + x);
        }
    }

    void Try(int first, const Ray& ray, std::optional<LocalHit>& nearest) const {
        const Vector3 a = Corner(first), ab = Corner(first + 1) - a, ac = Corner(first + 2) - a;
        const Vector3 normal = glm::cross(ab, ac);
        const float facing = -glm::dot(ray.Direction, normal);
        // Hit from behind, edge-on, or a triangle without area; the divisions below need facing
        // above zero.
        if (facing <= 0) return;

        const Vector3 from = ray.Origin - a, turned = glm::cross(from, ray.Direction);
        const float distance = glm::dot(from, normal) / facing;
        // The hit is a + u * ab + v * ac. With ab = (0, 0, 4), ac = (4, 4, 0) and a ray down over
        // (1, 1), both are 4 / 16 = 0.25, which gives (1, 1, 1).
        const float u = glm::dot(ac, turned) / facing, v = -glm::dot(ab, turned) / facing;
        if (distance < 0 || u < -kSlack || v < -kSlack || u + v > 1 + kSlack) return;
        if (!nearest || distance < nearest->Distance) nearest = LocalHit{distance, normal};
    }

    std::vector<Vector3> m_vertices;
    std::vector<int> m_corners;
    // Must be declared after m_vertices, from which the constructor computes it.
    Bounds m_bounds;
    float m_squareSize;
    Square m_counts;
    std::vector<std::vector<int>> m_squares;  // the first corner of each triangle that reaches over it
};

void MeshCollider::SetTriangles(std::vector<Vector3> vertices, std::vector<int> corners) {
    const bool isWhole = corners.size() % 3 == 0 && std::ranges::all_of(corners, [&](int corner) {
                             return corner >= 0 && corner < static_cast<int>(vertices.size());
                         });
    // Corner() looks up without a check, so bad indices stop here, and the former surface stays.
    if (!isWhole) throw ArgumentException("The triangles refer to vertices that are not there");
    m_surface = std::make_shared<Surface>(std::move(vertices), std::move(corners));
}

Bounds MeshCollider::LocalBounds() const { return m_surface ? m_surface->Box() : Bounds(); }

std::optional<Collider::LocalHit> MeshCollider::HitLocally(const Ray& ray) const {
    return m_surface ? m_surface->Hit(ray) : std::nullopt;
}

}  // namespace zarn

#pragma once
#include "platform/scene/SceneObject.h"
#include "platform/tasks/Clock.h"

namespace zarn {
class LineRenderer;
}

// Rings, areas and lines that lie on the battlefield.

namespace zarn::view {

/// What a mark says. Its colour is the theme's "Mark" with this name behind it; those of moves, patrols and
/// rally points go by the biome.
ENUM(Mark, Selected, Move, Attack, Patrol, RallyPoint, Task, Range, Aura, Protection, Allowed, Refused,
     EmptyCell, Building, GoldMine)
Color ColorOf(Mark mark);

namespace GroundMarks {

inline constexpr Vector3 kLift{0, 0.08f, 0};  // keeps them out of the ground

/// Just above the ground there. It is quick, and takes every cell as smooth.
Vector3 Laid(Vector3 point);
/// Flat, and one unit across.
SceneObject& MakeRing(Transform& parent, Color color);
void Paint(const SceneObject& mark, Color color);
LineRenderer& MakeLine(Transform& parent, Color color);
/// It follows the ground between the two.
void Lay(LineRenderer& line, Vector3 from, Vector3 to);

}  // namespace GroundMarks

/// A circle around its object, a sector of one, or a square, that clings to hills and slopes.
class GroundArea final : public Component {
 public:
    struct Outline {
        float Radius = 1;                  // half a side of a square
        float Angle = 360, Direction = 0;  // degrees
        bool IsFilled = false, IsSquare = false;
        friend bool operator==(const Outline&, const Outline&) = default;
    };

    Outline Shape;

 private:
    void OnLateUpdate() override;

    std::optional<std::pair<Outline, Vector3>> m_drawn;
};

/// Marks that stay for as long as their owner wants.
class GroundMarkSet {
 public:
    GroundMarkSet() = default;
    GroundMarkSet(const GroundMarkSet&) = delete;
    ~GroundMarkSet() { Clear(); }

    void AddPoint(Vector3 point, Mark mark);
    void AddLine(Vector3 from, Vector3 to, Mark mark);
    GroundArea& AddArea(GroundArea::Outline shape, Mark mark);
    /// It goes along with `center`. Without a radius there is none.
    void AddCircle(const Transform& center, float radius, Mark mark);
    /// A ring that shrinks and fades, and is gone then. It goes along with `followed`.
    void AddFlash(Vector3 position, float diameter, Mark mark, const Transform* followed = nullptr);

    bool IsEmpty() const { return m_objects.empty(); }
    void Clear();
    /// Those that are there now go by themselves.
    void ClearAfter(Seconds time) const;

 private:
    SceneObject& AddRing(Vector3 position, float diameter, Mark mark);

    std::vector<Live<SceneObject>> m_objects;
};

}  // namespace zarn::view

#include "client/battle/selection/GroundMarks.h"

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/map/ClientMapInstance.h"
#include "client/gui/sides/ClientBattleAppearanceSettings.h"
#include "platform/render/Lines.h"
#include "platform/scene/DataFields.h"
#include "platform/tasks/FrameLoop.h"

namespace zarn::view {

namespace {

using namespace GroundMarks;

constexpr float kLineWidth = 0.09f;

/// Adds what lies between two radii of the shape.
void AddBand(Mesh& mesh, const GroundArea::Outline& shape, float inner, float outer, float alpha) {
    constexpr int kSegments = 56;
    for (int i = 0; i <= kSegments; ++i) {
        Vector3 outwards =
            FromEuler({0, shape.Direction + shape.Angle * (float(i) / kSegments - 0.5f), 0}) * kForward;
        if (shape.IsSquare) outwards /= std::max(std::abs(outwards.x), std::abs(outwards.z));
        const int here = std::ssize(mesh.Vertices), next = here + 2;
        mesh.Vertices.insert(mesh.Vertices.end(), {outwards * inner, outwards * outer});
        if (i == kSegments) break;
        for (const int corner : {here, here + 1, next + 1, here, next + 1, next})
            mesh.Triangles.push_back(corner);
    }
    mesh.Colors.resize(mesh.Vertices.size(), Color().WithAlpha(alpha));
    mesh.Normals.resize(mesh.Vertices.size(), kUp);
    mesh.RecalculateBounds();
}

SceneObject& MakeMark(Transform& parent, std::shared_ptr<Mesh> mesh, Color color) {
    static const auto material = std::make_shared<Material>("Unlit");
    SceneObject& mark = SceneObject::Create("Mark", &parent);
    mark.AddComponent<MeshFilter>().Mesh = std::move(mesh);
    MeshRenderer& renderer = mark.AddComponent<MeshRenderer>();
    renderer.SharedMaterials = {material};
    renderer.CastsShadows = false;
    Paint(mark, color);
    return mark;
}

Transform& MarksNode() { return ClientBattleContext::Screen->SelectorNode(); }

class MarkFollower final : public Component {
 public:
    Live<const SceneObject> Followed;

 private:
    void OnUpdate() override {
        if (Followed && Followed->IsActive())
            GetTransform().SetPosition(Followed->GetTransform().Position() + kLift);
    }
};

/// Ends its object when its time is over.
class PassingMark final : public Component {
 public:
    Seconds Life{0};
    std::function<void(float part)> OnAging;

 private:
    void OnUpdate() override {
        m_age += FrameLoop::Current().Delta(FrameClock::Unscaled);
        if (m_age >= Life) return Object().Destroy();
        if (OnAging) OnAging(m_age / Life);
    }

    Seconds m_age{0};
};

}  // namespace

Color ColorOf(Mark mark) {
    const auto& settings = ClientBattleAppearanceSettings::Current();
    const MapBiomeEnum biome = ClientMapInstance::GetCurrentBiome();
    if (mark == Mark::Move) return settings.GetMoveCommandActionColor(biome);
    if (mark == Mark::Patrol) return settings.GetPatrolLinesColor(biome);
    if (mark == Mark::RallyPoint) return settings.GetRallyPointColor(biome);
    return ThemeValue<Color>(fmt::format("Mark{}", mark));
}

Vector3 GroundMarks::Laid(Vector3 point) {
    const ClientBattleMap& map = Entities().Map;
    const Point2I cell = map.EnsureCellWithinMap(BattleMap3DUtils::CellUnderPoint(point));
    const Vector2 within = glm::clamp(Vector2(point.x - cell.X, point.z - cell.Y), 0.0f, 1.0f);
    const auto inRow = [&](int y) {
        return Mix(map.CellWorldPoint({cell.X, y}).y, map.CellWorldPoint({cell.X + 1, y}).y, within.x);
    };
    return Vector3(point.x, Mix(inRow(cell.Y), inRow(cell.Y + 1), within.y), point.z) + kLift;
}

SceneObject& GroundMarks::MakeRing(Transform& parent, Color color) {
    static const std::shared_ptr<Mesh> ring = [] {
        constexpr float kInner = 0.43f, kOuter = 0.5f, kGlow = 0.34f;
        auto mesh = std::make_shared<Mesh>();
        AddBand(*mesh, {}, kGlow, kInner, 0.25f);
        AddBand(*mesh, {}, kInner, kOuter, 0.95f);
        return mesh;
    }();
    return MakeMark(parent, ring, color);
}

void GroundMarks::Paint(const SceneObject& mark, Color color) {
    mark.GetComponent<Renderer>()->PropertyBlock.SetColor("_Color", color);
}

LineRenderer& GroundMarks::MakeLine(Transform& parent, Color color) {
    LineRenderer& line = SceneObject::Create("Line", &parent).AddComponent<LineRenderer>();
    line.StartWidth = line.EndWidth = kLineWidth;
    line.StartColor = line.EndColor = color;
    return line;
}

void GroundMarks::Lay(LineRenderer& line, Vector3 from, Vector3 to) {
    const int steps = static_cast<int>(2 * glm::distance(from, to)) + 1;
    line.Points.clear();
    for (int i = 0; i <= steps; ++i) line.Points.push_back(Laid(Mix(from, to, float(i) / steps)) + kLift);
}

void GroundArea::OnLateUpdate() {
    constexpr float kFillAlpha = 0.38f;
    const Vector3 center = GetTransform().Position();
    if (m_drawn == std::pair(Shape, center)) return;
    m_drawn = {Shape, center};

    Mesh& mesh = *Object().GetComponent<MeshFilter>()->Mesh;
    mesh.Vertices.clear();
    mesh.Triangles.clear();
    mesh.Colors.clear();
    const float inner = std::max(Shape.Radius - kLineWidth, 0.0f);
    for (float radius = 0; Shape.IsFilled && radius < inner; ++radius)
        AddBand(mesh, Shape, radius, std::min(radius + 1, inner), kFillAlpha);
    AddBand(mesh, Shape, inner, Shape.Radius, 1);
    for (Vector3& vertex : mesh.Vertices) vertex = Laid(center + vertex) - center;
    mesh.RecalculateBounds();
}

SceneObject& GroundMarkSet::AddRing(Vector3 position, float diameter, Mark mark) {
    SceneObject& ring = MakeRing(MarksNode(), ColorOf(mark));
    ring.GetTransform().SetPosition(position + kLift);
    ring.GetTransform().SetLocalScale(Vector3(diameter));
    return *m_objects.emplace_back(&ring);
}

void GroundMarkSet::AddPoint(Vector3 point, Mark mark) {
    for (const float diameter : {1.1f, 0.45f}) AddRing(point, diameter, mark);
}

void GroundMarkSet::AddLine(Vector3 from, Vector3 to, Mark mark) {
    LineRenderer& line = MakeLine(MarksNode(), ColorOf(mark));
    Lay(line, from, to);
    m_objects.emplace_back(&line.Object());
}

GroundArea& GroundMarkSet::AddArea(GroundArea::Outline shape, Mark mark) {
    auto& area = m_objects.emplace_back(&MakeMark(MarksNode(), std::make_shared<Mesh>(), ColorOf(mark)))
                     ->AddComponent<GroundArea>();
    area.Shape = shape;
    return area;
}

void GroundMarkSet::AddCircle(const Transform& center, float radius, Mark mark) {
    if (radius <= 0) return;
    SceneObject& circle = AddArea({radius}, mark).Object();
    circle.GetTransform().SetPosition(center.Position());
    circle.AddComponent<MarkFollower>().Followed = &center.Object();
}

void GroundMarkSet::AddFlash(Vector3 position, float diameter, Mark mark, const Transform* followed) {
    constexpr float kFinalSize = 0.55f;
    SceneObject& ring = AddRing(position, diameter, mark);
    if (followed) ring.AddComponent<MarkFollower>().Followed = &followed->Object();
    PassingMark& passing = ring.AddComponent<PassingMark>();
    passing.Life = Seconds(0.7);
    passing.OnAging = [&ring, diameter, color = ColorOf(mark)](float part) {
        ring.GetTransform().SetLocalScale(Vector3(diameter * Mix(1.0f, kFinalSize, part)));
        Paint(ring, color.WithAlpha(1 - part * part));
    };
}

void GroundMarkSet::Clear() {
    for (const Live<SceneObject>& object : std::exchange(m_objects, {})) {
        if (!object) continue;
        object->SetActive(false);
        object->Destroy();
    }
}

void GroundMarkSet::ClearAfter(Seconds time) const {
    for (const Live<SceneObject>& object : m_objects) {
        if (object) object->AddComponent<PassingMark>().Life = time;
    }
}

}  // namespace zarn::view

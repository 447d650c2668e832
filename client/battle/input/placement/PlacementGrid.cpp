#include "client/battle/input/placement/PlacementGrid.h"

#include "client/battle/buildings/ClientBuildingHelper.h"
#include "client/battle/input/InputSurroundings.h"
#include "client/battle/map/ClientBattleMap.h"
#include "client/battle/selection/GroundMarks.h"
#include "platform/render/Renderer.h"

namespace zarn::view {

namespace {

constexpr float kFaint = 0.28f, kStrong = 0.6f;

SceneObject& MakeLayer(Transform& parent, const char* shader) {
    SceneObject& layer = SceneObject::Create("Grid", &parent);
    layer.AddComponent<MeshFilter>().Mesh = std::make_shared<Mesh>();
    MeshRenderer& renderer = layer.AddComponent<MeshRenderer>();
    renderer.SharedMaterials = {std::make_shared<Material>(shader)};
    renderer.CastsShadows = false;
    return layer;
}

/// Gives each cell of the area the colour that is asked for it, if any.
void Tile(const SceneObject& layer, const RectI& area,
          const std::function<std::optional<Color>(Point2I)>& colorOf) {
    constexpr float kNear = 0.05f, kFar = 1 - kNear;  // leaves a seam between the tiles
    Mesh& mesh = *layer.GetComponent<MeshFilter>()->Mesh;
    mesh.Vertices.clear();
    mesh.Triangles.clear();
    mesh.Colors.clear();
    ForEachCellOf(area, [&](Point2I cell) {
        const std::optional<Color> color = colorOf(cell);
        if (!color) return;
        for (const int corner : {0, 3, 1, 3, 0, 2}) mesh.Triangles.push_back(mesh.Vertices.size() + corner);
        for (const float z : {kNear, kFar}) {
            for (const float x : {kNear, kFar})
                mesh.Vertices.push_back(GroundMarks::Laid({cell.X + x, 0, cell.Y + z}));
        }
        mesh.Colors.resize(mesh.Vertices.size(), *color);
    });
    mesh.Normals.assign(mesh.Vertices.size(), kUp);
    mesh.RecalculateBounds();
}

void DrawStatic(const SceneObject& layer, const DeployRules& rules) {
    const Color building = ColorOf(Mark::Building).WithAlpha(kFaint),
                goldMine = ColorOf(Mark::GoldMine).WithAlpha(kFaint);
    Tile(layer, rules.Map.Rect().EnsureWithinRect(FieldCamera().VisibleCellRect()),
         [&](Point2I cell) -> std::optional<Color> {
             const ClientBattleCell& ground = rules.Map.Cell(cell);
             if (!ground.CheckByMask(ClientBattleCell::DARK_MASK)) return {};
             if (!ground.CheckByMask(ClientBattleCell::BUILDING_CELL_MASK)) return building;
             if (ClientBuildingHelper::IsBase(rules.Prototype) &&
                 !ground.CheckByMask(ClientBattleCell::GOLD_MINE_MASK))
                 return goldMine;
             return {};
         });
}

/// For a shipyard it has to be under some place where that can stand.
bool IsOffered(const DeployRules& rules, Point2I cell) {
    if (!ClientBuildingHelper::IsWater(rules.Prototype)) return rules.IsCellFree(cell);
    bool isCovered = false;
    ForEachCellOf(rules.Footprint({0, 0}),
                  [&](Point2I within) { isCovered = isCovered || rules.CanDeploy(cell - within); });
    return isCovered;
}

void DrawDynamic(const SceneObject& layer, const DeployRules& rules, const RectI& footprint) {
    const Vector2 size(footprint.Width(), footprint.Height()),
        center = Vector2(footprint.XMin(), footprint.YMin()) + size / 2.0f;
    const float radius = std::floor(std::min(size.x, size.y) / 2) + PlacementGrid::EMPTY_CELLS_RADIUS + 0.5f;
    const Color empty = ColorOf(Mark::EmptyCell).WithAlpha(kFaint),
                free = ColorOf(Mark::Allowed).WithAlpha(kStrong),
                occupied = ColorOf(Mark::Refused).WithAlpha(kStrong);
    RectI area = footprint;
    area.Inflate(PlacementGrid::EMPTY_CELLS_RADIUS);
    Tile(layer, rules.Map.Rect().EnsureWithinRect(area), [&](Point2I cell) -> std::optional<Color> {
        if (glm::distance(center, Vector2(cell.X, cell.Y) + 0.5f) > radius) return {};
        if (footprint.Contains(cell))
            return IsOffered(rules, cell) && rules.RestrictionArea.Contains(cell) ? free : occupied;
        return IsOffered(rules, cell) ? std::optional(empty) : std::nullopt;
    });
    Material& material = *layer.GetComponent<Renderer>()->SharedMaterials.front();
    material.SetFloat("_Size", std::max(size.x, size.y) / 2);
    material.SetVector("_Center", {center.x, 0, center.y, 0});
}

}  // namespace

PlacementGrid::PlacementGrid(Transform& parent)
    : m_static(&MakeLayer(parent, "Unlit")), m_dynamic(&MakeLayer(parent, "Grid")) {}

PlacementGrid::~PlacementGrid() {
    for (const Live<SceneObject>& layer : {m_static, m_dynamic}) {
        if (layer) layer->Destroy();
    }
}

void PlacementGrid::Draw(const DeployRules& rules, Point2I place) {
    DrawStatic(*m_static, rules);
    DrawDynamic(*m_dynamic, rules, rules.Footprint(place));
}

}  // namespace zarn::view

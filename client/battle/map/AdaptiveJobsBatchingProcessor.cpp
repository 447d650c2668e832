#include "client/battle/map/AdaptiveJobsBatchingProcessor.h"

#include "client/art/Terrain.h"
#include "client/battle/camera/BattlefieldCamera.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/logic/ParamNames.h"

namespace zarn::view {

namespace {

using Processor = AdaptiveJobsBatchingProcessor;

RectI Grown(RectI rect, int cells) {
    rect.Inflate(cells);
    return rect;
}

bool IsBuiltOn(Point2I place) {
    const ClientBattleCell* const cell = Entities().Map.TryGetCell(place);
    return cell && !cell->CheckByMask(ClientBattleCell::BUILDING_CELL_MASK);
}

void Append(Mesh& merged, const Mesh& mesh, const Matrix& place) {
    const std::size_t first = merged.Vertices.size(), end = first + mesh.Vertices.size();
    if (end > Processor::VERTEX_BUFFER_LENGTH ||
        merged.Triangles.size() + mesh.Triangles.size() > Processor::TRIS_BUFFER_LENGTH)
        return;
    for (const Vector3 vertex : mesh.Vertices) merged.Vertices.emplace_back(place * Vector4(vertex, 1));
    for (const Vector3 normal : mesh.Normals) merged.Normals.emplace_back(place * Vector4(normal, 0));
    for (const int corner : mesh.Triangles) merged.Triangles.push_back(first + corner);
    merged.Uvs.insert(merged.Uvs.end(), mesh.Uvs.begin(), mesh.Uvs.end());
    merged.Colors.insert(merged.Colors.end(), mesh.Colors.begin(), mesh.Colors.end());
    merged.Normals.resize(end, kUp);
    merged.Uvs.resize(end, Vector2(0));
    merged.Colors.resize(end, Color{1, 1, 1, 1});
}

}  // namespace

void MaterialSettings::DataParts(DataFields& data) {
    data("MaterialName", MaterialName);
    data("Layer", Layer);
    data("SplitByShadows", SplitByShadows);
    data("EnableShadows", EnableShadows);
}

void Processor::Prepare(std::span<const MaterialSettings> materialSettings, BattlefieldCamera& camera) {
    HVLogger::Debug("AdaptiveJobsBatchingProcessor.Prepare::Begin preparing map.");
    m_battlefieldCamera = &camera;
    camera.OnTransformChanged.Add(this, &Processor::OnVisibleCellsChanged);
    HVLogger::DebugFmt("{0}.{1}::MaterialSettings has {2} materials. Begin collecting objects.",
                       "AdaptiveJobsBatchingProcessor", "Prepare", materialSettings.size());
    for (const MeshFilter* filter : Object().GetComponentsInChildren<MeshFilter>())
        Collect(*filter, materialSettings);
    HVLogger::Debug("AdaptiveJobsBatchingProcessor.Prepare::Map is ready.");
}

void Processor::Collect(const MeshFilter& filter, std::span<const MaterialSettings> materialSettings) {
    const SceneObject& object = filter.Object();
    Renderer* const renderer = object.GetComponent<Renderer>();
    if (!filter.Mesh || !renderer || renderer->SharedMaterials.empty()) return;
    if (renderer->SharedMaterials.size() > 1) {
        return HVLogger::Warning(
            "AdaptiveJobsBatchingProcessor.Prepare::Renderer contains more than 1 material.",
            {{CEParamNameS::RendererName, object.Name}});
    }
    const std::shared_ptr<Material>& material = renderer->SharedMaterials.front();
    const auto settings =
        std::ranges::find(materialSettings, material->Name, &MaterialSettings::MaterialName);
    if (settings == materialSettings.end()) return;
    if (!filter.Mesh->IsReadable) {
        return HVLogger::Warning(
            "AdaptiveJobsBatchingProcessor.Prepare::Mesh is not readable. Please mark it as Read/Write in "
            "import settings.",
            {{CEParamNameS::MeshName, filter.Mesh->Name}});
    }
    renderer->SetEnabled(false);
    MaterialData& group =
        GroupOf(material, settings->SplitByShadows ? renderer->CastsShadows : settings->EnableShadows,
                settings->Layer);
    const Point2I cell = BattleMap3DUtils::CellUnderPoint(object.GetTransform().Position());
    group.CellDatas[{cell.Y, cell.X}].push_back({&filter.Object(), object.GetTransform().WorldMatrix(),
                                                 filter.Mesh, object.Tag == art::kCleanableTag});
}

Processor::MaterialData& Processor::GroupOf(const std::shared_ptr<Material>& material, bool shadows,
                                            int layer) {
    for (MaterialData& group : m_materialDatas) {
        if (group.SharedMaterial == material && group.Shadows == shadows) return group;
    }
    SceneObject& object = SceneObject::Create(
        "land " + material->Name + "_shadows_" + (shadows ? "True" : "False"), &GetTransform());
    object.Layer = layer;
    const auto mesh = object.AddComponent<MeshFilter>().Mesh = std::make_shared<Mesh>();
    Renderer& renderer = object.AddComponent<MeshRenderer>();
    renderer.SharedMaterials = {material};
    renderer.CastsShadows = shadows;
    return m_materialDatas.emplace_back(MaterialData{material, shadows, mesh});
}

void Processor::OnVisibleCellsChanged(RectI, RectI) {
    const RectI visible = m_battlefieldCamera->NativeVisibleCellRect();
    if (m_rect.Contains(visible)) return;
    m_rect = Grown(visible, 1);
    m_batchRect = Grown(visible, 2);
    Batch();
}

void Processor::OnLateUpdate() {
    if (!BattleEntities::Exists() || !std::exchange(m_updateMeshes, false)) return;
    for (const MaterialData& group : m_materialDatas) Merge(group);
}

void Processor::Merge(const MaterialData& group) const {
    Mesh& merged = *group.GenericMesh;
    merged.Vertices.clear();
    merged.Normals.clear();
    merged.Uvs.clear();
    merged.Colors.clear();
    merged.Triangles.clear();
    for (const auto& [place, objects] : group.CellDatas) {
        const Point2I cell(place.second, place.first);
        if (!m_batchRect.Contains(cell) ||
            (std::ranges::any_of(objects, &ObjectData::Cleanable) && IsBuiltOn(cell)))
            continue;
        for (const ObjectData& object : objects) {
            if (object.Object->IsActiveSelf()) Append(merged, *object.MeshData, object.LocalToWorld);
        }
    }
    merged.RecalculateBounds();
}

}  // namespace zarn::view

#pragma once

#include "client/gui/sides/BattleSideColor.h"
#include "core/geometry/RectI.h"
#include "platform/render/Renderer.h"
#include "platform/scene/DataFields.h"

namespace zarn::view {

class BattlefieldCamera;

struct MaterialSettings {
    std::string MaterialName;
    int Layer = 0;
    /// Those that cast shadows and those that do not stay apart; else all go by EnableShadows.
    bool SplitByShadows = true, EnableShadows = false;

    void DataParts(DataFields& data);
};

/// Which of a map's materials are merged.
struct AdaptiveJobsBatchingConfig {
    static constexpr const char* NAME = "Battle/AdaptiveJobsBatchingConfig";

    Map<MapBiomeEnum, std::vector<MaterialSettings>> BiomeBatchingSettings;

    void DataParts(DataFields& data) { data("BiomeBatchingSettings", BiomeBatchingSettings); }
};

/// Draws the many small things that lie about on the map as one mesh for each material. It holds only those
/// around the camera's view, and not those that have made way for a building or a flag.
class AdaptiveJobsBatchingProcessor final : public Component {
 public:
    /// Of one merged mesh. What would not fit is left out.
    static constexpr std::size_t VERTEX_BUFFER_LENGTH = 25'000, TRIS_BUFFER_LENGTH = 75'000;

    /// Takes over the objects below it that have these materials.
    void Prepare(std::span<const MaterialSettings> materialSettings, BattlefieldCamera& camera);
    /// It merges anew at the end of the frame.
    void Batch() { m_updateMeshes = true; }

 private:
    struct ObjectData {
        Live<SceneObject> Object;
        Matrix LocalToWorld;
        std::shared_ptr<const Mesh> MeshData;
        bool Cleanable;
    };
    struct MaterialData {
        std::shared_ptr<Material> SharedMaterial;
        bool Shadows;
        std::shared_ptr<Mesh> GenericMesh;
        std::map<std::pair<int, int>, std::vector<ObjectData>> CellDatas;  // by row and column
    };

    void OnLateUpdate() override;
    void OnVisibleCellsChanged(RectI, RectI);
    void Collect(const MeshFilter& filter, std::span<const MaterialSettings> materialSettings);
    MaterialData& GroupOf(const std::shared_ptr<Material>& material, bool shadows, int layer);
    void Merge(const MaterialData& group) const;

    const BattlefieldCamera* m_battlefieldCamera = nullptr;
    std::vector<MaterialData> m_materialDatas;
    RectI m_rect;       // the view may move within it
    RectI m_batchRect;  // the cells that are merged
    bool m_updateMeshes = false;
};

}  // namespace zarn::view

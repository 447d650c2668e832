#pragma once

#include <vector>

#include "client/battle/map/BattleMap3DUtils.h"
#include "platform/reactive/Event.h"
#include "platform/scene/Live.h"

namespace zarn::inline battle {
struct BattleCell;
}

namespace zarn::view {

class ClientBuilding;
class ClientGoldMine;
class ClientTree;
class ClientUnit;
class ExplosionTemplateSettings;

ENUM(BattleCellFoggyState, Clear, Fogged, Dark)

/// Finds the ground of one cell as cheaply as its shape allows: a flat one needs no ray, and one that lies on
/// a single collider a ray against that alone.
struct ClientBattleSurfaceRaycaster {
    zarn::Collider* Collider = nullptr;
    std::optional<float> Height;

    SurfaceRaycastHit Raycast(float x, float z) const;
};

/// What stands on a cell, and what the player sees of it.
class ClientBattleCell {
 public:
    enum : int {
        BARRIER_MASK = 1,
        LAND_MASK = 2,
        FOREST_MASK = 4,
        SHORE_MASK = 8,
        WATER_MASK = 16,
        CLEAR_MASK = 32,
        FOG_MASK = 64,
        DARK_MASK = 128,
        BUILDING_PLAN_MASK = 256,
        BUILDING_MASK = 512,
        SHIPYARD_MASK = 1024,
        BUILDING_BARRIER_MASK = 2048,
        VIS_AND_INVIS_UNIT_MASK = 4096,
        VIS_AND_INVIS_ENEMY_UNIT_MASK = 8192,  // aircraft do not count
        CAMERA_INVISIBLE_MASK = 16384,
        GOLD_MINE_MASK = 32768,  // too near to one for a headquarters

        INVISIBLE_CELL_MASK = FOG_MASK | DARK_MASK,
        FULL_INVISIBLE_CELL_MASK = INVISIBLE_CELL_MASK | CAMERA_INVISIBLE_MASK,
        BUILDING_CELL_MASK = BUILDING_PLAN_MASK | BUILDING_MASK,
        LAND_EMPTY_CELL_MASK = BARRIER_MASK | LAND_MASK | FOREST_MASK | SHORE_MASK | WATER_MASK | DARK_MASK |
                               BUILDING_BARRIER_MASK | CAMERA_INVISIBLE_MASK,
        LAND_B_EMPTY_CELL_MASK = LAND_EMPTY_CELL_MASK | GOLD_MINE_MASK,
        WATER_BUILDING_FREE_CELL_MASK = BARRIER_MASK | FOREST_MASK | DARK_MASK | BUILDING_CELL_MASK |
                                        BUILDING_BARRIER_MASK | VIS_AND_INVIS_ENEMY_UNIT_MASK |
                                        CAMERA_INVISIBLE_MASK,
        LAND_BUILDING_FREE_CELL_MASK = WATER_BUILDING_FREE_CELL_MASK | SHORE_MASK | WATER_MASK,
        LAND_B_BUILDING_FREE_CELL_MASK = LAND_BUILDING_FREE_CELL_MASK | GOLD_MINE_MASK,
    };

    explicit ClientBattleCell(const BattleCell& cell);

    /// The map finds it when it is first needed: on most cells nothing ever stands.
    std::optional<ClientBattleSurfaceRaycaster> SurfaceRaycaster;
    const int Level;
    /// Those that count against the cell's limit; they enter and leave by themselves.
    std::vector<ExplosionTemplateSettings*> ExplosionEffects, FunnelEffects;

    /// Whether it has none of these.
    int Mask() const { return m_passMask; }
    bool CheckByMask(int mask) const { return (m_passMask & mask) == 0; }

    const std::vector<ClientUnit*>& VisionUnits() const { return m_visionUnits; }
    void UnitEnter(ClientUnit& unit);
    void UnitLeave(ClientUnit& unit);

    const std::vector<ClientBuilding*>& VisionBuildings() const { return m_visionBuildings; }
    void BuildingEnter(ClientBuilding& building);
    void BuildingLeave(ClientBuilding& building);
    void BuildingPlanEnter() { SetPlan(true); }
    void BuildingPlanLeave() { SetPlan(false); }

    ClientGoldMine* GoldMine() const { return m_goldMine; }
    void GoldMineBuildingEnter(ClientGoldMine& goldMine);
    void GoldMineEnter() { Mark(GOLD_MINE_MASK, true); }
    void GoldMineLeave() { Mark(GOLD_MINE_MASK, false); }

    ClientTree* Tree() const { return m_tree; }
    void EnterTree(ClientTree& tree);
    void TreeRemove();

    void AddBarrier() { Mark(BARRIER_MASK, true); }
    void AddFlag();
    void AddChest() { Mark(BARRIER_MASK, true); }
    void RemoveChest() { Mark(BARRIER_MASK, false); }
    void SetShipyard(bool value) { Mark(SHIPYARD_MASK, value); }

    /// A decoration that is hidden while something is built on the cell.
    void RegisterCleanableObject(SceneObject& object);

    bool IsCameraVisible() const { return CheckByMask(CAMERA_INVISIBLE_MASK); }
    void SetCameraVisible(bool visible);

    BattleCellFoggyState FoggyState() const { return m_foggyState; }
    bool IsClear() const { return m_foggyState == BattleCellFoggyState::Clear; }
    /// Whether that changed it.
    bool SetFoggyState(BattleCellFoggyState state);
    Event<BattleCellFoggyState> FoggyStateChanged;

 private:
    void Mark(int mask, bool on) { m_passMask = on ? m_passMask | mask : m_passMask & ~mask; }
    void MarkUnits();
    void SetPlan(bool stands);
    void ShowCleanableObjects(bool shown);
    void UpdateTreeVisible();

    int m_passMask = DARK_MASK | CAMERA_INVISIBLE_MASK;
    BattleCellFoggyState m_foggyState = BattleCellFoggyState::Dark;
    std::vector<ClientUnit*> m_visionUnits;
    std::vector<ClientBuilding*> m_visionBuildings;
    ClientGoldMine* m_goldMine = nullptr;
    ClientTree* m_tree = nullptr;
    std::vector<Live<SceneObject>> m_cleanableObjects;
};

}  // namespace zarn::view

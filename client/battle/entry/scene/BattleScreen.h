#pragma once
#include <optional>

#include "client/art/Terrain.h"
#include "platform/scene/SceneObject.h"

namespace zarn {
class Camera;
class IDialogWindowUIService;
class IUIWindowManager;
class PersistentDeviceQualityRepository;
class UIWaitingWindow;
}  // namespace zarn

namespace zarn::view {

class BattleEventsRepository;
class BattleStarter;

/// The root of the battle scene: the landscape, the camera's object, the nodes below which the views put
/// their objects, and the scene's windows. The starter leads it through its steps.
class BattleScreen final : public Component {
 public:
    struct Needs {
        std::shared_ptr<BattleEventsRepository> BattleEvents;
        std::shared_ptr<PersistentDeviceQualityRepository> DeviceQuality;
        std::shared_ptr<IUIWindowManager> Windows;
        std::shared_ptr<IDialogWindowUIService> Dialogs;
        std::shared_ptr<UIWaitingWindow> WaitingWindow;
    };

    void Construct(Needs needs) { m = std::move(needs); }

    BattleStarter& Starter() const;
    IUIWindowManager& WindowManager() const { return *m.Windows; }
    IDialogWindowUIService& DialogWindowUIService() const { return *m.Dialogs; }
    UIWaitingWindow& WaitingWindow() const { return *m.WaitingWindow; }
    const PersistentDeviceQualityRepository& DeviceQuality() const { return *m.DeviceQuality; }
    bool IsActive() const { return !IsDestroyed(); }

    /// Hidden until the battle comes into sight, and while a replay is rewound. The nodes and the camera are
    /// below it.
    SceneObject& Field() const { return GetTransform().FindChild("Field")->Object(); }
    /// It looks at the whole map until the views move it.
    Camera& MainCamera() const;

    Transform& UnitsNode() const { return Node("Units"); }
    Transform& BuildingsNode() const { return Node("Buildings"); }
    Transform& NeutralBuildingsNode() const { return Node("NeutralBuildings"); }
    Transform& NewBuildingNode() const { return Node("NewBuilding"); }
    Transform& BulletsNode() const { return Node("Bullets"); }
    Transform& MinesNode() const { return Node("Mines"); }
    Transform& OthersNode() const { return Node("Others"); }
    Transform& TrashesNode() const { return Node("Trashes"); }
    Transform& ActionsNode() const { return Node("Actions"); }
    Transform& EffectsNode() const { return Node("Effects"); }
    Transform& AurasNode() const { return Node("Auras"); }
    Transform& IndependentPooledEffectsNode() const { return Node("IndependentPooledEffects"); }
    Transform& SoundsNode() const { return Node("Sounds"); }
    Transform& SelectionNode() const { return Node("Selection"); }
    Transform& SelectorNode() const { return Node("Selector"); }

    // There from before the views are initialized.
    SceneObject& MapObject() const { return GetTransform().FindChild("Map")->Object(); }
    const art::Landscape& Land() const { return m_land.value(); }
    const art::TerrainParts& Terrain() const { return m_terrain.value(); }

    // The start, in this order.
    void InstantiateMap(const BattleMap& map);
    /// Only a failure of those who wait for the battle to be initialized ends it; others are logged.
    Task<> OnBattleLoaded(CancellationToken token);
    void OnBattleActivated();

    // A replay is rewound, in this order.
    void ReplayRestartDestroyGUI();
    void ReplayRestartDestroyBullets();
    /// Logs what is left over.
    void ReplayRestartCheckNodes() const;
    void ReplayRestartCreateGUI();

 private:
    void OnAttached() override;
    void OnCreated() override;
    void OnDestroyed() override;

    Transform& Node(std::string_view name) const;
    void CreatePoolController() const;

    Needs m;
    std::optional<art::Landscape> m_land;
    std::optional<art::TerrainParts> m_terrain;
};

/// The name of the biome that the mission's map has.
std::string BiomeOfBattle();

namespace BattleQualitySetter {

/// Switches the platform to the device's level for battles.
void SetQuality(const PersistentDeviceQualityRepository& deviceQuality);

}  // namespace BattleQualitySetter

}  // namespace zarn::view

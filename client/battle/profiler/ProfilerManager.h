#pragma once

#include "client/battle/input/gestures/GHAbstractCameraControl.h"
#include "client/gui/elements/UIToggle.h"

namespace zarn {
class PersistentDeviceQualityRepository;
}

namespace zarn::view {

class HierarchyListView;
class MapOptimizationController;
class ProfilerSettingsView;

/// The frame of the profiler: it takes the battle scene over, and has the switches of the panels.
class ProfilerManager final : public View {
 public:
    /// In a battle that has come into sight. That battle stands still from now on.
    static ProfilerManager& Open(std::shared_ptr<PersistentDeviceQualityRepository> deviceQuality);

    void DataParts(DataFields& data);

 private:
    void TakeOverBattle();
    void ConnectToggles();
    void OnDestroyed() override;

    bool m_enableProfiler = true;  // the statistics are shown from the start
    Part<SceneObject> m_profilerHud{this, "ProfilerHud"}, m_effectsHud{this, "EffectsHud"};
    Part<ProfilerSettingsView> m_settingsHud{this, "SettingsHud"};
    Part<HierarchyListView> m_hierarchy{this, "Hierarchy"};
    Part<UIToggle> m_profilerToggle{this, "ProfilerToggle"}, m_effectsToggle{this, "EffectsToggle"},
        m_settingsToggle{this, "SettingsToggle"}, m_overdrawToggle{this, "OverdrawToggle"},
        m_cullingToggle{this, "CullingToggle"};
    std::shared_ptr<MapOptimizationController> m_mapOptimization;  // while that switch is on
    NotCopied<GHAbstractCameraControl> m_cameraControl;
    NotCopied<CompositeDisposable> m_toggles;
};

}  // namespace zarn::view

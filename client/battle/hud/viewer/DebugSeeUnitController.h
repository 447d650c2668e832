#pragma once

#include "client/battle/entities/ClientEntity.h"

namespace zarn::view {

class ClientUnit;

/// Puts a unit under a close-up camera, which the middle button turns and the wheel moves in and out.
class DebugSeeUnitController {
 public:
    void ToggleMode() { IsInOrbitMode() ? ExitOrbit() : TryEnterOrbit(); }
    /// With the first of the selected units.
    void TryEnterOrbit();
    /// Also brings the battle back to its usual speed.
    void ExitOrbit();

    bool IsInOrbitMode() const { return m_selectedUnit.has_value(); }
    /// Null unless it is watched, and when it is gone.
    ClientUnit* SelectedUnit() const;

    /// Of the logic, in milliseconds for a tick, and of the animations of all units.
    static void SetSpeed(int logicTimeout, float animationModifier);

 private:
    std::optional<ClientEntityReference> m_selectedUnit;
    Live<SceneObject> m_orbitCameraObject;
};

/// An entity's report of the clips that it plays, as a text for each.
std::vector<std::string> AnimationBlocks(const std::string& report, bool isFullInfo);

}  // namespace zarn::view

#include "client/battle/hud/viewer/DebugSeeUnitController.h"

#include <boost/algorithm/string.hpp>

#include "client/battle/animation/UnitAnimation.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/logic/LogicExecutor.h"
#include "client/battle/selection/UnitSelection.h"
#include "client/battle/stage/BattleStage.h"
#include "client/battle/units/ClientUnit.h"
#include "platform/input/UserInput.h"
#include "platform/render/Camera.h"

namespace zarn::view {
namespace {

class DebugUISeeUnitOrbitCamera final : public Component {
 public:
    Live<SceneObject> Target;

 private:
    static constexpr int kMiddleButton = -3;
    static constexpr float MIN_Y = -20, MAX_Y = 80, kMinDistance = 2, kMaxDistance = 10;
    static constexpr float kDegreesPerPixel = 0.4f, kZoomPerNotch = 0.2f;
    static constexpr Vector3 kOffset{0, 0.5f, 0};

    void OnCreated() override {
        UserInput::Current().Pointer.Add(this, &DebugUISeeUnitOrbitCamera::OnPointer);
    }

    void OnPointer(const PointerInput& input) {
        m_distance = std::clamp(m_distance - input.Scroll.y * kZoomPerNotch, kMinDistance, kMaxDistance);
        if (input.PointerId == kMiddleButton && input.What != PointerInput::Kind::Move)
            m_isDragging = input.What == PointerInput::Kind::Down;
        const Vector2 moved = input.Position - std::exchange(m_pointer, input.Position);
        if (!m_isDragging || input.What != PointerInput::Kind::Move) return;
        m_currentX += moved.x * kDegreesPerPixel;
        m_currentY = std::clamp(m_currentY - moved.y * kDegreesPerPixel, MIN_Y, MAX_Y);
    }

    void OnLateUpdate() override {
        if (!Target) return;
        const Vector3 middle = Target->GetTransform().Position() + kOffset;
        GetTransform().SetPosition(middle +
                                   FromEuler({m_currentY, m_currentX, 0}) * Vector3(0, 0, -m_distance));
        GetTransform().LookAt(middle);
    }

    float m_distance = 5, m_currentX = 0, m_currentY = 0;
    Vector2 m_pointer{0};
    bool m_isDragging = false;
};

}  // namespace

void DebugSeeUnitController::TryEnterOrbit() {
    if (IsInOrbitMode() || PlayerSelection().SelectedUnits().empty()) return;
    ClientUnit& unit = *PlayerSelection().SelectedUnits().front();
    m_selectedUnit = unit.EntityReference();
    // Only what the battle's own camera has in view is animated.
    Stage().Camera.TranslateTo(unit.Position());
    Stage().Camera.CachedCamera().SetEnabled(false);
    m_orbitCameraObject = &SceneObject::Create("OrbitCamera");
    m_orbitCameraObject->AddComponent<Camera>();
    m_orbitCameraObject->AddComponent<DebugUISeeUnitOrbitCamera>().Target = &unit.Object();
}

void DebugSeeUnitController::ExitOrbit() {
    if (!std::exchange(m_selectedUnit, std::nullopt)) return;
    if (m_orbitCameraObject) m_orbitCameraObject->Destroy();
    Stage().Camera.CachedCamera().SetEnabled(true);
    SetSpeed(LogicExecutor::StartingProcessLogicTimeout, 1);
}

ClientUnit* DebugSeeUnitController::SelectedUnit() const {
    auto* const unit = m_selectedUnit ? static_cast<ClientUnit*>(m_selectedUnit->TryGetEntity()) : nullptr;
    return unit && unit->IsExists() ? unit : nullptr;
}

void DebugSeeUnitController::SetSpeed(int logicTimeout, float animationModifier) {
    LogicExecutor::ProcessLogicTimeout = logicTimeout;
    for (const ClientUnit* unit : Entities().Units) unit->Animation().SetGlobalModifier(animationModifier);
}

// The full report is "Idle{weight=1, time=0.5}, Attack{...}".
std::vector<std::string> AnimationBlocks(const std::string& report, bool isFullInfo) {
    std::vector<std::string> blocks;
    boost::split(blocks, report, boost::is_any_of(isFullInfo ? "}" : ","));
    for (std::string& block : blocks) {
        boost::trim_left_if(block, boost::is_any_of(", "));
        boost::replace_all(block, "{", "\n, ");
        boost::replace_all(block, ", ", "\n   • <b>");
        boost::replace_all(block, "=", "</b>: ");
    }
    std::erase(blocks, "");
    return blocks;
}

}  // namespace zarn::view

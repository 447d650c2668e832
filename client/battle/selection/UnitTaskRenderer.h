#pragma once
#include "client/battle/entities/ClientEntity.h"

namespace zarn {
class LineRenderer;
}

namespace zarn::view {

/// Beside a ClientUnit: a line from a worker to what it is sent to work on, for as long as that is far away.
class UnitTaskRenderer final : public Component {
 public:
    static constexpr float kMinDistance = 5, kEndAlpha = 0.5f;
    static constexpr float kFadeTime = 0.25f;  // seconds

    /// Null for none.
    void SetTarget(ClientEntity* target);
    bool IsProcess() const { return m_currentAlpha > 0; }

 private:
    void OnLateUpdate() override;
    void OnDisabled() override;
    bool FollowTarget();
    void ShowMarks();
    void DestroyMarks();

    std::optional<ClientEntityReference> m_target;
    Vector3 m_targetPoint{0};
    float m_currentAlpha = 0;
    Live<LineRenderer> m_line;  // the rings at its ends are its children
};

}  // namespace zarn::view

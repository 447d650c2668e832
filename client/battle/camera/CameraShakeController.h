#pragma once

#include "platform/scene/Component.h"
#include "platform/tasks/Clock.h"
#include "platform/values/Enum.h"

namespace zarn::view {

ENUM(CameraShakingPower, None, Low, Medium, High, SuperWeapon)

/// Stands beside the battle's camera and jolts it for what happens on the screen. The place that the camera
/// looks at stays the same.
class CameraShakeController final : public Component {
 public:
    /// For some seconds after a shake only a stronger one is played. Says whether this one is.
    bool NewShake(CameraShakingPower power, Vector3 position);
    bool IsShaking() const { return m_clip != nullptr; }

    /// A swing that dies down.
    struct Clip {
        Vector2 Reach;      // across and up the screen, as a part of the camera's distance
        Vector2 Frequency;  // swings a second
        Seconds Length;
    };

 private:
    void OnLateUpdate() override;

    CameraShakingPower m_shakingPower = CameraShakingPower::None;
    std::int64_t m_newShakingTime = 0;  // until then that power counts; ms
    const Clip* m_clip = nullptr;
    Seconds m_played{0};
};

}  // namespace zarn::view

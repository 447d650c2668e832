#pragma once

#include "platform/math/Curve.h"
#include "platform/scene/SceneObject.h"

namespace zarn {
class DataFields;
}

namespace zarn::view {

class ClientBonusBox;

/// The flashes of a bonus box. Any of them may be missing.
class BonusBoxFlashEffector final : public Component {
 public:
    /// It fades in too.
    void ToBirth(ClientBonusBox& box) const;
    void ToPreOpen() const;
    void ToOpen() const { Flash(m_openEffect); }
    void FadeOut(ClientBonusBox& box) const;
    void ToClose() const { Flash(m_preCloseEffect); }
    void SetBonusBoxIdle(bool isIdlePlaying) const;

    void DataParts(DataFields& data);

 private:
    struct Effect {
        Live<const SceneObject> Template;
        Vector3 Offset{0};  // from the box
        void DataParts(DataFields& data);
    };

    void OnCopied(const CopyMap& copies) override;
    void Flash(const Effect& effect) const;
    void RecalculateCurveByFadeSettings();

    Effect m_birthEffect, m_preOpenEffect, m_openEffect, m_preCloseEffect;
    Live<SceneObject> m_idle, m_staticIdle;  // while it can be taken, and while it cannot
    bool m_useFade = true;
    float m_fadeInSpeed = 1, m_fadeOutSpeed = 1;  // seconds
    AnimationCurve m_fadeOutCurve = AnimationCurve::Linear(0, 1, 2, 0);
};

}  // namespace zarn::view

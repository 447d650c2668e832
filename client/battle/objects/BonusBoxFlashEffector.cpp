#include "client/battle/objects/BonusBoxFlashEffector.h"

#include "client/battle/effects/AnimationHelper.h"
#include "client/battle/effects/RendererEffects.h"
#include "client/battle/objects/ClientBonusBox.h"
#include "client/battle/stage/BattleStage.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

/// Keeps the arrow above a box that can be taken turned to the camera.
class ClientBonusBoxTakeableArrowComponent final : public Component {
 public:
    TYPE_NAME("ClientBonusBoxTakeableArrowComponent")

 private:
    void OnUpdate() override {
        GetTransform().SetRotation(
            LookRotation(Stage().Camera.GetTransform().Position() - GetTransform().Position()));
    }
};

const TemplateClass<ClientBonusBoxTakeableArrowComponent> kTakeableArrow;
const TemplateClass<BonusBoxFlashEffector> kFlashEffector;

}  // namespace

void BonusBoxFlashEffector::DataParts(DataFields& data) {
    data("BirthEffect", m_birthEffect);
    data("PreOpenEffect", m_preOpenEffect);
    data("OpenEffect", m_openEffect);
    data("PreCloseEffect", m_preCloseEffect);
    data("Idle", m_idle);
    data("StaticIdle", m_staticIdle);
    data("UseFade", m_useFade);
    data("FadeInSpeed", m_fadeInSpeed);
    data("FadeOutSpeed", m_fadeOutSpeed);
}

void BonusBoxFlashEffector::OnCopied(const CopyMap& copies) {
    copies.Redirect(m_idle);
    copies.Redirect(m_staticIdle);
}

void BonusBoxFlashEffector::Flash(const Live<const SceneObject>& effect) const {
    if (effect) AnimationHelper::CreateSelfDestroyableAnimation(nullptr, effect.Get(), GetTransform());
}

void BonusBoxFlashEffector::ToBirth(ClientBonusBox& box) const {
    Flash(m_birthEffect);
    if (m_useFade) box.RendererEffects().PlayFadeInEffect(m_fadeInSpeed);
}

void BonusBoxFlashEffector::ToPreOpen() const {
    Flash(m_preOpenEffect);
    for (SceneObject* idle : {m_idle.Get(), m_staticIdle.Get()}) {
        if (idle) idle->SetActive(false);
    }
}

void BonusBoxFlashEffector::FadeOut(ClientBonusBox& box) const {
    if (m_useFade) box.RendererEffects().PlayFadeOutEffect(m_fadeOutSpeed);
}

void BonusBoxFlashEffector::SetBonusBoxIdle(bool isIdlePlaying) const {
    if (!m_idle || !m_staticIdle) return;
    m_idle->SetActive(isIdlePlaying);
    m_staticIdle->SetActive(!isIdlePlaying);
}

}  // namespace zarn::view

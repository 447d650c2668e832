#include "client/battle/objects/CaptureRings.h"

#include "client/battle/entities/ClientBattleSide.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/battle/map/BattleMap3DUtils.h"
#include "core/pools/SceneObjectPoolController.h"
#include "platform/motion/TransformTweens.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

const TemplateClass<ClientFlagAreaComponent> kFlagArea;
const TemplateClass<ClientBonusBoxAreaComponent> kBonusBoxArea;

}  // namespace

SceneObject& CreateCaptureRing(const char* templateName, Vector3 position) {
    const SceneObject* const original = BuiltInResources::Current().LoadTemplate(templateName);
    HVLogger::Assert(original != nullptr, "Can't find Flag Area prefab in collection");
    return ClientBattleContext::PoolController->InstantiateStrictly(
        *original, {&ClientBattleContext::Screen->ActionsNode(), position});
}

void CaptureRing::DataParts(DataFields& data) {
    data("Captured", m_captured);
    data("Free", m_free);
    data("NeutralColor", m_neutralColor);
}

void CaptureRing::OnCopied(const CopyMap& copies) {
    copies.Redirect(m_captured);
    copies.Redirect(m_free);
}

void CaptureRing::Create() {
    m_side = nullptr;
    m_free->Color = m_neutralColor;
    SetProgress(0);
    GetTransform().SetLocalScale(Vector3(0));
}

void CaptureRing::Destroy() { Tweens::Current().KillAll(TargetOf(GetTransform())); }

void CaptureRing::SelfDestroy() { ClientBattleContext::PoolController->Destroy(Object()); }

void CaptureRing::SetProgress(float progress) {
    m_captured->FillAmount = progress;
    m_free->FillAmount = 1 - progress;
}

void CaptureRing::ScaleTo(float scale) {
    StopAllRoutines();
    Tweens::Current().KillAll(TargetOf(GetTransform()));
    zarn::ScaleTo(GetTransform(), Vector3(scale), kScaleTime);
}

void ClientFlagAreaComponent::Initiate(int captureRadius) {
    const float radius = BattleMap3DUtils::LogicSizeToWorldSize(captureRadius);
    for (Image* timer : {m_captured.Get(), m_free.Get()})
        timer->GetTransform().SetLocalScale({radius, radius, 1});
}

void ClientFlagAreaComponent::SetProgressSide(const ClientBattleSide* side) {
    m_side = side;
    if (side) m_captured->Color = side->Appearance.OtherColor;
}

void ClientFlagAreaComponent::SetOwner(const ClientBattleSide& side) {
    m_free->Color = side.Appearance.OtherColor;
}

void ClientFlagAreaComponent::ShowCaptureTemporarily() {
    ShowCapture();
    StartRoutine(HideLater());
}

Routine ClientFlagAreaComponent::HideLater() {
    co_yield RoutineWait::For(kScaleTime + AREA_ONCLICK_HIDE_DELAY);
    HideCapture();
}

void ClientBonusBoxAreaComponent::Create() {
    CaptureRing::Create();
    m_isAreaVisible = false;
}

void ClientBonusBoxAreaComponent::SetCaptureProgress(const ClientBattleSide* side, float progress) {
    m_side = side;
    m_captured->Color =
        (side ? side->Appearance : ClientBattleAppearanceSettings::Current().NeutralSideAppearance)
            .OtherColor;
    SetProgress(progress);
    if (m_isAreaVisible == (progress > 0)) return;
    m_isAreaVisible = progress > 0;
    ScaleTo(m_isAreaVisible ? 1 : 0);
}

void ClientBonusBoxAreaComponent::PlayAreaShow() { ScaleTo(m_isAreaVisible ? 1 : 0); }

void ClientBonusBoxAreaComponent::PlayAreaTake() {
    if (!Object().IsActive()) return SelfDestroy();
    SetProgress(1);
    ScaleTo(0);
    StartRoutine(Vanish());
}

Routine ClientBonusBoxAreaComponent::Vanish() {
    co_yield RoutineWait::For(kScaleTime);
    SelfDestroy();
}

void ClientBonusBoxAreaComponent::ShowAreaOnChestClick() {
    if (m_isAreaVisible || !Object().IsActive()) return;
    ScaleTo(1);
    StartRoutine(HideLater());
}

// A capture that begins meanwhile stops it.
Routine ClientBonusBoxAreaComponent::HideLater() {
    co_yield RoutineWait::For(AREA_ONCLICK_HIDE_DELAY);
    ScaleTo(0);
}

}  // namespace zarn::view

#include "client/battle/objects/FlagComponents.h"

#include "client/battle/animation/ObjectAnimations.h"
#include "client/battle/entities/ClientBattleSide.h"
#include "client/battle/entities/Neighbours.h"
#include "client/battle/objects/ClientFlag.h"
#include "platform/render/Renderer.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

const TemplateClass<ClientFlagStickComponent> kFlagStick;
const TemplateClass<IdolWorkComponent> kIdolWork;

}  // namespace

void ClientFlagStickComponent::DataParts(DataFields& data) { data("Cloth", m_cloth); }

void ClientFlagStickComponent::OnCopied(const CopyMap& copies) { copies.Redirect(m_cloth); }

void ClientFlagStickComponent::Initiate(ClientFlag& flag) {
    AbstractFlagComponent::Initiate(flag);
    RecolorFlag(ClientBattleAppearanceSettings::Current().NeutralSideAppearance.UnitColor);
}

void ClientFlagStickComponent::SetSide(const ClientBattleSide& side) {
    StopAllRoutines();
    StartRoutine(PlayChangeFlag(side.Appearance.UnitColor));
}

Routine ClientFlagStickComponent::PlayChangeFlag(Color color) {
    m_cloth->Stop();
    m_cloth->Play("Down");
    m_cloth->PlayQueued("Rise");
    m_cloth->PlayQueued("Idle");
    co_yield RoutineWait::For(Seconds(m_cloth->Find("Down")->Length()));
    RecolorFlag(color);
}

void ClientFlagStickComponent::RecolorFlag(Color color) const {
    for (Renderer* renderer : m_cloth->Object().GetComponentsInChildren<Renderer>(Inactive::Include))
        renderer->OwnMaterials().at(0)->SetColor("_Color", color);
}

void IdolWorkComponent::DataParts(DataFields& data) {
    data("IdleFlash", m_idleFlash);
    data("BurpFlash", m_burpFlash);
    data("FlashDelay", m_flashDelay);
    data("IterationDelay", m_iterationDelay);
}

void IdolWorkComponent::OnCopied(const CopyMap& copies) {
    copies.Redirect(m_idleFlash);
    copies.Redirect(m_burpFlash);
}

void IdolWorkComponent::Initiate(ClientFlag& flag) {
    AbstractFlagComponent::Initiate(flag);
    CreateIdleFlash();
}

void IdolWorkComponent::ToStartWork() {
    StopAllRoutines();
    StartRoutine(Work());
}

void IdolWorkComponent::ToStopWork() {
    StopAllRoutines();
    Object().GetComponent<IdolObjectAnimation>()->StartIdle();
    CreateIdleFlash();
}

Routine IdolWorkComponent::Work() {
    for (;;) {
        Object().GetComponent<IdolObjectAnimation>()->StartBurp();
        co_yield RoutineWait::For(m_flashDelay);
        Sounds().RaiseEventForFlag(SoundEventType::GoldenIdolCoinsBurp, m_owner->TitleId(), GetTransform());
        CreateBurpFlash();
        co_yield RoutineWait::For(m_iterationDelay);
    }
}

void IdolWorkComponent::CreateBurpFlash() const {
    m_idleFlash->SetActive(false);
    m_burpFlash->SetActive(false);
    m_burpFlash->SetActive(true);
}

void IdolWorkComponent::CreateIdleFlash() const {
    m_idleFlash->SetActive(true);
    m_burpFlash->SetActive(false);
}

}  // namespace zarn::view

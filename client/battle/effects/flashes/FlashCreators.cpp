#include "client/battle/effects/flashes/FlashCreators.h"

#include "client/battle/entities/ClientBattleSide.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "client/net/ParamNames.h"
#include "core/parameters/ParamNames.h"
#include "core/pools/SceneObjectPoolController.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

const TemplateClass<FlashTemplateCreator> kFlashTemplateCreator;
const TemplateClass<FlashPositionerOnEntity> kFlashPositionerOnEntity;
const TemplateClass<FlashRecolorer> kFlashRecolorer;

const std::string& RootNameOf(const Transform& place) {
    return place.Parent() ? RootNameOf(*place.Parent()) : place.Object().Name;
}

}  // namespace

void FlashTemplateCreator::DataParts(DataFields& data) {
    data("Template", ObjectTemplate);
    if (const auto enabled = data.Get<bool>("Enabled")) SetEnabled(*enabled);
}

void FlashTemplateCreator::OnCreated() {
    if (ObjectTemplate) return;
    HVLogger::Error("FlashPrefabCreator::Prefab is null",
                    {{CEParamNameS::SceneObjectName, Object().Name},
                     {CEParamNameS::TemplateName, RootNameOf(GetTransform())}});
}

void FlashTemplateCreator::OnEnabled() {
    if (ObjectTemplate && !m_flash) MakeFlash();
    if (m_flash) m_flash->StartEmission();
}

void FlashTemplateCreator::MakeFlash() {
    SceneObjectPoolController* const pool = ClientBattleContext::PoolController.Get();
    const auto state = pool ? pool->State() : SceneObjectPoolControllerState::None;
    if (state != SceneObjectPoolControllerState::Ready) {
        return HVLogger::Error("FlashPrefabCreator::Object pool is not ready",
                               {{CEParamNameS::SceneObjectName, Object().Name},
                                {CEParamNameS::State, fmt::format("{}", state)}});
    }
    SceneObject* const flash =
        pool->Instantiate(*ObjectTemplate, InstantiateLocation(&GetTransform(), false));
    if (!flash) return;
    m_flash = flash->GetComponent<AbstractFlashItem>();
    if (!m_flash) {
        m_flash = EngineUtils::CheckedGetComponentOnce<FlashTemplateSettings>(
            *flash, GetterComponentOption::StrictlyRequired, "FlashPrefabCreator");
    }
    m_flash->Initiate(*this);
    ++m_version;
}

void FlashTemplateCreator::OnDisabled() {
    if (!m_flash || Object().IsDestroyed()) return;
    m_flash->StopEmission();
    if (m_flash && m_flash->IsRequiresNewInstance()) LetGo();
}

void FlashTemplateCreator::LetGo() {
    if (m_flash) m_flash->UnsubscribeDestroyObserver();
    m_flash.Reset();
}

void FlashTemplateCreator::OnFlashDestroy() {
    m_flash.Reset();
    ++m_version;
}

void SetCreatorsEnabled(const FlashCreators& creators, bool enabled) {
    for (const Live<FlashTemplateCreator>& creator : creators) creator->SetEnabled(enabled);
}

void FlashPositionerOnEntity::Initiate(const ClientEntityReference& shooterRef, const Transform& muzzle) {
    m_shooterRef = shooterRef;
    m_muzzle = &muzzle;
    GetTransform().SetPosition(muzzle.Position());
}

void FlashPositionerOnEntity::OnUpdate() {
    if (m_shooterRef && !m_shooterRef->CheckReference()) m_shooterRef.reset();
    if (m_shooterRef) GetTransform().SetPosition(m_muzzle->Position());
}

void FlashRecolorer::DataParts(DataFields& data) { data("ParticleSystems", ParticleSystems); }

void FlashRecolorer::Initiate(ClientBattleSide& side) { Recolor(side.Appearance.UnitColor); }

void FlashRecolorer::Recolor(Color color) const {
    for (const Live<ParticleSystem>& system : ParticleSystems) system->StartColor = color;
}

}  // namespace zarn::view

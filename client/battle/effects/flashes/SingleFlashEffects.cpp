#include "client/battle/effects/flashes/SingleFlashEffects.h"

#include "client/battle/entities/BattleEntities.h"
#include "client/battle/entry/scene/BattleScreen.h"
#include "core/parameters/ParamNames.h"
#include "core/pools/SceneObjectPoolController.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

const TemplateClass<SingleFlashEffectView> kSingleFlashEffectView;

}  // namespace

void SingleFlashEffectTemplate::DataParts(DataFields& data) {
    data("View", View);
    data("InitialSizeOfPool", InitialSizeOfPool);
}

void SingleEffectConfig::DataParts(DataFields& data) { data("Templates", Templates); }

void SingleFlashEffectView::DataParts(DataFields& data) {
    data("LifeTime", CustomLifeTime);
    Scaling.DataParts(data);
}

void SingleFlashEffectView::OnCreated() {
    m_contents = FlashContents::Of(Object());
    m_renderers = Object().GetComponentsInChildren<Renderer>(Inactive::Include);
}

void SingleFlashEffectView::Init(const SingleFlashEffect& effect, const ScalingArguments& scaling) {
    m_effect = &effect;
    m_contents.Play();
    SetVisible(Entities().Map.PositionIsOnVisibleCell(GetTransform().Position()));
    Scaling.Apply(scaling);
    StartDelayedDestroy(CustomLifeTime);
}

void SingleFlashEffectView::SetVisible(bool visible) {
    for (Renderer* renderer : m_renderers) renderer->SetEnabled(visible);
}

void SingleFlashEffectView::Destroy() {
    m_effect = nullptr;
    m_contents.Clear();
    Scaling.Restore();
    AbstractFlashTemplateSettings::Destroy();
}

SingleFlashEffectController::SingleFlashEffectController()
    : m_config(BuiltInResources::Current().Load<SingleEffectConfig>(SingleEffectConfig::NAME)) {
    HVLogger::AssertIsNotNull(m_config);
    for (const auto& [type, entry] : m_config->Templates)
        ClientBattleContext::PoolController->Preload(*entry.View, entry.InitialSizeOfPool);

    using Self = SingleFlashEffectController;
    Buses::SingleFlash.EffectCreated.Add(this, &Self::OnEffectCreated);
    Buses::SingleFlash.EffectsDestroyed.Add(this, &Self::OnEffectsDestroyed);
    Buses::SingleFlash.EffectStopped.Add(this, &Self::OnEffectsStopped);
    Buses::SingleFlash.EffectVisibilityChanged.Add(this, &Self::OnEffectsVisibilityChanged);
}

SingleFlashEffectController::~SingleFlashEffectController() {
    if (!ClientBattleContext::PoolController) return;
    for (const auto& [effect, copies] : m_effects) {
        for (const auto& copy : CopiesOf(effect)) copy->FlashDestroy();
    }
}

SingleFlashEffectController::Copies& SingleFlashEffectController::CopiesOf(const SingleFlashEffect* effect) {
    Copies& copies = m_effects[effect];
    std::erase_if(copies, [effect](const auto& copy) { return !copy || !copy->Shows(effect); });
    return copies;
}

void SingleFlashEffectController::OnEffectCreated(const SingleFlashEffect& effect, bool independent,
                                                  const ScalingArguments& scaling) {
    if (!m_config->Templates.Contains(effect.Type)) {
        return HVLogger::Error("SingleFlashEffectController::The effect has no template",
                               {{CEParamNameS::Type, fmt::format("{}", effect.Type)}});
    }
    if (!effect.Place->IsActive()) return;  // nobody sees the unit
    Transform& place = effect.Place->GetTransform();
    const InstantiateLocation location =
        independent ? InstantiateLocation(&ClientBattleContext::Screen->IndependentPooledEffectsNode(),
                                          place.Position(), place.Rotation())
                    : InstantiateLocation(&place, false);
    Copies& copies = CopiesOf(&effect);
    copies.emplace_back(ClientBattleContext::PoolController->Instantiate<SingleFlashEffectView>(
        *m_config->Templates[effect.Type].View, location, GetterComponentOption::StrictlyRequired));
    copies.back()->Init(effect, scaling);
}

void SingleFlashEffectController::OnEffectsDestroyed(const SingleFlashEffect& effect) {
    for (const auto& copy : CopiesOf(&effect)) copy->FlashDestroy();
    m_effects.erase(&effect);
}

void SingleFlashEffectController::OnEffectsStopped(const SingleFlashEffect& effect) {
    for (const auto& copy : CopiesOf(&effect)) copy->StopEmission();
}

void SingleFlashEffectController::OnEffectsVisibilityChanged(const SingleFlashEffect& effect, bool visible) {
    for (const auto& copy : CopiesOf(&effect)) copy->SetVisible(visible);
}

}  // namespace zarn::view

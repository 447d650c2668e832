#include "client/battle/effects/flashes/OneShotFlashes.h"

#include "client/battle/entities/BattleEntities.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

const TemplateClass<SelfDestroyableTemplateSettings> kSelfDestroyableTemplateSettings;
const TemplateClass<ScalableFlashTemplateSettings> kScalableFlashTemplateSettings;
const TemplateClass<ExplosionTemplateSettings> kExplosionTemplateSettings;
const TemplateClass<VisibleExplosionTemplateSettings> kVisibleExplosionTemplateSettings;

/// Absent where it stays as it was made.
std::optional<Quaternion> RotationFor(ExplosionRotationStyle style, Quaternion rotation,
                                      Quaternion hitRotation) {
    using enum ExplosionRotationStyle;
    switch (style) {
        case NoRotation:
            return std::nullopt;
        case ForwardRotation:
            return hitRotation;
        case BackwardRotation:
            return BattleMap3DUtils::InverseBulletOrientation(hitRotation);
        case ForwardRotationAroundY:
            return BattleMap3DUtils::Orientate(ToEuler(rotation).y);
        case BackwardRotationAroundY:
            return BattleMap3DUtils::Orientate(ToEuler(rotation).y + 180);
    }
    throw ArgumentOutOfRangeException(fmt::format("rotationStyle={}", style));
}

}  // namespace

void AbstractExplosionTemplateSettings::DataParts(DataFields& data) {
    data("EndsByItself", IsDelayedDestroyAfterInitiateNeed);
    if (const auto lifetime = data.Get<float>("CustomLifeTime")) {
        CustomLifeTime = *lifetime;
        UseCustomLifetimeInsteadCalculatedLifetime = true;
    }
}

void AbstractExplosionTemplateSettings::OnCreated() {
    m_contents = FlashContents::Of(Object());
    m_internalLifetime = m_contents.Lifetime([](const ParticleSystem& system) {
        return system.StartDelay + system.Duration + system.StartLifetime;
    });
}

void AbstractExplosionTemplateSettings::Create() {
    AbstractFlashTemplateSettings::Create();
    m_contents.Play();
}

void AbstractExplosionTemplateSettings::Initiate() {
    if (IsDelayedDestroyAfterInitiateNeed)
        StartDelayedDestroy(UseCustomLifetimeInsteadCalculatedLifetime ? CustomLifeTime : Lifetime());
}

void AbstractExplosionTemplateSettings::StopEmission() {
    m_contents.SetEmission(false);
    m_contents.StopAnimations();
}

void AbstractExplosionTemplateSettings::OnDisabled() {
    if (Object().IsActiveSelf()) EndBecauseHidden();
}

void AbstractExplosionTemplateSettings::Destroy() {
    // Somebody may have handed it to the pool without asking it.
    if (!IsFlashDestroyed()) OnFlashDestroy();
    m_contents.Clear();
    AbstractFlashTemplateSettings::Destroy();
}

void ScalableFlashTemplateSettings::DataParts(DataFields& data) {
    SelfDestroyableTemplateSettings::DataParts(data);
    Scaling.DataParts(data);
    data("CanBeCreatedUnderFog", CanBeCreatedUnderFog);
}

void ExplosionTemplateSettings::DataParts(DataFields& data) {
    AbstractExplosionTemplateSettings::DataParts(data);
    data("RotationStyle", RotationStyle);
    data("EffectiveLifetime", EffectiveLifetime);
    data("Power", Power);
}

void ExplosionTemplateSettings::OnCreated() {
    AbstractExplosionTemplateSettings::OnCreated();
    if (EffectiveLifetime < 0) {
        HVLogger::ErrorFmt("{}::Explosion '{}' too small effective lifetime ({} sec)", ShortTypeName(),
                           Object().Name, EffectiveLifetime);
    }
}

std::vector<ExplosionTemplateSettings*>& ExplosionTemplateSettings::EffectsOf(ClientBattleCell& cell,
                                                                              FlashType flashType) {
    if (flashType != FlashType::Explosion && flashType != FlashType::Funnel)
        HVLogger::Fail(fmt::format("{}", flashType));
    return flashType == FlashType::Explosion ? cell.ExplosionEffects : cell.FunnelEffects;
}

void ExplosionTemplateSettings::Initiate(Quaternion rotation, Quaternion hitRotation,
                                         ClientBattleCell& battleCell, FlashType flashType) {
    AbstractExplosionTemplateSettings::Initiate();
    HVLogger::AssertIsNull(m_cellEffects);
    if (Power != POWER_FLASH_TEST_DISABLED && !IsFlashDestroyed()) {
        m_cellEffects = &EffectsOf(battleCell, flashType);
        m_cellEffects->push_back(this);
        StartRoutine(CountInCell());
    }
    if (const auto turned = RotationFor(RotationStyle, rotation, hitRotation))
        GetTransform().SetRotation(*turned);
}

Routine ExplosionTemplateSettings::CountInCell() {
    co_yield RoutineWait::For(Seconds(EffectiveLifetime));
    Unregister();
}

void ExplosionTemplateSettings::Unregister() {
    if (m_cellEffects) HVLogger::Assert(std::erase(*std::exchange(m_cellEffects, nullptr), this) == 1);
}

void VisibleExplosionTemplateSettings::OnCreated() {
    ExplosionTemplateSettings::OnCreated();
    m_particleSystemRenderers = Object().GetComponentsInChildren<ParticleSystemRenderer>(Inactive::Include);
}

void VisibleExplosionTemplateSettings::OnLateUpdate() {
    const ClientBattleCell* const cell =
        Entities().Map.TryGetCell(BattleMap3DUtils::CellUnderPoint(GetTransform().Position()));
    if (!cell) return;
    for (Renderer* renderer : m_particleSystemRenderers) renderer->SetEnabled(cell->IsClear());
}

}  // namespace zarn::view

#include "client/battle/effects/flashes/FlashItems.h"

#include "core/parameters/ParamNames.h"
#include "core/tasks/SafeInvoke.h"
#include "platform/render/Lines.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

const TemplateClass<FlashTemplateSettings> kFlashTemplateSettings;
const TemplateClass<TrailTemplateSettings> kTrailTemplateSettings;

}  // namespace

void AbstractFlashItem::OnCreated() {
    const float lifetime = CalculateLifetime();
    if (lifetime > kLongestLife) {
        HVLogger::Warning(fmt::format("{}::Prefab '{}' too long lifetime ({} sec)", ShortTypeName(),
                                      Object().Name, lifetime));
    }
    m_lifetimeAfterStopEmission = std::min(lifetime, kLongestLife);
}

void AbstractFlashItem::Complain(std::string_view what) const {
    HVLogger::Error(fmt::format("{}.{}", ShortTypeName(), what),
                    {{CEParamNameS::SceneObjectName, Object().Name}});
}

void AbstractFlashItem::Initiate(IFlashTemplateSettingsDestroyObserver& destroyObserver) {
    if (IsFlashDestroyed()) Complain("Initiate::IsDestroyed == true");
    if (m_destroyObserver) Complain("Initiate::m_destroyObserver != null");
    m_destroyObserver = &destroyObserver;
}

void AbstractFlashItem::StartEmission() {
    if (IsFlashDestroyed()) Complain("StartEmission::IsDestroyed == true");
    StopDelayedDestroy();
    HVSafeInvoke([this] { DoStartEmission(); });
}

void AbstractFlashItem::StopEmission() {
    HVSafeInvoke([this] { DoStopEmission(); });
    StartDelayedDestroy(m_lifetimeAfterStopEmission);
}

void AbstractFlashItem::OnFlashDestroy() {
    if (auto* const observer = std::exchange(m_destroyObserver, nullptr)) observer->OnFlashDestroy();
}

void AbstractFlashItem::Destroy() {
    AbstractFlashTemplateSettings::Destroy();
    HVLogger::AssertIsNull(std::exchange(m_destroyObserver, nullptr));
}

void FlashTemplateSettings::OnCreated() {
    m_contents = FlashContents::Of(Object());
    AbstractFlashItem::OnCreated();
}

float FlashTemplateSettings::CalculateLifetime() const {
    return m_contents.Lifetime([](const ParticleSystem& system) { return system.StartLifetime; });
}

void FlashTemplateSettings::DoStartEmission() {
    for (ParticleSystem* system : m_contents.ParticleSystems) system->Play(false);
    for (Animation* animation : m_contents.Animations) animation->Play();
}

void FlashTemplateSettings::DoStopEmission() {
    for (ParticleSystem* system : m_contents.ParticleSystems) system->Stop(false);
}

void FlashTemplateSettings::Destroy() {
    m_contents.Clear();
    AbstractFlashItem::Destroy();
}

void TrailTemplateSettings::OnCreated() {
    m_trailRenderers = Object().GetComponentsInChildren<TrailRenderer>(Inactive::Include);
    AbstractFlashItem::OnCreated();
}

float TrailTemplateSettings::CalculateLifetime() const {
    float longest = 0;
    for (const TrailRenderer* trail : m_trailRenderers) longest = std::max(longest, trail->Time);
    return longest;
}

void TrailTemplateSettings::DoStartEmission() {
    for (TrailRenderer* trail : m_trailRenderers) trail->Time = std::abs(trail->Time);
}

void TrailTemplateSettings::DoStopEmission() {
    m_stayPose.emplace(GetTransform().Position(), GetTransform().Rotation());
}

void TrailTemplateSettings::OnUpdate() {
    if (!m_stayPose) return;
    GetTransform().SetPosition(m_stayPose->first);
    GetTransform().SetRotation(m_stayPose->second);
}

void TrailTemplateSettings::Destroy() {
    // With a negative time it draws no line from the pool to its next place.
    for (TrailRenderer* trail : m_trailRenderers) {
        trail->Clear();
        trail->Time = -std::abs(trail->Time);
    }
    m_stayPose.reset();
    AbstractFlashItem::Destroy();
}

}  // namespace zarn::view

// The wake of a ship, and the splashes of those who wade.
#include "client/app/config/QualitySettingsHelper.h"
#include "client/battle/effects/Layers.h"
#include "client/battle/effects/flashes/FlashCreators.h"
#include "client/battle/units/ClientUnit.h"
#include "platform/physics/Physics.h"
#include "platform/render/Lines.h"
#include "platform/scene/TemplateFile.h"

namespace zarn::view {

namespace {

using namespace std::chrono_literals;

/// A flash whose particles lie on the water and are turned with the ship.
class RotatingMoveEngineItem {
 public:
    void DataParts(DataFields& data) {
        data("Creator", m_flashCreator);
        data("Angle", m_angle);
    }
    void Redirect(const CopyMap& copies) { copies.Redirect(m_flashCreator); }

    void Turn(float heading) {
        if (std::exchange(m_flashCreatorVersion, m_flashCreator->Version()) != m_flashCreator->Version()) {
            const auto systems = m_flashCreator->Object().GetComponentsInChildren<ParticleSystem>();
            m_particleSystems.assign(systems.begin(), systems.end());
        }
        for (const Live<ParticleSystem>& system : m_particleSystems) {
            if (system) system->StartRotation = (heading + m_angle) * kDegreesToRadians;
        }
    }

 private:
    Live<FlashTemplateCreator> m_flashCreator;
    float m_angle = 0;
    int m_flashCreatorVersion = 0;
    std::vector<Live<ParticleSystem>> m_particleSystems;
};

class UnitShipMoveFlashEffector final : public AbstractUnitComponent,
                                        public IUnitMovableEngine,
                                        public IUnitIdlingEngine,
                                        public IUnitDying {
 public:
    void DataParts(DataFields& data) {
        data("ParticleSystems", m_vfxParticleSystems);
        data("RotatingObjects", m_rotatingObjects);
        data("Trail", m_trailRenderer);
        data("FadeIn", m_gradientLerpTimeEnable);
        data("FadeOut", m_gradientLerpTimeDisable);
    }

    void ToMove(bool, UnitMoveEnum) override {
        SetVfxEnabled(true);
        StartRoutine(TurnFoam());
    }
    void ToIdle() override { SetVfxEnabled(false); }
    void ToDeath(ShellCategoryEnum) override { SetVfxEnabled(false); }

    void Destroy() override {
        SetEmission(false);
        AbstractUnitComponent::Destroy();
    }

 private:
    void OnCopied(const CopyMap& copies) override {
        RedirectParts(copies, m_vfxParticleSystems, m_rotatingObjects, m_trailRenderer);
    }
    void OnCreated() override {
        m_enabledGradient = m_trailRenderer->Colors;
        SetEmission(false);
    }

    void SetVfxEnabled(bool isEnabled) {
        StopAllRoutines();
        SetEmission(isEnabled);
        StartRoutine(FadeTrail(isEnabled));
    }

    void SetEmission(bool isEnabled) const {
        m_trailRenderer->IsEmitting = isEnabled;
        for (const Live<ParticleSystem>& system : m_vfxParticleSystems) system->Emission.Enabled = isEnabled;
    }

    Routine FadeTrail(bool isEnabled) const {
        const Seconds duration = isEnabled ? m_gradientLerpTimeEnable : m_gradientLerpTimeDisable;
        for (Seconds elapsed{0}; elapsed < duration;) {
            co_yield RoutineWait::NextFrame();
            elapsed += FrameLoop::Current().Delta();
            for (auto full = m_enabledGradient.Alphas.begin();
                 Gradient::AlphaKey & key : m_trailRenderer->Colors.Alphas) {
                key.Alpha =
                    Mix(key.Alpha, isEnabled ? full->Alpha : 0.0f, std::min<float>(elapsed / duration, 1));
                ++full;
            }
        }
    }

    Routine TurnFoam() {
        while (!m_rotatingObjects.empty() && m_owner->IsExists()) {
            if (m_owner->IsVisible()) {
                for (RotatingMoveEngineItem& item : m_rotatingObjects) item.Turn(m_owner->Angle());
            }
            co_yield RoutineWait::For(100ms);
        }
    }

    std::vector<Live<ParticleSystem>> m_vfxParticleSystems;
    std::vector<RotatingMoveEngineItem> m_rotatingObjects;
    Live<TrailRenderer> m_trailRenderer;
    Seconds m_gradientLerpTimeEnable{0}, m_gradientLerpTimeDisable{0};
    Gradient m_enabledGradient;
};

/// Feels for water under the feet of a moving unit, more often once it has found some.
class UnitRiverMoveFlashEffector final : public AbstractUnitComponent,
                                         public IUnitMovableEngine,
                                         public IUnitIdlingEngine,
                                         public IUnitDying {
 public:
    void DataParts(DataFields& data) {
        data("Vfx", m_vfx);
        data("SetRate", m_setRate);
        data("Rate", m_rate);
        data("OnGroundCheckInterval", m_onGroundCheckInterval);
        data("OnWaterCheckInterval", m_onWaterCheckInterval);
        data("RaycastOffset", m_raycastOffset);
        data("RaycastDistance", m_raycastDistance);
    }

    void Initiate(ClientUnit& unit) override {
        AbstractUnitComponent::Initiate(unit);
        m_riverEffectsEnabled =
            QualitySettingsHelper::GetCurrentGraphicsQualityLevel() == ClientGraphicsQualityLevel::High;
        if (m_setRate) m_vfx->Emission.Rate = m_rate;
        ClearAll();
        m_vfx->Object().SetActive(false);  // it costs nothing until the unit first meets water
    }

    void ToMove(bool, UnitMoveEnum) override {
        if (m_riverEffectsEnabled && (!m_check || m_check->IsOver())) m_check = StartRoutine(CheckRiver());
    }
    void ToIdle() override { ClearAll(); }
    void ToDeath(ShellCategoryEnum) override { ClearAll(); }

 private:
    void OnCopied(const CopyMap& copies) override { copies.Redirect(m_vfx); }

    void ClearAll() {
        StopAllRoutines();
        m_vfx->Emission.Enabled = false;
    }

    Routine CheckRiver() const {
        constexpr int kWaters = 1 << LayerManager::LAYER_WATER | 1 << LayerManager::LAYER_WATER_RIVER;
        for (bool& splashes = m_vfx->Emission.Enabled;;) {
            co_yield RoutineWait::For(splashes ? m_onWaterCheckInterval : m_onGroundCheckInterval);
            splashes =
                CastRay({GetTransform().Position() + m_raycastOffset, -kUp}, kWaters, m_raycastDistance)
                    .has_value();
            if (splashes) m_vfx->Object().SetActive(true);
        }
    }

    Live<ParticleSystem> m_vfx;
    bool m_setRate = true;
    float m_rate = 2;
    Seconds m_onGroundCheckInterval = 500ms, m_onWaterCheckInterval = 100ms;
    Vector3 m_raycastOffset{0, 0.15f, 0};
    float m_raycastDistance = 0.25f;

    bool m_riverEffectsEnabled = false;
    RoutineHandle m_check;
};

const TemplateClass<UnitShipMoveFlashEffector> kUnitShipMoveFlashEffector;
const TemplateClass<UnitRiverMoveFlashEffector> kUnitRiverMoveFlashEffector;

}  // namespace

}  // namespace zarn::view

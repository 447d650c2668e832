// The flashes that go with the attacks and the abilities of a unit.
#include "client/battle/animation/UnitAnimation.h"
#include "client/battle/combat/ClientWeapons.h"
#include "client/battle/effects/AnimationHelper.h"
#include "client/battle/effects/flashes/FlashCreators.h"
#include "client/battle/effects/flashes/SingleFlashEffects.h"
#include "client/battle/entities/BattleEntities.h"
#include "client/battle/units/ClientUnit.h"
#include "platform/scene/TemplateFile.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view {

namespace {

using namespace std::chrono_literals;

/// A cone has half its angle in the weapon's effect value.
float AngleOf(const WeaponType& weapon) { return 2.0f * weapon.EffectValue; }

/// The flash of one weapon.
class ServiceShootEffect {
 public:
    void DataParts(DataFields& data) {
        data("Weapon", m_weaponIndex);
        data("Type", m_effect.Type);
        data("At", m_effect.Place);
        data("Animations", m_animationIndexes);
        data("IsIndependent", m_isIndependent);
        data("StopOnTargetChanged", m_stopOnTargetChanged);
        data("Delay", m_delay);
    }
    void Redirect(const CopyMap& copies) { copies.Redirect(m_effect.Place); }

    void Initiate(const ClientUnit& unit) {
        AbstractClientWeapon* const weapon =
            m_weaponIndex < std::ssize(unit.Weapons()) ? unit.Weapon(m_weaponIndex) : nullptr;
        if (!weapon) return;
        const WeaponType& type = weapon->Prototype();
        m_scalingArgs = ScalingArguments{float(type.Distance), AngleOf(type), float(type.ExplosionRadius)};
        if (m_stopOnTargetChanged)
            m_targetChanged =
                weapon->OnTargetChanged.Subscribe([this](AbstractClientWeapon&) { DestroyFlash(); });
    }

    void Reset() {
        m_scalingArgs.reset();
        m_targetChanged.Dispose();
    }

    bool IsFor(int weaponIndex, int attackIndex) const {
        return m_scalingArgs && weaponIndex == m_weaponIndex &&
               (!m_animationIndexes || std::ranges::count(*m_animationIndexes, attackIndex) > 0);
    }

    void CreateFlash(Component& runner) {
        std::erase_if(m_delayed, [](const RoutineHandle& creation) { return creation->IsOver(); });
        m_delayed.push_back(runner.StartRoutine(CreateAfterDelay()));
    }

    void DestroyFlash() {
        for (const RoutineHandle& creation : std::exchange(m_delayed, {})) creation->Stop();
        Buses::SingleFlash.EffectsDestroyed.Raise(m_effect);
    }

    void StopFlashEmission() const { Buses::SingleFlash.EffectStopped.Raise(m_effect); }
    void SetVisibility(bool visible) const {
        Buses::SingleFlash.EffectVisibilityChanged.Raise(m_effect, visible);
    }

 private:
    Routine CreateAfterDelay() const {
        if (m_delay > 0s) co_yield RoutineWait::For(m_delay);
        Buses::SingleFlash.EffectCreated.Raise(m_effect, m_isIndependent, m_scalingArgs.value());
    }

    int m_weaponIndex = 0;
    SingleFlashEffect m_effect;
    std::optional<std::vector<int>> m_animationIndexes;  // without any, all attacks have it
    bool m_isIndependent = false, m_stopOnTargetChanged = false;
    Seconds m_delay{0};

    std::optional<ScalingArguments> m_scalingArgs;  // while it has its weapon
    std::vector<RoutineHandle> m_delayed;
    NotCopied<Subscription> m_targetChanged;
};

/// The flashes of a shot on the move always run out by themselves.
class UnitShootFlashEffector final : public AbstractUnitComponent,
                                     public IUnitAnimationShootable,
                                     public IUnitMovableEngine,
                                     public IUnitJumpingEngine,
                                     public IUnitVisable {
 public:
    void DataParts(DataFields& data) {
        data("BirthEffect", m_birthEffect);
        data("StopOnMove", m_stopOnMove);
        data("SoftStopInsteadDestroy", m_softStopInsteadDestroy);
        data("StopOnRotate", m_stopOnRotate);
        data("StopOnJump", m_stopOnJump);
        data("OnStand", m_shootEffectsOnStand);
        data("OnMove", m_shootEffectsOnMove);
    }

    void Initiate(ClientUnit& unit) override {
        AbstractUnitComponent::Initiate(unit);
        if (Entities().Map.PositionIsOnVisibleCell(unit.Position()))
            AnimationHelper::CreateSelfDestroyableAnimation(&unit, m_birthEffect.Get(), GetTransform());
    }

    void PostInitiate(ClientUnit& unit) override {
        for (ServiceShootEffect& effect : m_shootEffectsOnStand) effect.Initiate(unit);
        for (ServiceShootEffect& effect : m_shootEffectsOnMove) effect.Initiate(unit);
    }

    void Destroy() override {
        for (ServiceShootEffect& effect : m_shootEffectsOnStand) effect.Reset();
        for (ServiceShootEffect& effect : m_shootEffectsOnMove) effect.Reset();
        AbstractUnitComponent::Destroy();
    }

    void ToShootAnimation(int weaponIndex, int attackIndex, bool isMoving) override {
        for (ServiceShootEffect& effect : isMoving ? m_shootEffectsOnMove : m_shootEffectsOnStand) {
            if (effect.IsFor(weaponIndex, attackIndex)) effect.CreateFlash(*this);
        }
    }

    void ToMove(bool rotate, UnitMoveEnum) override {
        if (rotate ? !m_stopOnRotate : !m_stopOnMove) return;
        !rotate&& m_softStopInsteadDestroy ? StopAllEffects() : DestroyAllEffects();
    }

    void ToJump() override {
        if (m_stopOnJump) DestroyAllEffects();
    }

    void BecameVisible() override { SetVisibility(true); }
    void BecameInvisible() override { SetVisibility(false); }

 private:
    void OnCopied(const CopyMap& copies) override {
        RedirectParts(copies, m_shootEffectsOnStand, m_shootEffectsOnMove);
    }

    void StopAllEffects() const {
        std::ranges::for_each(m_shootEffectsOnStand, &ServiceShootEffect::StopFlashEmission);
    }
    void DestroyAllEffects() {
        std::ranges::for_each(m_shootEffectsOnStand, &ServiceShootEffect::DestroyFlash);
    }
    void SetVisibility(bool visible) const {
        for (const ServiceShootEffect& effect : m_shootEffectsOnStand) effect.SetVisibility(visible);
    }

    TemplateRef m_birthEffect;
    bool m_stopOnMove = false, m_softStopInsteadDestroy = false, m_stopOnRotate = false, m_stopOnJump = false;
    std::vector<ServiceShootEffect> m_shootEffectsOnStand, m_shootEffectsOnMove;
};

/// Particles that are seen only during a charge.
struct RunEffect {
    Live<ParticleSystem> Of;
    Color NormalColor, ClearColor{0, 0, 0, 0};

    void DataParts(DataFields& data) {
        data("Of", Of);
        data("NormalColor", NormalColor);
        data("ClearColor", ClearColor);
    }
    void Redirect(const CopyMap& copies) { copies.Redirect(Of); }
    void SetActiveWithColor(bool isActive) const { Of->StartColor = isActive ? NormalColor : ClearColor; }
};

class ChampionShootFlashEffector final : public AbstractUnitComponent,
                                         public IUnitShootable,
                                         public IUnitMovableEngine {
 public:
    void DataParts(DataFields& data) {
        data("StopOnMove", m_stopOnMove);
        data("StopOnRotate", m_stopOnRotate);
        data("SpurtShootEffect", m_spurtShootEffect);
        data("RunEffects", m_runEffects);
    }

    void PostInitiate(ClientUnit&) override { ShowNothing(); }
    void Destroy() override {
        ShowNothing();
        AbstractUnitComponent::Destroy();
    }

    void ToMove(bool rotate, UnitMoveEnum movingType) override {
        if (rotate ? m_stopOnRotate : m_stopOnMove) m_spurtShootEffect->SetEnabled(false);
        ShowRun(movingType == UnitMoveEnum::SPURT);
    }

    void ToShoot(int, bool) override {
        m_spurtShootEffect->SetEnabled(true);
        ShowRun(false);
    }

 private:
    void OnCopied(const CopyMap& copies) override { RedirectParts(copies, m_spurtShootEffect, m_runEffects); }
    void ShowNothing() const {
        m_spurtShootEffect->SetEnabled(false);
        ShowRun(false);
    }
    void ShowRun(bool shown) const {
        for (const RunEffect& effect : m_runEffects) effect.SetActiveWithColor(shown);
    }

    bool m_stopOnMove = false, m_stopOnRotate = false;
    Live<FlashTemplateCreator> m_spurtShootEffect;
    std::vector<RunEffect> m_runEffects;
};

struct AnimationEffect {
    TemplateRef Flash;
    int WeaponIndex = 0;  // whose reach and angle it takes
    float Delay = 0;      // seconds into the clip

    void DataParts(DataFields& data) {
        data("Flash", Flash);
        data("Weapon", WeaponIndex);
        data("Delay", Delay);
    }
};

/// Lets the gesture of a unit's active ability make up to two flashes.
class MultiControllableFlashCreator final : public AbstractUnitComponent, public AnimationEventReceiver {
 public:
    void DataParts(DataFields& data) { data("Effects", m_effects); }

    bool OnAnimationEvent(const AnimationEvent& event) override {
        const auto function = std::ranges::find(kFunctions, event.Function);
        if (function == kFunctions.end()) return false;
        if (m_owner && m_owner->IsExists()) CreateFlash(m_effects.at(function - kFunctions.begin()));
        return true;
    }

 private:
    static constexpr std::array<std::string_view, 2> kFunctions{"CreateFirstFlash", "CreateSecondFlash"};

    /// The model's clip is shared, so the events go into a copy.
    void OnCreated() override {
        std::string& name = Live(Object().GetComponent<UnitAnimation>())->ActiveAbility.Value;
        if (name.empty()) return;
        Animation& animation = *Object().GetComponent<Animation>();
        const auto clip = std::make_shared<AnimationClip>(*animation.Find(name)->Clip);
        for (std::size_t i = 0; i < std::min(m_effects.size(), kFunctions.size()); ++i)
            clip->Events.push_back({.Time = m_effects[i].Delay, .Function = std::string(kFunctions[i])});
        animation.AddClip(clip, name += "WithEffects");
    }

    void CreateFlash(const AnimationEffect& effect) const {
        const WeaponType& weapon = m_owner->Weapon(effect.WeaponIndex)->Prototype();
        AnimationHelper::CreateScalableEffectAnimation(
            m_owner, effect.Flash.Get(), GetTransform(),
            {.Distance = float(weapon.ExplosionRadius), .Angle = AngleOf(weapon)});
    }

    std::vector<AnimationEffect> m_effects;
};

const TemplateClass<UnitShootFlashEffector> kUnitShootFlashEffector;
const TemplateClass<ChampionShootFlashEffector> kChampionShootFlashEffector;
const TemplateClass<MultiControllableFlashCreator> kMultiControllableFlashCreator;

}  // namespace

}  // namespace zarn::view

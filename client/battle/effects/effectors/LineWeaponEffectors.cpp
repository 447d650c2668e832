// Switch beams on and off, as their weapons find and lose targets.
#include "client/battle/animation/UnitKindAnimations.h"
#include "client/battle/combat/ClientWeapons.h"
#include "client/battle/effects/effectors/LineAttackEffect.h"
#include "client/battle/entities/Neighbours.h"
#include "client/battle/logic/ClientBattleContext.h"
#include "core/parameters/ParamNames.h"
#include "core/pools/SceneObjectPoolController.h"
#include "platform/animation/Animator.h"
#include "platform/scene/TemplateFile.h"
#include "platform/tasks/FrameTime.h"

namespace zarn::view {

namespace {

using namespace std::chrono_literals;

/// Null where the object has none of that index.
AbstractClientWeapon* WeaponOf(const SceneObject& object, int index) {
    const std::vector<AbstractClientWeapon*> weapons = object.GetComponents<AbstractClientWeapon>();
    const auto found = std::ranges::find(weapons, index, &AbstractClientWeapon::Index);
    return found == weapons.end() ? nullptr : *found;
}

/// One beam for one weapon, with a sound while it is on.
class SingleLineWeaponEffector : public Component {
 public:
    void DataParts(DataFields& data) {
        data("Weapon", m_weaponIndex);
        data("LineEffect", m_lineEffect);
        data("Start", m_start);
        data("ActivationDelay", m_activationDelay);
    }

 protected:
    void OnCopied(const CopyMap& copies) override { RedirectParts(copies, m_lineEffect, m_start); }

    void OnEnabled() override {
        m_weapon = WeaponOf(Object(), m_weaponIndex);
        HVLogger::AssertIsNotNull(m_weapon);
        m_targetChanged = FollowTargetsOf(*m_weapon);
    }

    void OnDisabled() override {
        m_targetChanged.Dispose();
        m_isVisible = false;
        SetLoopSound(false);
        if (m_lineEffect) SingleLineWeaponEffector::DeactivateEffect();
    }

    void OnUpdate() override {
        if (HasFlag(m_weapon->States(), ClientWeaponStates::Invisible) != m_isVisible) return;
        m_isVisible = !m_isVisible;
        SetLoopSound(IsNeeded());
        m_isVisible ? ActivateEffect() : DeactivateEffect();
    }

    LineAttackEffect& LineEffect() const { return *m_lineEffect; }
    virtual void OnEnemyTarget() {}
    virtual void OnNullTarget() {}

    bool IsNeeded() const { return m_isVisible && !m_isStunned && m_weapon->Target(); }

    /// For the weapon's target of the moment.
    virtual void ActivateEffect() {
        if (!IsNeeded()) return;
        m_lineEffect->Object().SetActive(true);
        m_lineEffect->Activate(m_start->GetTransform(), m_weapon->TargetVictim());
    }

    virtual void DeactivateEffect() {
        m_lineEffect->Deactivate();
        m_lineEffect->Object().SetActive(false);
    }

    void ActivateEffectAfter(Seconds delay) {
        StopRoutine(m_activation);
        m_activation = StartRoutine(Activation(delay));
    }

    Subscription FollowTargetsOf(AbstractClientWeapon& weapon) {
        return weapon.OnTargetChanged.Subscribe([this](AbstractClientWeapon&) { OnTargetChanged(); });
    }

    /// It begins anew with each target.
    void SetLoopSound(bool isOn) {
        if (std::exchange(m_isSounding, isOn))
            Sounds().StopEventForWeaponAsForBullet(SoundEventType::BulletLoopStart, *m_weapon);
        if (isOn) Sounds().RaiseEventForWeaponAsForBullet(SoundEventType::BulletLoopStart, *m_weapon);
    }

    AbstractClientWeapon* m_weapon = nullptr;
    bool m_isStunned = false;

 private:
    void OnTargetChanged() {
        StopRoutine(m_activation);
        const bool hasTarget = m_weapon->Target();
        if (hasTarget && !m_isVisible) return;
        SetLoopSound(IsNeeded());
        hasTarget ? OnEnemyTarget() : OnNullTarget();
        if (hasTarget && m_activationDelay <= 0s && !m_lineEffect->NeedSoftHiding()) return ActivateEffect();
        m_lineEffect->NeedSoftHiding() ? m_lineEffect->Deactivate() : DeactivateEffect();
        if (hasTarget) ActivateEffectAfter(m_activationDelay);
    }

    Routine Activation(Seconds delay) {
        co_yield RoutineWait::For(delay);
        ActivateEffect();
    }

    int m_weaponIndex = 0;
    Live<LineAttackEffect> m_lineEffect;
    Live<SceneObject> m_start;
    Seconds m_activationDelay{0};

    bool m_isVisible = false, m_isSounding = false;
    RoutineHandle m_activation;
    NotCopied<Subscription> m_targetChanged;
};

/// Its beam plays an end before it goes out or turns to another target.
class AnimatedSingleLineWeaponEffect final : public SingleLineWeaponEffector,
                                             public IUnitDying,
                                             public IBuildingDying {
 public:
    void DataParts(DataFields& data) {
        SingleLineWeaponEffector::DataParts(data);
        data("Animator", m_lineEffectAnimator);
        data("EndLength", m_endAnimationLength);
    }

    void ToDeath(ShellCategoryEnum) override { Stop(); }
    void ToDeath(DestroyBuildingEnum) override { Stop(); }

 private:
    void OnCopied(const CopyMap& copies) override {
        SingleLineWeaponEffector::OnCopied(copies);
        copies.Redirect(m_lineEffectAnimator);
    }

    void ActivateEffect() override {
        if (m_isPlaying) return DeactivateEffect();
        SingleLineWeaponEffector::ActivateEffect();
        m_lineEffectAnimator->SetBool("IsWorking", m_isPlaying = m_weapon->Target());
    }

    void DeactivateEffect() override {
        m_lineEffectAnimator->SetBool("IsWorking", false);
        if (!m_end || m_end->IsOver()) m_end = StartRoutine(PlayEnd());
    }

    Routine PlayEnd() {
        LineEffect().Deactivate();
        co_yield RoutineWait::For(m_endAnimationLength);
        m_isPlaying = false;
        SingleLineWeaponEffector::DeactivateEffect();
        ActivateEffect();
    }

    void Stop() {
        StopAllRoutines();
        m_isPlaying = false;
        SingleLineWeaponEffector::DeactivateEffect();
    }

    Live<Animator> m_lineEffectAnimator;
    Seconds m_endAnimationLength{0};
    bool m_isPlaying = false;
    RoutineHandle m_end;
};

/// Also leads its unit into the pose of the beam and out of it, unless a main weapon is busy.
class LineAttackEffector final : public SingleLineWeaponEffector, public IUnitVisable, public IUnitStunable {
 public:
    void DataParts(DataFields& data) {
        SingleLineWeaponEffector::DataParts(data);
        data("MainWeapon", m_mainWeaponIndex);
    }

    void BecameVisible() override {
        const float elapsed = (GameTime() - std::exchange(m_lastActivationTime, GameTime())).count();
        if (IsMainWeaponBusy()) return Clips().PlayRandomFirstAttack(elapsed);
        if (m_weapon && m_weapon->Target()) Clips().PlayAttackLoop(elapsed);
    }
    void BecameInvisible() override { m_lastActivationTime = GameTime(); }

    void OnUnitStuned() override {
        m_isStunned = true;
        SetLoopSound(false);
        Clips().PlayAttackOut();
        DeactivateEffect();
    }

    void OnUnitUnstuned() override {
        m_isStunned = false;
        if (!m_weapon->Target()) return;
        SetLoopSound(IsNeeded());
        Clips().PlayAttackIn();
        ActivateEffectAfter(Seconds(Clips().LengthOf(Clips().AttackIn).value_or(0)));
    }

 private:
    LineAttackerAnimation& Clips() const { return *Live(Object().GetComponent<LineAttackerAnimation>()); }

    bool IsMainWeaponBusy() const { return m_mainWeapon && m_mainWeapon->Target(); }

    void OnEnabled() override {
        m_isStunned = false;
        SingleLineWeaponEffector::OnEnabled();
        m_mainWeapon = m_mainWeaponIndex ? WeaponOf(Object(), *m_mainWeaponIndex) : nullptr;
        if (m_mainWeapon) m_mainTargetChanged = FollowTargetsOf(*m_mainWeapon);
    }

    void OnDisabled() override {
        m_mainTargetChanged.Dispose();
        SingleLineWeaponEffector::OnDisabled();
    }

    /// Of a target that was there before the unit was seen, nobody has been told.
    void ActivateEffect() override {
        SingleLineWeaponEffector::ActivateEffect();
        const bool isPosing = Clips().IsPlaying(Clips().AttackIn) || Clips().IsPlaying(Clips().AttackLoop);
        if (IsNeeded() && !isPosing && !IsMainWeaponBusy()) Clips().PlayAttackLoop();
    }

    void OnEnemyTarget() override { Play(&LineAttackerAnimation::PlayAttackIn); }
    void OnNullTarget() override { Play(&LineAttackerAnimation::PlayAttackOut); }

    void Play(void (LineAttackerAnimation::*clip)()) {
        if (IsMainWeaponBusy()) return;
        m_lastActivationTime = GameTime();
        (Clips().*clip)();
    }

    std::optional<int> m_mainWeaponIndex;
    AbstractClientWeapon* m_mainWeapon = nullptr;
    NotCopied<Subscription> m_mainTargetChanged;
    Seconds m_lastActivationTime{0};
};

/// A beam from the pool for each weapon of its entity.
class MultiLineWeaponEffector final : public Component, public IUnitDying, public IBuildingDying {
 public:
    void DataParts(DataFields& data) {
        data("LineTemplate", m_lineTemplate);
        data("Start", m_start);
    }

    void ToDeath(ShellCategoryEnum) override { ReleaseAll(); }
    void ToDeath(DestroyBuildingEnum) override { ReleaseAll(); }

 private:
    void OnCopied(const CopyMap& copies) override { copies.Redirect(m_start); }

    void OnEnabled() override {
        const std::vector<AbstractClientWeapon*> weapons = Object().GetComponents<AbstractClientWeapon>();
        if (weapons.empty())
            HVLogger::Warning("MultiLineWeaponEffector::The object has no client weapon",
                              {{CEParamNameS::SceneObjectName, Object().Name}});
        for (AbstractClientWeapon* weapon : weapons) {
            weapon->OnTargetChanged.Remove(this, &MultiLineWeaponEffector::OnTargetChanged);
            weapon->OnTargetChanged.Add(this, &MultiLineWeaponEffector::OnTargetChanged);
        }
    }

    /// The views of a replay that is rewound go back to the pool without a death.
    void OnDisabled() override {
        if (ClientBattleContext::PoolController && !Object().IsDestroyed()) ReleaseAll();
    }

    void OnTargetChanged(AbstractClientWeapon& weapon) {
        if (const auto old = m_lineEffectors.extract(weapon.Index)) StartRoutine(LetFade(*old.mapped()));
        if (!weapon.Target()) return;
        // Below the start it is hidden with the model.
        auto* const line = ClientBattleContext::PoolController->Instantiate<LineAttackEffect>(
            *m_lineTemplate, InstantiateLocation(&m_start->GetTransform(), false),
            GetterComponentOption::StrictlyRequired);
        line->Activate(m_start->GetTransform(), weapon.TargetVictim());
        m_lineEffectors[weapon.Index] = line;
    }

    Routine LetFade(LineAttackEffect& line) {
        line.Deactivate();
        m_fading.emplace_back(&line);
        co_yield RoutineWait::For(1s);
        std::erase(m_fading, &line);
        ClientBattleContext::PoolController->Destroy(line.Object());
    }

    void ReleaseAll() {
        StopAllRoutines();
        for (const auto& [index, line] : std::exchange(m_lineEffectors, {})) m_fading.push_back(line);
        for (const Live<LineAttackEffect>& line : std::exchange(m_fading, {})) {
            if (!line) continue;
            line->Deactivate();
            ClientBattleContext::PoolController->Destroy(line->Object());
        }
    }

    TemplateRef m_lineTemplate;
    Live<SceneObject> m_start;
    std::map<int, Live<LineAttackEffect>> m_lineEffectors;  // by the index of the weapon
    std::vector<Live<LineAttackEffect>> m_fading;
};

const TemplateClass<SingleLineWeaponEffector> kSingleLineWeaponEffector;
const TemplateClass<AnimatedSingleLineWeaponEffect> kAnimatedSingleLineWeaponEffect;
const TemplateClass<LineAttackEffector> kLineAttackEffector;
const TemplateClass<MultiLineWeaponEffector> kMultiLineWeaponEffector;

}  // namespace

}  // namespace zarn::view

#pragma once

#include <array>

#include "client/battle/animation/AbstractEntityAnimation.h"
#include "client/battle/entities/ComponentEvents.h"
#include "client/battle/units/ClientUnitStates.h"

namespace zarn::view {

/// What a unit's view asks of its model. Which clips that means is up to the kind of unit.
class UnitAbstractAnimation : public AbstractEntityAnimation {
 public:
    TYPE_NAME("UnitAbstractAnimation")

    virtual void Initiate(ClientUnit& unit);
    virtual void PostInitiate(ClientUnit&) {}
    void Destroy() override;

    virtual void PlayTraining() = 0;
    virtual void PlayBirth() = 0;
    virtual void PlayIdle() = 0;
    virtual void PlaySubIdle() = 0;
    virtual void PlayMove(bool rotate, UnitMoveEnum movingType) = 0;
    virtual void PlaySpecialTo() = 0;
    virtual void PlaySpecialFrom() = 0;
    virtual void PlayJumpUp() = 0;
    virtual void PlayJumpDown() = 0;
    virtual void PlayStun() = 0;
    virtual void StopStun() = 0;
    /// With a duration, in ticks, the clip lasts that long; it begins at `startTime` seconds.
    virtual void PlayAbility(ClientAbilityType type, int duration = 0, float startTime = 0) = 0;
    virtual void StopAbilities() = 0;
    virtual float GetActiveAbilityDuration() const = 0;
    virtual void PlayAttack(int weaponIndex, float multiplier, bool isMoving) = 0;
    virtual void StopAttack(int weaponIndex) = 0;
    virtual void StopAllAttacks() {}
    virtual void PlayDie(ShellCategoryEnum deathType) = 0;

 protected:
    ClientUnit* m_unit = nullptr;
};

/// That of most units: an idle that is warier after a fight, fidgets while it stands, and attacks, abilities,
/// pushes and stuns laid over the body.
class UnitAnimation : public UnitAbstractAnimation,
                      public IUnitStunable,
                      public IUnitHunterable,
                      public IUnitJumpingEngine {
 public:
    TYPE_NAME("UnitAnimation")

    AnimationData Training, Birth, Idle, BattleIdle, Move, Push, JumpUp, JumpDown, Stunned, Die;
    AnimationData ActiveAbility, PassiveAbility, Work;
    AnimationPool SubIdles, Dies;
    std::array<AnimationPool, 4> Attacks;  // by weapon

    AnimationBlendMode AttackBlendMode = AnimationBlendMode::Additive;
    int IdleDelayMin = 5000, IdleDelayMax = 20000, BattleIdleDelay = 5000;  // ms
    bool StopAttackOnMove = true, StopAttackOnTargetChanged = false, StopAttackOnJump = false;
    bool IsJumping = false;       // otherwise its jumps are pushes
    bool HasSpecialMode = false;  // which it enters and leaves with its ability's gesture
    float PushFading = 0.5f, AttackFadeOutLength = 0.5f, StunFading = 0.5f;
    std::optional<float> CustomJumpFadeLength;

    void Initiate(ClientUnit& unit) override;
    void PlayTraining() override { CrossFade(Training); }
    void PlayBirth() override { CrossFade(Birth); }
    void PlayIdle() override;
    void PlaySubIdle() override;
    void PlayMove(bool rotate, UnitMoveEnum movingType) override;
    void PlaySpecialTo() override { PlayModeChange(); }
    void PlaySpecialFrom() override { PlayModeChange(); }
    void PlayJumpUp() override;
    void PlayJumpDown() override;
    void PlayStun() override;
    void StopStun() override { StopAnimationSmooth(Stunned, StunFading); }
    void PlayAbility(ClientAbilityType type, int duration, float startTime) override;
    void StopAbilities() override;
    float GetActiveAbilityDuration() const override {
        return LengthOf(ActiveAbility).value_or(0) * ActiveAbility.Speed;
    }
    void PlayAttack(int weaponIndex, float multiplier, bool isMoving) override;
    void StopAttack(int weaponIndex) override;
    void StopAllAttacks() override;
    void PlayDie(ShellCategoryEnum deathType) override;
    void PlayRandomFirstAttack(float time);

    void OnUnitStuned() override { StopAbilities(); }
    void OnUnitUnstuned() override {}
    void HunterTargeting(IClientVictimable*) override;
    void ToJump() override;

 protected:
    void AnimationOnEnable() override;
    void OnLateUpdate() override;
    virtual bool CanPlaySubIdle() const;

 private:
    void PlayModeChange();
    void BeWary();
    /// Null, and an error in the log, for a weapon that has no list.
    const AnimationPool* AttacksOf(int weaponIndex, std::string_view operation) const;

    bool m_isBattleIdle = false;
    std::int64_t m_battleIdleTime = 0, m_subIdleTime = 0;
    int m_nextIdleDelay = 0;
};

}  // namespace zarn::view

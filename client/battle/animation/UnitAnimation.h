#pragma once

#include <array>

#include "client/battle/animation/AbstractEntityAnimation.h"
#include "client/battle/entities/ComponentEvents.h"
#include "client/battle/units/ClientUnitStates.h"

namespace zarn::view {

/// What a unit's view asks of its model. Which clips that means is up to the kind of unit.
class UnitAbstractAnimation : public AbstractEntityAnimation {
 public:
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
    bool IsInSpecialMode() const;

    /// None until its unit is initiated: one that is summoned stands there before that.
    ClientUnit* m_unit = nullptr;
};

/// That of most units: an idle that is warier after a fight, fidgets while it stands, and attacks, abilities,
/// pushes and stuns laid over the body.
class UnitAnimation : public UnitAbstractAnimation,
                      public IUnitStunable,
                      public IUnitHunterable,
                      public IUnitJumpingEngine {
 public:
    AnimationData Training, Birth, Idle, BattleIdle, Move, Push, JumpUp, JumpDown, Stunned, Die;
    AnimationData ActiveAbility, PassiveAbility;
    AnimationPool SubIdles, Dies;
    std::array<AnimationPool, 4> Attacks;  // by weapon

    AnimationBlendMode AttackBlendMode = AnimationBlendMode::Additive;
    int IdleDelayMin = 5000, IdleDelayMax = 20000, BattleIdleDelay = 5000;  // ms
    bool StopAttackOnMove = true, StopAttackOnTargetChanged = false, StopAttackOnJump = false;
    bool IsJumping = false;  // otherwise its jumps are pushes
    float PushFading = 0.5f, AttackFadeOutLength = 0.5f, StunFading = 0.5f;
    std::optional<float> CustomJumpFadeLength;

    void Initiate(ClientUnit& unit) override;
    void Destroy() override;
    void PlayTraining() override { Training ? CrossFade(Training) : PlayIdle(); }
    void PlayBirth() override { CrossFade(Birth); }
    void PlayIdle() override;
    void PlaySubIdle() override;
    void PlayMove(bool rotate, UnitMoveEnum movingType) override;
    void PlaySpecialTo() override { LogUnsupported(); }
    void PlaySpecialFrom() override { LogUnsupported(); }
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
    static constexpr int kAbilityLayer = 25, kAttackLayer = 50, kOverlayLayer = 100;
    static constexpr float TICKS_IN_SECOND = 10;

    void AnimationOnEnable() override;
    void OnLateUpdate() override;
    virtual bool CanPlaySubIdle() const;
    virtual void MoveCrossFade(UnitMoveEnum) { CrossFade(Move); }
    virtual void Attack(int weaponIndex, float multiplier, bool isMoving);

    Clip CurrentIdle() const { return IdleOf(Idle, BattleIdle); }
    Clip IdleOf(Clip calm, Clip wary) const { return m_isBattleIdle && wary ? wary : calm; }
    /// For so many milliseconds longer than usual.
    void BeWary(int longer = 0);
    void NotifyShot(int weaponIndex, int attackIndex, bool isMoving) const;
    /// No two fall alike.
    void VaryDeathSpeed(Clip clip) const;
    void LogUnsupported() const;
    /// False, and an error in the log, for a weapon that has no list.
    bool HasAttacks(int weaponIndex, std::string_view operation) const;
    static AnimationData Pick(const AnimationPool& clips, int* index = nullptr);

 private:
    bool m_isBattleIdle = false;
    std::int64_t m_battleIdleTime = 0, m_subIdleTime = 0;
    int m_nextIdleDelay = 0;
};

}  // namespace zarn::view

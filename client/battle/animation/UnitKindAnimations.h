#pragma once

#include "client/battle/animation/UnitAnimation.h"

// The kinds of units that move in one way or two otherwise than most.

namespace zarn::view {

/// It chops, builds, and shows what it carries.
class WorkerAnimation final : public UnitAnimation {
 public:
    struct CargoClips {
        std::string Joint;  // of the load, which is shrunk to nothing otherwise
        AnimationData Idle, Move, Attack, Die, BattleIdle;
    };
    CargoClips Lumber, Gold;
    AnimationData HarvestLumber, Construction;

    void Initiate(ClientUnit& unit) override;
    void PlayIdle() override;
    void PlayMove(bool rotate, UnitMoveEnum movingType) override;
    void PlayAbility(ClientAbilityType type, int duration, float startTime) override;
    void PlayDie(ShellCategoryEnum deathType) override;

 private:
    bool CanPlaySubIdle() const override { return UnitAnimation::CanPlaySubIdle() && !Cargo(); }
    void Attack(int weaponIndex, float multiplier, bool isMoving) override;
    /// Null for empty hands.
    const CargoClips* Cargo() const;
    void ShowLoad(const CargoClips* cargo) const;
};

/// It strikes to the side on which its target is.
class KnightAnimation final : public UnitAnimation {
 public:
    AnimationData AttackRight, AttackLeft;

    void Initiate(ClientUnit& unit) override;
    void StopAllAttacks() override;

 private:
    void Attack(int weaponIndex, float multiplier, bool isMoving) override;
};

/// It charges, and the blow that ends a charge is another.
class ChampionAnimation final : public UnitAnimation {
 public:
    AnimationData MoveSpurt, AttackSpurt;
    /// The last tick of such blows; each shot's command brings it.
    int SpurtStrikeUntil = -1;

    void Initiate(ClientUnit& unit) override;

 private:
    void MoveCrossFade(UnitMoveEnum movingType) override;
    void Attack(int weaponIndex, float multiplier, bool isMoving) override;
};

/// Its attack lasts for as long as it has a target. Its LineAttackEffector says when that is.
class LineAttackerAnimation final : public UnitAnimation {
 public:
    AnimationData AttackIn, AttackLoop, AttackOut;

    void Initiate(ClientUnit& unit) override;
    void PlayAttackIn();
    /// From that second of it.
    void PlayAttackLoop(std::optional<float> time = {}) { CrossFadeInstantly(AttackLoop, 1, time); }
    void PlayAttackOut();
    void PlayDie(ShellCategoryEnum deathType) override;

 private:
    Routine LoopAfterAttackIn();
};

/// Its active ability goes on, in a loop, until it is stopped.
class AbominationAnimation final : public UnitAnimation, public IUnitVisable {
 public:
    AnimationData AbilityBlended;
    float MoveFadeLength = 0.3f;  // seconds

    void Initiate(ClientUnit& unit) override;
    void PlayIdle() override;
    void PlayDie(ShellCategoryEnum deathType) override;

    /// In ticks.
    void StartActiveAbility(int abilityDuration);
    void StopActiveAbility();
    void PlayPassiveAbility() { Blend(PassiveAbility); }

    void BecameVisible() override { Blend(m_currentAbilityAnimation); }
    void BecameInvisible() override {}

 private:
    void MoveCrossFade(UnitMoveEnum) override { CrossFade(Move, 1, MoveFadeLength); }
    Routine PlayAbilityClips();
    void CancelAbility();

    AnimationData m_currentAbilityAnimation;
};

}  // namespace zarn::view

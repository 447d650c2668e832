#include "client/battle/animation/ModelClips.h"

#include "client/battle/animation/FlyUnitAnimation.h"
#include "client/battle/animation/SpecialUnitAnimation.h"
#include "client/battle/animation/UnitKindAnimations.h"
#include "platform/scene/SceneObject.h"
#include "shared/battle/rules/UnitStateType.h"
#include "shared/battle/rules/UnitType.h"
#include "shared/battle/rules/WeaponType.h"

namespace zarn::view {

namespace {

class Outfitter {
 public:
    explicit Outfitter(SceneObject& object) : m_object(object) {}

    UnitAnimation& AddKind(const UnitType& type) const {
        if (type.States.Count() > 1) return AddSpecial();
        if (Clip("Carry")) return AddWorker();
        if (Clip("WingAttack")) return AddFlyer();
        if (Clip("AbilityLoop")) return AddAbomination();
        if (Clip("Spurt")) return AddChampion();
        if (Clip("AttackLeft")) return AddKnight();
        if (Clip("AttackLoop")) return AddLineAttacker();
        return m_object.AddComponent<UnitAnimation>();
    }

    void NameCommonClips(UnitAnimation& clips) const {
        clips.Idle = Clip("Idle");
        clips.Move = Clip("Move");
        clips.Birth = Clip("Birth");
        clips.Die = Clip("Death");
        clips.Stunned = Clip("Stunned");
        clips.ActiveAbility = Clip("Ability");
        clips.PassiveAbility = Clip("PassiveAbility", "Ability");
        clips.BattleIdle = Clip("BattleIdle");
        if (Clip("SubIdle")) clips.SubIdles = {{1, Clip("SubIdle")}};
        if (Clip("SubIdle2")) clips.SubIdles.push_back({1, Clip("SubIdle2")});
        clips.Attacks.fill({{1, Clip("WingAttack", "Attack")}});
        clips.AttackBlendMode = AnimationBlendMode::Blend;
        clips.FadeLength = 0.12f;
    }

 private:
    AnimationData Clip(const char* name) const { return ClipOf(m_object, name); }
    AnimationData Clip(const char* name, const char* otherwise) const {
        return Clip(name) ? Clip(name) : Clip(otherwise);
    }

    UnitAnimation& AddSpecial() const {
        SniperAnimation* const sniper = Clip("Reload") ? &m_object.AddComponent<SniperAnimation>() : nullptr;
        if (sniper) sniper->SniperReloading = Clip("Reload");
        SpecialUnitAnimation& clips = sniper ? *sniper : m_object.AddComponent<SpecialUnitAnimation>();
        clips.SpecialTo = Clip("SpecialTo");
        clips.SpecialFrom = Clip("SpecialFrom");
        clips.SpecialIdle = Clip("SpecialIdle", "Idle");
        clips.SpecialMove = Clip("SpecialMove", "Move");
        clips.SpecialDie = Clip("Death");
        clips.SpecialActiveAbility = clips.SpecialPassiveAbility = Clip("SpecialAbility");
        clips.SpecialAttacks.fill({{1, Clip("Attack")}});
        return clips;
    }

    UnitAnimation& AddWorker() const {
        auto& clips = m_object.AddComponent<WorkerAnimation>();
        clips.Lumber = {"Lumber", Clip("Carry"), Clip("Haul"), Clip("Attack"), Clip("Death")};
        clips.Gold = {"Gold", Clip("Carry"), Clip("Haul"), Clip("Attack"), Clip("Death")};
        clips.HarvestLumber = clips.Construction = Clip("Work");
        return clips;
    }

    UnitAnimation& AddFlyer() const {
        auto& clips = m_object.AddComponent<FlyUnitAnimation>();
        clips.WingData = {
            {"Idle", {1}}, {"Move", {1}}, {"WingAttack", {2}}, {"SubIdle", {3, Clip("PreSubIdle")}}};
        return clips;
    }

    UnitAnimation& AddAbomination() const {
        auto& clips = m_object.AddComponent<AbominationAnimation>();
        clips.AbilityBlended = Clip("AbilityLoop");
        return clips;
    }

    UnitAnimation& AddChampion() const {
        auto& clips = m_object.AddComponent<ChampionAnimation>();
        clips.MoveSpurt = Clip("Spurt");
        clips.AttackSpurt = Clip("SpurtAttack", "Attack");
        return clips;
    }

    UnitAnimation& AddKnight() const {
        auto& clips = m_object.AddComponent<KnightAnimation>();
        clips.AttackLeft = Clip("AttackLeft");
        clips.AttackRight = Clip("Attack");
        return clips;
    }

    UnitAnimation& AddLineAttacker() const {
        auto& clips = m_object.AddComponent<LineAttackerAnimation>();
        clips.AttackIn = Clip("AttackIn");
        clips.AttackLoop = Clip("AttackLoop");
        clips.AttackOut = Clip("AttackOut");
        return clips;
    }

    SceneObject& m_object;
};

bool StrikesOnTheMove(const UnitType& type) {
    return std::ranges::any_of(type.States, [](const Ref<UnitStateType>& state) {
        return std::ranges::any_of(state->Weapons, [](const Ref<WeaponType>& weapon) {
            return weapon->WalkingShot == WeaponType::WALKING_SHOT_ANY;
        });
    });
}

}  // namespace

AnimationData ClipOf(const SceneObject& object, const char* name) {
    const Animation* const animation = object.GetComponent<Animation>();
    return {animation && animation->Find(name) ? name : ""};
}

void AddUnitAnimation(SceneObject& object, const UnitType& type) {
    if (!object.GetComponent<Animation>()) object.AddComponent<Animation>();
    const Outfitter outfitter(object);
    UnitAnimation& clips = outfitter.AddKind(type);
    outfitter.NameCommonClips(clips);
    clips.StopAttackOnMove = !StrikesOnTheMove(type);
}

}  // namespace zarn::view

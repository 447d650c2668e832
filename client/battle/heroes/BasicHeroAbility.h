#pragma once

#include "client/battle/effects/flashes/SingleFlashEffects.h"
#include "client/battle/entities/ComponentEvents.h"
#include "client/battle/units/ClientUnitStates.h"

namespace zarn::inline battle {
enum class AbilityTypeEnum : int;
struct AbilityType;
struct UnitType;
}  // namespace zarn::inline battle

namespace zarn::view {

/// The first of that type; null where the hero has none.
const AbilityType* FindAbility(const UnitType& hero, AbilityTypeEnum type);

/// Adds what the file "Battle/Heroes/<model>" says to a hero's template: its kind of ability, and the effects
/// of that. Without a file it only makes its gestures.
void AddHeroAbility(SceneObject& object, const UnitType& type);

/// How far a hero's active ability is from its next use. It belongs to the hero, who may be there before his
/// slot, and before the panel that shows it.
class AbilityRecharge {
 public:
    /// The ability is at work, and recharges afterwards. In a battle that is taken up it may do so already.
    void Use() { m_isAtWork = !IsRunning(); }
    void Begin(int ticks);

    bool IsRunning() const;
    /// From 1, also while the ability is at work, down to 0 when it can be used.
    float Left() const;
    /// How long that takes, or took; absent when it was reset.
    std::optional<int> Ticks() const { return m_ticks; }

 private:
    bool m_isAtWork = false;
    int m_startTick = 0;
    std::optional<int> m_ticks;
};

/// Shows what a hero's abilities do, and takes that up again when the hero comes back into view. Durations
/// are ticks.
class BasicHeroAbility : public AbstractUnitComponent, public IUnitVisable {
 public:
    virtual void AbilityActiveActivate(int duration);
    /// Its gesture is over and it takes effect.
    virtual void AbilityActivePostActivate() {}
    virtual void AbilityActiveDeactivate() {}
    virtual void AbilityPassiveActivate(int duration);
    virtual void AbilityPassiveDeactivate() { m_isPassiveAbilityActive = false; }
    virtual void AbilityAuraActivate() {}
    virtual void AbilityAuraDeactivate() {}
    bool IsPassiveAbilityActive() const { return m_isPassiveAbilityActive; }
    AbilityRecharge Recharge;

    void BecameVisible() override;
    void BecameInvisible() override { IsVisible = false; }
    void Create() override;
    void DataParts(DataFields& data);

 protected:
    void OnCopied(const CopyMap& copies) override;
    /// Where the hero stands, if it is seen.
    void CreateAbilityVFX(const TemplateRef& original, bool followRotation) const;
    virtual void PlayAbilityAnimation(ClientAbilityType type, int duration);

    bool IsVisible = false;

 private:
    std::vector<SingleFlashEffect> m_activeAbilityFlashEffects;
    bool m_isPassiveAbilityActive = false;
    std::optional<Seconds> m_activeAbilityActivationTime;
    int m_duration = 1;
};

/// Null for who is no hero.
AbilityRecharge* RechargeOf(const ClientUnit& hero);

}  // namespace zarn::view

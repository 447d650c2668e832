#pragma once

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

/// Shows what a hero's abilities do, and takes that up again when the hero comes back into view. Durations
/// are ticks.
class BasicHeroAbility : public AbstractUnitComponent, public IUnitVisable {
 public:
    TYPE_NAME("BasicHeroAbility")

    virtual void AbilityActiveActivate(int duration);
    /// Its gesture is over and it takes effect.
    virtual void AbilityActivePostActivate() {}
    virtual void AbilityActiveDeactivate() {}
    virtual void AbilityPassiveActivate(int duration);
    virtual void AbilityPassiveDeactivate() { m_isPassiveAbilityActive = false; }
    virtual void AbilityAuraActivate() {}
    virtual void AbilityAuraDeactivate() {}
    bool IsPassiveAbilityActive() const { return m_isPassiveAbilityActive; }

    void BecameVisible() override;
    void BecameInvisible() override { IsVisible = false; }
    void Create() override;

 protected:
    virtual void PlayAbilityAnimation(ClientAbilityType type, int duration);

    bool IsVisible = false;

 private:
    bool m_isPassiveAbilityActive = false;
    std::optional<Seconds> m_activeAbilityActivationTime;
    int m_duration = 1;
};

}  // namespace zarn::view

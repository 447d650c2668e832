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

}  // namespace zarn::view

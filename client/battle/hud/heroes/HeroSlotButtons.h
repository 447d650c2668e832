#pragma once

#include "client/battle/entities/ClientEntity.h"
#include "client/battle/hud/widgets/SmallWidgets.h"
#include "client/gui/elements/UIElement.h"
#include "platform/ui/graphics/Image.h"

namespace zarn::inline battle {
struct UnitType;
}

namespace zarn::view {

class AbilityRecharge;
class ClientUnit;

/// Of a scroll or an ability. Without one it is null, and the log has the complaint.
std::shared_ptr<const Sprite> PowerIcon(const Text& name, std::string_view complaint);
RichHintData AboutPower(const Text& name, const Text& description);

/// A hero for as long as its view shows it, also while it lies dead.
class HeroReference {
 public:
    HeroReference(ClientUnit* hero = nullptr);
    ClientUnit* Get() const;
    ClientUnit* Living() const;

 private:
    std::optional<ClientEntityReference> m_reference;
};

/// A hero's portrait, with its health, or with how far its summoning or its resurrection has come.
class UIBattleHeroMainButton final : public UIElement {
 public:
    /// It is not on the field yet. Only a spectator names the side.
    void PreInitiate(const UnitType* prototype, const ClientBattleSide* side);
    void Initiate(ClientUnit* clientUnit);
    void Kill();
    void SetResurrectTime(int startTick, int finishTick) { m_resurrection = {startTick, finishTick}; }

 private:
    void OnUpdate() override;
    std::optional<float> Progress() const;

    Part<Image> m_icon{this, "Portrait"};
    Part<SceneObject> m_selection{this, "Selected"}, m_skull{this, "Skull"}, m_shadow{this, "Shadow"};
    Part<FlatBar> m_health{this, "Health"}, m_progress{this, "Progress"};

    const UnitType* m_prototype = nullptr;
    const ClientBattleSide* m_side = nullptr;
    HeroReference m_clientUnit;
    std::optional<std::pair<int, int>> m_resurrection;
};

/// A hero's active ability. It is dark while it cannot be used, and clears like a clock.
class UIBattleHeroAbilityButton final : public UIElement {
 public:
    void PreInitiate(const UnitType* prototype);
    /// Without a hero it stays dark.
    void Initiate(ClientUnit* hero) { m_hero = hero; }
    bool IsCooldown() const;

 private:
    void OnUpdate() override;
    const AbilityRecharge* Recharge() const;
    void ShowReady(bool isHeard) const;

    Part<Image> m_icon{this, "Icon"}, m_cooldownImage{this, "Cooldown"}, m_heroAbilityVfx{this, "Flare"};
    HeroReference m_hero;
    bool m_isReady = false;
};

}  // namespace zarn::view

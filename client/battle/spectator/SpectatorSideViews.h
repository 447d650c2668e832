#pragma once

#include "client/battle/hud/indicators/IndicatorViews.h"
#include "client/battle/spectator/CombatResults.h"
#include "client/gui/elements/UIButton.h"
#include "core/tasks/Period.h"
#include "platform/scene/NotCopied.h"
#include "platform/ui/graphics/Image.h"

namespace zarn::view {

class ClientBattleSide;

/// A row of pictures with numbers.
class SpectatorIconRow final : public View {
 public:
    struct Entry {
        std::shared_ptr<const Sprite> Icon;
        int Count;
        friend bool operator==(const Entry&, const Entry&) = default;
    };
    void Show(std::vector<Entry> entries);

 private:
    std::vector<Entry> m_shown;
};

/// Name, economy, heroes and army of one side. Template "Hud/Spectator/Side".
class UIBattleSpectatorIndicatorsSideView final : public View {
 public:
    /// The player wants to see its army.
    std::function<void()> Chosen;

    void Follow(ClientBattleSide& side, bool showsHeroesInArmyList);
    void SetSelected(bool isSelected) const;

 private:
    void OnLateUpdate() override;
    void ListArmy();
    void ShowFood() const;

    Part<UIButton> m_showArmyButton{this, "Header"};
    Part<TextLabel> m_nickname{this, "Nickname"};
    Part<Image> m_factionIcon{this, "Faction"}, m_background{this, "Tint"},
        m_selectedFrame{this, "SelectedFrame"};
    Part<IndicatorView> m_gold{this, "Gold"}, m_lumber{this, "Lumber"}, m_food{this, "Food"},
        m_mana{this, "Mana"};
    Part<SpectatorIconRow> m_armyList{this, "ArmyList"};

    const ClientBattleSide* m_side = nullptr;
    bool m_showsHeroes = false, m_hasArmyChanged = true;
    std::vector<const UnitType*> m_listedTypes;  // a type keeps its place for as long as it has units
    NotCopied<Period> m_following;
};

/// What a combat has cost a side, or a whole alliance. Template "Hud/Spectator/SideLosses" or
/// "AllianceLosses".
class UIBattleSpectatorCombatResultSideView final : public View {
 public:
    /// The sum of an alliance lists no units.
    void Show(const CombatResultSide& result, Color color, std::optional<Color> ofUnits = {}) const;

 private:
    Part<Image> m_background{this, "Tint"};
    Part<IndicatorView> m_food{this, "Food"}, m_mana{this, "Mana"};
    OptionalPart<IndicatorView> m_gold{this, "Gold"}, m_lumber{this, "Lumber"};
    OptionalPart<SpectatorIconRow> m_icons{this, "Icons"};
};

}  // namespace zarn::view

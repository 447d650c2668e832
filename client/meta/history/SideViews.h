#pragma once
#include "client/gui/elements/UIButton.h"
#include "client/gui/players/PlayerWidgets.h"
#include "client/gui/widgets/Panels.h"
#include "platform/ui/controls/Slider.h"
#include "shared/protocol/history/BattleHistory.h"

namespace zarn {
struct UIAccountItemData;
}

namespace zarn::history {

ENUM(ClientAliveState, Win, Lose, StillInBattle, Surrender)

/// That of the first who has won or fights on. Others have lost.
ClientAliveState TeamResultOf(const std::vector<Ref<PublicExtendedBattleSideHistory>>& team);

/// What a team has come to, above its players.
class UIMainReplayResultHeaderView final : public UIElement {
 public:
    /// In the arena a result is a place; they count from 0.
    void Initiate(ClientAliveState result, bool isArena, int place) const;
    void DataParts(DataFields& data);

 private:
    struct Look {
        Color Name, Background, Decor;
        void DataParts(DataFields& data);
    };
    void SetLook(const Look& look) const;

    Part<TextLabel> m_nameText{this, "Text"};
    Look m_win, m_middle, m_defeat;
};

/// A number, with a bar that compares it with others.
class UIMainReplayFigureView final : public UIElement {
 public:
    void SetupElement(int current, int max, bool showAsPercents = false) const;

 private:
    Part<TextLabel> m_text{this, "Value"};
    Part<Slider> m_indicator{this, "Bar"};
};

/// A player's row. Its template leaves out what does not matter in that kind of battle.
class UIMainReplaySideView final : public UIElement {
 public:
    Part<UIButton> PlayerButton{this, "Player"};

    /// Null for a player that nobody knows.
    void Initiate(const PublicExtendedBattleSideHistory& side,
                  const List<Ref<PublicExtendedBattleSideHistory>>& allSides, const Color& color,
                  const UIAccountItemData* player) const;
    void DataParts(DataFields& data) { data("MaxFlagPoints", m_maxFlagPoints); }

 private:
    using Figure = OptionalPart<UIMainReplayFigureView>;

    Part<SceneObject> m_selectedFrame{this, "SelectedFrame"};
    Part<UIAvatarView> m_avatarView{this, "Avatar"};
    Part<UINicknameView> m_nicknameView{this, "Nickname"};
    Part<UIClanNameView> m_clanNameView{this, "ClanName"};
    Part<UIAccountFactionInfoView> m_accountFactionInfo{this, "League"};
    Part<SwitchableImage> m_faction{this, "Faction"};
    Part<Image> m_color{this, "Color"};
    Part<TextLabel> m_timeText{this, "Time"}, m_destroyUnitsText{this, "DestroyedUnits"},
        m_destroyHeroesText{this, "DestroyedHeroes"};
    OptionalPart<TextLabel> m_destroyBuildingsText{this, "DestroyedBuildings"};
    Figure m_units{this, "Units"}, m_heroes{this, "Heroes"}, m_gold{this, "Gold"}, m_lumber{this, "Lumber"},
        m_scrolls{this, "Scrolls"}, m_flagPoints{this, "FlagPoints"}, m_activity{this, "Activity"};
    int m_maxFlagPoints = 1000;
};

}  // namespace zarn::history

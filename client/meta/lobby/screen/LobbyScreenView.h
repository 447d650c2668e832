#pragma once
#include "client/gui/elements/UIToggle.h"
#include "client/gui/players/AccountsListTab.h"
#include "client/gui/widgets/DynamicTabs.h"
#include "client/gui/widgets/ValueViews.h"
#include "platform/ui/graphics/Image.h"
#include "platform/ui/text/TextLabel.h"
#include "shared/protocol/lobby/Lobby.h"

namespace zarn::lobby {

/// A seat, empty or with its player.
class LobbySlotView final : public UIElement {
 public:
    Part<UIButton> KickButton{this, "Kick"}, EmptySlotButton{this, "Free"};

    /// A press on the avatar opens its profile.
    void SetProfiles(std::shared_ptr<IProfileShowDataService> profiles) const {
        m_accountItem->ProfileShowDataService = std::move(profiles);
    }
    void EmptySlot() const;
    void SetPlayer(const AccountItemDataPtr& account, FactionEnum selectedFaction, bool isLeader,
                   const Color& frameColor) const;
    void SetFaction(FactionEnum selectedFaction, const Color& frameColor) const {
        m_accountItem->SelectFaction(selectedFaction, frameColor);
    }
    void SetSelectedFrame(bool isOwn) const { m_accountItem->SetSelectedFrame(isOwn); }
    void SetAttentionIconVisible(bool isVisible) const { m_accountItem->SetAttentionIconVisible(isVisible); }

 private:
    Part<UIAccountItem> m_accountItem{this, "Account"};
    Part<SceneObject> m_leaderInfo{this, "Leader"};
};

class LobbySlotsTeamView final : public UIElement {
 public:
    Part<TextLabel> Name{this, "Name"};
    Part<RectTransform> Seats{this, "Seats"};
    std::vector<Live<LobbySlotView>> Slots;
};

ENUM(GoToBattleButtonSpriteType, Grey, Green, Red)

/// What both kinds of lobby have: a button that leads into battle.
class LobbyModeBaseScreenView : public UIElement {
 public:
    Part<UIButton> GoToBattleButton{this, "Start"};
    Part<TextLabel> GoToBattleText{this, "StartText"};

    /// The hint is for a press that does nothing.
    void SetStartButtonState(bool isInteractive, GoToBattleButtonSpriteType look,
                             LocalizationStringIds hint) const;
};

class LobbyCustomScreenView final : public LobbyModeBaseScreenView {
 public:
    Part<UIButton> PrivacyToggle{this, "Privacy"}, ModeButton{this, "Mode"}, MapButton{this, "MapButton"};
    Part<Image> PrivacyToggleImage{this, "PrivacyIcon"}, MapImage{this, "MapPicture"};
    Part<TextLabel> ModeText{this, "ModeName"}, MapName{this, "MapName"};
    Part<SceneObject> MapLoadingImage{this, "MapLoading"}, SpectatorsPanel{this, "Spectators"};
    Part<UIToggle> JoinBattleAsSpectatorToggle{this, "Watch"};
    Part<TextLabel> SpectatorsCountText{this, "SpectatorsCount"};
};

class RankedScreenView final : public LobbyModeBaseScreenView {
 public:
    Part<TextLabel> ModeNameText{this, "TeamMode"}, StatusText{this, "Status"}, AdviceText{this, "About"};
    Part<Image> StatusImage{this, "StatusIcon"};
    Part<UITimerView> Timer{this, "Timer"};
};

class LobbyScreenView final : public UIElement {
 public:
    Part<RectTransform> TeamsRow{this, "Teams"};
    Part<LobbyCustomScreenView> CustomLobbyScreen{this, "Custom"};
    Part<RankedScreenView> RankedLobbyScreen{this, "Ranked"};
    Part<DynamicTabLayout> PlayersTabs{this, "Tabs"};
    Part<UIMainAccountsTab> LobbyTab{this, "LobbyPage"}, FriendsTab{this, "FriendsPage"},
        SearchTab{this, "SearchPage"};
    std::vector<Live<LobbySlotsTeamView>> Teams;

    void ActivateLobbyScreen(LobbyTypeEnum lobbyType) const {
        CustomLobbyScreen->Object().SetActive(lobbyType == LobbyTypeEnum::LOBBY);
        RankedLobbyScreen->Object().SetActive(lobbyType == LobbyTypeEnum::TEAM);
    }
};

}  // namespace zarn::lobby
